#include "game/cameras/SimCameraSweep.h"

#include "engine/core/Time.h"
#include "game/foundation/logging/GameDebug.h"

#include <algorithm>

using namespace engine;
using foundation::GameDebug;

namespace cameras {

COMPONENT_CODE(SimCameraSweep)

void SimCameraSweep::WhenCreated() {
    if (!_director) {
        _director = GetComponentInParents<SimCameraDirector>(true);
    }
    if (_sweepCamera) {
        _dolly = _sweepCamera->GetComponent<DollyBody>();
        _composer = _sweepCamera->GetComponent<ComposerAim>();
    }
}

void SimCameraSweep::WhenDisabled() {
    Stop();
    Release();
}

void SimCameraSweep::SuspendDirector(bool on) {
    if (_director) {
        _director->Suspend(on);
    }
}

void SimCameraSweep::PlaySweep(std::shared_ptr<const Spline> spline, Ref<SceneObject> lookAt) {
    StartSweep(std::move(spline), lookAt, _defaultDuration, false);
}

RoutineRef SimCameraSweep::StartSweep(std::shared_ptr<const Spline> spline, Ref<SceneObject> lookAt, float duration,
                                      bool reverse) {
    Stop();
    Release(); // a hold would switch the dolly off
    _running = StartRoutine(Sweep(std::move(spline), lookAt, duration, reverse));
    return _running;
}

Routine SimCameraSweep::Sweep(std::shared_ptr<const Spline> spline, Ref<SceneObject> lookAt, float duration,
                              bool reverse) {
    if (!_sweepCamera || !_dolly) {
        GameDebug::LogError("[SimCameraSweep] No sweep camera with a spline dolly — skipping the sweep.");
        co_return;
    }
    if (!spline) {
        GameDebug::LogError("[SimCameraSweep] No spline supplied — skipping the sweep.");
        co_return;
    }
    if (duration <= 0.0f) {
        duration = _defaultDuration;
    }
    _isPlaying = true;
    Begin(spline, lookAt);
    for (float t = 0.0f; t < 1.0f;) {
        t += Time::GetDelta() / std::max(duration, 0.01f);
        const float share = _easing.Evaluate(Clamp01(t));
        _dolly->position = reverse ? 1.0f - share : share;
        co_await NextFrame();
    }
    End();
}

void SimCameraSweep::Begin(std::shared_ptr<const Spline> spline, Ref<SceneObject> lookAt) {
    SuspendDirector(true);
    _dolly->path = std::move(spline);
    _dolly->position = 0.0f;
    _dolly->facesForward = !lookAt;
    _sweepCamera->lookAtTarget = lookAt;
    if (_composer) {
        _composer->SetEnabled(static_cast<bool>(lookAt));
    }
    _sweepCamera->InvalidatePreviousState();
    _sweepCamera->priority = SweepPriority;
}

void SimCameraSweep::End() {
    if (_sweepCamera) {
        _sweepCamera->priority = 0;
        _sweepCamera->lookAtTarget = nullptr;
    }
    SuspendDirector(false);
    _running = nullptr;
    _isPlaying = false;
}

void SimCameraSweep::Stop() {
    StopRoutine(_running);
    if (_isPlaying) {
        End();
    }
}

void SimCameraSweep::Hold(Ref<SceneObject> at) {
    if (!_sweepCamera) {
        GameDebug::LogError("[SimCameraSweep] No sweep camera — cannot hold.");
        return;
    }
    Stop();
    SuspendDirector(true);
    if (_dolly) {
        _dolly->SetEnabled(false);
    }
    if (_composer) {
        _composer->SetEnabled(false);
    }
    _sweepCamera->lookAtTarget = nullptr;
    if (at) {
        _sweepCamera->GetObject().SetPose(at->GetPosition(), at->GetRotation());
    }
    _sweepCamera->priority = SweepPriority;
    _isHolding = true;
}

void SimCameraSweep::Release() {
    if (!_isHolding) {
        return;
    }
    _isHolding = false;
    if (_sweepCamera) {
        _sweepCamera->priority = 0;
    }
    if (_dolly) {
        _dolly->SetEnabled(true);
    }
    SuspendDirector(false);
}

} // namespace cameras
