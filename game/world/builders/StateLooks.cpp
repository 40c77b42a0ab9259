#include "game/world/builders/StateLooks.h"

#include "engine/assets/Resources.h"
#include "engine/core/Log.h"
#include "engine/render/ShaderValues.h"
#include "game/world/builders/Surfaces.h"

#include <algorithm>
#include <cmath>
#include <set>
#include <stdexcept>

namespace world {

using engine::Color;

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

static Color Approach(Color from, Color to, float share) {
    constexpr float nobodySees = 0.004f;
    const float missing = std::max({std::fabs(to.r - from.r), std::fabs(to.g - from.g), std::fabs(to.b - from.b)});
    return missing < nobodySees ? to : Lerp(from, to, share);
}

void ShowStateLook(StateID state, float share) {
    static StateLook shown; // the default one, as long as nothing was said
    const StateLooks& looks = StateLooks::Get();
    const std::size_t index = looks.Find(state);
    const StateLook& look = looks.states[index];
    if (shown.state == look.state && shown.soil == look.soil && shown.turf == look.turf && shown.crops == look.crops) {
        return; // shaders need not be told again
    }
    shown.state = look.state;
    shown.soil = Approach(shown.soil, look.soil, share);
    shown.turf = Approach(shown.turf, look.turf, share);
    shown.crops = Approach(shown.crops, look.crops, share);
    engine::ShaderValues& values = engine::ShaderGlobals::Get();
    values.SetColor("_SoilTint", shown.soil);
    values.SetColor("_TurfTint", shown.turf);
    values.SetColor("_CropTint", shown.crops);
    values.SetFloat("_SignShift", static_cast<float>(GetSignShift(index)));
}

} // namespace world
