/*
 * Gives a planned tile its traffic rules when its template is built: signals at crossings,
 * crosswalks, zebras where people and vehicles take turns, and giving way where a side street
 * comes out. Register hooks AddControls to the template event, and AddControls hands the tile's
 * plan to a ControlBuilder, which puts scene objects and control components under one "Traffic
 * Controls" child. Junctions are built before zebras, as a crosswalk looks up the signal that its
 * junction has made. Stop lines are placed on lane waypoints or at planned positions, for the
 * controls to find the lanes near them.
 */
#include "game/traffic/tiles/TileControls.h"

#include "engine/assets/Resources.h"
#include "game/traffic/control/Crosswalk.h"
#include "game/traffic/control/LoopBlink.h"
#include "game/traffic/control/TrafficIntersection.h"
#include "game/traffic/control/UncontrolledIntersection.h"
#include "game/traffic/graph/WaypointSystemDefinition.h"
#include "game/traffic/tiles/SignalHead.h"
#include "game/world/builders/ModelAsset.h"
#include "game/world/builders/StreetProps.h"
#include "game/world/builders/Surfaces.h"
#include "game/world/tiles/TileTemplates.h"

#include <algorithm>
#include <cmath>
#include <map>

namespace traffic {

using engine::Quaternion;
using engine::Ref;
using engine::SceneObject;
using engine::Vector3;

namespace {

SceneObject& AddPlace(SceneObject& parent, const char* name, Vector3 position) {
    SceneObject& place = parent.AddChild(name);
    place.SetPosition(position);
    return place;
}

// A board, and two amber lamps above it that blink in turn.
void AddZebraSign(SceneObject& parent, Vector3 foot, Vector3 towardsDrivers) {
    using world::ModelAsset;
    constexpr float period = 0.6f, height = 2.98f, apart = 0.17f; // seconds and metres
    static const ModelAsset board = ModelAsset::Make("Zebra Sign", world::BuildRoadSign(world::RoadSign::School),
                                                     world::GetTownMaterial(), {40, 140});
    SceneObject& sign = board.Place(parent, foot, Quaternion::LookRotation(towardsDrivers));
    for (const float side : {-apart, apart}) {
        SceneObject& lamp =
            AddGlowingLamp(sign, {side, height, 0.05f}, Quaternion::Identity(), 0.7f, engine::Color::FromHex(0xFFB020));
        auto& blink = lamp.AddComponent<LoopBlink>();
        // A whole cycle takes 1.2 s, and the right lamp starts 0.6 s into it, so one is lit while
        // the other is dark. A random phase would break that.
        blink._onSeconds = blink._offSeconds = period;
        blink._randomPhase = false;
        blink._phase = side > 0 ? period : 0.0f;
    }
}

// Lives for a single Build. It holds the plan by reference, so the plan must outlast it, and the
// constructor already adds the child object to the root.
class ControlBuilder {
public:
    ControlBuilder(SceneObject& root, const world::TilePlan& plan)
        : _plan(plan), _controls(root.AddChild("Traffic Controls")) {}

