#pragma once
// TilePlacer: stands models on a tile and gathers their colliders, for what dresses it.

#include "engine/core/Event.h"
#include "engine/core/Random.h"
#include "engine/physics/StaticShapes.h"
#include "game/world/builders/ModelAsset.h"

#include <cstdint>
#include <string_view>
#include <vector>

namespace world {

class TilePlacer {
public:
    // What is placed lies in the frame of `parent`. The same seed gives the same choices.
    TilePlacer(engine::SceneObject& parent, std::uint64_t seed) : random(seed), _parent(&parent) {}

    // After each thing that is placed, so that others find what they look for.
    static inline engine::Event<engine::SceneObject&> OnPlaced;

    engine::Random random;

    engine::SceneObject& GetParent() const { return *_parent; }
    // Where the next things go.
    void SetParent(engine::SceneObject& parent) { _parent = &parent; }

    template <class T>
    const T& Pick(const std::vector<T>& from) {
        return from[static_cast<std::size_t>(random.Range(0, static_cast<int>(from.size())))];
    }

    engine::SceneObject& Put(const ModelAsset& model, engine::Vector3 position, engine::Quaternion rotation,
                             float scale = 1, engine::Color tint = engine::Color::White());
    // The same for what keeps the rain off.
    void PutRoof(const ModelAsset& model, engine::Vector3 position, engine::Quaternion rotation,
                 engine::Color tint = engine::Color::White());
    void AddBox(engine::Vector3 position, engine::Quaternion rotation, const ColliderBox& box, float scale = 1);
    std::vector<engine::StaticBox> TakeBoxes() { return std::move(_boxes); }

private:
    engine::Ref<engine::SceneObject> _parent;
    std::vector<engine::StaticBox> _boxes;
};

} // namespace world
