#pragma once
// FireworkPointSet: places high above a town where fireworks may burst.

#include "engine/scene/Component.h"

#include <vector>

namespace weatherfx {

class FireworkPointSet : public engine::Component {
    COMPONENT(FireworkPointSet, Component)

public:
    static const std::vector<engine::Ref<FireworkPointSet>>& GetActive() { return _active; }

    // Scatters them over the area around the object, the same way for the same seed.
    void Scatter(int count, engine::Vector2 areaSize, engine::Vector2 heightRange, std::uint32_t seed);
    std::vector<engine::Vector3> GetPoints() const; // in the world

    FIELDS(_points)

private:
    void WhenEnabled();
    void WhenDisabled();

    std::vector<engine::Vector3> _points; // in the object's own space
    static inline std::vector<engine::Ref<FireworkPointSet>> _active;
};

} // namespace weatherfx
