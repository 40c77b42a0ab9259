#include "game/people/passengers/Luggage.h"

#include "engine/core/Random.h"

namespace people {

COMPONENT_CODE(Luggage)
DATA_ASSET_CODE(LuggagePoolData)

engine::Ref<Luggage> LuggagePoolData::GetLuggage(Gender gender) const {
    std::vector<engine::Ref<Luggage>> fitting;
    for (const engine::Ref<Luggage>& luggage : luggages) {
        if (luggage && HasState(luggage->_allowedGender, gender)) {
            fitting.push_back(luggage);
        }
    }
    if (fitting.empty()) {
        return nullptr;
    }
    return fitting[static_cast<std::size_t>(engine::Random::Shared().Range(0, static_cast<int>(fitting.size())))];
}

} // namespace people
