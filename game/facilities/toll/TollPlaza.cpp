// Puts booms across the lanes of toll plazas.

#include "engine/assets/Resources.h"
#include "game/facilities/stops/Lettering.h"
#include "game/facilities/toll/RumbleStrips.h"
#include "game/facilities/toll/TollController.h"
#include "game/people/figures/Residents.h"
#include "game/world/builders/ModelAsset.h"
#include "game/world/builders/Surfaces.h"
#include "game/world/tiles/TilePlan.h"
#include "game/world/tiles/TileTemplates.h"
#include "game/world/tiles/dressing/PayPlaces.h"

using namespace engine;
using world::PlannedToll;
using world::PlannedTollLane;

namespace facilities {

namespace {

constexpr float boomAhead = 7.0f;     // metres from the stop line, behind the booth
constexpr float rumbleBefore = 22.0f; // where a bus waits behind another one
constexpr float exitAhead = 18.0f;    // where the end of a bus has left the boom

TollStopPointData AddLane(SceneObject& plaza, const PlannedTollLane& lane) {
    constexpr float besideBooth = 0.9f;
    const Quaternion along = Quaternion::LookRotation(lane.forward);
    SceneObject& stop = plaza.AddChild("Stop Point");
    stop.SetPose(lane.stopPoint, along);
    SceneObject& exit = plaza.AddChild("Exit Point");
    exit.SetPose(lane.stopPoint + lane.forward * exitAhead, along);

    SceneObject& gate = plaza.AddChild("Boom");
    gate.SetPose(lane.stopPoint + lane.forward * boomAhead, along);
    const float booth = Dot(lane.booth - lane.stopPoint, along * Vector3::Right());
    const float hinge = booth > 0.0f ? booth - besideBooth : booth + besideBooth;
    return {&stop, &exit, &TollGates::Add(gate, hinge)};
}

world::ModelAsset MakePlate() {
    MeshData mesh;
    mesh.AddBox({}, {6.0f, 1.3f, 0.1f}, world::Coat(world::Surface::Metal, Color::FromHex(0x1D4F86)));
    return world::ModelAsset::Make("Toll Plate", std::move(mesh), 600.0f);
}

// On the roof's edge, for those who come.
void AddName(SceneObject& plaza, float along) {
    constexpr float height = 6.52f, edge = 5.08f; // of the roof
    const float side = along > 0.0f ? -1.0f : 1.0f;
    static const world::ModelAsset plate = MakePlate();
    SceneObject& board = plaza.AddChild("Name");
    board.SetLocalPose({-side * 6.0f, height, -side * edge}, Quaternion::Euler(0, along > 0.0f ? 180.0f : 0.0f, 0));
    plate.PlaceWithoutColliders(board, {0, 0, 0.06f}, Quaternion::Identity());
    AddLettering(board, {}, 0.72f, "TOLL PLAZA").SetGlow(0.35f); // lamps in its letters
}

// In his booth, at the window of his lane.
void AddClerk(SceneObject& plaza, const PlannedTollLane& lane, int number) {
    namespace animations = people::animations;
    using people::Figure;
    constexpr Figure figures[] = {Figure::Clerk, Figure::Lady, Figure::Sikh, Figure::Teacher};
    const Quaternion along = Quaternion::LookRotation(lane.forward);
    const float side = Dot(lane.stopPoint - lane.booth, along * Vector3::Right()) > 0.0f ? 1.0f : -1.0f;
    SceneObject& booth = plaza.AddChild("Booth");
    booth.SetPose(lane.booth, along);
    people::AddResident(booth, {figures[number % 4],
                                number + 2,
                                {side * 0.12f, world::payBoothFloor, -0.45f},
                                side * 90.0f,
                                {animations::talk, animations::readPhone}});
}

void AddTariff(SceneObject& plaza, const PlannedTollLane& lane) {
    const Quaternion along = Quaternion::LookRotation(lane.forward);
    SceneObject& board = plaza.AddChild("Tariff");
    board.SetPose(lane.booth + along * (world::tariffBoard + Vector3{0, world::tariffBoardMiddle, -0.05f}), along);
    AddLettering(board, {0, 0.72f, 0}, 0.34f, "TOLL", Color::FromHex(0xFFD23C));
    const std::string bus = std::to_string(TollController::TOLL_PAY_AMOUNT);
    const std::pair<const char*, std::string> fares[] = {{"CAR", "85"}, {"BUS", bus}, {"TRUCK", "450"}};
    for (std::size_t i = 0; i < std::size(fares); ++i) {
        const float height = 0.24f - 0.42f * static_cast<float>(i);
        AddLettering(board, {-0.5f, height, 0}, 0.28f, fares[i].first);
        AddLettering(board, {0.7f, height, 0}, 0.28f, fares[i].second);
    }
}

void AddTollPlazas(SceneObject& root) {
    const Ref<world::PlannedTile> tile = root.GetComponent<world::PlannedTile>();
    if (!tile || tile->plan->tolls.empty()) {
        return;
    }
    SceneObject& plazas = root.AddChild("Toll Plazas");
    root.AddComponent<TollReference>().tollParent = &plazas;
    for (const PlannedToll& toll : tile->plan->tolls) {
        SceneObject& plaza = plazas.AddChild("Toll Plaza");
        plaza.SetPose(toll.position, toll.rotation);
        auto& lanes = plaza.AddComponent<TollPointReference>();
        for (const PlannedTollLane& lane : toll.lanes) {
            AddClerk(plaza, lane, static_cast<int>(lanes.tollStopPointDatas.size()));
            if (Distance(lane.booth, toll.position) > 1.0f) { // beside the road
                AddTariff(plaza, lane);
            }
            lanes.tollStopPointDatas.push_back(AddLane(plaza, lane));
            AddRumbleStrips(plaza, lane.stopPoint, lane.forward, rumbleBefore);
        }
        AddName(plaza, -1.0f);
        AddName(plaza, 1.0f);
        plaza.AddComponent<TollController>()._tollPointReference = &lanes;
    }
}

} // namespace

void RegisterTollPlazas() {
    [[maybe_unused]] static const Token listener = Resources::OnTemplateBuilt.Add(&AddTollPlazas);
}

} // namespace facilities
