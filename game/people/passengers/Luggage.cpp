/*
 * Keeps a travel bag aligned with the figure that carries it, and draws a random bag template that
 * suits a gender.
 */
#include "game/people/passengers/Luggage.h"

#include "engine/core/Random.h"
#include "game/people/crowd/GPUAnimator.h"

namespace people {

COMPONENT_CODE(Luggage)
DATA_ASSET_CODE(LuggagePoolData)

// It hangs straight down beside his leg, however his hand is turned.
void Luggage::EachLateFrame() {
    const engine::Ref<GPUAnimator> bearer = GetObject().GetComponentInParents<GPUAnimator>();
    if (_luggageType == LuggageType::HandTravelBag && bearer) {
        GetObject().SetRotation(bearer->GetObject().GetRotation());
    }
}

engine::Ref<Luggage> LuggagePoolData::GetLuggage(Gender gender) const {
    // The fitting ones are gathered first, so that the draw is among them alone. Empty entries of
    // the pool are passed over.
    std::vector<engine::Ref<Luggage>> fitting;
    for (const engine::Ref<Luggage>& luggage : luggages) {
        if (luggage && HasState(luggage->_allowedGender, gender)) {
            fitting.push_back(luggage);
        }
    }
    // Without this there would be no valid index to draw.
    if (fitting.empty()) {
        return nullptr;
    }
    return fitting[static_cast<std::size_t>(engine::Random::Shared().Range(0, static_cast<int>(fitting.size())))];
}

} // namespace people
