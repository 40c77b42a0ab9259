/*
 * Draws, late in each frame, what the drivers near the first camera are up to: a line along the
 * route and a text above the roof with speed and reason. The drivers come from `VehicleRegistry`,
 * and their state is only read. Labels are kept from frame to frame and handed out anew from index
 * 0, so a label belongs to no fixed vehicle; those left over are hidden.
 */
#include "game/ai_vehicles/brain/TrafficView.h"

#include "engine/core/Format.h"
#include "engine/render/Camera.h"
#include "engine/render/DebugLines.h"
#include "engine/scene/SceneObject.h"
#include "game/ai_vehicles/brain/BehaviourTreeVehicleBrain.h"
#include "game/ai_vehicles/brain/VehicleRegistry.h"

#include <algorithm>

namespace ai_vehicles {

using engine::Color;
using engine::DebugLines;
using engine::Format;
using engine::SceneObject;
using engine::WorldLabel;

COMPONENT_CODE(TrafficView)

namespace {

constexpr int shownWaypoints = 8;
constexpr Vector3 aboveRoad{0, 0.4f, 0};
constexpr Vector3 aboveRoof{0, 3.2f, 0};
constexpr float letterSize = 0.03f; // of the distance, so that near and far texts look alike

// The line begins at the vehicle itself and runs to the waypoint it heads for, then on from one to
// the next. With index 5, a route of 20 waypoints is drawn from 5 to 12, one of 10 from 5 to 9.
void DrawRoute(const VehicleContext& driver, Color color) {
    Vector3 from = driver.own.GetPosition();
    const int end =
        std::min(static_cast<int>(driver.route.GetWaypoints().size()), driver.route.GetIndex() + shownWaypoints);
    for (int i = driver.route.GetIndex(); i < end; ++i) {
        const Vector3 to = driver.route.WaypointPos(i);
        DebugLines::Add(from + aboveRoad, to + aboveRoad, color);
        from = to;
    }
}

} // namespace

// Grows the pool by one label at most, so `index` must not exceed the number of labels;
// `EachLateFrame` keeps to this by counting up in single steps.
WorldLabel& TrafficView::GetLabel(std::size_t index) {
    if (index == _labels.size()) {
        WorldLabel& label = GetObject().AddChild("Driver").AddComponent<WorldLabel>();
        label.SetGlow(1);
        _labels.push_back(&label);
    }
    return *_labels[index];
}

void TrafficView::EachLateFrame() {
    const std::vector<engine::Ref<engine::Camera>> cameras = engine::Camera::GetAll();
    if (cameras.empty()) {
        return;
    }
    const Vector3 eye = cameras.front()->GetObject().GetPosition();
    std::size_t shown = 0;
    for (const VehicleRegistry::Brain& brain : VehicleRegistry::GetAll()) {
        const VehicleContext* driver = brain->GetContext();
        const Vector3 place = brain->GetObject().GetPosition();
        const float distance = Distance(place, eye);
        if (!driver || distance > reach) {
            continue;
        }
        const std::string_view reason = driver->GetReason();
        // Green means that nothing holds the driver up, amber that he has a reason to brake or
        // stand.
        const Color color = reason.empty() ? Color::FromHex(0x60E070) : Color::FromHex(0xFFC030);
        DrawRoute(*driver, color);
        WorldLabel& label = GetLabel(shown++);
        // The factor turns m/s into km/h: 10 m/s reads as 36. A free driver shows the number
        // alone.
        label.SetText(Format("{0:F0} {1}", brain->GetSpeed() * 3.6f, reason));
        label.SetColor(color);
        label.SetStyle({.size = distance * letterSize, .horizontal = engine::HorizontalAlignment::Center});
        label.GetObject().SetActive(true);
        // Taking over the camera's rotation keeps the text parallel to the screen from wherever it
        // is seen.
        label.GetObject().SetPose(place + aboveRoof, cameras.front()->GetObject().GetRotation());
    }
    // Goes on where the drivers ended: with five labels and three drivers shown, labels 3 and 4
    // are switched off and wait for reuse.
    for (; shown < _labels.size(); ++shown) {
        _labels[shown]->GetObject().SetActive(false);
    }
}

} // namespace ai_vehicles
