/*
 * Hands the junctions of a tile from TrafficIntersection over to a SignalController each. For
 * every approach a new object gathers the lamps and countdown digits of all its heads in one
 * SignalVisual, and a SignalItem ties that to the controller. The lamps stay where they are in the
 * tile; only references to them are collected.
 */
#include "game/older/roads/SignalModifier.h"

#include "game/devtools/proving/SignalController.h"
#include "game/traffic/control/TrafficIntersection.h"

#include <algorithm>

using devtools::SignalController;
using devtools::SignalItem;
using devtools::SignalType;
using engine::Ref;
using traffic::SignalVisual;
using traffic::TrafficIntersection;
using traffic::TrafficLightVisual;

namespace older {

COMPONENT_CODE(SignalModifier)

// The older controller switches objects, the present one their renderers.
static void TakeLamps(const traffic::LampObjects& lamps, traffic::LampObjects& all) {
    for (const Ref<engine::SceneObject>& lamp : lamps) {
        for (const Ref<engine::MeshRenderer>& renderer : lamp->GetComponentsInChildren<engine::MeshRenderer>(true)) {
            // A renderer that was off when the lamps were taken over would stay dark even when the
            // controller switches its object on.
            renderer->SetEnabled(true);
        }
        all.push_back(lamp);
    }
}

// All heads of an approach show the same.
static void TakeHeads(const traffic::PhaseGroup& approach, const engine::SceneObject& tile, SignalVisual& lamps) {
    for (const Ref<TrafficLightVisual>& head : tile.GetComponentsInChildren<TrafficLightVisual>(true)) {
        // Heads are searched in the whole tile, so those that belong to other approaches or
        // junctions must be sorted out by their signal.
        if (std::ranges::find(approach.signals, head->_signal) == approach.signals.end()) {
            continue;
        }
        // The head's own component must rest, or it would go on switching the same lamps against
        // the controller.
        head->SetEnabled(false);
        const SignalVisual& own = *head->GetComponent<SignalVisual>();
        TakeLamps(own.red, lamps.red);
        TakeLamps(own.yellow, lamps.yellow);
        TakeLamps(own.green, lamps.green);
        for (const Ref<traffic::CountdownDigits>& digits : own.timer) {
            digits->SetColor(engine::Color::FromHex(0xFFB830)); // whatever the lamps show
            lamps.timer.push_back(digits);
        }
    }
}

void SignalModifier::Initialize() {
    for (const Ref<TrafficIntersection>& junction : GetObject().GetComponentsInChildren<TrafficIntersection>()) {
        junction->SetEnabled(false);
        auto& controller = junction->GetObject().AddChild("Older Signals").AddComponent<SignalController>();
        controller.signalType = SignalType::Normal;
        // The items keep the order of the junction's groups.
        for (const traffic::PhaseGroup& approach : junction->_groups) {
            engine::SceneObject& place = controller.GetObject().AddChild("Approach");
            auto& lamps = place.AddComponent<SignalVisual>();
            TakeHeads(approach, GetObject(), lamps);
            auto& item = place.AddComponent<SignalItem>();
            item.signalController = &controller;
            item.lamps = &lamps;
            // Added last, when the item already knows its controller and its lamps.
            controller.items.push_back(&item);
        }
    }
}

} // namespace older
