#pragma once
// SceneAssetModifier: dresses a tile with houses, trees and props. Its spots are those of the tile's plan; what stands
// there depends on the part of the country, and is the same each time that the tile comes.
//
//   const Pieces pieces = co_await modifier.Dress(input, seed);   // as long as the tile sleeps, spread over frames
//   co_await Wake(pieces);
//
// A tile that wakes without this is dressed with the default content.

#include "engine/scene/Pieces.h"
#include "game/world/content/GOModifierInputGenerator.h"

#include <cstdint>
#include <memory>

namespace world {

class SceneAssetModifier : public engine::Component {
    COMPONENT(SceneAssetModifier, Component)

public:
    // Keeps the tile bare until Dress is called.
    void Expect() { _isExpected = true; }

    // What it gives sleeps.
    engine::Task<engine::Pieces> Dress(std::shared_ptr<const GOModifierInputData> input, std::uint64_t seed);

private:
    void WhenCreated();

    bool _isExpected = false;
};

} // namespace world
