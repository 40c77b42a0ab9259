#include "game/traffic/tiles/TileControls.h"

#include "engine/assets/Resources.h"
#include "game/traffic/control/Crosswalk.h"
#include "game/traffic/control/TrafficIntersection.h"
#include "game/traffic/control/UncontrolledIntersection.h"
#include "game/traffic/graph/WaypointSystemDefinition.h"
#include "game/traffic/tiles/SignalHead.h"
#include "game/world/tiles/TileTemplates.h"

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

class ControlBuilder {
public:
    ControlBuilder(SceneObject& root, const world::TilePlan& plan)
        : _plan(plan), _controls(root.AddChild("Traffic Controls")) {}

    void Build() {
        for (int crossing = 0; crossing < static_cast<int>(_plan.crossings.size()); ++crossing) {
            AddJunction(crossing);
        }
        for (const world::PlannedZebra& zebra : _plan.zebras) {
            AddCrosswalk(zebra);
        }
        for (const world::PlannedMouth& mouth : _plan.mouths) {
            AddMouth(mouth);
        }
    }

private:
    // Two approaches never have green together: who turns right needn't look for a gap.
    void AddJunction(int index) {
        const world::PlannedCrossing& crossing = _plan.crossings[static_cast<std::size_t>(index)];
        SceneObject& object = AddPlace(_controls, "Junction", _plan.Beside(crossing.roads[0], crossing.at[0], 0));
        auto& junction = object.AddComponent<TrafficIntersection>();
        junction._greenTime = 15.0f;
        junction._yellowTime = 4.0f;
        junction._allRedTime = 2.0f;
        junction._mode = ActuationMode::Actuated;
        junction._playerMaxWait = 12.0f;
        junction._maxRedWait = 70.0f; // a little longer than all others take together
        for (const world::PlannedSignal& planned : _plan.signals) {
            if (planned.crossing != index) {
                continue;
            }
            TrafficSignal& signal = AddSignal(object, planned);
            const auto phase = static_cast<std::size_t>(planned.phase);
            junction._groups.resize(std::max(junction._groups.size(), phase + 1));
            junction._groups[phase].signals.push_back(&signal);
            _signals[{index, planned.phase}] = &signal;
        }
    }

    TrafficSignal& AddSignal(SceneObject& junction, const world::PlannedSignal& planned) {
        SceneObject& object = AddPlace(junction, "Signal", planned.stopLine);
        auto& signal = object.AddComponent<TrafficSignal>();
        signal._stopLineTagMask = WaypointSystemRegistry::Get("Vehicle")->TagBit("JunctionStart");
        signal._searchDistance = 1.5f; // other lanes' lines are farther away
        AddSignalHead(_controls, signal, planned.pole, Quaternion::LookRotation(-planned.forward));
        return signal;
    }

    // People walk while the vehicles that wait before them have red.
    void AddCrosswalk(const world::PlannedZebra& zebra) {
        const auto signal = _signals.find({zebra.crossing, zebra.phase});
        if (signal == _signals.end()) {
            return;
        }
        SceneObject& object = AddPlace(_controls, "Crosswalk", (zebra.from + zebra.to) * 0.5f);
        auto& crosswalk = object.AddComponent<Crosswalk>();
        crosswalk._pedEntryA = &AddPlace(object, "Kerb", zebra.from);
        crosswalk._pedEntryB = &AddPlace(object, "Kerb", zebra.to);
        crosswalk._roadSignal = signal->second;
    }

    // Who comes out of a street waits for those in the kerb lane.
    void AddMouth(const world::PlannedMouth& mouth) {
        const float kerbLane = mouth.side * _plan.GetRoad(mouth.trunk).road.section.GetLane(1);
        SceneObject& object = AddPlace(_controls, "Mouth", _plan.Beside(mouth.trunk, mouth.at, kerbLane));
        SceneObject& street = AddPlace(object, "Side Street", _plan.lanes.At(mouth.giveWay).position);
        auto& junction = object.AddComponent<UncontrolledIntersection>();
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
    if (tile && !tile->plan->lanes.waypoints.empty()) {
        ControlBuilder(root, *tile->plan).Build();
    }
}

} // namespace

void TileControls::Register() {
    [[maybe_unused]] static const engine::Token listener = engine::Resources::OnTemplateBuilt.Add(&AddControls);
}

} // namespace traffic
