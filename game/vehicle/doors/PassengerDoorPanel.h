/*
 * Describes a single door leaf by its target, its two poses and the timing of each direction. Its
 * owner calls Initialize once, then Open or Close as often as it likes, since a new order replaces
 * the one still running.
 */
#pragma once
// PassengerDoorPanel: one leaf of a door, and how it moves between its two poses.

#include "engine/animation/Tween.h"
#include "engine/scene/Component.h"

namespace vehicle {

GAME_ENUM(DoorMotionType, int, Move, Rotate, MoveAndRotate)

struct PassengerDoorPanel {
    engine::Ref<engine::SceneObject> _target;
    // Chooses which half of a pose counts: Move leaves the rotations unused, Rotate the positions.
    DoorMotionType _motionType = DoorMotionType::MoveAndRotate;

    // Local poses; rotations in degrees.
    engine::Vector3 _closedLocalPosition;
    engine::Vector3 _closedLocalRotation;
    engine::Vector3 _openLocalPosition;
    engine::Vector3 _openLocalRotation;

    float _openDuration = 0.5f; // seconds
    float _closeDuration = 0.5f;
    // Delays, durations and eases apply to tweened moves only; an instant order skips them.
    float _openDelay = 0.0f;
    float _closeDelay = 0.0f;
    engine::Ease _openEase = engine::Ease::OutQuad;
    engine::Ease _closeEase = engine::Ease::OutQuad;

    RECORD(PassengerDoorPanel, _target, _motionType, _closedLocalPosition, _closedLocalRotation, _openLocalPosition,
           _openLocalRotation, _openDuration, _closeDuration, _openDelay, _closeDelay, _openEase, _closeEase)

    void Initialize(const engine::Component& owner); // whom the log names
    void Open(bool instant);
    void Close(bool instant);
    void KillTween();

private:
    // All that differs between opening and closing, so that Go needs no case for either.
    struct Way {
        engine::Vector3 position;
        engine::Vector3 rotation;
        float duration;
        float delay;
        engine::Ease ease;
    };

    void Go(const Way& way, bool instant);
    engine::Tween& BuildTween(const Way& way);

    // Stays false without a target, which turns Open and Close into no-ops.
    bool _initialized = false;
};

} // namespace vehicle
