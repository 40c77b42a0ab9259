#include "engine/cameras/VirtualCamera.h"

#include "engine/cameras/CameraShake.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/physics/Body.h"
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

CameraPose GetDrawnPose(const SceneObject& object) {
    const Ref<Body> body = object.GetComponentInParents<Body>(true);
    if (!body) {
        return {object.GetPosition(), object.GetRotation(), {}};
    }
    const SceneObject& root = body->GetObject();
    const Quaternion turn = body->GetSmoothRotation() * root.GetRotation().Inverse();
    return {body->GetSmoothPosition() + turn * (object.GetPosition() - root.GetPosition()),
            turn * object.GetRotation(),
            {}};
}

// --- VirtualCamera ---

const std::vector<Ref<VirtualCamera>>& VirtualCamera::GetAll() { return allCameras; }
void VirtualCamera::WhenEnabled() { allCameras.emplace_back(this); }
void VirtualCamera::WhenDisabled() { Forget(allCameras, this); }

void VirtualCamera::UpdatePose(float seconds) {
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
    for (const Ref<VirtualCamera>& camera : std::vector(allCameras)) {
        if (camera) {
            try {
                camera->UpdatePose(allBrains.front()->isUnscaled ? Time::GetUnscaledDelta() : Time::GetDelta());
            } catch (...) {
                Log::Exception(camera->Describe(), std::current_exception());
            }
        }
    }
    for (const Ref<CameraBrain>& brain : std::vector(allBrains)) {
        if (brain) {
            brain->Update();
        }
    }
}

Ref<VirtualCamera> CameraBrain::Choose() const {
    Ref<VirtualCamera> best = _live && _live->IsActiveAndEnabled() ? _live : Ref<VirtualCamera>();
    for (const Ref<VirtualCamera>& camera : allCameras) {
        if (camera && (!best || camera->priority > best->priority)) { // the live one keeps its place against equals
            best = camera;
        }
    }
    return best;
}

void CameraBrain::Update() {
    const Ref<VirtualCamera> chosen = Choose();
    if (!chosen) {
        return;
    }
    if (!(chosen == _live)) {
        const BlendOverride& choose = GetBlendOverride();
        _blend = choose ? choose(_live.Get(), *chosen, defaultBlend) : defaultBlend;
        _blend.seconds = _hasShown ? _blend.seconds : 0.0f;
        _blendTime = 0.0f;
        _from = _shown;
        _live = chosen;
    }
    CameraPose pose = _live->GetPose();
    CameraShake::Apply(*_live, pose);
    _blendTime += isUnscaled ? Time::GetUnscaledDelta() : Time::GetDelta();
    if (IsBlending()) {
        const float share = SmoothStep(0.0f, 1.0f, _blendTime / _blend.seconds);
        pose.position = Lerp(_from.position, pose.position, share);
        pose.rotation = Slerp(_from.rotation, pose.rotation, share);
        pose.lens.fieldOfView = Lerp(_from.lens.fieldOfView, pose.lens.fieldOfView, share);
        pose.lens.nearClip = std::min(_from.lens.nearClip, pose.lens.nearClip); // on its way it may pass close by
        pose.lens.farClip = std::max(_from.lens.farClip, pose.lens.farClip);
    }
    Show(pose);
}

void CameraBrain::Show(const CameraPose& pose) {
    _shown = pose;
    _hasShown = true;
    GetObject().SetPose(pose.position, pose.rotation);
    if (const Ref<Camera> camera = GetComponent<Camera>()) {
        camera->fieldOfView = pose.lens.fieldOfView;
        camera->nearClip = pose.lens.nearClip;
        camera->farClip = pose.lens.farClip;
    }
}

} // namespace engine
