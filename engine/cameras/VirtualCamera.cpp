/*
 * Poses the enabled virtual cameras at each update, then lets the brains put what they choose on
 * their own objects. UpdateAll keeps that order, as a brain reads the poses just worked out. A
 * brain holds a stack of layers with the live camera on top: a change of camera pushes a layer,
 * and MixLayers blends the stack from the bottom up and drops what is covered.
 */
#include "engine/cameras/VirtualCamera.h"

#include "engine/cameras/CameraShake.h"
#include "engine/core/Guarded.h"
#include "engine/core/Time.h"
#include "engine/render/Camera.h"

#include <algorithm>

namespace engine {

COMPONENT_CODE(VirtualCamera)
COMPONENT_CODE(CameraStage)
COMPONENT_CODE(CameraBody)
COMPONENT_CODE(CameraAim)
COMPONENT_CODE(CameraBrain)

static std::vector<Ref<VirtualCamera>> allCameras;
static std::vector<Ref<CameraBrain>> allBrains;

template <class T>
static void Forget(std::vector<Ref<T>>& list, const T* gone) {
    std::erase_if(list, [gone](const Ref<T>& other) { return !other || other.Get() == gone; });
}

// --- VirtualCamera ---

const std::vector<Ref<VirtualCamera>>& VirtualCamera::GetAll() { return allCameras; }
void VirtualCamera::WhenEnabled() { allCameras.emplace_back(this); }
void VirtualCamera::WhenDisabled() { Forget(allCameras, this); }

void VirtualCamera::UpdatePose(float seconds) {
    // Starts from the object's own pose, so a missing or disabled stage leaves that part as it
    // was. The body goes before the aim, which needs the final position to look from.
    _pose = {GetObject().GetPosition(), GetObject().GetRotation(), lens};
    const float elapsed = _isPreviousStateValid ? seconds : -1.0f;
    const auto apply = [&](const Ref<CameraStage>& stage) {
        if (stage && stage->IsEnabled()) {
            stage->Apply(*this, _pose, elapsed);
        }
    };
    apply(GetComponent<CameraBody>());
    apply(GetComponent<CameraAim>());
    GetObject().SetPose(_pose.position, _pose.rotation);
    // Set last: if a stage throws while the camera is to snap, the next update snaps again.
    _isPreviousStateValid = true;
}

// --- CameraBrain ---

CameraBrain::BlendOverride& CameraBrain::GetBlendOverride() {
    static BlendOverride blendOverride;
    return blendOverride;
}

void CameraBrain::WhenEnabled() { allBrains.emplace_back(this); }
void CameraBrain::WhenDisabled() { Forget(allBrains, this); }

void CameraBrain::UpdateAll() {
    if (allBrains.empty()) {
        return;
    }
    // The brain enabled first sets the clock for the virtual cameras; blends run on each brain's
    // own.
    const float seconds = allBrains.front()->isUnscaled ? Time::GetUnscaledDelta() : Time::GetDelta();
    // Goes over a copy, since a stage may enable or disable cameras and so change the list.
    for (const Ref<VirtualCamera>& camera : std::vector(allCameras)) {
        if (camera) {
            Guarded("a virtual camera", [&] { camera->UpdatePose(seconds); });
        }
    }
    for (const Ref<CameraBrain>& brain : std::vector(allBrains)) {
        if (brain) {
            Guarded("the choice of a virtual camera", [&] { brain->Update(); });
        }
    }
}

Ref<VirtualCamera> CameraBrain::Choose() const {
    const Ref<VirtualCamera> live = GetLiveCamera();
    // A live camera that has been disabled loses its place. Among newcomers of equal priority the
    // one enabled first wins, and with none enabled the result is empty.
    Ref<VirtualCamera> best = live && live->IsActiveAndEnabled() ? live : Ref<VirtualCamera>();
    for (const Ref<VirtualCamera>& camera : allCameras) {
        if (camera && (!best || camera->priority > best->priority)) { // the live one keeps its place against equals
            best = camera;
        }
    }
    return best;
}

void CameraBrain::GoTo(const Ref<VirtualCamera>& camera) {
    const BlendOverride& choose = GetBlendOverride();
    const CameraBlend blend = choose ? choose(GetLiveCamera().Get(), *camera, defaultBlend) : defaultBlend;
    // A cut drops the layers below, so the new one lies at the bottom, where MixLayers doesn't
    // divide by the blend's zero seconds.
    if (blend.seconds <= 0.0f) {
        _layers.clear();
    }
    _layers.push_back({.camera = camera, .pose = camera->GetPose(), .blend = blend});
}

void CameraBrain::Cut() {
    const Ref<VirtualCamera> chosen = Choose();
    _layers.clear();
    if (chosen) {
        _layers.push_back({.camera = chosen, .pose = chosen->GetPose(), .blend = {}});
    }
}

void CameraBrain::Update() {
    const Ref<VirtualCamera> chosen = Choose();
    if (chosen && !(chosen == GetLiveCamera())) {
        GoTo(chosen);
    }
    if (!_layers.empty()) {
        Show(MixLayers(isUnscaled ? Time::GetUnscaledDelta() : Time::GetDelta()));
    }
}

static CameraPose Mix(const CameraPose& from, const CameraPose& to, float share) {
    return {.position = Lerp(from.position, to.position, share),
            .rotation = Slerp(from.rotation, to.rotation, share),
            .lens = {.fieldOfView = Lerp(from.lens.fieldOfView, to.lens.fieldOfView, share),
                     .nearClip = std::min(from.lens.nearClip, to.lens.nearClip), // on its way it may pass close by
                     .farClip = std::max(from.lens.farClip, to.lens.farClip)}};
}

CameraPose CameraBrain::MixLayers(float seconds) {
    CameraPose mixed;
    std::size_t lowest = 0; // what lies below is covered
    for (std::size_t i = 0; i < _layers.size(); ++i) {
        Layer& layer = _layers[i];
        if (layer.camera) {
            // Fetched afresh, so shake is laid on the steady pose and doesn't add up from frame to
            // frame.
            layer.pose = layer.camera->GetPose();
            CameraShake::Apply(*layer.camera, layer.pose);
        }
        layer.time += seconds;
        // With A below, B at 0.6 of 1.2 seconds and C just begun, B has a share of 0.5 and C is
        // laid over that mix. Once B reaches 1.2 seconds it hides A, and lowest becomes 1.
        const bool isIn = i == 0 || layer.time >= layer.blend.seconds;
        mixed = isIn ? layer.pose : Mix(mixed, layer.pose, SmoothStep(0.0f, 1.0f, layer.time / layer.blend.seconds));
        lowest = isIn ? i : lowest;
    }
    _layers.erase(_layers.begin(), _layers.begin() + static_cast<std::ptrdiff_t>(lowest));
    return mixed;
}

void CameraBrain::Show(const CameraPose& pose) {
    GetObject().SetPose(pose.position, pose.rotation);
    if (const Ref<Camera> camera = GetComponent<Camera>()) {
        camera->fieldOfView = pose.lens.fieldOfView;
        camera->nearClip = pose.lens.nearClip;
        camera->farClip = pose.lens.farClip;
    }
}

} // namespace engine
