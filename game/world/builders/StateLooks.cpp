#include "game/world/builders/StateLooks.h"

#include "engine/assets/Resources.h"
#include "engine/core/Log.h"
#include "engine/render/ShaderValues.h"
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
    if (states.empty() || states.front().state != StateID::Default) {
        throw std::invalid_argument("states: the first one must be Default");
    }
    for (const StateLook& look : states) {
        if (look.signs.size() != signBoards) {
            throw std::invalid_argument("states: " + std::string(engine::ToText(look.state)) + " needs " +
                                        std::to_string(signBoards) + " signs");
        }
    }
}

std::size_t StateLooks::Find(StateID state) const {
    const auto look = std::ranges::find(states, state, &StateLook::state);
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

void ShowStateSigns(StateID state) {
    static StateID shown = StateID::Default;
    if (std::exchange(shown, state) != state) {
        const std::size_t look = StateLooks::Get().Find(state);
        engine::ShaderGlobals::Get().SetFloat("_SignShift", static_cast<float>(GetSignShift(look)));
    }
}

} // namespace world
