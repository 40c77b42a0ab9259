#include "game/people/voices/ReactionPack.h"

#include <algorithm>

namespace people {

using engine::Random;

DATA_ASSET_CODE(ReactionPack)

template <class T>
static T GetOneOf(const std::vector<T>& list, Random& random) {
    return list.empty() ? T{} : list[static_cast<std::size_t>(random.Range(0, static_cast<int>(list.size())))];
}

const DialogueLine* ReactionPack::GetRandomReaction(const DialogueLines& lines, Random& random) {
    return lines.empty() ? nullptr : &lines[static_cast<std::size_t>(random.Range(0, static_cast<int>(lines.size())))];
}

const Conversation* ReactionPack::GetRandomHighwayConversation(Random& random) {
    std::vector<const Conversation*> fresh;
    for (const Conversation& each : highwayConversations) {
        if (each.category == ConversationCategory::NormalRandom && !_playedConvos.contains(each.conversationID)) {
            fresh.push_back(&each);
        }
    }
    const Conversation* const chosen = GetOneOf(fresh, random);
    if (chosen) {
        _playedConvos.insert(chosen->conversationID);
    }
    return chosen;
}

const Conversation* ReactionPack::GetRandomRestStopConversation(Random& random) {
    if (_restStopOrder.empty()) {
        std::ranges::transform(reststopConversations, std::back_inserter(_restStopOrder),
                               [](const Conversation& each) { return &each; });
        random.Shuffle(_restStopOrder);
    }
    if (_restStopOrder.empty()) {
        return nullptr;
    }
    std::ranges::rotate(_restStopOrder, _restStopOrder.begin() + 1);
    return _restStopOrder.back();
}

const Conversation* ReactionPack::GetScenarioConversation(std::string_view scenario) {
    const auto found = std::ranges::find_if(highwayConversations, [&](const Conversation& each) {
        return each.category == ConversationCategory::ScenarioBased && each.scenarioTriggerID == scenario;
    });
    if (found == highwayConversations.end() ||
        (!_playedScenarios.insert(found->conversationID).second && !found->canRepeat)) {
        return nullptr;
    }
    return &*found;
}

const DialogueLine* ReactionPack::GetFillerWord(PassengerGender gender, Random& random) const {
    std::vector<const DialogueLine*> own;
    for (const DialogueLine& each : fillerReactions) {
        if (each.gender == gender) {
            own.push_back(&each);
        }
    }
    if (own.empty() && !fillerReactions.empty()) {
        return &fillerReactions.front();
    }
    return GetOneOf(own, random);
}

} // namespace people
