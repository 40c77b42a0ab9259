#pragma once
// WiperRotation: an arm on the windscreen. Switched on it sweeps up and down, each stroke with its sound; switched off
// it turns back to where it rests.

#include "engine/animation/Tween.h"
#include "engine/audio/AudioSource.h"

namespace vehicle {

class WiperRotation : public engine::Component {
    COMPONENT(WiperRotation, Component)

public:
    engine::Ref<engine::SceneObject> Wiper; // without it nothing moves
    engine::Vector3 WiperUp;                // local rotations, in degrees
    engine::Vector3 WiperDown;
    float WiperSpeed = 1.0f; // seconds for a stroke
    bool isWiperUp = false;
    bool isWiperOn = false;
    FIELDS(Wiper, WiperUp, WiperDown, WiperSpeed, isWiperUp, isWiperOn)

    void Initialize(engine::Ref<engine::AudioClip> up, engine::Ref<engine::AudioClip> down) {
        _wiperUpAudioClip = up;
        _wiperDownAudioClip = down;
    }

private:
    void EachFrame();
    void TurnTo(bool isUp);
    void PlayWiperAudio(engine::Ref<engine::AudioClip> clip);

    engine::Ref<engine::AudioClip> _wiperUpAudioClip, _wiperDownAudioClip;
    engine::Ref<engine::Tween> _stroke;
    bool _isPlaying = false;
};

// All wipers of a bus.
class WiperReference : public engine::Component {
    COMPONENT(WiperReference, Component)

public:
    std::vector<engine::Ref<WiperRotation>> _wiperAnimations;
    FIELDS(_wiperAnimations)

    bool IsOn() const;
    void SwitchOn(bool isOn);

    // To a bus that is being made.
    static WiperReference& Add(engine::SceneObject& bus);
};

} // namespace vehicle
