/*
 * Brings one door leaf to its open or closed pose, at once or over time. Open and Close pack the
 * values of their direction into a Way, and Go carries it out for both. Orders have no effect
 * until Initialize has found a target.
 */
#include "game/vehicle/doors/PassengerDoorPanel.h"

#include "game/foundation/logging/GameDebug.h"

using engine::Quaternion;

namespace vehicle {

void PassengerDoorPanel::Initialize(const engine::Component& owner) {
    _initialized = static_cast<bool>(_target);
    if (!_initialized) {
        foundation::GameDebug::LogWarning("[PassengerDoorPanel] Target is null.", &owner);
    }
}

void PassengerDoorPanel::Open(bool instant) {
    Go({_openLocalPosition, _openLocalRotation, _openDuration, _openDelay, _openEase}, instant);
}

void PassengerDoorPanel::Close(bool instant) {
    Go({_closedLocalPosition, _closedLocalRotation, _closeDuration, _closeDelay, _closeEase}, instant);
}

void PassengerDoorPanel::KillTween() {
    if (_target) {
        engine::Tweens::KillOf(*_target);
    }
}

void PassengerDoorPanel::Go(const Way& way, bool instant) {
    // The target is tested again because the reference may have become empty since Initialize.
    if (!_initialized || !_target) {
        return;
    }
    // An order may come while the last one still runs, say a Close 0.2 s into a 0.5 s opening. The
    // old tween would go on pulling the leaf the other way, even after an instant move.
    KillTween();
    if (!instant) {
        BuildTween(way).SetDelay(way.delay).SetEase(way.ease);
        return;
    }
    // Each test rules out one type only, so MoveAndRotate passes both and sets the whole pose.
    if (_motionType != DoorMotionType::Rotate) {
        _target->SetLocalPosition(way.position);
    }
    if (_motionType != DoorMotionType::Move) {
        _target->SetLocalEulerAngles(way.rotation);
    }
}

engine::Tween& PassengerDoorPanel::BuildTween(const Way& way) {
    const Quaternion rotation = Quaternion::Euler(way.rotation);
    if (_motionType == DoorMotionType::Move) {
        return LocalMoveTo(*_target, way.position, way.duration);
    }
    if (_motionType == DoorMotionType::Rotate) {
        return LocalRotateTo(*_target, rotation, way.duration);
    }
    engine::Sequence& both = engine::Sequence::Create(_target.Get());
    // Both parts run linearly because Go sets the real ease on the whole sequence; easing here as
    // well would apply it twice.
    both.Append(LocalMoveTo(*_target, way.position, way.duration).SetEase(engine::Ease::Linear));
    both.Join(LocalRotateTo(*_target, rotation, way.duration).SetEase(engine::Ease::Linear));
    return both;
}

} // namespace vehicle
