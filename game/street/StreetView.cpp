/*
 * Puts a virtual camera at one of a few fixed views, given either along the road or in the space
 * of the bus. Show raises the camera's priority and cuts to it; when the director reports a change
 * of view, Hide lowers the priority again. The sound follows the view of the director, inside or
 * outside the bus, and Show leaves it alone.
 */
#include "game/street/StreetView.h"

#include "engine/scene/SceneObject.h"
#include "game/street/StreetLand.h"
#include "game/vehicle/sounds/AudioListenerAnchor.h"
#include "game/vehicle/sounds/AudioManager.h"

namespace street {

using engine::Vector3;

COMPONENT_CODE(StreetView)

namespace {

struct Pose {
    Vector3 eye;
    Vector3 target;
};

// From a place beside the road, given as metres along it, to its right and up, to another one.
Pose FromRoad(Vector3 eye, Vector3 target) {
    const auto place = [&](Vector3 offset) {
        const world::RoadPoint point = StreetRoads::GetCourse().At(offset.x);
        return point.Beside(offset.y) + Vector3{0, offset.z, 0};
    };
    return {place(eye), place(target)};
}

Pose FromBus(const engine::SceneObject& bus, Vector3 eye, Vector3 target) {
    return {bus.TransformPoint(eye), bus.TransformPoint(target)};
}

Pose FindPose(ViewPoint view, const engine::SceneObject& bus) {
    switch (view) {
    case ViewPoint::Front:
        return FromBus(bus, {5.2f, 2.1f, 13.5f}, {-0.6f, 2.0f, 0});
    case ViewPoint::Pavement:
        // The eye is at 600 m, 7.6 m left of the middle line and 1.8 m above the road, and looks
        // ahead to the crossing at 640 m.
        return FromRoad({600, -7.6f, 1.8f}, {640, -3.5f, 2.2f});
    case ViewPoint::Shops:
        return FromRoad({520, -3.5f, 1.9f}, {545, 12, 4.0f});
    case ViewPoint::Stop:
        return FromRoad({582, 1.5f, 2.2f}, {558, -8.5f, 1.9f});
    case ViewPoint::Crossing:
        return FromRoad({616, -1.9f, 2.6f}, {660, 0, 1.6f});
    case ViewPoint::Hill:
        return FromRoad({740, 2.5f, 6.5f}, {880, 0, 4});
    case ViewPoint::Air:
        return FromRoad({470, 34, 38}, {640, -8, 2});
    case ViewPoint::Fields:
        return FromRoad({150, -2.0f, 2.4f}, {230, 3, 3});
    }
    return {};
}

} // namespace

void StreetView::WhenStarted() {
    vehicle::AudioListenerAnchor::Install(&director->GetRig()->GetCamera()->GetObject(), bus);
    director->OnViewChanged.Add(this, &StreetView::MixFor);
    // The event tells only of changes, so the view that is already set needs a first call.
    MixFor(director->GetCurrentView());
}

void StreetView::MixFor(cameras::SimViewId view) {
    // The first call adds the AudioManager to this object; later ones find it there.
    GetObject().GetOrAddComponent<vehicle::AudioManager>().SetCabinView(cameras::IsInside(view));
}

void StreetView::WhenCreated() { director->OnViewChanged.Add(this, &StreetView::Hide); }

// Pose and lens stay as they are, since Show sets them anew each time.
void StreetView::Hide(cameras::SimViewId) { GetComponent<engine::VirtualCamera>()->priority = -1; }

void StreetView::Show(ViewPoint view) {
    // Worked out once per call: even a view that is given from the bus stays where it is when the
    // bus drives on.
    const Pose pose = FindPose(view, *bus);
    GetObject().SetPose(pose.eye, engine::Quaternion::LookRotation(pose.target - pose.eye));
    engine::VirtualCamera& camera = *GetComponent<engine::VirtualCamera>();
    camera.lens = {.fieldOfView = 55.0f, .nearClip = 0.15f, .farClip = 2600.0f};
    camera.priority = 200;
    director->GetRig()->GetBrain()->Cut();
}

} // namespace street
