#include "game/people/street/StreetPlaces.h"

#include "game/people/street/PedPoiMarker.h"
#include "game/traffic/graph/FacilityPathInjector.h"
#include "game/world/dressing/TilePlacer.h"

#include <cmath>
#include <cstdlib>

namespace people {

using engine::SceneObject;

namespace {

void Mark(SceneObject& thing, PedPoiType type, std::vector<PedPlace> places) {
    const bool wasActive = thing.IsActiveSelf();
    thing.SetActive(false); // the marker makes itself known when all is set
    auto& marker = thing.AddComponent<PedPoiMarker>();
    marker.PoiType = type;
    marker.places = std::move(places);
    thing.SetActive(wasActive);
}

// Half a circle before a counter; people at its ends look at the others, too.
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
    } else { // with his back to the wall, or behind the house's corner
        Mark(house, number % 2 == 0 ? PedPoiType::Wall : PedPoiType::HidingSpot,
             {{{-3.0f, 0, front - 0.2f}, 10}, {{3.1f, 0, front - 0.2f}, 350}});
    }
}

// Pilgrims walk round the temple. It brings its way along, which meets the footpaths of its street by itself.
void AddWayRound(SceneObject& temple) {
    static const engine::Ref<traffic::LocalPathAsset> way = [] {
        constexpr int places = 12;
        constexpr float out = 8.5f; // metres from its middle
        auto& path = engine::CreateAsset<traffic::LocalPathAsset>("the way round a temple");
        path.waypointType = traffic::WaypointType::Pedestrian;
        for (int i = 0; i < places; ++i) {
            const float angle = 2 * engine::pi * static_cast<float>(i) / places;
            path.waypoints.push_back({.packedLocalId = i,
                                      .localPosition = {out * std::sin(angle), 0, out * std::cos(angle)},
                                      .localEuler = {0, angle * engine::radiansToDegrees + 90, 0},
                                      .isSpawnPoint = i % 4 == 2,
                                      .speedLimitKmh = 5,
                                      .halfWidthLeft = 1.0f,
                                      .halfWidthRight = 1.0f});
            path.localLinks.push_back({i, (i + 1) % places, traffic::twoWayLink});
        }
        path.worldConnectionWaypoints.push_back({.sourcePackedLocalId = 0,
                                                 .maxConnectionDistance = 60.0f,
                                                 .allowedTypeMask = traffic::WaypointType::Pedestrian});
        return engine::Ref(&path);
    }();
    temple.AddComponent<traffic::FacilityPathInjector>()._path = way;
}

void MarkPlace(SceneObject& thing) {
    if (thing.GetName() == "Bench") {
        Mark(thing, PedPoiType::Bench, {{{-0.33f, 0, 0.02f}, 0}, {{0.33f, 0, 0.02f}, 0}});
    } else if (thing.GetName() == "ShopStand" || thing.GetName() == "FlowerTub" || thing.GetName() == "Coconuts") {
        Mark(thing, PedPoiType::InterestObject, {});
    } else if (thing.GetName() == "Temple") {
        AddWayRound(thing);
    } else if (thing.GetName() == "ShopHouse") {
        const engine::Vector3 place = thing.GetLocalPosition(); // so that it has the same customers each time
        MarkShop(thing, std::abs(static_cast<int>(place.x) + static_cast<int>(place.z)));
    }
}

} // namespace

void StreetPlaces::Register() {
    [[maybe_unused]] static const engine::Token listener = world::TilePlacer::OnPlaced.Add(&MarkPlace);
}

} // namespace people
