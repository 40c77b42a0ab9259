#include "game/weatherfx/skylife/FireworkPointSet.h"

#include "engine/core/Random.h"
#include "engine/scene/SceneObject.h"

#include <algorithm>

using engine::Vector2;
using engine::Vector3;

namespace weatherfx {

COMPONENT_CODE(FireworkPointSet)

void FireworkPointSet::Scatter(int count, Vector2 areaSize, Vector2 heightRange, std::uint32_t seed) {
    engine::Random random(seed);
    _points.clear();
    for (int i = 0; i < count; ++i) {
        const float x = random.Range(-0.5f, 0.5f) * areaSize.x, z = random.Range(-0.5f, 0.5f) * areaSize.y;
        _points.push_back({x, random.Range(heightRange.x, heightRange.y), z});
    }
}

std::vector<Vector3> FireworkPointSet::GetPoints() const {
    std::vector<Vector3> points;
    std::ranges::transform(_points, std::back_inserter(points),
                           [this](Vector3 point) { return GetObject().TransformPoint(point); });
    return points;
}

void FireworkPointSet::WhenEnabled() { _active.emplace_back(this); }

void FireworkPointSet::WhenDisabled() {
    std::erase_if(_active, [this](const auto& set) { return !set || set.Get() == this; });
}

} // namespace weatherfx
