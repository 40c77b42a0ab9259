#pragma once
// ReactionPack: all that the passengers of a bus can say, in content/People/Passengers.

#include "engine/assets/DataAsset.h"
#include "engine/audio/AudioClip.h"
#include "engine/core/Enum.h"
#include "engine/core/Random.h"

#include <set>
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

struct Conversation {
    std::string conversationID;
    DialogueLines lines; // in the order in which they are said
    RECORD(Conversation, conversationID, lines)
};

class ReactionPack : public engine::DataAsset {
    DATA_ASSET(ReactionPack, DataAsset)

public:
    DialogueLines accidentReactions;
    DialogueLines suddenBrakingReactions;
    DialogueLines overspeedReactions;
    DialogueLines wrongIndicatorReactions;
    DialogueLines missedIndicatorReactions;
    DialogueLines smoothRideReactions;
    DialogueLines fillerReactions; // lead back to what was talked about
    std::vector<Conversation> highwayConversations;
    FIELDS(accidentReactions, suddenBrakingReactions, overspeedReactions, wrongIndicatorReactions,
           missedIndicatorReactions, smoothRideReactions, fillerReactions, highwayConversations)

    // Null when there is none.
    static const DialogueLine* GetRandomReaction(const DialogueLines& lines, engine::Random& random);
    // Each comes once, for as long as the game runs.
    const Conversation* GetRandomHighwayConversation(engine::Random& random);
    int GetNumberOfConvosPlayed() const { return static_cast<int>(_playedConvos.size()); }
    // Of that speaker, else of anybody.
    const DialogueLine* GetFillerWord(PassengerGender gender, engine::Random& random) const;

private:
    std::set<std::string> _playedConvos;
};

} // namespace people
