/*
 * Moves wiper arms to and fro with tweens, and lets a bus switch all of its arms together.
 * SwitchOn only sets a flag on each arm; the arm's own EachFrame sees it and begins the next
 * stroke when the last one is over. isWiperUp changes at the end of a stroke and so decides the
 * direction of the next.
 */
#include "game/vehicle/wipers/WiperRotation.h"

#include "game/vehicle/PlayerVehicleManager.h"

#include <algorithm>

using namespace engine;

namespace vehicle {

COMPONENT_CODE(WiperRotation)
COMPONENT_CODE(WiperReference)

void WiperRotation::EachFrame() {
    if (!Wiper) {
        return;
    }
    // Nothing here clears _stroke: the next stroke waits until the Ref itself reads as empty.
    if (isWiperOn && !_stroke) {
        _isPlaying = true;
        PlayWiperAudio(isWiperUp ? _wiperDownAudioClip : _wiperUpAudioClip);
        TurnTo(!isWiperUp);
    } else if (!isWiperOn && _isPlaying) {
        _isPlaying = false;
        PlayWiperAudio({});
        TurnTo(false);
    }
}

void WiperRotation::TurnTo(bool isUp) {
    // Two tweens at once would pull the same arm to different ends.
    if (_stroke) {
        _stroke->Kill();
    }
    _stroke = &LocalRotateTo(*Wiper, Quaternion::Euler(isUp ? WiperUp : WiperDown), WiperSpeed);
    _stroke->OnCompleted.Add(this, [this, isUp] { isWiperUp = isUp; });
}

void WiperRotation::PlayWiperAudio(Ref<AudioClip> clip) {
    if (const Ref<AudioSource> source = GetComponent<AudioSource>()) {
        source->Stop();
        source->clip = clip;
        // An empty clip just silences the source, as when switching off.
        if (clip) {
            source->Play();
        }
    }
}

bool WiperReference::IsOn() const {
    return std::ranges::any_of(_wiperAnimations, [](const auto& wiper) { return wiper && wiper->isWiperOn; });
}

void WiperReference::SwitchOn(bool isOn) {
    for (const Ref<WiperRotation>& wiper : _wiperAnimations) {
        if (wiper) {
            wiper->isWiperOn = isOn;
        }
    }
}

// Call it while the arms rest, since their present rotation becomes WiperDown: a rest at 30
// degrees gives an upper end at 120. An arm that the model lacks is left out. The clips come
// through WiperRotation::Initialize; until then the arms move without sound.
WiperReference& WiperReference::Add(SceneObject& bus) {
    constexpr float sweep = 90.0f, stroke = 0.62f; // degrees, and seconds
    auto& reference = AddBusPart<WiperReference>(bus, busHolder::dataContainers, "Wiper Reference");
    for (const char* name : {"Body/Wiper Right", "Body/Wiper Left"}) {
        SceneObject* arm = bus.FindChild(name);
        if (!arm) {
            continue;
        }
        auto& wiper = arm->AddComponent<WiperRotation>();
        wiper.Wiper = arm;
        wiper.WiperDown = arm->GetLocalEulerAngles();
        wiper.WiperUp = wiper.WiperDown + Vector3{0, 0, sweep};
        wiper.WiperSpeed = stroke;
        auto& sound = arm->AddComponent<AudioSource>();
        sound.spatialBlend = 1.0f;
        sound.volume = 0.35f;
        sound.group = "Master/Vehicle/Other"; // before the pane, which muffles it
        reference._wiperAnimations.emplace_back(&wiper);
    }
    return reference;
}

} // namespace vehicle
