#include "game/cameras/SimCameraView.h"

#include <algorithm>

using namespace engine;

namespace cameras {

COMPONENT_CODE(SimCameraView)

void SimCameraView::Configure(const Settings& settings) {
    _id = settings.id;
    _requiresAnchor = settings.requiresAnchor;
    _borrowVisibility = settings.borrowVisibility;
    _visibilityFrom = settings.visibilityFrom;
    _includeInCycle = settings.includeInCycle;
    _cycleSet = settings.cycleSet;
    _cutTransitions = settings.cutTransitions;
    _fieldOfView = settings.fieldOfView;
    _nearClipPlane = std::max(settings.nearClipPlane, 0.01f);
    _farClipPlane = std::max(settings.farClipPlane, _nearClipPlane + 1.0f);
}

Ref<VirtualCamera> SimCameraView::GetVirtualCamera() {
    if (!_camera) {
        _camera = GetComponent<VirtualCamera>();
    }
    return _camera;
}

void SimCameraView::SetFarClipPlane(float metres) {
    _farClipPlane = std::max(metres, _nearClipPlane + 1.0f);
    if (_isActive) {
        ApplyLens();
    }
}

void SimCameraView::Bind(Ref<SimCameraTarget> target) {
    _target = target;
    _anchor = target && _requiresAnchor ? target->TryGetAnchor(_id) : Ref<SceneObject>();
    OnBind();
    GetVirtualCamera()->InvalidatePreviousState();
}

void SimCameraView::Unbind() {
    Deactivate();
    OnUnbind();
    _target = nullptr;
    _anchor = nullptr;
}

bool SimCameraView::IsAvailable(Ref<SimCameraTarget> target) const {
    return target && (!_requiresAnchor || target->TryGetAnchor(_id));
}

void SimCameraView::Activate() {
    if (_isActive) {
        return;
    }
    _isActive = true;
    ApplyLens();
    OnActivated();
    GetVirtualCamera()->priority = ActivePriority;
}

void SimCameraView::Deactivate() {
    if (!_isActive) {
        return;
    }
    _isActive = false;
    GetVirtualCamera()->priority = InactivePriority;
    OnDeactivated();
}

// What it has changed in the world would stay so in the next scene.
void SimCameraView::WhenDestroyed() {
    if (_isActive) {
        OnDeactivated();
    }
}

void SimCameraView::ApplyLens() {
    CameraLens& lens = GetVirtualCamera()->lens;
    lens.fieldOfView = _fieldOfView;
    lens.nearClip = _nearClipPlane;
    lens.farClip = _farClipPlane;
}

float SimCameraView::ByLength(float low, float high, float shortLength, float longLength) const {
    const float length = _target ? _target->GetLength() : 0.0f;
    const float share = shortLength < longLength ? InverseLerp(shortLength, longLength, length) : 0.0f;
    return LerpUnclamped(low, high, share);
}

} // namespace cameras
