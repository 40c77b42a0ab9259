/*
 * Picks what passengers say next and keeps track of what was already drawn. Reactions and rest
 * stop conversations go round in shuffled orders, highway ones leave the pool by id, and a
 * scenario's is looked up by its trigger. That memory lives in the pack, so callers of one pack
 * share it. With nothing to offer, the result is null.
 */
#include "game/people/voices/ReactionPack.h"

#include <algorithm>
#include <numeric>

namespace people {

using engine::Random;

DATA_ASSET_CODE(ReactionPack)

template <class T>
static T GetOneOf(const std::vector<T>& list, Random& random) {
    return list.empty() ? T{} : list[static_cast<std::size_t>(random.Range(0, static_cast<int>(list.size())))];
}

template <class T>
const T* Shuffled<T>::Draw(const std::vector<T>& all, Random& random) {
    // Only a change in the number of entries makes a new order; otherwise the first shuffle is
    // kept and repeats round after round.
    if (_order.size() != all.size()) {
        _order.resize(all.size());
        std::iota(_order.begin(), _order.end(), 0);
        random.Shuffle(_order);
    }
    if (_order.empty()) {
        return nullptr;
    }
    // The front index moves to the back and is the one returned: {2, 0, 1} becomes {0, 1, 2} and
    // gives all[2]. It comes up again only after the others.
    std::ranges::rotate(_order, _order.begin() + 1);
    return &all[_order.back()];
}

const DialogueLine* ReactionPack::GetRandomReaction(const DialogueLines& lines, Random& random) {
    // Each list has its own order, found by the list's address, so callers must pass the pack's
    // own list and not a copy.
    return _reactions[&lines].Draw(lines, random);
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
    return _restStopConversations.Draw(reststopConversations, random);
}

const Conversation* ReactionPack::GetScenarioConversation(std::string_view scenario) {
    const auto found = std::ranges::find_if(highwayConversations, [&](const Conversation& each) {
        return each.category == ConversationCategory::ScenarioBased && each.scenarioTriggerID == scenario;
    });
    // The id is noted on the first telling, even of one that can repeat. The test for the end
    // comes first, as the second half reads through `found`.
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
