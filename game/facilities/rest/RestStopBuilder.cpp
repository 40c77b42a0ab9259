// Gives the rest stops of tiles what buses and passengers need there.

#include "engine/assets/Resources.h"
#include "engine/navigation/WalkArea.h"
#include "engine/physics/Collider.h"
#include "engine/render/MeshRenderer.h"
#include "game/facilities/buses/AIBusFacility.h"
#include "game/facilities/buses/YardBerth.h"
#include "game/facilities/foot/BedRest.h"
#include "game/facilities/rest/RestStopMapItem.h"
#include "game/facilities/stops/Lettering.h"
#include "game/facilities/stops/MapMark.h"
#include "game/foundation/Layers.h"
#include "game/people/figures/Residents.h"
#include "game/people/passengers/PassengerTemplates.h"
#include "game/people/places/DestinationPoint.h"
#include "game/people/places/Obstacle.h"
#include "game/ui/Icons.h"
#include "game/world/builders/ModelAsset.h"
#include "game/world/builders/Surfaces.h"
#include "game/world/tiles/YardKinds.h"
#include "game/world/tiles/dressing/PlaceBuilder.h"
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
    stop._stopPointTransform = {{&middle}};
}

Ref<DestinationPoint> AddPoint(SceneObject& parent, Vector3 place) {
    SceneObject& point = parent.AddChild("Point");
    point.SetLocalPosition(place);
    return &point.AddComponent<DestinationPoint>();
}

// Within its frame, on a hinge to the left of whoever goes in.
SceneObject& AddDoor(SceneObject& restroom, Gender gender) {
    constexpr float seenFrom = 60.0f, inset = 0.05f; // metres
    const auto make = [](bool isForWomen) {
        return world::ModelAsset::Make("Restroom Door", world::BuildRestroomDoor(isForWomen), seenFrom);
    };
    static const world::ModelAsset men = make(false), women = make(true);
    SceneObject& hinge = restroom.AddChild("Door");
    hinge.SetLocalPosition({-0.5f * world::restroomDoorWidth, 0.0f, inset});
    (gender == Gender::Female ? women : men).PlaceWithoutColliders(hinge, {}, Quaternion::Identity());
    return hinge;
}

// In front of its door.
Ref<people::Restroom> AddRestroom(SceneObject& platform, float across, Gender gender) {
    constexpr int places = 5;
    constexpr float apart = 0.8f; // metres
    SceneObject& object = platform.AddChild("Restroom");
    object.SetLocalPosition({world::restroomsAside + across, 0.0f, world::restroomDoors});
    auto& restroom = object.AddComponent<people::Restroom>();
    restroom.gender = gender;
    restroom._door = &AddDoor(object, gender);
    for (int i = 0; i < places; ++i) {
        restroom._queuePoints.push_back(
            AddPoint(object, people::Restroom::before - Vector3{0.0f, 0.0f, apart * static_cast<float>(i)}));
    }
    restroom._queueCheckPoint = AddPoint(object, people::Restroom::before - Vector3{0.0f, 0.0f, apart * places});
    return &restroom;
}

// The tea seller, and guests who rest before the stall and on the benches behind it.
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
    constexpr Vector3 strolls[] = {{0.9f, 0, 4.6f}, {-0.9f, 0, 7.5f}, {0.9f, 0, 9.5f}, {-0.9f, 0, 13.7f}};
    people::AddBystanders(platform, people::restPool, 3, strolls);
}

template <class Interaction>
Ref<BaseInteraction> AddSpot(SceneObject& platform, Vector3 place, ui::Icon icon) {
    constexpr float overHead = 2.3f; // metres
    SceneObject& spot = platform.AddChild("Spot");
    spot.SetLocalPosition(place);
    SceneObject& arrow = spot.AddChild("Arrow");
    arrow.SetLocalPosition({0.0f, overHead, 0.0f});
    Interaction& interaction = spot.AddComponent<Interaction>();
    interaction.pinkMarkerPoint = &arrow;
    interaction.buttonSprite = ui::GetIcon(icon);
    return &interaction;
}

