#include "game/world/builders/StateLooks.h"

#include "engine/assets/Resources.h"
#include "engine/core/Log.h"
#include "game/world/builders/Surfaces.h"

#include <algorithm>
#include <set>
#include <stdexcept>
#include <utility>

namespace world {

DATA_ASSET_CODE(StateLooks)

const StateLooks& StateLooks::Get() {
    static const engine::Ref<StateLooks> looks = engine::Resources::Load<StateLooks>("World/StateLooks");
    return *looks;
}

void StateLooks::WhenLoaded() {
    if (states.empty() || !states.front().states.empty()) {
        throw std::invalid_argument("states: the first entry is for all that have none, and names no state");
    }
    for (const StateLook& look : states) {
        const StateWords& words = look.words;
        for (const std::string* word : {&words.fuel, &words.food, &words.toilets, &words.repair, &words.wash,
                                        &words.depot, &words.keepDistance, &words.plate}) {
            if (word->empty()) {
                throw std::invalid_argument("states: \"" + look.busStand + "\" lacks some of its words");
            }
        }
        if (look.signs.size() != signBoards) {
            throw std::invalid_argument("states: \"" + look.busStand + "\" needs " + std::to_string(signBoards) +
                                        " signs");
        }
    }
    SplitByPlates();
}

// Boards and vehicles are painted by entry.
void StateLooks::SplitByPlates() {
    for (std::size_t i = 0, count = states.size(); i < count; ++i) {
        for (const StatePlate& own : std::exchange(states[i].plates, {})) {
            if (std::erase(states[i].states, own.state) == 0) {
                throw std::invalid_argument("states: the plate " + own.plate + " is of none that its entry names");
            }
            StateLook look = states[i];
            look.states = {own.state};
            look.words.plate = own.plate;
            states.push_back(std::move(look));
        }
    }
}

std::size_t StateLooks::Find(StateID state) const {
    if (state == StateID::Default) {
        return 0;
    }
    const auto look = std::ranges::find_if(
        states, [state](const StateLook& each) { return std::ranges::find(each.states, state) != each.states.end(); });
    if (look != states.end()) {
        return static_cast<std::size_t>(look - states.begin());
    }
    static std::set<StateID> missing;
    if (missing.insert(state).second) {
        engine::Log::Warning("StateLooks: " + std::string(engine::ToText(state)) +
                             " has no look; the default is shown");
    }
    return 0;
}

} // namespace world
