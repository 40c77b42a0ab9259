#include "game/people/passengers/Luggage.h"

#include "engine/core/Random.h"
#include "engine/maths/Flat.h"

#include <cmath>

namespace people {

COMPONENT_CODE(Luggage)
DATA_ASSET_CODE(LuggagePoolData)

// It hangs down from its handle, however the hand is turned.
void Luggage::EachLateFrame() {
    const engine::Ref<engine::SceneObject> hand = GetObject().GetParent();
    const engine::Vector3 ahead = hand ? hand->GetForward() : engine::Vector3{};
    if (_luggageType == LuggageType::HandTravelBag && std::abs(ahead.y) < 0.95f) {
        GetObject().SetRotation(engine::Quaternion::LookRotation(Flat(ahead)));
    }
}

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
