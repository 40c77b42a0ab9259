#pragma once
// ReactionPack: all that the passengers of a bus can say, in content/People/Passengers.

#include "engine/core/Random.h"
#include "game/people/voices/DialogueLine.h"

#include <map>
#include <set>

namespace people {

GAME_ENUM(ConversationCategory, int, NormalRandom, ScenarioBased)

struct Conversation {
    std::string conversationID;
    DialogueLines lines; // in the order in which they are said
    ConversationCategory category = ConversationCategory::NormalRandom;
    std::string scenarioTriggerID = {}; // the place that it is about
    bool canRepeat = false;
    RECORD(Conversation, conversationID, lines, category, scenarioTriggerID, canRepeat)
};

// Gives one after the other, in an order of chance: all others come before one comes again.
template <class T>
class Shuffled {
public:
    const T* Draw(const std::vector<T>& all, engine::Random& random); // null when there is none

private:
    std::vector<std::size_t> _order; // the next one first
};

class ReactionPack : public engine::DataAsset {
    DATA_ASSET(ReactionPack, DataAsset)

public:
    DialogueLines accidentReactions;
    DialogueLines suddenBrakingReactions;
    DialogueLines overspeedReactions;
    DialogueLines offRoadReactions;
    DialogueLines wrongIndicatorReactions;
    DialogueLines missedIndicatorReactions;
    DialogueLines smoothRideReactions;
    DialogueLines cabinTooHotReactions;
    DialogueLines cabinTooColdReactions;
    DialogueLines perfectTemperatureReactions;
    DialogueLines hungryReactions;
    DialogueLines needStopReactions;
    DialogueLines fillerReactions;                  // lead back to what was talked about
    std::vector<Conversation> highwayConversations; // and those about places
    std::vector<Conversation> reststopConversations;
    FIELDS(accidentReactions, suddenBrakingReactions, overspeedReactions, offRoadReactions, wrongIndicatorReactions,
           missedIndicatorReactions, smoothRideReactions, cabinTooHotReactions, cabinTooColdReactions,
           perfectTemperatureReactions, hungryReactions, needStopReactions, fillerReactions, highwayConversations,
           reststopConversations)

    // Null when there is none. All others of these come before one comes again.
    const DialogueLine* GetRandomReaction(const DialogueLines& lines, engine::Random& random);
    // Each comes once, for as long as the game runs.
    const Conversation* GetRandomHighwayConversation(engine::Random& random);
    // In such an order, too.
    const Conversation* GetRandomRestStopConversation(engine::Random& random);
    // None when it has been told and isn't worth a second time.
    const Conversation* GetScenarioConversation(std::string_view scenario);
    int GetNumberOfConvosPlayed() const { return static_cast<int>(_playedConvos.size()); }
    // Of that speaker, else of anybody.
    const DialogueLine* GetFillerWord(PassengerGender gender, engine::Random& random) const;

private:
    std::set<std::string> _playedConvos;
    std::set<std::string> _playedScenarios;
    std::map<const DialogueLines*, Shuffled<DialogueLine>> _reactions;
    Shuffled<Conversation> _restStopConversations;
};

} // namespace people
