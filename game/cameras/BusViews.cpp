#include "game/cameras/BusViews.h"

#include "game/cameras/SimCameraTarget.h"

#include <cmath>

using namespace engine;

namespace cameras {

static SceneObject& AddPlace(SceneObject& parent, std::string name, Vector3 eyes, Vector3 lookedAt) {
    SceneObject& place = parent.AddChild(std::move(name));
    place.SetLocalPose(eyes, Quaternion::LookRotation(lookedAt - eyes));
    return place;
}

void AddBusViews(SceneObject& bus, const BusPlaces& places) {
    bus.GetOrAddComponent<SimCameraTarget>().SetLengthOverride(places.length);
    SceneObject& views = bus.AddChild("Views");
    const auto add = [&views](SimViewId id, Vector3 eyes, Vector3 lookedAt) {
        AddPlace(views, std::string(ToText(id)), eyes, lookedAt).AddComponent<SimCameraAnchor>().SetViewId(id);
    };
    const float nose = places.length * 0.5f;
    const float doorSide = std::copysign(1.0f, places.door.x);
    const Vector3 ahead{0.0f, 0.0f, 10.0f};

    // What these look at is above them.
    const Vector3 behind{0.0f, places.height * 0.42f, places.length * -0.1f}; // more road beside and over the bus
    add(SimViewId::Chase, behind, behind + ahead);
    add(SimViewId::Orbit, Vector3::Zero(), ahead);
    add(SimViewId::TopDown, Vector3::Zero(), ahead);

    const Vector3 wheelInSight{0.0f, -2.3f, 0.0f};
    add(SimViewId::Interior, places.driverEyes, places.driverEyes + ahead + wheelInSight);
    const Vector3 bumper{0.0f, 0.95f, nose + 0.1f};
    add(SimViewId::Bumper, bumper, bumper + ahead);
    add(SimViewId::Passenger, places.passengerEyes, places.passengerEyes + ahead - Vector3{0.0f, 1.2f, 0.0f});
    const Vector3 corner{doorSide * 1.0f, places.height - 0.55f, nose - 0.7f}; // over the front door
    add(SimViewId::InteriorCam, corner, {doorSide * -0.25f, places.height * 0.4f, 0.0f});

    // Stops: from the pavement, over the heads of those who wait there.
    const Vector3 pavement = places.door + Vector3{doorSide * 3.4f, 2.5f, 3.0f};
    add(SimViewId::PassengerDoor, pavement, places.door + Vector3{0.0f, 1.0f, -0.6f});
    add(SimViewId::DriverSeat, places.driverEyes + Vector3{-0.75f, 0.15f, 0.9f}, places.driverEyes);
    // Along the kerb, before the posts of a platform's roof.
    const Vector3 beside{places.door.x + doorSide * 1.1f, places.height * 0.85f, nose + places.length * 0.6f};
    add(SimViewId::RestStopView, beside, {0.0f, places.height * 0.4f, 0.0f});
    add(SimViewId::IntermediateStop, beside, {0.0f, places.height * 0.4f, nose * 0.5f});

    AddPlace(bus, "Framing Point", {doorSide * -4.5f, 2.0f, nose + 6.0f}, {0.0f, places.height * 0.42f, nose * 0.5f});
}

} // namespace cameras
