/*
 * Builds what traffic buses need in the yard of a stand: a berth with its way out, and a footpath
 * beside it where people appear and stroll. The footpath hangs on the berth, so AddYardBerth comes
 * first, and all its measures are relative to the berth.
 */
#include "game/facilities/buses/YardBerth.h"

#include "engine/navigation/WalkArea.h"
#include "game/facilities/buses/YardExit.h"
#include "game/people/passengers/PassengerSpawnSystem.h"
#include "game/people/passengers/PassengerTemplates.h"

using namespace engine;

namespace facilities {

Quaternion LieAlongPlatform(const world::TilePlan& plan, const world::PlannedForecourt& court) {
    constexpr float reach = 10.0f; // metres
    // Measures the height 10 m to either side along the platform and tilts the court's rotation by
    // it: a rise of 0.4 m over 20 m gives about 1.1 degrees.
    const float across = world::yard::platform[0];
    const float rise = plan.InYard(court, reach, across).y - plan.InYard(court, -reach, across).y;
    return court.rotation * Quaternion::LookRotation({0, rise, 2 * reach});
}

ai_vehicles::StopDetails AddYardBerth(SceneObject& place, const world::TilePlan& plan,
                                      const world::PlannedForecourt& court, float along, float boardSeconds) {
    // The court needs at least four bays. The berth starts from midway between the third and the
    // fourth, and is moved along the direction of the latter.
    const world::PlannedBay &rear = court.bays.at(2), &front = court.bays.at(3);
    const Vector3 middle = (rear.position + front.position) * 0.5f;
    SceneObject& berth = place.AddChild("Berth");
    berth.SetPose(middle + front.rotation * Vector3{0, 0, along + berthAhead}, front.rotation);
    SceneObject& exit = place.AddChild("Exit");
    const world::LaneWaypoint& joint = plan.lanes.At(court.exit);
    exit.SetPose(joint.position, Quaternion::LookRotation(joint.forward));
    exit.AddComponent<YardExit>();
    return {.stopPoint = &berth, .resumePoint = &exit, .boardSeconds = boardSeconds};
}

people::PassengerSpawnSystem& AddYardPassengers(const ai_vehicles::StopDetails& berth, float height, float behind) {
    constexpr float edge = world::yard::lanes[1] - world::yard::edge, kept = 0.25f, width = 2.4f, length = 22.0f;
    SceneObject& ground = berth.stopPoint->AddChild("Footpath");
    ground.SetLocalPosition({edge - kept - width * 0.5f, height, 0.0f});
    // Only the rear end moves with behind: for 6 m the area is 28 m long around -3, from -17 to
    // 11.
    ground.AddComponent<WalkArea>().AddRectangle({0, 0, -behind * 0.5f}, {width, length + behind});
    people::PassengerSpawnSystem& passengers = people::AddPassengers(ground);
    for (const float along : {-5.0f, 0.0f, 5.0f}) {
        passengers._spawnpoints.emplace_back(&ground.AddChild("Spawn Point"));
        passengers._spawnpoints.back()->SetLocalPosition({-0.3f, 0.0f, along});
    }
    for (const Vector3 stroll : {Vector3{0.6f, 0, -7.5f}, {-0.6f, 0, -2.5f}, {0.6f, 0, 2.5f}, {-0.6f, 0, 7.5f}}) {
        people::AddWanderPoint(ground, stroll);
    }
    return passengers;
}

} // namespace facilities
