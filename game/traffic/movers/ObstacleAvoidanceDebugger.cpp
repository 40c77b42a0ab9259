/*
 * Draws lines around the movers that take part in avoidance, afresh after each frame's movement,
 * from what MoverManager and the movers report. The component keeps no state besides its display
 * settings. The console command switches the view by creating or destroying the scene object that
 * carries it, so whether it is shown depends on that object's existence alone.
 */
#include "game/traffic/movers/ObstacleAvoidanceDebugger.h"

#include "engine/core/Console.h"
#include "engine/core/Format.h"
#include "engine/render/DebugLines.h"
#include "engine/scene/Scene.h"
#include "game/traffic/movers/MoverManager.h"

#include <cmath>

using engine::Color;
using engine::DebugLines;
using engine::Ref;
using engine::Vector3;

namespace traffic {

COMPONENT_CODE(ObstacleAvoidanceDebugger)

static void DrawRing(Vector3 middle, float radius, Color color) {
    constexpr int corners = 16;
    const auto getCorner = [&](int i) {
        const float angle = 2.0f * engine::pi * static_cast<float>(i) / corners;
        return middle + Vector3{std::sin(angle), 0, std::cos(angle)} * radius;
    };
    // The last edge runs from corner 15 to corner 16, whose angle is a full turn, so the ring
    // closes without a special case.
    for (int i = 0; i < corners; ++i) {
        DebugLines::Add(getCorner(i), getCorner(i + 1), color);
    }
}

void ObstacleAvoidanceDebugger::Draw(const IMover& mover) const {
    constexpr float noticed = 0.05f; // m/s
    const Vector3 correction = mover.GetAvoidanceVelocity();
    const bool isAvoiding = correction.Length() > noticed;
    // Avoiding wins over walking: somebody who is pushed aside while he walks gets the first
    // colour, not the second.
    const Color color = isAvoiding                               ? Color::FromHex(0xFFC030)
                        : mover.GetVelocity().Length() > noticed ? Color::FromHex(0x60E070)
                                                                 : Color::FromHex(0x9AA3AD);
    const Vector3 feet = mover.GetCurrentPosition() + Vector3{0, 0.05f, 0};
    if (_showRadii) {
        DrawRing(feet, mover.GetRadius(), color);
        DrawRing(feet, mover.GetRadius() + MoverManager::GetLookAhead(), color);
    }
    if (_showAvoidanceVector && isAvoiding) {
        const Vector3 tip = feet + correction * _velocityArrowScale;
        // A quarter of the arrow, pointing back from its tip. For a level arrow `side` is as long
        // as `back`, so both barbs stand at 45 degrees to the shaft.
        const Vector3 back = (feet - tip) * 0.25f;
        const Vector3 side = Cross(Vector3::Up(), back);
        DebugLines::Add(feet, tip, color);
        DebugLines::Add(tip, tip + back + side, color);
        DebugLines::Add(tip, tip + back - side, color);
    }
}

void ObstacleAvoidanceDebugger::EachLateFrame() {
    for (const Ref<IMover>& mover : MoverManager::GetMovers()) {
        if (mover && mover->AvoidanceEnabled()) {
            Draw(*mover);
        }
    }
}

void ObstacleAvoidanceDebugger::AddCommand() {
    engine::Console::Add("people.evade", "shows or hides how people walk past each other",
                         [](const std::vector<std::string>&) -> std::string {
                             // An existing view is destroyed and the command ends there; otherwise
                             // it would add a second one on top.
                             if (const auto shown = engine::Scenes::FindFirst<ObstacleAvoidanceDebugger>()) {
                                 shown->GetObject().Destroy();
                                 return "";
                             }
                             engine::SceneObject::Create("Evasion View").AddComponent<ObstacleAvoidanceDebugger>();
                             return engine::Format("{0} people", MoverManager::GetMovers().size());
                         });
}

} // namespace traffic
