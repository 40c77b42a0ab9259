#pragma once
// MobileRainDropRenderer: draws the drops of a pane into a texture: how their surface leans, and how much they cover.

#include "engine/render/Material.h"
#include "game/weatherfx/glass/MobileRainSimulation.h"

#include <memory>

namespace weatherfx {

class MobileRainDropRenderer {
public:
    MobileRainDropRenderer();

    void Render(const MobileRainSimulation& simulation, const MobileRainSimulation::Settings& settings,
                float shapeRandomness, const std::shared_ptr<engine::Texture>& target);

    // One texel a drop: its place, radius and cell.
    static std::vector<engine::Vector4> PackDrops(const MobileRainSimulation& simulation);
    int GetCapacity() const { return _capacity; } // texels

private:
    void EnsureCapacity(int required);

    std::shared_ptr<engine::Material> _material;
    std::shared_ptr<engine::Texture> _dropTexture;
    int _capacity = 0;
};

} // namespace weatherfx
