#pragma once
// DialogueLine: something that a passenger says.

#include "engine/assets/DataAsset.h"
#include "engine/audio/AudioClip.h"
#include "engine/core/Enum.h"

#include <string>
#include <vector>

namespace people {

GAME_ENUM(PassengerGender, int, None, OldMan, OldWoman, Man, Woman, TeenBoy, TeenGirl, ChildBoy, ChildGirl)

struct DialogueLine {
    PassengerGender gender = PassengerGender::None; // of the speaker
    std::string subtitleText;
    engine::Ref<engine::AudioClip> audioClip = {}; // none is silent, and only read
    float audioVolume = 0.5f;
    float delayAfterLine = 0.5f; // seconds of silence
    RECORD(DialogueLine, gender, subtitleText, audioClip, audioVolume, delayAfterLine)
};

using DialogueLines = std::vector<DialogueLine>;

} // namespace people
