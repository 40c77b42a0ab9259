#include "game/world/lamps/StreetLamps.h"

#include "engine/maths/Maths.h"
#include "engine/render/MeshRenderer.h"
#include "game/world/builders/StreetProps.h"
#include "game/world/tiles/YardKinds.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace world {

using engine::Ref;
using engine::Vector3;

COMPONENT_CODE(StreetLightReference)

static std::vector<Ref<StreetLightReference>>& GetReferences() {
    static std::vector<Ref<StreetLightReference>> references;
    return references;
}

const std::vector<Ref<StreetLightReference>>& StreetLightReference::GetAll() { return GetReferences(); }

static int version = 0;

int StreetLightReference::GetVersion() { return version; }

void StreetLightReference::WhenEnabled() {
    GetReferences().emplace_back(this);
    ++version;
}

void StreetLightReference::WhenDisabled() {
    std::erase(GetReferences(), Ref<StreetLightReference>(this));
    ++version;
}

namespace {

void ListYardLamps(const PlannedForecourt& court, std::vector<StreetLamp>& lamps) {
    const YardKind& kind = GetYardKind(court.kind);
    for (const float along : {-9.0f, 0.0f, 9.0f}) { // under their roofs
        if (kind.roofLamps > 0) {
            lamps.push_back(
                {court.position + court.rotation * Vector3{0, kind.roofLamps, along}, 7, 15, kind.roofLamps, {}});
        }
    }
    if (court.kind == ForecourtKind::FuelStation) { // where buses are washed, and mended
        lamps.push_back({court.washBay.position + Vector3{0, 5.0f, 0}, 16, 18, 5.0f, {}});
        lamps.push_back({court.repairBay.position + Vector3{0, 5.0f, 0}, 12, 18, 5.0f, {}});
    }
    if (!kind.isLitBehind) {
        return;
    }
    constexpr int spacing = 14; // metres, before the building
    const int count = std::max(1, court.building.width / spacing);
    const float front = static_cast<float>(court.building.depth) * 0.5f + 1.4f;
    const float light = count > 1 ? 9.0f : 5.0f, reach = count > 1 ? 18.0f : 13.0f;
    for (int i = 0; i < count; ++i) {
        const float along = (static_cast<float>(i) - static_cast<float>(count - 1) * 0.5f) * spacing;
        lamps.push_back(
            {court.building.position + court.building.rotation * Vector3{along, 3.2f, front}, light, reach, 3.2f, {}});
    }
}

// Temples are lit as high as their towers.
void ListTempleLamps(const TilePlan& plan, const TileLandmark& landmark, std::vector<StreetLamp>& lamps) {
    const bool isInWater = landmark.kind == LandmarkKind::WaterTemple;
    if (!isInWater && landmark.kind != LandmarkKind::TempleTower) {
        return;
    }
    const float height = landmark.scale * (isInWater ? 16.0f : 26.0f);
    const float away = landmark.scale * (isInWater ? 14.0f : 21.0f);
    Vector3 middle = plan.OnGround(landmark.place);
    middle.y = std::max(middle.y, isInWater ? plan.description.waters.front().level : middle.y) + height;
    const engine::Quaternion turn = engine::Quaternion::Euler(0, landmark.turn, 0);
    for (const Vector3 corner : {Vector3{-1, 0, -1}, {1, 0, -1}, {-1, 0, 1}, {1, 0, 1}}) {
        lamps.push_back({middle + turn * corner * away, 0.9f * height * height, 2.4f * height, height, {}});
    }
}

std::vector<StreetLamp> ListLamps(const TilePlan& plan) {
    std::vector<StreetLamp> lamps;
    for (const PoleSpot& pole : plan.poles) {
        if (pole.hasLamp) {
            lamps.push_back({pole.position + pole.rotation * Vector3{-1.95f, 6.6f, 0}, 26, 20, 6.6f, {}, true});
        }
    }
    for (const MedianLampSpot& spot : plan.medianLamps) { // both heads as one
        const Vector3 arm{medianLampHead.x, 0, 0};
        lamps.push_back({spot.position + spot.rotation * Vector3{0, medianLampHead.y, 0}, 38, 30, medianLampHead.y,
                         spot.rotation * arm, true});
    }
    for (const PlannedForecourt& court : plan.forecourts) {
        ListYardLamps(court, lamps);
    }
    for (const TileLandmark& landmark : plan.description.landmarks) {
        ListTempleLamps(plan, landmark, lamps);
    }
    for (const PlannedToll& toll : plan.tolls) {
        for (const float across : {-6.0f, 6.0f}) {
            lamps.push_back({toll.position + toll.rotation * Vector3{across, 5.8f, 0}, 14, 22, 5.8f, {}});
        }
    }
    for (const PlannedShelter& shelter : plan.shelters) {
        lamps.push_back({shelter.pavement + shelter.rotation * Vector3{-1.2f, 2.5f, -2.0f}, 4, 10, 2.5f, {}});
    }
    return lamps;
}

} // namespace

void AddStreetLamps(engine::SceneObject& tile, const TilePlan& plan) {
    auto& reference = tile.AddComponent<StreetLightReference>();
    reference.lamps = ListLamps(plan);
}

} // namespace world
