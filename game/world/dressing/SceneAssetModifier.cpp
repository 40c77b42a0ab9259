#include "game/world/dressing/SceneAssetModifier.h"

#include "engine/physics/StaticTile.h"
#include "engine/scene/Background.h"
#include "game/foundation/Layers.h"
#include "game/world/dressing/BuildingModifier.h"
#include "game/world/dressing/LandmarkModifier.h"
#include "game/world/dressing/MeshModifier.h"
#include "game/world/dressing/PropsModifier.h"
#include "game/world/dressing/TreeModifier.h"
#include "game/world/dressing/TreeShade.h"
#include "game/world/dressing/WaysideModifier.h"
#include "game/world/tiles/TileTemplates.h"
#include "game/world/tiles/markers/TileMarkers.h"

namespace world {

using engine::Ref;
using engine::SceneObject;

COMPONENT_CODE(SceneAssetModifier)

namespace {

// Places all that dresses a tile, one thing after the other.
class Dressing {
public:
    Dressing(SceneObject& tile, const TilePlan& plan, const GOModifierInputData& input, std::uint64_t seed)
        : _plan(plan), _root(&tile.AddChild("Dressing")), _placer(*_root, seed), _buildings(_placer, input),
          _landmarks(_placer, input, plan), _trees(_placer, input), _waysides(_placer, input, plan),
          _props(_placer, input) {
        _root->SetLayer(static_cast<int>(foundation::Layer::Environment));
        _buildings.PlaceTemples(plan);
    }

    // What is placed sleeps, in groups that wake one after the other.
    bool isAsleep = false;
    engine::Pieces groups;

    // Whether the tile is still there.
    explicit operator bool() const { return static_cast<bool>(_root); }

    // False when all of it stands.
    bool PlaceNext() {
        return Place(
                   _plan.description.landmarks, _nextLandmark,
                   [this](const auto& landmark) { _landmarks.PlaceLandmark(landmark); }, 1) || // with all its people
               Place(_plan.forecourts, _nextYard, [this](const auto& yard) { _buildings.PlaceBuildings(yard); }) ||
               Place(_plan.slots, _nextSlot, [this](const auto& slot) { _buildings.PlaceBuilding(slot); }) ||
               Place(_plan.shelters, _nextShelter, [this](const auto& spot) { _waysides.PlaceShelter(spot); }) ||
               Place(_plan.waysides, _nextWayside, [this](const auto& spot) { _waysides.PlaceWayside(spot); }) ||
               Place(_plan.plants, _nextPlant, [this](const auto& spot) { _trees.PlaceTree(spot); }) ||
               Place(_plan.props, _nextProp, [this](const auto& spot) { _props.PlaceProps(spot); }) ||
               Place(_plan.parking, _nextParking, [this](const auto& spot) { _props.ParkVehicles(spot); }) ||
               Place(_plan.lorries, _nextLorry, [this](const auto& spot) { _props.ParkLorry(spot); }) ||
               Place(_plan.teaStalls, _nextStall, [this](const auto& spot) { _waysides.PlaceTeaStall(spot); });
    }

    std::vector<engine::StaticBox> TakeBoxes() { return _placer.TakeBoxes(); }

    void AddColliders(std::shared_ptr<const engine::StaticShapes> shapes) {
        _root->AddComponent<engine::StaticTile>().SetShapes(std::move(shapes));
    }

private:
    template <class Spot, class PlaceOne>
    bool Place(const std::vector<Spot>& spots, std::size_t& next, PlaceOne placeOne, int groupSize = 40) {
        if (next == spots.size()) {
            return false;
        }
        if (isAsleep && _room-- == 0) {
            _room = groupSize - 1;
            SceneObject& group = _root->AddChild("Group");
            group.SetActive(false);
            groups.emplace_back(&group);
            _placer.SetParent(group);
        }
        placeOne(spots[next++]);
        return true;
    }

    const TilePlan& _plan;
    Ref<SceneObject> _root;
    TilePlacer _placer;
    BuildingModifier _buildings;
    LandmarkModifier _landmarks;
    TreeModifier _trees;
    WaysideModifier _waysides;
    PropsModifier _props;
    std::size_t _nextLandmark = 0, _nextYard = 0, _nextSlot = 0, _nextShelter = 0, _nextWayside = 0, _nextPlant = 0,
                _nextProp = 0, _nextParking = 0, _nextLorry = 0, _nextStall = 0;
    int _room = 0; // for so many more things in this group
};

std::shared_ptr<const engine::StaticShapes> MakeShapes(const std::vector<engine::StaticBox>& boxes) {
    return std::make_shared<engine::StaticShapes>(boxes, nullptr);
}

engine::Task<engine::Pieces> DressLater(Ref<SceneObject> tile, std::shared_ptr<const TilePlan> plan,
                                        std::shared_ptr<const GOModifierInputData> input, std::uint64_t seed) {
    MeshModifier::ChangeMapItemMeshes(*tile, input->meshes);
    NameStarts(*tile, input->yards.busStand, input->yards.depot);
    if (!plan->roads.empty() && plan->IsOpenRoad()) { // two of a kind don't look alike
        plan = co_await engine::InBackground([plan, seed, growth = input->growth] {
            return std::make_shared<const TilePlan>(Refurnish(*plan, seed, growth));
        });
        if (!tile) {
            co_return engine::Pieces();
        }
        tile->GetComponent<PlannedTile>()->plan = plan;
    }
    ShowTreeShade(*plan, tile->GetPosition(), tile->GetRotation());
    Dressing dressing(*tile, *plan, *input, seed);
    dressing.isAsleep = true;
    while (dressing && dressing.PlaceNext()) {
        co_await engine::TimeLeft();
    }
    const auto shapes = co_await engine::InBackground([boxes = dressing.TakeBoxes()] { return MakeShapes(boxes); });
    if (dressing) {
        dressing.AddColliders(shapes);
    }
    co_return std::move(dressing.groups);
}

} // namespace

engine::Task<engine::Pieces> SceneAssetModifier::Dress(std::shared_ptr<const GOModifierInputData> input,
                                                       std::uint64_t seed) {
    return DressLater(&GetObject(), GetComponent<PlannedTile>()->plan, std::move(input), seed);
}

void SceneAssetModifier::WhenCreated() {
    if (_isExpected) {
        return;
    }
    const TilePlan& plan = *GetComponent<PlannedTile>()->plan;
    ShowTreeShade(plan, GetObject().GetPosition(), GetObject().GetRotation());
    Dressing dressing(GetObject(), plan, GOModifierInputGenerator::GetDefault(plan.description.type),
                      plan.description.seed);
    while (dressing.PlaceNext()) {
    }
    dressing.AddColliders(MakeShapes(dressing.TakeBoxes()));
}

} // namespace world
