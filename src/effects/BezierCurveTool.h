#pragma once

#include <vector>

#include "engine/Math.h"

// Points of a soft curve between two places. Each control point lies in the direction of the other end, turned by an
// angle, at a fraction of the distance; absolute angles count from the world's right instead.
namespace BezierCurveTool {

std::vector<Engine::Vector3> GetBezierCurvePoints(int steps, Engine::Vector3 startPoint,
                                                  float firstControlPointDistance, float firstControlPointAngle,
                                                  float secondControlPointDistance, float secondControlPointAngle,
                                                  Engine::Vector3 endPoint, bool absoluteAngleFirsControlPoint,
                                                  bool absoluteAngleSecondControlPoint);
Engine::Vector3 CalculateControlPoint(Engine::Vector3 startPoint, Engine::Vector3 endPoint, float angle, float distance,
                                      bool isSecondControlPoint, bool absoluteAngle);
Engine::Vector3 GetPointAtTime(float t, Engine::Vector3 p0, Engine::Vector3 p1, Engine::Vector3 p2, Engine::Vector3 p3);

}  // namespace BezierCurveTool
