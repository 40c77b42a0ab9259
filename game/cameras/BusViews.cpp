#include "game/cameras/BusViews.h"

#include "game/cameras/SimCameraLegacyBridge.h"
#include "game/cameras/SimCameraTarget.h"
#include "game/cameras/menu/GarageCamera.h"

#include <cmath>

using namespace engine;
using vehicle::CameraAngleReferences;
using vehicle::CameraAngles;

namespace cameras {

static SceneObject& AddPlace(SceneObject& parent, std::string name, Vector3 eyes, Vector3 lookedAt) {
    SceneObject& place = parent.AddChild(std::move(name));
    place.SetLocalPose(eyes, Quaternion::LookRotation(lookedAt - eyes));
    return place;
}

BusPlaces GetBusPlaces(const world::BusModel& model) {
    const world::BusMeasures& measures = model.measures;
    const world::BusDoorway& door = measures.doorways.front();
    // From an upper berth, before its curtain, one looks past those who come along the aisle.
    const Vector3 seat = model.design.hasBerths ? Vector3{0.62f, 2.5f, -3.3f} : Vector3{-0.12f, 2.5f, -3.9f};
    return {.length = measures.length,
            .width = measures.width,
            .height = measures.height,
            .driverEyes = model.driverEyes,
            .passengerEyes = seat + Vector3{0.0f, measures.lift, measures.front},
            .door = {-0.5f * measures.width, measures.doorFoot, 0.5f * (door.back + door.front)}};
}

// A bus to drive has a table already.
static CameraAngles& GetCameraAngles(SceneObject& bus) {
    const Ref<CameraAngles> own = bus.GetComponentInChildren<CameraAngles>(true);
    return own ? *own : bus.AddChild("Camera Angles").AddComponent<CameraAngles>();
}

static void AddAngle(SceneObject& place, CameraAngleEnum angle, int order, bool isSpecial, bool isOffered = true) {
    CameraAngleReferences& reference = place.AddComponent<CameraAngleReferences>();
    reference.cameraAngleEnum = angle;
    reference.targetTransform = &place;
    reference.isSpecialCamAngle = isSpecial;
    reference.orderInManualSwitch = order;
    reference.allowTransition = isOffered;
}

// A ring for a camera that shows the whole bus, beginning before its nose.
static std::shared_ptr<const Spline> LayWayAround(const BusPlaces& places) {
    constexpr int corners = 12;
    constexpr float distance = 9.0f; // metres from nose and tail
    const float radius = distance + places.length * 0.5f;
    std::vector<Vector3> points;
    for (int i = 0; i < corners; ++i) {
        const float angle = 2.0f * pi * static_cast<float>(i) / corners;
        points.push_back({radius * std::sin(angle), places.height * 1.1f, radius * std::cos(angle)});
    }
    return std::make_shared<Spline>(std::move(points), true);
}

void AddBusViews(SceneObject& bus, const BusPlaces& places) {
    bus.GetOrAddComponent<SimCameraTarget>().SetLengthOverride(places.length);
    CameraAngles& angles = GetCameraAngles(bus);
    SceneObject& views = angles.GetObject().AddChild("Views");
    const auto add = [&views](SimViewId id, Vector3 eyes, Vector3 lookedAt) {
        SceneObject& place = AddPlace(views, std::string(ToText(id)), eyes, lookedAt);
        place.AddComponent<SimCameraAnchor>().SetViewId(id);
        AddAngle(place, SimCameraLegacyBridge::ToLegacy(id), static_cast<int>(id),
                 SimCameraLegacyBridge::IsGameplayCamera(id));
    };
    const float nose = places.length * 0.5f;
    const float doorSide = std::copysign(1.0f, places.door.x);
    const Vector3 ahead{0.0f, 0.0f, 10.0f};

    // What these look at is above them.
    const Vector3 behind{0.0f, places.height * 0.42f, places.length * -0.1f}; // more road beside and over the bus
    add(SimViewId::Chase, behind, behind + ahead);
    const Vector3 over{0.0f, places.height * 0.7f, places.length * 0.02f}; // high enough to see its lane over the roof
    add(SimViewId::Orbit, over, over + ahead);
    add(SimViewId::TopDown, Vector3::Zero(), ahead);

    const Vector3 wheelInSight{0.0f, -2.3f, 0.0f};
    add(SimViewId::Interior, places.driverEyes, places.driverEyes + ahead + wheelInSight);
    // Close behind the bumper's edge, as farther ahead it would look into whoever the bus stands against, and over the
    // bars of a guard.
    const Vector3 bumper{0.0f, 1.3f, nose + 0.05f};
    add(SimViewId::Bumper, bumper, bumper + ahead);
    add(SimViewId::Passenger, places.passengerEyes, places.passengerEyes + ahead - Vector3{0.0f, 1.2f, 0.0f});
    const Vector3 ceiling{doorSide * 0.45f, places.height - 0.5f, nose - 1.0f}; // clear of the wall beside the door
    add(SimViewId::InteriorCam, ceiling, {doorSide * -0.1f, places.height * 0.4f, 0.0f});

    // Stops: from the pavement, over the heads of those who wait there.
    const Vector3 pavement = places.door + Vector3{doorSide * 3.4f, 2.5f, 3.0f};
    add(SimViewId::PassengerDoor, pavement, places.door + Vector3{0.0f, 1.0f, -0.6f});
    add(SimViewId::DriverSeat, places.driverEyes + Vector3{-0.75f, 0.15f, 0.9f}, places.driverEyes);
    // Along the kerb, before the posts of a platform's roof.
    const Vector3 beside{places.door.x + doorSide * 1.1f, places.height * 0.85f, nose + places.length * 0.6f};
    add(SimViewId::RestStopView, beside, {0.0f, places.height * 0.4f, 0.0f});
    add(SimViewId::IntermediateStop, beside, {0.0f, places.height * 0.4f, nose * 0.5f});

    angles.dollyPath = LayWayAround(places);
    AddPlace(bus, "Framing Point", {doorSide * -4.5f, 2.0f, nose + 6.0f}, {0.0f, places.height * 0.42f, nose * 0.5f});
    angles.CacheAllCameraAngles();
}

// --- In the garage ---

static void AddPoint(SceneObject& views, const std::string& part, Vector3 eyes, Vector3 aim) {
    GarageCameraPointData& point = AddPlace(views, part, eyes, aim).AddComponent<GarageCameraPointData>();
    point.customizablePartType =
        FromText<garage::CustomizablePartType>(part).value_or(garage::CustomizablePartType::None);
    point.camPoint = &point.GetObject();
}

// Parts outside are seen from before the bus, those inside from the driver's side of the dashboard; all of them above
// the middle of the picture and left of it, where screens leave room.
static void AddPoint(SceneObject& views, const world::BusMount& mount, const world::BusMeasures& bus) {
    const Vector3 place = mount.place;
    const bool isOutside =
        place.z > bus.front || place.y >= bus.height || std::fabs(place.x) > world::BusMeasures::width * 0.5f;
    if (isOutside) {
        AddPoint(views, mount.name, place + Vector3{2.3f, 1.0f, 4.9f}, place + Vector3{-0.75f, -0.35f, 0.0f});
    } else {
        AddPoint(views, mount.name, place + Vector3{place.x * -0.5f, 0.18f, -0.85f},
                 place + Vector3{0.14f, -0.09f, 0.0f});
    }
}

CameraAngles& AddGarageViews(SceneObject& bus, const world::BusModel& model) {
    CameraAngles& angles = GetCameraAngles(bus);
    if (angles.GetObject().FindChild("Garage")) {
        return angles;
    }
    const BusPlaces places = GetBusPlaces(model);
    SceneObject& views = angles.GetObject().AddChild("Garage");
    const Vector3 seat = places.driverEyes + Vector3{-0.45f, 0.1f, -0.5f}; // all of the dashboard is in sight
    const Vector3 dashboard{0.0f, places.driverEyes.y - 0.55f, places.length * 0.5f - 0.3f};
    AddAngle(AddPlace(views, "Cabin", seat, dashboard), CameraAngleEnum::GarageCabin, 0, false, false);
    const Vector3 corner{places.length * 0.75f, places.height * 0.8f, places.length * 0.85f};
    AddAngle(AddPlace(views, "Screen Shot", corner, {0.0f, places.height * 0.45f, 0.0f}),
             CameraAngleEnum::ScreenShotAngle, 0, false, false);
    for (const world::BusMount& mount : model.measures.mounts) {
        AddPoint(views, mount, model.measures);
    }
    const Vector3 wheel{1.2f, 0.5f, model.measures.frontAxle};
    AddPoint(views, "Tyres", wheel + Vector3{3.4f, 0.5f, 1.4f}, wheel + Vector3{0.0f, -0.4f, 0.6f});
    const Vector3 aisle{0.0f, model.measures.floor + 1.74f, model.measures.front - 3.1f};
    AddPoint(views, "SeatUpholstery", aisle, {-0.9f, model.measures.floor + 1.05f, model.measures.back + 3.0f});
    angles.CacheAllCameraAngles();
    return angles;
}

} // namespace cameras
