#include "game/people/boarding/SittingRow.h"

#include "engine/core/Random.h"

#include <algorithm>
#include <cmath>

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

const SeatPoint* SittingRow::FindNeighbour(const SeatPoint& seat) const {
    const SeatPoint* nearest = nullptr;
    float reach = engine::infinity;
    for (const SeatPoint& other : _seatPoints) {
        const float distance = std::fabs(other.point->GetLocalPosition().x - seat.point->GetLocalPosition().x);
        if (&other != &seat && !other.IsAvailable && distance < reach) {
            nearest = &other;
            reach = distance;
        }
    }
    return nearest;
}

void LuggageContainer::WhenStarted() {
    engine::Random::Shared().Shuffle(_luggages);
    for (const engine::Ref<engine::SceneObject>& piece : _luggages) {
        piece->SetActive(false);
    }
}

engine::Ref<engine::SceneObject> LuggageContainer::FindPiece(const engine::SceneObject& bag, engine::Vector3 place,
                                                             bool isIn) {
    constexpr float otherLook = 1.5f, otherOwner = 4.0f; // metres that he goes for his own
    const engine::Ref<const engine::SceneObject> his = &bag;
    std::erase_if(_bags, [&](const auto& given) { return !given.second || given.second == his; });
    engine::Ref<engine::SceneObject> found;
    float least = engine::infinity;
    for (const engine::Ref<engine::SceneObject>& piece : _luggages) {
        const float worth = Distance(piece->GetPosition(), place) +
                            (piece->GetName() == bag.GetName() ? 0.0f : otherLook) +
                            (_bags.contains(piece.GetId()) ? otherOwner : 0.0f);
        if (piece->IsActiveSelf() == isIn && worth < least) {
            least = worth;
            found = piece;
        }
    }
    if (found) {
        _bags[found.GetId()] = his;
    }
    return found;
}

bool LuggageContainer::HasRoom() const {
    return std::ranges::any_of(_luggages, [](const auto& piece) { return !piece->IsActiveSelf(); });
}

void LuggageContainer::EnableLuggaage() {
    if (!HasRoom()) {
        return;
    }
    while (_luggages[_lunnageIndex]->IsActiveSelf()) {
        _lunnageIndex = (_lunnageIndex + 1) % _luggages.size();
    }
    _luggages[_lunnageIndex]->SetActive(true);
}

} // namespace people
