#include "game/people/boarding/RestStopPoints.h"

#include "engine/animation/Tween.h"
#include "engine/core/Random.h"

namespace people {

COMPONENT_CODE(Restroom)
COMPONENT_CODE(FoodPoint)

void Restroom::SetDoorOpen(bool isOpen) {
    constexpr float inwards = -88.0f; // degrees
    if (_door) {
        engine::LocalRotateTo(*_door, engine::Quaternion::Euler(0, isOpen ? inwards : 0.0f, 0), doorSeconds);
    }
}

FoodData FoodPoint::GetRandomFood() const {
    const int count = static_cast<int>(_foodDatas.size());
    return count == 0 ? FoodData{} : _foodDatas[static_cast<std::size_t>(engine::Random::Shared().Range(0, count))];
}

} // namespace people
