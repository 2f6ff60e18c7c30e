#pragma once

#include "engine/drawing/Texture.h"
#include "engine/objects/Component.h"
#include "engine/register/Register.h"

namespace Engine {

class Batches;

// By what a camera tells near from far when it sorts what it draws.
enum class TransparencySortMode {
    Default,       // perspective cameras by distance, others by depth
    Perspective,   // distance from the camera
    Orthographic,  // depth along its view
    CustomAxis     // along an axis in the world
};
BOOST_DESCRIBE_ENUM(TransparencySortMode, Default, Perspective, Orthographic, CustomAxis)

// Looks along its object's forward axis at the objects of its layers. Cameras draw in order of their depth, one over
// the other. Screen positions are in pixels from the lower left, viewport positions in fractions of the camera's
// rectangle; z is the distance before the camera.
class Camera : public Component {
public:
    float Depth() const { return depth; }
    void SetDepth(float value) { depth = value; }
    // One bit for each layer.
    int LayerMask() const;
    void SetLayerMask(int value);
    bool Sees(int layer) const { return LayerMask() & (1 << layer); }

    bool IsOrthographic() const { return orthographic; }
    void SetOrthographic(bool value) { orthographic = value; }
    // Half the height of its view, in world units.
    float OrthographicSize() const { return orthographicSize; }
    void SetOrthographicSize(float value) { orthographicSize = value; }
    // The angle between the upper and the lower edge of its view, in degrees.
    float FieldOfView() const { return fieldOfView; }
    void SetFieldOfView(float value) { fieldOfView = value; }
    // Width by height: that of its rectangle, unless another was set; 0 goes back to it.
    float Aspect() const;
    void SetAspect(float value) { aspect = value; }
    float NearPlane() const { return nearPlane; }
    void SetNearPlane(float value) { nearPlane = value; }
    float FarPlane() const { return farPlane; }
    void SetFarPlane(float value) { farPlane = value; }
    // The part of its target that it fills, in pixels or in fractions.
    Area PixelRectangle() const;
    void SetPixelRectangle(Area value);
    Area ViewportRectangle() const { return rectangle; }
    void SetViewportRectangle(Area value) { rectangle = value; }

    // Whether things with a collider are targets for the pointer, and hide what lies behind them from it.
    bool CollidersCatchPointer() const { return collidersCatchPointer; }
    void SetCollidersCatchPointer(bool value) { collidersCatchPointer = value; }

    bool ClearScreen() const { return clearScreen; }  // fills its rectangle with the background first
    void SetClearScreen(bool value) { clearScreen = value; }
    Colour Background() const { return background; }
    void SetBackground(Colour value) { background = value; }

    TransparencySortMode SortMode() const { return sortMode; }
    void SetSortMode(TransparencySortMode value) { sortMode = value; }
    Vector3 SortAxis() const { return sortAxis; }
    void SetSortAxis(Vector3 value) { sortAxis = value; }

    // Draws there in place of the screen.
    RenderTexture* TargetTexture() const { return targetTexture; }
    void SetTargetTexture(RenderTexture* value) { targetTexture = value; }
    // Draws at once, also when it is disabled.
    void Render();

    void OnCreate() override;

    // From the world to screen pixels: x and y are to be divided by w, z is the distance before the camera.
    glm::mat4 ScreenMatrix() const;
    Vector3 WorldToScreen(Vector3 world) const;
    Vector3 ScreenToWorld(Vector3 screen) const;
    Vector3 WorldToViewport(Vector3 world) const;
    Vector3 ViewportToWorld(Vector3 viewport) const;
    Ray ScreenRay(Vector2 screen) const;  // begins on the near plane
    Ray ViewportRay(Vector2 viewport) const;
    // By which things are sorted: larger is farther away.
    float DistanceTo(Vector3 world) const;
    // Whether some part of the box lies in its view.
    bool IsInView(const Bounds& bounds) const;

private:
    float depth = 0;
    std::vector<std::string> layers;  // all when empty
    mutable std::optional<int> layerMask;
    bool orthographic = true;
    float orthographicSize = 7.5f;
    float fieldOfView = 40;
    float aspect = 0;
    float nearPlane = 0.1f;
    float farPlane = 1000;
    Area rectangle{{0, 0}, {1, 1}};
    bool collidersCatchPointer = true;
    bool clearScreen = true;
    Colour background{0, 0, 0, 1};
    TransparencySortMode sortMode = TransparencySortMode::Default;
    Vector3 sortAxis{0, 0, 1};
    Ref<RenderTexture> targetTexture;

    BOOST_DESCRIBE_CLASS(Camera, (Component), (), (),
                         (depth, layers, orthographic, orthographicSize, fieldOfView, aspect, nearPlane, farPlane,
                          rectangle, collidersCatchPointer, clearScreen, background, sortMode, sortAxis, targetTexture))
};

// What all enabled cameras see on the screen, in order of their depth. Those that paint on a texture do so first, since
// others may show it. Called by the window.
void DrawCameras(Batches& screen);
// In its place while there is no window to draw in: only those that add to what their texture holds already.
void DrawLastingPictures();

// In scene order, disabled ones too; objects that are switched off don't count.
std::vector<Camera*> AllCameras();
void ListCameras(std::vector<Camera*>& cameras);  // the same, for every frame: into a list that keeps its memory
// The first enabled one with the tag "MainCamera", else the first enabled one.
Camera* MainCamera();

}  // namespace Engine
