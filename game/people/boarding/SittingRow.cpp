#include "game/people/boarding/SittingRow.h"

#include "engine/core/Random.h"

#include <algorithm>

namespace people {

COMPONENT_CODE(SittingRow)
COMPONENT_CODE(LuggageContainer)

bool SittingRow::IsAvailable() const { return std::ranges::any_of(_seatPoints, &SeatPoint::IsAvailable); }

SeatPoint* SittingRow::TryGetSeatPoint() {
    const auto free = std::ranges::find_if(_seatPoints, &SeatPoint::IsAvailable);
    if (free == _seatPoints.end()) {
        return nullptr;
    }
    free->IsAvailable = false;
    return &*free;
}

void LuggageContainer::WhenStarted() {
    engine::Random::Shared().Shuffle(_luggages);
    for (const engine::Ref<engine::SceneObject>& piece : _luggages) {
        piece->SetActive(false);
    }
}

void LuggageContainer::EnableLuggaage() {
    if (!_luggages.empty()) {
        _luggages[_lunnageIndex]->SetActive(true);
        _lunnageIndex = (_lunnageIndex + 1) % _luggages.size();
    }
}

} // namespace people
