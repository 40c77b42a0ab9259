#pragma once
// TouchCamera: looks down on a map. It is put somewhere, glides there and stays within its bounds.
// TouchCameraInput: lets the player drag and pinch it, beside it on the same object.

#include "engine/maths/Quaternion.h"
#include "engine/scene/Component.h"

namespace engine {

class Camera;

class TouchCamera : public Component {
    COMPONENT(TouchCamera, Component)

public:
    static constexpr bool isOnePerObject = true;

    float groundHeight = 0.0f; // metres, of the map
    // What may lie in the middle of the picture: x and z of the map.
    Vector2 lowestPoint{-100.0f, -100.0f};
    Vector2 highestPoint{100.0f, 100.0f};
    // Metres above the map, or half the height of the picture for orthographic cameras.
    float zoomMin = 10.0f;
    float zoomMax = 60.0f;
    // Degrees by which it looks down from nearby and from afar; with 0 it keeps its own rotation.
    float nearPitch = 0.0f;
    float farPitch = 0.0f;
    float followFactor = 15.0f; // a second: how quickly it follows the finger; 0 holds it
    float focusSeconds = 1.0f;

    // The point of the map in the middle of the picture, and how near it is.
    Vector3 GetCenter() const { return _center; }
    void SetCenter(Vector3 center);
    float GetZoom() const { return _zoom; }
    void SetZoom(float zoom);

    // Is there at once.
    void Jump(Vector3 center, float zoom);
    // Goes there whatever the player does; a new one takes the place of the last.
    void Focus(Vector3 center, Quaternion rotation, float zoom);
    bool IsFocusing() const { return _focusTime < focusSeconds; }
    // Only nearer or farther.
    Routine ZoomTo(float zoom, float seconds);

    // How it looks at the map from this height, and how far away it is then.
    Quaternion GetRotation(float zoom) const;
    float GetDistance(float zoom) const { return GetDistance(zoom, GetRotation(zoom)); }

    // The point of the map under a pixel of the screen, with the camera where it is going.
    Vector3 FindPoint(Vector2 pixel) const;

    FIELDS(groundHeight, lowestPoint, highestPoint, zoomMin, zoomMax, nearPitch, farPitch, followFactor, focusSeconds)

private:
    void WhenCreated();
    void EachLateFrame();
    Vector3 Clamp(Vector3 center) const;
    // How far the camera is from the middle of the picture, along its view.
    static float GetDistance(float zoom, Quaternion rotation);
    void Place() const;

    Ref<Camera> _camera;
    Vector3 _center;
    Vector3 _shownCenter;
    Quaternion _rotation;
    float _zoom = 30.0f;
    float _shownZoom = 30.0f;

    Vector3 _focusFrom;
    Vector3 _focusTo;
    Quaternion _rotationFrom;
    Quaternion _rotationTo;
    float _zoomFrom = 0.0f;
    float _zoomTo = 0.0f;
    float _focusTime = infinity;
};

class TouchCameraInput : public Component {
    COMPONENT(TouchCameraInput, Component)

public:
    static constexpr bool isOnePerObject = true;
    using RequiredComponents = ComponentList<TouchCamera>;

    float coastingSeconds = 0.6f; // how long the map slides on after a flick
    float wheelStep = 0.1f;       // share of the zoom for one notch

    bool IsDragging() const { return _fingers[0] >= 0; }

    FIELDS(coastingSeconds, wheelStep)

private:
    void WhenDisabled();
    void EachFrame();
    int CountFingers(std::array<Vector2, 2>& places);
    void Zoom(TouchCamera& camera, Vector2 pixel, float factor) const;

    std::array<int, 2> _fingers{-1, -1}; // those that began beside the interface
    Vector3 _held;                       // the point of the map under the finger, or between the two
    float _spread = 0.0f;                // pixels between the two
    int _fingerCount = 0;
    Vector3 _speed; // of the map, metres a second
};

} // namespace engine
