/*
 * Fills a tile with props in two steps that are joined by a number. AddHolders marks the spots of
 * a tile plan, and each holder carries the hash of a prop's resource path. Initialize enters the
 * area's props under the same hashes, sorts the holders by distance and lets LoadProps look up and
 * place a model for each. Colliders come last, from the boxes that the placer has gathered by
 * then.
 */
#include "game/older/roads/PropsModifier.h"

#include "engine/core/StableHash.h"
#include "game/world/tiles/dressing/DressingModels.h"

using engine::Ref;
using engine::SceneObject;
using world::PropsHolder;
using world::PropsSO;

namespace older {

COMPONENT_CODE(PropsModifier)

static int GetKind(const PropsSO& prop) { return static_cast<int>(engine::StableHash(prop.resourcePath)); }

void PropsModifier::AddHolders(SceneObject& parent, const world::TilePlan& plan) {
    const std::vector<PropsSO>& kinds = world::GOModifierInputGenerator::GetDefault(plan.description.type).props;
    // Seeded by the plan, so the same tile gets the same kinds at the same spots each time.
    engine::Random random(plan.description.seed);
    int id = 0;
    for (const world::PropSpot& spot : plan.props) {
        SceneObject& place = parent.AddChild("Prop");
        place.SetLocalPose(spot.position, spot.rotation);
        auto& holder = place.AddComponent<PropsHolder>();
        holder._itemType = GetKind(world::ChooseByPercentage(kinds, random.Value()));
        holder._holderId = id++;
    }
}

engine::Routine PropsModifier::Initialize(MapModifierInput input) {
    for (const PropsSO& prop : input.data->props) {
        _propsDict[GetKind(prop)] = prop;
    }
    const Ref<SceneObject> layer = &AddLayer(GetObject(), "Props");
    _placer = std::make_unique<world::TilePlacer>(*layer, engine::StableHash(input.generatedTerrainID));
    std::vector<Ref<PropsHolder>> holders = GetComponent<world::MapItemHolderReference>()->GetPropsHolders();
    SortByDistance(holders, GetObject(), input);
    co_await LoadProps(std::move(holders));
    co_await AddColliders(layer, _placer->TakeBoxes());
}

engine::Routine PropsModifier::LoadProps(std::vector<Ref<PropsHolder>> holders) {
    constexpr int each = 10;
    int placed = 0;
    for (const Ref<PropsHolder>& holder : holders) {
        const auto prop = holder ? _propsDict.find(holder->_itemType) : _propsDict.end();
        // Passes over holders that are gone, that ask for a kind the area lacks, or that are
        // filled already. The last makes it possible to call this again with the same holders.
        if (prop == _propsDict.end() || holder->_isObjectSpawned) {
            continue;
        }
        const SceneObject& place = holder->GetObject();
        const auto& models = world::DressingModels::Get().Find(prop->second.resourcePath);
        _placer->Put(_placer->Pick(models), place.GetLocalPosition(), place.GetLocalRotation());
        holder->_isObjectSpawned = true;
        // Counts placed props only: the wait comes after the 10th, the 20th and so on, however
        // many holders were passed over between them.
        if (++placed % each == 0) {
            co_await engine::NextFrame();
        }
    }
}

} // namespace older
