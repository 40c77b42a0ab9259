#pragma once
// ReactionPack: all that the passengers of a bus can say, in content/People/Passengers.

#include "engine/core/Random.h"
#include "game/people/voices/DialogueLine.h"

#include <set>

namespace people {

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
    DialogueLines cabinTooHotReactions;
    DialogueLines cabinTooColdReactions;
    DialogueLines perfectTemperatureReactions;
    DialogueLines hungryReactions;
    DialogueLines needStopReactions;
    DialogueLines fillerReactions; // lead back to what was talked about
    std::vector<Conversation> highwayConversations;
    FIELDS(accidentReactions, suddenBrakingReactions, overspeedReactions, wrongIndicatorReactions,
           missedIndicatorReactions, smoothRideReactions, cabinTooHotReactions, cabinTooColdReactions,
           perfectTemperatureReactions, hungryReactions, needStopReactions, fillerReactions, highwayConversations)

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
