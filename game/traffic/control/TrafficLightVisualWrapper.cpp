/*
 * Drives the lamp renderers and countdown digits of several signal heads from one
 * TrafficLightVisual. WhenCreated merges the heads' lamps by colour, keeps their renderers and
 * hooks three handlers to the visual's events. From then on the visual decides what is lit, and
 * the handlers pass it on to the heads.
 */
#include "game/traffic/control/TrafficLightVisualWrapper.h"

#include <algorithm>
#include <iterator>

namespace traffic {

using engine::MeshRenderer;
using engine::Ref;

COMPONENT_CODE(SignalVisual)
COMPONENT_CODE(TrafficLightVisualWrapper)

void TrafficLightVisualWrapper::WhenCreated() {
    LampObjects red, yellow, green;
    for (const Ref<SignalVisual>& head : signalVisual) {
        std::ranges::copy(head->red, std::back_inserter(red));
        std::ranges::copy(head->yellow, std::back_inserter(yellow));
        std::ranges::copy(head->green, std::back_inserter(green));
    }
    // The renderers must be collected before the lists are moved into the visual at the end.
    _redLamps = CollectRenderers(red);
    _yellowLamps = CollectRenderers(yellow);
    _greenLamps = CollectRenderers(green);

    TrafficLightVisual& visual = *GetComponent<TrafficLightVisual>();
    // In Callback mode the visual leaves the active state of the lamp objects alone, and
    // OnLampsChanged switches their renderers instead.
    visual._lampMode = LampDriveMode::Callback;
    visual.LampsChanged.Add(this, &TrafficLightVisualWrapper::OnLampsChanged);
    visual.SetTimerString.Add(this, &TrafficLightVisualWrapper::OnTimerTextUpdate);
    visual.SetTimerColor.Add(this, &TrafficLightVisualWrapper::OnTimerColorUpdate);
    // Comes last because it raises the current state at once if the visual is already enabled;
    // handlers added after it would miss that.
    visual.SetObjectsExternal(std::move(red), std::move(yellow), std::move(green));
}

TrafficLightVisualWrapper::Lamps TrafficLightVisualWrapper::CollectRenderers(const LampObjects& objects) {
    Lamps lamps;
    for (const Ref<engine::SceneObject>& object : objects) {
        if (object) {
            std::ranges::copy(object->GetComponentsInChildren<MeshRenderer>(true), std::back_inserter(lamps));
        }
    }
    return lamps;
}

void TrafficLightVisualWrapper::OnLampsChanged(bool red, bool yellow, bool green) {
    const auto light = [](const Lamps& lamps, bool isLit) {
        for (const Ref<MeshRenderer>& lamp : lamps) {
            // Renderers that already have the wanted state are left untouched.
            if (lamp && lamp->IsEnabled() != isLit) {
                lamp->SetEnabled(isLit);
            }
        }
    };
    light(_redLamps, red);
    light(_yellowLamps, yellow);
    light(_greenLamps, green);
}

void TrafficLightVisualWrapper::OnTimerTextUpdate(std::string text) {
    for (const Ref<SignalVisual>& head : signalVisual) {
        std::ranges::for_each(head->timer, [&](const auto& timer) { timer->SetText(text); });
    }
}

void TrafficLightVisualWrapper::OnTimerColorUpdate(engine::Color color) {
    for (const Ref<SignalVisual>& head : signalVisual) {
        std::ranges::for_each(head->timer, [&](const auto& timer) { timer->SetColor(color); });
    }
}

} // namespace traffic