// On a table between two posts, where the traders bring it.
void AddCashBox(SceneObject& platform, Vector3 place) {
    static const std::shared_ptr<Mesh> mesh = [] {
        using world::Coat, world::Surface;
        const Color wood = Coat(Surface::Wood, Color::FromHex(0xB07A4A));
        const Color steel = Coat(Surface::Metal, Color::FromHex(0x2F6B4A));
        const Color brass = Coat(Surface::Metal, Color::FromHex(0xE0B040));
        MeshData table;
        table.AddBevelledBox({0, 0.76f, 0}, {0.5f, 0.05f, 0.8f}, 0.01f, wood);
        for (const float x : {-0.2f, 0.2f}) {
            table.AddBox({x, 0.37f, 0.34f}, {0.05f, 0.74f, 0.05f}, wood);
            table.AddBox({x, 0.37f, -0.34f}, {0.05f, 0.74f, 0.05f}, wood);
        }
        table.AddBevelledBox({0, 0.89f, 0}, {0.3f, 0.2f, 0.42f}, 0.02f, steel);
        table.AddBox({-0.152f, 0.9f, 0}, {0.01f, 0.07f, 0.07f}, brass);
        world::LaySurfaces(table);
        return Mesh::Create(std::move(table), "Cash Box");
    }();
    SceneObject& box = platform.AddChild("Cash Box");
    box.SetLocalPosition(place);
    box.SetLayer(static_cast<int>(foundation::Layer::Obstacle));
    box.AddComponent<MeshRenderer>().SetMesh(mesh, world::GetTownMaterial());
    box.AddComponent<BoxCollider>().SetBox({0, 0.5f, 0}, {0.5f, 1.0f, 0.8f});
    box.AddComponent<people::Obstacle>();
}

// What the driver finds when he gets out himself: tea, the cash box, and a bed.
std::vector<Ref<BaseInteraction>> AddSpots(SceneObject& platform) {
    constexpr Vector3 cash{0.0f, 0.0f, world::teaStall + 5.0f}; // who goes along the bus has his way free
    constexpr Vector3 bedside{-BedRest::mattress.x, 0.0f, 0.0f};
    AddCashBox(platform, cash);
    return {AddSpot<FoodInteraction>(platform, {0.6f, 0.0f, world::teaStall + 1.4f}, ui::Icon::Food),
            AddSpot<CashCollectionInteraction>(platform, cash, ui::Icon::Cash),
            AddSpot<RestRoomInteraction>(platform, world::restBed + bedside, ui::Icon::Sleep)};
}

// From the stall to the restrooms, past the bed.
void AddWalkArea(WalkArea& area) {
    constexpr float edge = 1.35f, kept = 0.25f; // metres
    constexpr float bedside = world::restBed.x + world::restBedSize.x * 0.5f + kept;
    constexpr float reach = world::restBedSize.y * 0.5f + kept;
    constexpr float head = world::restBed.z - reach, foot = world::restBed.z + reach;
    area.AddBetween({-edge, world::teaStall + 1.2f}, {edge, head});
    area.AddBetween({bedside, head}, {edge, foot});
    area.AddBetween({-edge, foot}, {edge, world::restroomDoors});
}

void AddRestStop(SceneObject& root, const world::TilePlan& plan, const PlannedForecourt& court) {
    SceneObject& place = root.AddChild("Rest Stop");
    auto& stop = place.AddComponent<RestStop>();
    AddBay(place, court, stop);
    RestStopMapItem& item = place.AddComponent<RestStopMapItem>();
    item._restStopPoint = &stop;

    SceneObject& platform = place.AddChild("Platform");
    platform.SetPose(court.position + Vector3{0.0f, world::footpathHeight, 0.0f}, LieAlongPlatform(plan, court));
    AddWalkArea(platform.AddComponent<WalkArea>());
    people::AddPosts(platform, world::roofPosts);
    for (const float across : {-1.5f * world::restroomWidth, -0.5f * world::restroomWidth}) {
        stop._restrooms.push_back(AddRestroom(platform, across, Gender::Male));
        stop._restrooms.push_back(AddRestroom(platform, -across, Gender::Female));
    }
    MapMark::Add(platform, MapMarkKind::Rest);
    AddPeople(platform);
    AddStall(platform);
    item.restStopInteractions = AddSpots(platform);

    auto& others = place.AddComponent<AIReststop>();
    others._stop = {AddYardBerth(place, plan, court, world::yard::bay, 45.0f)};
    others._passengerSpawnSystem = &AddYardPassengers(others._stop.front(), 0.0f);
}

} // namespace

void RegisterRestStops() {
    [[maybe_unused]] static const Token listener = world::FitYards(world::ForecourtKind::RestStop, &AddRestStop);
}

} // namespace facilities
