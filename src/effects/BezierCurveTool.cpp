/*
 * Samples a cubic Bezier curve into a list of points. GetBezierCurvePoints first derives both
 * control points from the ends, then has GetPointAtTime blend the four for each step.
 */
#include "effects/BezierCurveTool.h"

namespace BezierCurveTool {

using Engine::Vector3;

std::vector<Vector3> GetBezierCurvePoints(int steps, Vector3 startPoint, float firstControlPointDistance,
                                          float firstControlPointAngle, float secondControlPointDistance,
                                          float secondControlPointAngle, Vector3 endPoint,
                                          bool absoluteAngleFirsControlPoint, bool absoluteAngleSecondControlPoint) {
    const Vector3 first = CalculateControlPoint(startPoint, endPoint, firstControlPointAngle, firstControlPointDistance,
                                                false, absoluteAngleFirsControlPoint);
    // The ends are swapped to measure back from the goal. The angle is negated here and again in
    // the call, so 30 is applied as 30.
    const Vector3 second = CalculateControlPoint(endPoint, startPoint, -secondControlPointAngle,
                                                 secondControlPointDistance, true, absoluteAngleSecondControlPoint);
    std::vector<Vector3> points{startPoint};
    for (int i = 1; i <= steps; i++) {
        // Dividing by steps + 1 keeps both ends out of the loop: 3 steps give 0.25, 0.5 and 0.75,
        // five points in all.
        points.push_back(GetPointAtTime(float(i) / float(steps + 1), startPoint, first, second, endPoint));
    }
    points.push_back(endPoint);
    return points;
}

Vector3 CalculateControlPoint(Vector3 startPoint, Vector3 endPoint, float angle, float distance,
                              bool isSecondControlPoint, bool absoluteAngle) {
    const Vector3 way = endPoint - startPoint;
    // The length is kept: (3, 4, 0) becomes (5, 0, 0), so a distance of 0.5 means 2.5 either way.
    const Vector3 base = absoluteAngle ? Vector3(glm::length(way), 0, 0) : way;
    return startPoint + Engine::FromEuler({0, 0, isSecondControlPoint ? -angle : angle}) * base * distance;
}

Vector3 GetPointAtTime(float t, Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3) {
    const float rest = 1 - t;
    return rest * rest * rest * p0 + 3 * rest * rest * t * p1 + 3 * t * t * rest * p2 + t * t * t * p3;
}

}  // namespace BezierCurveTool
