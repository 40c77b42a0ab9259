/*
 * Plays one wash by moving the gantry along the bay and the upper brush up and down on it. Play is
 * a routine that awaits one Move after another, while EachFrame spins the brushes for as long as
 * _isPlaying is set. SetWorking ties that flag to colliders, sprays and sound, so they change
 * together. FitTo has to come before Play, which reads the height of the roof once at its start.
 * End breaks a wash off and puts everything back.
 */
#include "game/facilities/wash/WashRigAnimator.h"

#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "game/facilities/stops/StopMarker.h"
#include "game/world/tiles/dressing/WashBay.h"

using namespace engine;

namespace facilities {

COMPONENT_CODE(WashRigAnimator)

void WashRigAnimator::FitTo(float roof) {
    constexpr float pressed = 0.12f; // the tufts give way
    Vector3 place = topBrushTopPoint->GetLocalPosition();
    // Only the height changes. A roof at 3 metres puts the point at 2.88 plus the brush value.
    place.y = roof + world::washBay::brush - pressed;
    topBrushTopPoint->SetLocalPosition(place);
}

// Between washes the upper brush hangs where buses drive out below it; from there it comes down before the nose, and in
// the end it goes back.
Routine WashRigAnimator::Play() {
    // A second call during a wash ends at once; otherwise two routines would pull at the same
    // gantry and the homes would be read halfway.
    if (_isPlaying) {
        co_return;
    }
    _gantryHome = gantry->GetLocalPosition();
    _holderHome = topBrushHolder->GetLocalPosition();
    // Takes the height from the gantry, so the end points decide only where it goes along the
    // floor.
    const auto turningPoint = [&](const SceneObject& point) {
        const Vector3 place = point.GetLocalPosition();
        return Vector3{place.x, _gantryHome.y, place.z};
    };
    const Vector3 front = turningPoint(*frontPoint), back = turningPoint(*backPoint);
    const Vector3 top = topBrushTopPoint->GetLocalPosition(), bottom = topBrushBottomPoint->GetLocalPosition();
    const float half = brushMoveSeconds * 0.5f;
    SetWorking(true);
    // Down before the nose and up to the roof, over it to the tail, down and up there, then all
    // the way back. It takes four times brushMoveSeconds, two passes and the pause.
    co_await Move(topBrushHolder, _holderHome, bottom, half);
    co_await Move(topBrushHolder, bottom, top, half);
    co_await Move(gantry, front, back, gantryPassSeconds);
    co_await Move(topBrushHolder, top, bottom, brushMoveSeconds);
    co_await Seconds(brushPauseSeconds);
    co_await Move(topBrushHolder, bottom, top, brushMoveSeconds);
    co_await Move(gantry, back, front, gantryPassSeconds);
    co_await Move(topBrushHolder, top, bottom, half);
    co_await Move(topBrushHolder, bottom, _holderHome, half);
    gantry->SetLocalPosition(_gantryHome);
    SetWorking(false);
}

void WashRigAnimator::End() {
    // Without a wash under way the homes may never have been read, so nothing is moved then.
    if (_isPlaying) {
        StopAllRoutines();
        gantry->SetLocalPosition(_gantryHome);
        topBrushHolder->SetLocalPosition(_holderHome);
        SetWorking(false);
    }
}

Routine WashRigAnimator::Move(Ref<SceneObject> what, Vector3 from, Vector3 to, float seconds) {
    // Eased at both ends: after a quarter of the time about 0.16 of the way is done. With 0
    // seconds the loop is skipped and the object goes straight to its goal.
    for (float time = 0.0f; time < seconds; time += Time::GetDelta()) {
        what->SetLocalPosition(Lerp(from, to, SmoothStep(0.0f, 1.0f, time / seconds)));
        co_await NextFrame();
    }
    // The last frame seldom falls on the exact end, so the goal is set outright and the next move
    // starts without a jump.
    what->SetLocalPosition(to);
}

void WashRigAnimator::SetWorking(bool isWorking) {
    _isPlaying = isWorking;
    // The colliders are off during the wash, as the gantry passes over the space where the bus
    // stands.
    SetCollidersEnabled(!isWorking);
    for (const Ref<Particles>& spray : sprays) {
        isWorking ? spray->Play() : spray->Stop();
    }
    if (washAudio) {
        isWorking ? washAudio->Play() : washAudio->Stop();
    }
}

void WashRigAnimator::SetCollidersEnabled(bool areEnabled) {
    for (const Ref<Collider>& collider : rigColliders) {
        collider->SetEnabled(areEnabled);
    }
}

void WashRigAnimator::EachFrame() {
    if (!_isPlaying) {
        return;
    }
    const float angle = brushDegreesPerSecond * Time::GetDelta();
    // Multiplied on the right, so each brush turns about its own axis however it is mounted.
    const auto turn = [](SceneObject& brush, Quaternion by) { brush.SetLocalRotation(brush.GetLocalRotation() * by); };
    turn(*topBrush, Quaternion::Euler(angle, 0, 0));
    turn(*leftSideBrush, Quaternion::Euler(0, 0, angle));
    // Opposite to the left one, so the two side brushes mirror each other.
    turn(*rightSideBrush, Quaternion::Euler(0, 0, -angle));
}

void WashRigAnimator::SetMarkerVisible(bool isVisible) {
    for (const Ref<SceneObject>& visual : markerVisuals) {
        visual->SetActive(isVisible);
    }
}

} // namespace facilities
