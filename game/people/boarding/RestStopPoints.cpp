#include "game/people/boarding/RestStopPoints.h"

#include "engine/core/Random.h"

namespace people {

COMPONENT_CODE(Restroom)
COMPONENT_CODE(FoodPoint)

FoodData FoodPoint::GetRandomFood() const {
    const int count = static_cast<int>(_foodDatas.size());
    return count == 0 ? FoodData{} : _foodDatas[static_cast<std::size_t>(engine::Random::Shared().Range(0, count))];
}

} // namespace people
