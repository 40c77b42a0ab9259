#include "game/world/dressing/TreeModifier.h"

#include "game/world/tiles/dressing/DressingModels.h"

namespace world {

using engine::Color;

static bool IsTree(PlantKind kind) {
    return kind == PlantKind::Garden || kind == PlantKind::Park || kind == PlantKind::Wild;
}

void TreeModifier::PlaceTree(const PlantSpot& spot) {
    const auto trees = _input.terrainTrees.find(spot.kind);
    if (trees == _input.terrainTrees.end()) {
        return;
    }
    engine::Random& random = _placer.random;
    const TreeSO& tree = ChooseByPercentage(trees->second, random.Value());
    const ModelAsset& model = _placer.Pick(DressingModels::Get().Find(tree.treePath));
    const Color tint =
        IsTree(spot.kind) ? Lerp(Color::White(), Color::FromHex(0xD8E0B8), random.Value()) : Color::White();
    const bool isOnMedian = spot.kind == PlantKind::Median;
    const float scale = random.Range(isOnMedian ? 0.75f : 0.85f, isOnMedian ? 1.0f : 1.15f);
    _placer.Put(model, spot.position, spot.rotation, scale, tint);
}

} // namespace world
