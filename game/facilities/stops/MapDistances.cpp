#include "game/facilities/stops/MapDistances.h"

#include "engine/core/Format.h"
#include "engine/render/Camera.h"
#include "engine/vehicle/VehicleController.h"
#include "game/traffic/gps/GPSCamera.h"
#include "game/traffic/gps/GPSController.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/ui/Theme.h"
#include "game/ui/ride/RideParts.h"
#include "game/vehicle/hud/BusHUDController.h"
#include "game/vehicle/hud/GPSInfoUI.h"
#include "game/vehicle/hud/RideHudParts.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <span>
#include <vector>

using namespace engine;

namespace facilities {

COMPONENT_CODE(MapDistances)

constexpr Vector2 textSize{84.0f, 28.0f};
constexpr Vector2 gap{6.0f, 6.0f}; // between two of them

void MapDistances::Add(SceneObject& map) {
    MapDistances& distances = map.AddComponent<MapDistances>();
    for (Ref<Label>& text : distances._texts) {
        Image& plate = vehicle::hud::AddBox(map, {0.5f, 0.5f}, {}, textSize, {.radius = textSize.y / 2},
                                            ui::colors::night.WithAlpha(0.94f)); // the yellow way leads below it
        text = &ui::AddLine(plate.GetObject(), "", 24.0f, ui::colors::snow, true, HorizontalAlignment::Center);
        text->GetComponent<RectTransform>()->Stretch();
    }
}

std::string MapDistances::Describe(float metres) {
    constexpr float kilometre = 1000.0f;
    return metres < kilometre ? Format("{0} m", std::lround(metres / 10.0f) * 10)
                              : Format(metres < 10.0f * kilometre ? "{0:F1} km" : "{0:F0} km", metres / kilometre);
}

namespace {

// The middle of a text may not come nearer to `middle` than `room`, in both directions.
struct Taken {
    Vector2 middle;
    Vector2 room;

    bool Covers(Vector2 place) const {
        constexpr float touching = 0.1f;
        return std::abs(place.x - middle.x) < room.x - touching && std::abs(place.y - middle.y) < room.y - touching;
    }
};

Taken TakenByDisc(Vector2 middle, float diameter) { return {middle, (textSize + Vector2{diameter, diameter}) * 0.5f}; }

// The free place nearest to the mark, at the edges of what is taken; none where the map is full.
std::optional<Vector2> FindFreePlace(Vector2 mark, std::span<const Taken> taken, float mapRadius) {
    std::vector<float> columns{mark.x}, rows{mark.y};
    for (const Taken& other : taken) {
        columns.insert(columns.end(), {other.middle.x - other.room.x, other.middle.x + other.room.x});
        rows.insert(rows.end(), {other.middle.y - other.room.y, other.middle.y + other.room.y});
    }
    const auto isFree = [&](Vector2 place) {
        return place.Length() < mapRadius - textSize.x * 0.4f &&
               std::ranges::none_of(taken, [place](const Taken& other) { return other.Covers(place); });
    };
    std::optional<Vector2> best;
    float least = infinity;
    for (const float x : columns) {
        for (const float y : rows) {
            const float way = Vector2{x - mark.x, y - mark.y}.Length();
            if (way < least && isFree({x, y})) {
                least = way;
                best = Vector2{x, y};
            }
        }
    }
    return best;
}

// From the middle of the map, which is so wide.
Vector2 FindOnMap(const SceneObject& object, const traffic::GPSCamera& map, float width) {
    const Vector3 seen = map.GetComponent<Camera>()->WorldToViewport(object.GetPosition());
    return Vector2{seen.x - 0.5f, seen.y - 0.5f} * width;
}

// By the bus, by the button that turns the map over, and by all marks.
std::vector<Taken> FindTaken(const SceneObject& bus, const traffic::GPSCamera& map, float width) {
    constexpr float arrowSize = 56.0f, markSize = 36.0f, buttonSize = 64.0f; // across
    std::vector<Taken> taken{TakenByDisc(FindOnMap(bus, map, width), arrowSize),
                             TakenByDisc(Vector2{0.35f, -0.35f} * width, buttonSize)};
    for (const Ref<MapMark>& mark : MapMark::GetAll()) {
        const Vector2 place = FindOnMap(mark->GetObject(), map, width);
        if (place.Length() < width * 0.5f) {
            taken.push_back(TakenByDisc(place, markSize));
        }
    }
    return taken;
}

// To where the driver is led it is what stands above the road, too.
float MeasureWay(const MapMark& mark, const traffic::GPSCamera& map) {
    constexpr float besideMark = 60.0f; // metres; a rest stop across the road counts as this one
    const auto gps = map.GetComponentInParents<traffic::GPSController>();
    int end = traffic::noWaypoint;
    const traffic::RuntimeWaypoint* lane =
        gps && gps->TryGetRouteEnd(end) ? traffic::RuntimePathMergeSystem::GetInstance()->TryGetWaypoint(end) : nullptr;
    return lane && Distance(lane->worldPosition, mark.GetPlace()) < besideMark ? gps->GetDistance() : mark.GetWay();
}

} // namespace

// Each text is as near to its mark as the arrow, all marks and the other text let it. One without room is left out.
void MapDistances::EachLateFrame() {
    const Ref<traffic::GPSCamera> map = traffic::GPSCamera::GetActive();
    const Ref<VehicleController> bus = VehicleController::GetActive();
    const Ref<vehicle::GPSInfoUI> otherSide = GetComponentInChildren<vehicle::GPSInfoUI>();
    const bool isMapSeen = map && bus && !(otherSide && otherSide->IsOpen());
    const float width = GetComponent<RectTransform>()->GetSize().x;
    const auto hud = GetComponentInParents<vehicle::BusHUDController>(true);
    std::vector<Taken> taken;
    for (const MapMarkKind kind : {MapMarkKind::Fuel, MapMarkKind::Rest}) {
        const Ref<MapMark> mark = isMapSeen ? MapMark::FindNext(kind) : nullptr;
        const bool isNeeded = mark && mark->IsOnRim();
        if (isNeeded && taken.empty()) {
            taken = FindTaken(bus->GetObject(), *map, width);
        }
        const std::optional<Vector2> place =
            isNeeded ? FindFreePlace(FindOnMap(mark->GetObject(), *map, width), taken, width * 0.5f) : std::nullopt;
        Label& text = *_texts[kind == MapMarkKind::Fuel ? 0 : 1];
        SceneObject& plate = *text.GetObject().GetParent();
        plate.SetActive(place.has_value());
        if (place) {
            taken.push_back({*place, textSize + gap});
            const float away = MeasureWay(*mark, *map);
            text.SetText(Describe(hud ? hud->ToJourney(away) : away));
            plate.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, *place,
                                                       {text.GetPreferredSize().x + 12.0f, textSize.y});
        }
    }
}

} // namespace facilities
