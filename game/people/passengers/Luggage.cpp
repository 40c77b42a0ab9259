#include "game/people/passengers/Luggage.h"

#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/maths/Flat.h"

#include <cmath>

namespace people {

COMPONENT_CODE(Luggage)
DATA_ASSET_CODE(LuggagePoolData)

// It hangs down from its handle, however the hand is turned, and follows it round without haste.
void Luggage::EachLateFrame() {
    constexpr float turnSpeed = 300.0f; // degrees a second
    const engine::Ref<engine::SceneObject> hand = GetObject().GetParent();
    if (_luggageType != LuggageType::HandTravelBag || !hand) {
        return;
    }
    const engine::Vector3 ahead = hand->GetForward();
    if (std::abs(ahead.y) < 0.95f) {
        const engine::Quaternion wanted = engine::Quaternion::LookRotation(Flat(ahead));
        _hanging = RotateTowards(_hanging.value_or(wanted), wanted, turnSpeed * engine::Time::GetDelta());
    }
    GetObject().SetRotation(_hanging.value_or(GetObject().GetRotation()));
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
