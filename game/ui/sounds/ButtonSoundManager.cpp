/*
 * Routes a button's click to the one manager, which finds the first entry of that sound type and
 * plays the entry's own audio source. The static Play only forwards to the instance that
 * WhenCreated stored and kept across scene loads.
 */
#include "game/ui/sounds/ButtonSoundManager.h"

#include "engine/scene/Scene.h"
#include "game/foundation/logging/GameDebug.h"

#include <algorithm>
#include <string>

using namespace engine;
using foundation::GameDebug;

namespace ui {

COMPONENT_CODE(ButtonSoundManager)
COMPONENT_CODE(ButtonOnClickSound)

void ButtonSoundManager::WhenCreated() {
    // A later manager destroys its own object and leaves the first in place.
    if (_instance) {
        GetObject().Destroy();
        return;
    }
    _instance = this;
    Scenes::KeepAcrossLoads(GetObject());
}

void ButtonSoundManager::Play(ButtonSoundType soundType) {
    if (!_instance) {
        GameDebug::LogError("[ButtonSoundManager/Play]: Button sound manager not found!");
        return;
    }
    _instance->PlaySound(soundType);
}

void ButtonSoundManager::PlaySound(ButtonSoundType soundType) {
    const auto found = std::ranges::find(_buttonSoundDatas, soundType, &ButtonSoundData::soundType);
    if (found == _buttonSoundDatas.end()) {
        GameDebug::LogError("Coudln't play sound for " + std::string(ToText(soundType)));
        return;
    }
    AudioSource& source = *found->audioSource;
    if (source.clip) {
        source.PlayOneShot(source.clip);
    } else {
        source.Play();
    }
}

void ButtonOnClickSound::OnClick() {
    // Asked first, because Play logs an error when there is no manager.
    if (ButtonSoundManager::GetInstance()) {
        ButtonSoundManager::Play(soundType);
    }
}

} // namespace ui
