#pragma once
// Virtual cameras: views that could be shown. The CameraBrain on the real camera shows the enabled one with the highest
// priority and blends or cuts between them.
//
// A view takes its place from a body and its direction from an aim, components on the same object (CameraBodies.h,
// CameraAims.h). Without a body it stands where its object is put, without an aim it looks where its object faces.
// They run while the bodies of physics stand where they are drawn, so that a moving bus is steady in the picture.

#include "engine/core/Event.h"
#include "engine/maths/Quaternion.h"
#include "engine/scene/Component.h"

#include <functional>
#include <vector>

namespace engine {

struct CameraLens {
    float fieldOfView = 40.0f; // degrees, from bottom to top
    float nearClip = 0.1f;     // metres
    float farClip = 2000.0f;

    RECORD(CameraLens, fieldOfView, nearClip, farClip)
};

struct CameraPose {
    Vector3 position;
    Quaternion rotation;
    CameraLens lens;
};

struct CameraAxis;

class VirtualCamera : public Component {
    COMPONENT(VirtualCamera, Component)

public:
    static constexpr bool isOnePerObject = true;

    int priority = 0;
    CameraLens lens;
    Ref<SceneObject> trackingTarget;
    Ref<SceneObject> lookAtTarget; // none is the tracking target

    // Forgets where it was: the next update snaps instead of gliding there.
    void InvalidatePreviousState() { _isPreviousStateValid = false; }

    // As of the last update, without noise and impulses.
    const CameraPose& GetPose() const { return _pose; }

    // All that are active and enabled.
    static const std::vector<Ref<VirtualCamera>>& GetAll();

    FIELDS(priority, lens, trackingTarget, lookAtTarget)

private:
    friend class CameraBrain;
    void WhenEnabled();
    void WhenDisabled();
    void UpdatePose(float seconds);

    CameraPose _pose;
    bool _isPreviousStateValid = false;
};

// Decides where a virtual camera stands, or where it looks.
class CameraStage : public Component {
    COMPONENT(CameraStage, Component)

public:
    // `seconds` is below 0 when the camera snaps.
    virtual void Apply(const VirtualCamera& camera, CameraPose& pose, float seconds) = 0;

    // The axes that the player turns.
    virtual std::vector<CameraAxis*> GetAxes() { return {}; }
};

class CameraBody : public CameraStage {
    COMPONENT(CameraBody, CameraStage)
};

class CameraAim : public CameraStage {
    COMPONENT(CameraAim, CameraStage)
};

struct CameraBlend {
    float seconds = 1.2f; // 0 cuts

    RECORD(CameraBlend, seconds)
};

class CameraBrain : public Component {
    COMPONENT(CameraBrain, Component)

public:
    static constexpr bool isOnePerObject = true;

    CameraBlend defaultBlend;
    bool isUnscaled = false; // goes on while the world is held

    // Asked at each change of camera. Whoever installs one keeps the one before and asks it where it has no opinion.
    using BlendOverride = std::function<CameraBlend(VirtualCamera* from, VirtualCamera& to, CameraBlend usual)>;
    static BlendOverride& GetBlendOverride();

    Ref<VirtualCamera> GetLiveCamera() const { return _layers.empty() ? Ref<VirtualCamera>() : _layers.back().camera; }
    bool IsBlending() const { return _layers.size() > 1; }
    // Shows the chosen camera at once, without a blend.
    void Cut();

    FIELDS(defaultBlend, isUnscaled)

private:
    friend class World;
    static void UpdateAll(); // after all late callbacks

    void WhenEnabled();
    void WhenDisabled();
    void Update();
    Ref<VirtualCamera> Choose() const;
    void GoTo(const Ref<VirtualCamera>& camera);
    CameraPose MixLayers(float seconds);
    void Show(const CameraPose& pose);

    // A camera that comes in over those before it. All of them go on moving meanwhile, so that a blend keeps up with a
    // bus that drives, and a new one can begin before the last has ended.
    struct Layer {
        Ref<VirtualCamera> camera;
        CameraPose pose; // the last one, should the camera go away
        CameraBlend blend;
        float time = 0.0f;
    };

    std::vector<Layer> _layers;
};

} // namespace engine
