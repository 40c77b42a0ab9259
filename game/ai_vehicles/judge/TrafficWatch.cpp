#include "game/ai_vehicles/judge/TrafficWatch.h"

#include "engine/core/Console.h"
#include "engine/core/Json.h"
#include "engine/core/Time.h"
#include "engine/scene/Scene.h"
#include "game/ai_vehicles/physics/BodyMeasure.h"
#include "game/foundation/Layers.h"
#include "game/traffic/control/TrafficRuleSystem.h"
#include "game/traffic/control/TrafficSignal.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>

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

std::string JudgeTraffic(const std::vector<std::string>& arguments) {
    const auto read = [&](std::size_t i, long otherwise) {
        return i < arguments.size() ? std::strtol(arguments[i].c_str(), nullptr, 10) : otherwise;
    };
    TrafficWatch& watch = TrafficWatch::Begin(static_cast<int>(read(0, 0)));
    watch.GetJudge().passLimit = static_cast<float>(read(1, 60));
    return "";
}

} // namespace

void ContactWitness::WhenTouched(const engine::Contact& contact) {
    if (!watch || !contact.otherObject) {
        return;
    }
    TrafficJudge& judge = watch->_judge;
    const double now = Time::GetPhysicsNow();
    const int own = GetObject().GetInstanceId(), other = contact.otherObject->GetInstanceId();
    if (IsOn(*contact.otherObject, Layer::Pedestrian)) {
        judge.NoteHitPerson(now, own, other);
    } else if (contact.otherBody && contact.otherBody->GetComponent<ContactWitness>()) {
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
    return watch;
}

void TrafficWatch::EachPhysicsStep() {
    const double now = Time::GetPhysicsNow();
    if (_lookedAt < 0 || now - _lookedAt >= 1) {
        _lookedAt = now;
        FindVehicles();
    }
    _users.clear();
    for (const Watched& each : _vehicles) {
        if (!each.body || !each.body->IsActiveAndEnabled()) {
            continue;
        }
        const SceneObject& object = each.body->GetObject();
        _users.push_back({.id = object.GetInstanceId(),
                          .position = object.TransformPoint(each.middle),
                          .forward = object.GetForward(),
                          .velocity = each.body->GetVelocity(),
                          .halfLength = each.halfLength,
                          .halfWidth = each.halfWidth,
                          .isPlayer = each.isPlayer});
    }
    FindStopLines();
    _judge.Watch(now, _users, _lines);
    PrintFigures(now);
}

void TrafficWatch::FindStopLines() {
    _lines.clear();
    const Ref<traffic::TrafficRuleSystem> rules = traffic::TrafficRuleSystem::TryGetInstance();
    const auto graph = traffic::RuntimePathMergeSystem::TryGetInstance();
    if (!rules || !graph) {
        return;
    }
    for (const Ref<traffic::ITrafficControl>& control : rules->GetControls()) {
        const Ref<traffic::TrafficSignal> signal = control.As<traffic::TrafficSignal>();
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
        if ((!isPlayer && !IsOn(object, Layer::AIVehicle)) || object.GetComponent<ContactWitness>()) {
            continue;
        }
        object.AddComponent<ContactWitness>().watch = this;
        const engine::Bounds bounds = MeasureBody(*body);
        _vehicles.push_back({body, bounds.center, bounds.extents.z, bounds.extents.x, isPlayer});
    }
}

void TrafficWatch::PrintFigures(double now) {
    if (_printedAt < 0) {
        _printedAt = now;
    }
    if (!printsFigures || now - _printedAt < 60) {
        return;
    }
    _printedAt += 60;
    const TrafficFigures figures = _judge.GetFigures();
    engine::Json line = engine::ToJson(figures);
    engine::Json::List faults;
    for (std::string& fault : figures.FindFaults()) {
        faults.push_back(std::move(fault));
    }
    line.Set("faults", std::move(faults));
    std::printf("%s\n", line.Print().c_str());
    std::fflush(stdout);
}

void AddJudgeCommand() {
    engine::Console::Add(
        "traffic.judge",
        "[VEHICLES] [SECONDS]: prints each minute how well traffic flows; so long may passing the bus take",
        JudgeTraffic);
}

} // namespace ai_vehicles
