#include "game/people/street/StreetPlaces.h"

#include "engine/assets/Resources.h"
#include "game/people/street/PedPoiMarker.h"
#include "game/world/tiles/TileTemplates.h"

namespace people {

using engine::SceneObject;

namespace {

void Mark(SceneObject& thing, PedPoiType type, std::vector<PedPlace> places) {
    auto& marker = thing.AddComponent<PedPoiMarker>();
    marker.PoiType = type;
    marker.places = std::move(places);
}

// Half a circle before a counter; who stands at its ends looks at the others, too.
std::vector<PedPlace> StandBefore(float front) {
    return {{{-1.3f, 0, front + 0.2f}, 130},
            {{-0.45f, 0, front}, 175},
            {{0.5f, 0, front + 0.1f}, 190},
            {{1.35f, 0, front + 0.4f}, 235}};
}

// Every third house with shops has customers, and every third one sells tea and snacks.
void MarkShop(SceneObject& house, int number) {
    constexpr float front = 6.1f; // metres from the house's middle, before its step
    if (number % 3 == 0) {
        Mark(house, PedPoiType::Shop, StandBefore(front));
    } else if (number % 3 == 1) {
        Mark(house, number % 2 == 0 ? PedPoiType::DrinkSource : PedPoiType::FoodSource, StandBefore(front));
    }
}

void AddPlaces(SceneObject& root) {
    const SceneObject* things = root.GetComponent<world::PlannedTile>() ? root.FindChild("Things") : nullptr;
    if (!things) {
        return;
    }
    int shops = 0;
    for (SceneObject* thing : things->GetChildren()) {
        if (thing->GetName() == "Bench") {
            Mark(*thing, PedPoiType::Bench, {{{-0.33f, 0, 0.02f}, 0}, {{0.33f, 0, 0.02f}, 0}});
        } else if (thing->GetName() == "ShopHouse") {
            MarkShop(*thing, shops++);
        }
    }
}

} // namespace

void StreetPlaces::Register() {
    [[maybe_unused]] static const engine::Token listener = engine::Resources::OnTemplateBuilt.Add(&AddPlaces);
}

} // namespace people
