/*
 * Plays sounds by type through one shared source, using the list that is filled while the game
 * runs. The static methods reach the single instance that WhenCreated stored and kept across scene
 * loads.
 */
#include "game/ui/sounds/SoundManager.h"

#include "engine/scene/Scene.h"
#include "game/foundation/logging/GameDebug.h"

#include <algorithm>

using namespace engine;

namespace ui {

COMPONENT_CODE(SoundManager)

void SoundManager::WhenCreated() {
    if (_instance) {
        GetObject().Destroy();
        return;
    }
    _instance = this;
    audioSource = GetComponent<AudioSource>();
    Scenes::KeepAcrossLoads(GetObject());
}

void SoundManager::Play(SoundType soundType, bool check) {
    // Lets a caller pass its condition along; false plays nothing.
    if (!check) {
        return;
    }
    if (!_instance) {
        foundation::GameDebug::LogWarning("[SoundManager/Play]: Sound Manager is not found");
        return;
    }
    _instance->PlayAudio(soundType);
}

void SoundManager::PlayAudio(SoundType soundType) {
    const auto found = std::ranges::find(soundDatas, soundType, &SoundData::soundType);
    // A sound that is not in the list yet, or has no clip, is skipped silently.
    if (found != soundDatas.end() && found->audioClip) {
        audioSource->PlayOneShot(found->audioClip);
    }
}

float SoundManager::GetLength(SoundType soundType) {
    if (!_instance) {
        return 0.0f;
    }
    for (const SoundData& data : _instance->soundDatas) {
        if (data.soundType == soundType && data.audioClip) {
            return data.audioClip->GetLength();
        }
    }
    // Without a manager or a clip the length is 0, so callers need no check of their own.
    return 0.0f;
}

void SoundManager::Stop() {
    if (_instance) {
        _instance->audioSource->Stop();
    }
}

} // namespace ui
