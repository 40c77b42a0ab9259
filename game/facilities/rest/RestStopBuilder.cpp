// Gives the rest stops of tiles what buses and passengers need there.

#include "engine/assets/Resources.h"
#include "engine/navigation/WalkArea.h"
#include "game/facilities/buses/AIBusFacility.h"
#include "game/facilities/buses/YardBerth.h"
#include "game/facilities/rest/RestStopMapItem.h"
#include "game/facilities/stops/Lettering.h"
#include "game/facilities/stops/MapMark.h"
#include "game/people/figures/Residents.h"
#include "game/people/passengers/PassengerTemplates.h"
#include "game/people/places/DestinationPoint.h"
#include "game/world/tiles/TileTemplates.h"
#include "game/world/tiles/dressing/RestPlace.h"

using namespace engine;
using people::DestinationPoint;
using people::Gender;
using world::PlannedForecourt;

namespace facilities {

namespace {

// The front door of a bus that stands here opens where people wait.
void AddBay(SceneObject& place, const PlannedForecourt& court, RestStop& stop) {
    constexpr float backOff = 2.1f; // metres, as at stands
    const world::PlannedBay& bay = court.bays.at(1);
    SceneObject& middle = place.AddChild("Bay");
    middle.SetPose(bay.position - bay.rotation * Vector3::Forward() * backOff, bay.rotation);
    stop._stopPointTransform = {&middle};
}

Ref<DestinationPoint> AddPoint(SceneObject& parent, Vector3 place) {
    SceneObject& point = parent.AddChild("Point");
    point.SetLocalPosition(place);
    return &point.AddComponent<DestinationPoint>();
}

// In front of its door.
Ref<people::Restroom> AddRestroom(SceneObject& platform, float across, Gender gender) {
    constexpr int places = 5;
    constexpr float apart = 0.8f; // metres
    SceneObject& object = platform.AddChild("Restroom");
    object.SetLocalPosition({across, 0.0f, world::restroomDoors});
    auto& restroom = object.AddComponent<people::Restroom>();
    restroom.gender = gender;
    for (int i = 0; i < places; ++i) {
        restroom._queuePoints.push_back(AddPoint(object, {0.0f, 0.0f, -0.5f - apart * static_cast<float>(i)}));
    }
    restroom._queueCheckPoint = AddPoint(object, {0.0f, 0.0f, -0.5f - apart * places});
    return &restroom;
}

// Who sells tea, and others who rest here: before the stall and on the benches behind it.
void AddPeople(SceneObject& platform) {
    namespace animations = people::animations;
    using people::Figure;
    constexpr float counter = world::teaStall + 0.95f;
    const auto add = [&](people::Resident resident) { people::AddResident(platform, std::move(resident)); };
    add({Figure::Uncle, 3, {0, 0, world::teaStall - 0.35f}});
    add({Figure::KurtaMan, 2, {-0.75f, 0, counter}, 160, {animations::eating, animations::talk}});

    const std::vector<int> seated{animations::sit, animations::lookOutLeft, animations::lookOutRight};
    int look = 1;
    for (const float bench : world::restBenches) {
        constexpr float aside = 0.33f;
        add({look % 2 == 0 ? Figure::Teacher : Figure::Uncle, look, {0.02f, 0, bench + aside}, 90, seated});
        if (look % 2 == 0) {
            add({Figure::Clerk,
                 look,
                 {0.02f, 0, bench - aside},
                 90,
                 {animations::sleep, animations::sit, animations::sitTalkLeft}});
        }
        ++look;
    }
}

// Whoever is hungry has a tea before the counter.
void AddStall(SceneObject& platform) {
    SceneObject& stall = platform.AddChild("Stall");
    stall.SetLocalPosition({0, 0, world::teaStall});
    AddLettering(stall, {0, 1.85f, -world::teaStallDepth}, 0.62f, "CHAI", Color::FromHex(0xFFE9B0));
    AddLettering(stall, {0, 1.25f, -world::teaStallDepth}, 0.27f, "COFFEE  •  SNACKS", Color::FromHex(0xFFE9B0));
    auto& food = stall.AddComponent<people::FoodPoint>();
    food.requiresQueue = false;
    food._foodDatas = {{Resources::LoadTemplate(people::teaGlass)}};
    food._queueCheckPoint = AddPoint(stall, {0, 0, 3.2f});
    for (const Vector3 place : {Vector3{0.1f, 0, 1.3f}, Vector3{0.85f, 0, 1.5f}, Vector3{-0.35f, 0, 2.1f}}) {
        food._queuePoints.push_back(AddPoint(stall, place));
    }
    constexpr Vector3 strolls[] = {{0.9f, 0, 6.0f}, {-0.9f, 0, 7.5f}, {0.9f, 0, 9.5f}, {-0.9f, 0, 11.0f}};
    people::AddBystanders(platform, people::restPool, 3, strolls);
}

void AddRestStop(SceneObject& root, const world::TilePlan& plan, const PlannedForecourt& court) {
    SceneObject& place = root.AddChild("Rest Stop");
    auto& stop = place.AddComponent<RestStop>();
    AddBay(place, court, stop);
    place.AddComponent<RestStopMapItem>()._restStopPoint = &stop;

    SceneObject& platform = place.AddChild("Platform");
    platform.SetPose(court.position + Vector3{0.0f, world::footpathHeight, 0.0f}, court.rotation);
    const float from = world::teaStall + 1.2f, to = world::restroomDoors;
    platform.AddComponent<WalkArea>().AddRectangle({0.0f, 0.0f, (from + to) * 0.5f}, {2.7f, to - from});
    for (const float across : {-1.05f, -0.35f}) {
        stop._restrooms.push_back(AddRestroom(platform, across, Gender::Male));
        stop._restrooms.push_back(AddRestroom(platform, -across, Gender::Female));
    }
    MapMark::Add(platform, MapMarkKind::Rest);
    AddPeople(platform);
    AddStall(platform);

    auto& others = place.AddComponent<AIReststop>();
    others._stop = {AddYardBerth(place, plan, court, world::yard::bay, 45.0f)};
    others._passengerSpawnSystem = &AddYardPassengers(others._stop.front(), 0.0f);
}

void AddRestStops(SceneObject& root) {
    if (const Ref<world::PlannedTile> tile = root.GetComponent<world::PlannedTile>()) {
        for (const PlannedForecourt& court : tile->plan->forecourts) {
            if (court.kind == world::ForecourtKind::RestStop) {
                AddRestStop(root, *tile->plan, court);
            }
        }
    }
}

} // namespace

void RegisterRestStops() {
    [[maybe_unused]] static const Token listener = Resources::OnTemplateBuilt.Add(&AddRestStops);
}

} // namespace facilities
