#include "game/world/dressing/TreeModifier.h"

#include "game/world/dressing/ThinnedGrass.h"
#include "game/world/tiles/dressing/DressingModels.h"

namespace world {

using engine::Color;

TreeModifier::TreeModifier(TilePlacer& placer, const GOModifierInputData& input) : _placer(placer), _input(input) {
    for (const auto& [kind, trees] : input.terrainTrees) {
        _leading[kind] = &ChooseByPercentage(trees, placer.random.Value());
    }
}

// People who plant a road, or a village's fields, mostly take one kind.
const TreeSO& TreeModifier::ChoosePlant(PlantKind kind) {
    const float share = kind == PlantKind::Avenue || kind == PlantKind::Median ? 0.85f
                        : kind == PlantKind::Field                             ? 0.6f
                                                                               : 0.0f;
    return _placer.random.Chance(share) ? *_leading.at(kind)
                                        : ChooseByPercentage(_input.terrainTrees.at(kind), _placer.random.Value());
}

// Some trees are paler than others, and grass is as green as the ground.
Color TreeModifier::ChooseTint(PlantKind kind) {
    switch (kind) {
    case PlantKind::Garden:
    case PlantKind::Park:
    case PlantKind::Wild:
    case PlantKind::Wood:
        return Lerp(Color::White(), Color::FromHex(0xD8E0B8), _placer.random.Value());
    case PlantKind::Grass:
        return _input.terrainTextures.turf;
    case PlantKind::Field:
        return _input.terrainTextures.crops;
    default:
        return Color::White();
    }
}

void TreeModifier::PlaceTree(const PlantSpot& spot) {
    const auto trees = _input.terrainTrees.find(spot.kind);
    engine::Random& random = _placer.random;
    const bool isBare = spot.kind == PlantKind::Grass && !random.Chance(0.4f + _input.terrainTextures.grass);
    if (trees == _input.terrainTrees.end() || isBare) {
        return;
    }
    const TreeSO& tree = ChoosePlant(spot.kind);
    const ModelAsset& model = _placer.Pick(DressingModels::Get().Find(tree.treePath));
    const bool isOnMedian = spot.kind == PlantKind::Median;
    const float scale =
        spot.kind == PlantKind::Field ? 1.0f : random.Range(isOnMedian ? 0.75f : 0.85f, isOnMedian ? 1.0f : 1.15f);
    const Color tint = ChooseTint(spot.kind);
    if (spot.kind != PlantKind::Grass) {
        _placer.Put(model, spot.position, spot.rotation, scale, tint);
    } else if (_detail.KeepsNext()) {
        engine::SceneObject& tuft = _placer.Put(model, spot.position, spot.rotation, scale, tint);
        auto& grass = _placer.GetParent().GetOrAddComponent<ThinnedGrass>();
        grass.density = _detail.GetDensity();
        grass.tufts.emplace_back(&tuft);
    }
}

} // namespace world
