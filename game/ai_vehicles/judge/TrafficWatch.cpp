/*
 * Feeds a TrafficJudge from the running scene and prints what it finds. Each physics step turns
 * bodies and signals into plain records, hands them to the judge, then the people, and once a
 * minute prints the figures as a line of JSON. Searching the scene for bodies happens only once a
 * second. A ContactWitness on each watched vehicle passes on its collisions and marks it as
 * already taken up. The judge reports single faults back through a callback, which prints them
 * with the driver's reason for braking.
 */
#include "game/ai_vehicles/judge/TrafficWatch.h"

#include "engine/core/Console.h"
#include "engine/core/Format.h"
#include "engine/core/Json.h"
#include "engine/core/ReadNumber.h"
#include "engine/core/Time.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "game/ai_vehicles/brain/BehaviourTreeVehicleBrain.h"
#include "game/ai_vehicles/physics/BodyMeasure.h"
#include "game/foundation/Layers.h"
#include "game/foundation/ai/UtilityAIController.h"
#include "game/traffic/control/TrafficRuleSystem.h"
#include "game/traffic/control/TrafficSignal.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/traffic/movers/IMover.h"
#include "game/vehicle/collisions/PlayerCollisionCounter.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

namespace ai_vehicles {

using engine::Body;
using engine::Ref;
using engine::SceneObject;
using engine::Time;
using engine::Vector3;
using foundation::Layer;

COMPONENT_CODE(TrafficWatch)
COMPONENT_CODE(ContactWitness)

namespace {

bool IsOn(const SceneObject& object, Layer layer) { return object.GetLayer() == static_cast<int>(layer); }

// Degrees clockwise from +z, between -180 and 180: +x gives 90, -x gives -90. Somebody who stands
// still has a zero vector and gets 0.
float GetHeading(Vector3 way) { return std::atan2(way.x, way.z) * engine::radiansToDegrees; }

// Why it brakes or stands; empty when it doesn't.
std::string_view GetReason(const SceneObject& vehicle) {
    // Not each vehicle has a brain, nor each brain a context; then the reason is empty and the
    // printed line ends after "brakes for:".
    const auto brain = vehicle.GetComponent<BehaviourTreeVehicleBrain>();
    return brain && brain->GetContext() ? brain->GetContext()->GetReason() : "";
}

// Where he is, what he was about, and whether drivers could see him.
std::string DescribePerson(const SceneObject& person) {
    const Vector3 place = person.GetPosition();
    const auto mind = person.GetComponent<foundation::UtilityAIController>();
    const auto mover = person.GetComponent<traffic::IMover>();
    // His own walk and his sidestep are added, so the speed is that of his whole movement. Without
    // a mover it is 0.
    const Vector3 walks = mover ? mover->GetVelocity() + mover->GetAvoidanceVelocity() : Vector3{};
    return engine::Format("{0} at {1:F1} {2:F1}, {3}, {4:F1} m/s, heading {5:F0}, {6}", person.GetName(), place.x,
                          place.z, mind ? mind->GetCurrentActionId() : "", walks.Length(), GetHeading(walks),
                          IsOn(person, Layer::Pedestrian) ? "on the road" : "beside the road");
}

// The same of who hit him, and why he braked, if he did.
std::string DescribeDriver(const Body& vehicle, Vector3 person) {
    const SceneObject& object = vehicle.GetObject();
    // The person's place in the vehicle's own axes: negative x is to its left, negative z behind
    // it. For a vehicle at 10, 0 heading 90 and a person at 14, -1 that is 1 to the right and 4
    // ahead.
    const Vector3 spot = object.InverseTransformPoint(person);
    return engine::Format(
        "{0}, {1:F0} km/h, heading {2:F0}, who is {3:F1} to its right and {4:F1} ahead; brakes for: {5}",
        object.GetName(), vehicle.GetVelocity().Length() * 3.6f, GetHeading(object.GetForward()), spot.x, spot.z,
        GetReason(object));
}

// The limit is set after Begin, as that makes a new watch with a new judge.
std::string JudgeTraffic(const std::vector<std::string>& arguments) {
    TrafficWatch& watch = TrafficWatch::Begin(engine::ReadNumber<int>(arguments, 0, 0));
    watch.GetJudge().passLimit = engine::ReadNumber<float>(arguments, 1, 60);
    return "";
}

} // namespace

// Only contacts between two bodies that both carry a witness reach the judge, so walls, ground and
// people are left out.
void ContactWitness::WhenTouched(const engine::Contact& contact) {
    if (!watch || !contact.otherObject) {
        return;
    }
    TrafficJudge& judge = watch->_judge;
    const double now = Time::GetPhysicsNow();
    // The judge knows vehicles by the id of their object, as in RoadUser, not by that of a
    // component.
    const int own = GetObject().GetInstanceId(), other = contact.otherObject->GetInstanceId();
    if (contact.otherBody && contact.otherBody->GetComponent<ContactWitness>()) {
        // The whole relative speed counts, not just the part towards each other: two that meet
        // head-on at 10 m/s each give 20.
        judge.NoteCollision(now, own, other, contact.relativeVelocity.Length());
    }
}

TrafficWatch& TrafficWatch::Begin(int wantedVehicles) {
    const Ref<TrafficWatch> old = engine::Scenes::FindFirst<TrafficWatch>();
    if (old) {
        old->GetObject().Destroy();
    }
    auto& watch = SceneObject::Create("Traffic Watch").AddComponent<TrafficWatch>();
    watch._judge.wantedVehicles = wantedVehicles;
    // The callback refers to the watch that owns the judge. A copy of the judge kept elsewhere
    // would carry that reference beyond the watch's life.
    watch._judge.onFault = [&watch](const RoadUser& vehicle, const char* what) { watch.PrintFault(vehicle, what); };
    return watch;
}

void TrafficWatch::EachPhysicsStep() {
    const double now = Time::GetPhysicsNow();
    // Below 0 means that it hasn't looked yet, so the first step searches at once.
    if (_lookedAt < 0 || now - _lookedAt >= 1) {
        _lookedAt = now;
        // The order matters: FindVehicles drops bodies that are gone before LookFromBus uses them,
        // and attaches the witnesses by which FindPeople tells who sits in a vehicle.
        FindVehicles();
        LookFromBus();
        FindPeople();
    }
    _users.clear();
    for (const Watched& each : _vehicles) {
        // A body can go or be switched off between two searches, hence the test in each step. The
        // player's bus stays in the list even while it is kinematic.
        if (!each.body || !each.body->IsActiveAndEnabled() || (each.body->IsKinematic() && !each.isPlayer)) {
            continue; // a vehicle far from the player is frozen as it drives
        }
        const SceneObject& object = each.body->GetObject();
        _users.push_back({.id = object.GetInstanceId(),
                          .position = object.TransformPoint(each.middle),
                          .forward = object.GetForward(),
                          .velocity = each.body->GetVelocity(),
                          .halfLength = each.halfLength,
                          .halfWidth = each.halfWidth,
                          .isPlayer = each.isPlayer,
                          .isTowed = each.isTowed,
                          .isSeen = each.isSeen});
    }
    FindStopLines();
    // Vehicles go first, since WatchPeople gets only the people and has to compare them with
    // vehicles the judge already knows.
    _judge.Watch(now, _users, _lines);
    WatchPeople(now);
    PrintFigures(now);
}

void TrafficWatch::WatchPeople(double now) {
    _walkers.clear();
    for (const Ref<Body>& body : _people) {
        if (body && body->IsActiveAndEnabled()) {
            _walkers.push_back({.id = body->GetObject().GetInstanceId(), .position = body->GetObject().GetPosition()});
        }
    }
    // The judge is asked even when nothing is printed, because asking is what makes it look for
    // hit people.
    for (const HitPerson& hit : _judge.WatchPeople(now, _walkers)) {
        const auto has = [](int id) {
            return [id](const Ref<Body>& body) { return body && body->GetObject().GetInstanceId() == id; };
        };
        // Both results are used without a test for the end, so the judge must only return ids that
        // are still in _vehicles and _people.
        const Body& vehicle = *std::ranges::find_if(_vehicles, has(hit.vehicle), &Watched::body)->body;
        const SceneObject& person = (*std::ranges::find_if(_people, has(hit.person)))->GetObject();
        if (printsFigures) {
            std::printf("Hit %s by %s\n", DescribePerson(person).c_str(),
                        DescribeDriver(vehicle, person.GetPosition()).c_str());
        }
    }
}

// The record has no name, so the body is looked up by its id. If that is gone, nothing is printed.
// Place and speed come from the record, but the reason is the driver's at this moment.
void TrafficWatch::PrintFault(const RoadUser& vehicle, const char* what) const {
    const auto found = std::ranges::find_if(_vehicles, [&](const Watched& each) {
        return each.body && each.body->GetObject().GetInstanceId() == vehicle.id;
    });
    if (!printsFigures || found == _vehicles.end()) {
        return;
    }
    const SceneObject& object = found->body->GetObject();
    std::printf("%s\n", engine::Format("{0}: {1} at {2:F1} {3:F1}, {4:F0} km/h, heading {5:F0}; brakes for: {6}", what,
                                       object.GetName(), vehicle.position.x, vehicle.position.z,
                                       vehicle.velocity.Length() * 3.6f, GetHeading(vehicle.forward), GetReason(object))
                            .c_str());
}

// Made anew in each step, so the judge sees a signal change without delay. Without rules or graph
// there are no stop lines.
void TrafficWatch::FindStopLines() {
    _lines.clear();
    const Ref<traffic::TrafficRuleSystem> rules = traffic::TrafficRuleSystem::TryGetInstance();
    const auto graph = traffic::RuntimePathMergeSystem::TryGetInstance();
    if (!rules || !graph) {
        return;
    }
    for (const Ref<traffic::ITrafficControl>& control : rules->GetControls()) {
        const Ref<traffic::TrafficSignal> signal = control.As<traffic::TrafficSignal>();
        // Controls that aren't signals yield an empty list, and ids that the graph doesn't know
        // are passed over. Any phase but Red counts as not red.
        for (const int id : signal ? signal->GetBoundWaypointIds() : std::vector<int>()) {
            if (const traffic::RuntimeWaypoint* waypoint = graph->TryGetWaypoint(id)) {
                _lines.push_back(
                    {waypoint->worldPosition, waypoint->GetForward(), signal->GetPhase() == traffic::SignalPhase::Red});
            }
        }
    }
}

void TrafficWatch::FindVehicles() {
    std::erase_if(_vehicles, [](const Watched& each) { return !each.body; });
    for (const Ref<Body>& body : engine::Scenes::FindAll<Body>()) {
        SceneObject& object = body->GetObject();
        const bool isPlayer = IsOn(object, Layer::Player);
        // A body that has a witness is skipped, so no vehicle is listed twice and the blame
        // handler below is added once per object.
        if ((!isPlayer && !IsOn(object, Layer::AIVehicle)) || object.GetComponent<ContactWitness>()) {
            continue;
        }
        object.AddComponent<ContactWitness>().watch = this;
        if (const auto counter = object.GetComponentInChildren<vehicle::PlayerCollisionCounter>()) {
            counter->OnPlayerCollisionEvent.Add(this, [this](int /*layer*/) { _judge.NoteBlame(); });
        }
        // Measured once, when the vehicle is found. The extents are half sizes: a bus 12 m long
        // gives a halfLength of 6.
        const engine::Bounds bounds = MeasureBody(*body);
        // A body that belongs to a vehicle identified by another body is towed.
        const bool isTowed = FindVehicleId(*body) != VehicleId{body->GetInstanceId()};
        _vehicles.push_back({body, bounds.center, bounds.extents.z, bounds.extents.x, isPlayer, isTowed});
    }
}

// Far away a vehicle is so small that nobody misses it.
void TrafficWatch::LookFromBus() {
    constexpr float sight = 100.0f; // metres
    const Ref<engine::Camera> camera = engine::Camera::GetMain();
    const bool hasPlayer = std::ranges::any_of(_vehicles, &Watched::isPlayer);
    for (Watched& each : _vehicles) {
        const Vector3 place = each.body->GetObject().TransformPoint(each.middle);
        const Vector3 eyes = camera ? camera->GetObject().GetPosition() : Vector3{};
        // The cheap tests come first, so a line is only cast to vehicles that are near and in
        // view. It goes to the middle: a vehicle whose middle is behind a wall counts as unseen,
        // even if its end shows. Without the player's bus none is seen.
        each.isSeen = camera && hasPlayer && Distance(eyes, place) < sight &&
                      IsBoxInside(camera->GetFrustum(), {place, {1, 1, 1}}) &&
                      !engine::Physics::IsLineBlocked(eyes, place, {.layers = foundation::wallLayers});
    }
}

// Whoever sits in a vehicle isn't in its way.
void TrafficWatch::FindPeople() {
    _people = engine::Scenes::FindAll<Body>();
    // Stays valid for up to a second, so WatchPeople tests again whether each body is still there.
    std::erase_if(_people, [](const Ref<Body>& body) {
        const SceneObject& object = body->GetObject();
        return !(IsOn(object, Layer::Pedestrian) || IsOn(object, Layer::Passenger)) ||
               object.GetComponentInParents<ContactWitness>();
    });
}

void TrafficWatch::PrintFigures(double now) {
    // The first call only starts the clock; the first figures come a minute later.
    if (_printedAt < 0) {
        _printedAt = now;
    }
    if (!printsFigures || now - _printedAt < 60) {
        return;
    }
    // Adding 60 instead of taking the present time keeps the beat: begun at 3.00 and printed at
    // 63.01, the next are due at 123.00, not 123.01.
    _printedAt += 60;
    const TrafficFigures figures = _judge.GetFigures();
    engine::Json line = engine::ToJson(figures);
    engine::Json::List faults;
    for (std::string& fault : figures.FindFaults()) {
        faults.push_back(std::move(fault));
    }
    line.Set("faults", std::move(faults));
    std::printf("%s\n", line.Print().c_str());
    // Output into a pipe or file is buffered, so without this a reader would get the lines late.
    std::fflush(stdout);
}

// Nothing is watched until the command is typed. SECONDS becomes the judge's passLimit, not the
// length of a run.
void AddJudgeCommand() {
    engine::Console::Add(
        "traffic.judge",
        "[VEHICLES] [SECONDS]: prints each minute how well traffic flows; so long may passing the bus take",
        JudgeTraffic);
}

} // namespace ai_vehicles
