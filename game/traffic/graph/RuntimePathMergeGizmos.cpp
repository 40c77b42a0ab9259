/*
 * Draws the edges and lane links of the waypoints around the first camera as debug lines, anew in
 * each late frame. A console command turns this on and off by adding the component to the graph's
 * own object or destroying it. The drawing finds the graph through that shared object and only
 * reads from it.
 */
#include "game/traffic/graph/RuntimePathMergeGizmos.h"

#include "engine/core/Console.h"
#include "engine/core/Format.h"
#include "engine/render/Camera.h"
#include "engine/render/DebugLines.h"
#include "engine/scene/Scene.h"
#include "game/traffic/graph/IPathQueryService.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"

namespace traffic {

using engine::Color;
using engine::DebugLines;
using engine::Vector3;

COMPONENT_CODE(RuntimePathMergeGizmos)

namespace {

constexpr Vector3 above{0, 0.35f, 0}; // the asphalt

// The head's two strokes go 1 back and 0.4 to each side. From (0, 0, 0) to (0, 0, 10) the tip is
// at z = 10 and the strokes end at x = 0.4 and x = -0.4, z = 9, all lifted by 0.35.
void DrawArrow(Vector3 from, Vector3 to, Color color) {
    const Vector3 way = (to - from).Normalized();
    const Vector3 side = Cross(Vector3::Up(), way) * 0.4f;
    DebugLines::Add(from + above, to + above, color);
    DebugLines::Add(to + above, to + above - way + side, color);
    DebugLines::Add(to + above, to + above - way - side, color);
}

} // namespace

void RuntimePathMergeGizmos::EachLateFrame() {
    const std::vector<engine::Ref<engine::Camera>> cameras = engine::Camera::GetAll();
    // Without a camera there is no centre to search around, and front() needs at least one entry.
    if (cameras.empty()) {
        return;
    }
    const engine::Ref<RuntimePathMergeSystem> graph = GetComponent<RuntimePathMergeSystem>();
    const Color lane = Color::FromHex(0x30C8FF), walk = Color::FromHex(0x60E070);
    const Color join = Color::FromHex(0xFF4030), change = Color::FromHex(0xFFC030);
    graph->GetWaypointGrid().VisitAround(cameras.front()->GetObject().GetPosition(), reach, [&](int id) {
        const RuntimeWaypoint& from = *graph->TryGetWaypoint(id);
        const Color own = from.waypointType == WaypointType::Pedestrian ? walk : lane;
        for (const RuntimeWaypointEdge& edge : *graph->TryGetEdges(id)) {
            // Relies on every edge having a registered target. The graph keeps to that by removing
            // the edges into a path when the path goes.
            const RuntimeWaypoint& to = *graph->TryGetWaypoint(edge.toGlobalId);
            DrawArrow(from.worldPosition, to.worldPosition, edge.isMergedExternalEdge ? join : own);
        }
        // Null when the waypoint has no lane links. They are drawn as plain lines without a head.
        if (const std::vector<RuntimeLaneLink>* links = graph->TryGetLaneLinks(id)) {
            for (const RuntimeLaneLink& link : *links) {
                const RuntimeWaypoint& to = *graph->TryGetWaypoint(link.toGlobalId);
                DebugLines::Add(from.worldPosition + above, to.worldPosition + above, change);
            }
        }
    });
}

void RuntimePathMergeGizmos::AddCommand() {
    engine::Console::Add("traffic.graph", "shows or hides the road graph", [](const std::vector<std::string>&) {
        const engine::Ref<RuntimePathMergeSystem> graph = RuntimePathMergeSystem::GetInstance();
        const engine::Ref<RuntimePathMergeGizmos> shown = graph->GetComponent<RuntimePathMergeGizmos>();
        // Whether the component exists is the only record of the switch's state.
        if (shown) {
            shown->Destroy();
        } else {
            graph->GetObject().AddComponent<RuntimePathMergeGizmos>();
        }
        // The same summary comes back after showing and after hiding.
        return engine::Format("{0} waypoints in {1} paths, version {2}", graph->GetWaypointCount(),
                              graph->GetChunksByPathId().size(), graph->GetGraphVersion());
    });
}

} // namespace traffic