    void Build() {
        for (int crossing = 0; crossing < static_cast<int>(_plan.crossings.size()); ++crossing) {
            AddJunction(crossing);
        }
        // Needs the junctions' signals in _signals: built earlier, the crosswalks would find none
        // and be left out.
        for (const world::PlannedZebra& zebra : _plan.zebras) {
            zebra.takesTurns ? AddOpenZebra(zebra) : AddCrosswalk(zebra);
        }
        for (const world::PlannedMouth& mouth : _plan.mouths) {
            AddMouth(mouth);
        }
    }

private:
    // Two approaches never have green together: a vehicle that turns right needn't look for a gap.
    void AddJunction(int index) {
        const world::PlannedCrossing& crossing = _plan.crossings[static_cast<std::size_t>(index)];
        SceneObject& object = AddPlace(_controls, "Junction", _plan.Beside(crossing.roads[0], crossing.at[0], 0));
        auto& junction = object.AddComponent<TrafficIntersection>();
        junction._greenTime = 15.0f;
        junction._yellowTime = 4.0f;
        junction._allRedTime = 2.0f;
        junction._mode = ActuationMode::Actuated;
        // With four phases the other three take 3 * (15 + 4 + 2) = 63 s.
        junction._maxRedWait = 70.0f; // a little longer than all others take together
        for (const world::PlannedSignal& planned : _plan.signals) {
            if (planned.crossing != index) {
                continue;
            }
            TrafficSignal& signal = AddSignal(object, planned);
            const auto phase = static_cast<std::size_t>(planned.phase);
            // Signals may come in any order of phase: if phase 2 is first, the list grows to three
            // groups and the others are filled later. A phase must not be negative, as it is used
            // as an index.
            junction._groups.resize(std::max(junction._groups.size(), phase + 1));
            junction._groups[phase].signals.push_back(&signal);
            // Signals of one phase share a group, so it doesn't matter that a later one replaces
            // an earlier one here.
            _signals[{index, planned.phase}] = &signal;
        }
    }

    TrafficSignal& AddSignal(SceneObject& junction, const world::PlannedSignal& planned) {
        SceneObject& object = AddPlace(junction, "Signal", planned.stopLine);
        auto& signal = object.AddComponent<TrafficSignal>();
        signal._stopLineTagMask = WaypointSystemRegistry::Get("Vehicle")->TagBit("JunctionStart");
        signal._searchDistance = 1.5f; // other lanes' lines are farther away
        // Turned against the traffic, to face those who wait at the line. The head hangs on the
        // common parent, since it stands at the pole and not at the stop line.
        AddSignalHead(_controls, signal, planned.pole, Quaternion::LookRotation(-planned.forward));
        return signal;
    }

    // People walk while the vehicles that wait before them have red.
    void AddCrosswalk(const world::PlannedZebra& zebra) {
        const auto signal = _signals.find({zebra.crossing, zebra.phase});
        // Without a signal of that crossing and phase there is nothing to walk by, and the zebra
        // gets no crosswalk.
        if (signal == _signals.end()) {
            return;
        }
        SceneObject& object = AddPlace(_controls, "Crosswalk", (zebra.from + zebra.to) * 0.5f);
        auto& crosswalk = object.AddComponent<Crosswalk>();
        crosswalk._pedEntryA = &AddPlace(object, "Kerb", zebra.from);
        crosswalk._pedEntryB = &AddPlace(object, "Kerb", zebra.to);
        crosswalk._roadSignal = signal->second;
    }

    // People ask for their turn by waiting at the kerb.
    void AddOpenZebra(const world::PlannedZebra& zebra) {
        SceneObject& object = AddPlace(_controls, "Zebra", (zebra.from + zebra.to) * 0.5f);
        auto& crosswalk = object.AddComponent<Crosswalk>();
        crosswalk._pedEntryA = &AddPlace(object, "Kerb", zebra.from);
        crosswalk._pedEntryB = &AddPlace(object, "Kerb", zebra.to);
        crosswalk._walksOnCall = true;
        crosswalk._searchDistance = 1.0f;
        std::vector<Vector3> ways;
        for (const world::LaneLink& link : _plan.lanes.links) {
            const world::LaneWaypoint& before = _plan.lanes.At(link.from);
            if (link.isLaneChange || !LiesAcross(zebra, before.position, _plan.lanes.At(link.to).position)) {
                continue;
            }
            crosswalk._vehicleStopLines.push_back(&AddPlace(object, "Stop Line", FindStop(zebra, link.from)));
            // Keeps one direction for all lanes that run roughly the same way: two lanes each way
            // give four stop lines but two signs.
            if (std::ranges::none_of(ways, [&](Vector3 way) { return Dot(way, before.forward) > 0; })) {
                ways.push_back(before.forward);
            }
        }
        for (const Vector3 way : ways) { // on their left, a little before the zebra
            constexpr float before = 3.2f, fromWalkers = 0.9f;
            // For a way of (0, 0, 1) right is (1, 0, 0). With ends at x = -6 and x = 6 the left
            // one, -6, is chosen, and the sign stands at x = -5.1, z = -3.2, looking back at the
            // drivers.
            const Vector3 right = Cross(Vector3::Up(), way);
            const Vector3 kerb = Dot(zebra.from - zebra.to, right) < 0 ? zebra.from : zebra.to;
            AddZebraSign(_controls, kerb - way * before + right * fromWalkers, -way);
        }
    }

    // A link crosses when its ends lie on different sides of the zebra's line and its middle falls
    // between the two kerbs. For a zebra from x = 0 to 10, a link from (3, 0, -4) to (3, 0, 2)
    // gives 4 and -2, with 3 beside, and counts. A waypoint right on the line belongs to the
    // positive side, so of two links that meet there and go straight on just one counts.
    static bool LiesAcross(const world::PlannedZebra& zebra, Vector3 from, Vector3 to) {
        const Vector3 across = (zebra.to - zebra.from).Normalized(), along = Cross(Vector3::Up(), across);
        const float first = Dot(from - zebra.from, along), second = Dot(to - zebra.from, along);
        const float beside = Dot((from + to) * 0.5f - zebra.from, across);
        return (first < 0) != (second < 0) && beside > 0 && beside < Distance(zebra.from, zebra.to);
    }

    // The last waypoint of a lane from which one still sees the whole zebra.
    Vector3 FindStop(const world::PlannedZebra& zebra, int waypoint) const {
        constexpr float nearest = 5.0f; // metres
        const Vector3 along = Cross(Vector3::Up(), (zebra.to - zebra.from).Normalized());
        const Vector3 place = _plan.lanes.At(waypoint).position;
        const auto before = std::ranges::find_if(
            _plan.lanes.links, [&](const world::LaneLink& link) { return link.to == waypoint && !link.isLaneChange; });
        // Steps back once at most: from a waypoint 3 m before the zebra to the one that leads into
        // it, however far that is. A lane that begins there has none before it and keeps its own
        // place.
        const bool isTooNear = std::abs(Dot(place - zebra.from, along)) < nearest;
        return isTooNear && before != _plan.lanes.links.end() ? _plan.lanes.At(before->from).position : place;
    }

    // Vehicles that come out of a street wait for those in the kerb lane.
    void AddMouth(const world::PlannedMouth& mouth) {
        const float kerbLane = mouth.side * _plan.GetRoad(mouth.trunk).road.section.GetLane(1);
        SceneObject& object = AddPlace(_controls, "Mouth", _plan.Beside(mouth.trunk, mouth.at, kerbLane));
        SceneObject& street = AddPlace(object, "Side Street", _plan.lanes.At(mouth.giveWay).position);
        auto& junction = object.AddComponent<UncontrolledIntersection>();
        // Both lines belong to the junction, but just the street's is also listed as a side
        // street: that is what makes it the one that gives way.
        junction._approachStopLines = {&street, &AddPlace(object, "Road", _plan.lanes.At(mouth.before).position)};
        junction._sideStreetLines = {&street};
        junction._searchDistance = 1.0f;
    }

    const world::TilePlan& _plan;
    SceneObject& _controls;
    std::map<std::pair<int, int>, Ref<TrafficSignal>> _signals; // one of each crossing and phase
};

void AddControls(SceneObject& root) {
    const Ref<world::PlannedTile> tile = root.GetComponent<world::PlannedTile>();
    // Checked before the builder is made, so that templates without a plan or without lanes don't
    // get an empty child.
    if (tile && !tile->plan->lanes.waypoints.empty()) {
        ControlBuilder(root, *tile->plan).Build();
    }
}

} // namespace

void TileControls::Register() {
    // Being static, the listener is added once, however often this is called, and its token is
    // kept until the program ends. Templates built before the first call get no controls.
    [[maybe_unused]] static const engine::Token listener = engine::Resources::OnTemplateBuilt.Add(&AddControls);
}

} // namespace traffic
