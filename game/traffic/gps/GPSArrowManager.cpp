/*
 * Lays a fixed pool of arrows along a curve through the route's points and colours them by signal.
 * A new route goes through Follow, which works out how far the last arrow lies behind the first
 * point, and then Draw, which walks the curve in short pieces and sets an arrow whenever the
 * spacing is used up. Draw also notes a signal for each arrow; ShowSignals reads the phases at
 * every update, as lights change while the route does not.
 */
#include "game/traffic/gps/GPSArrowManager.h"

#include "engine/physics/Layers.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/Layers.h"
#include "game/traffic/control/TrafficRuleSystem.h"
#include "game/traffic/control/TrafficSignal.h"
#include "game/traffic/graph/PathSystemService.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/traffic/graph/WaypointSystemDefinition.h"
#include "game/ui/Theme.h"

#include <algorithm>
#include <cmath>

namespace traffic {

using engine::MeshRenderer;
using engine::Ref;
using engine::SceneObject;
using engine::Vector3;

COMPONENT_CODE(GPSArrowManager)

namespace {

constexpr int stepsPerSegment = 8;
constexpr float aboveRoad = 0.06f; // metres
constexpr int fading = 8;          // arrows at the far end that get fainter

// A smooth curve from one point of the route to the next.
struct Segment {
    Vector3 from, leaving, arriving, to;

    // `before` is the point that lies behind the route's first one.
    Segment(const std::vector<Vector3>& points, std::size_t i, std::optional<Vector3> before) {
        // At the ends of the route the end point itself stands in for the missing neighbour, so
        // two points are enough for a curve.
        const Vector3 last = i > 0 ? points[i - 1] : before.value_or(points[0]);
        const Vector3 next = points[std::min(i + 2, points.size() - 1)];
        from = points[i];
        to = points[i + 1];
        // A sixth of the way between the neighbours gives a Catmull-Rom curve in Bezier form, so
        // segments join without a kink. For points at 0, 6, 12 and 18 m the middle one has leaving
        // = 6 + 12 / 6 = 8 and arriving = 12 - 12 / 6 = 10.
        leaving = from + (to - last) / 6.0f;
        arriving = to - (next - from) / 6.0f;
    }

    Vector3 At(float t) const {
        const float s = 1 - t;
        return from * (s * s * s) + leaving * (3 * s * s * t) + arriving * (3 * s * t * t) + to * (t * t * t);
    }
    Vector3 GetTangent(float t) const {
        const float s = 1 - t;
        return (leaving - from) * (3 * s * s) + (arriving - leaving) * (6 * s * t) + (to - arriving) * (3 * t * t);
    }
    // Sums the same eight chords that Draw walks. A finer measure would differ a little from
    // Draw's and make the arrows creep as the route gets shorter.
    float Measure() const {
        float length = 0.0f;
        for (int step = 0; step < stepsPerSegment; ++step) {
            length += Distance(At(GetShare(step)), At(GetShare(step + 1)));
        }
        return length;
    }
    static float GetShare(int step) { return static_cast<float>(step) / stepsPerSegment; }
};

// Two slanted bars that meet in a point, flat on the road.
const std::shared_ptr<engine::Mesh>& GetArrowMesh() {
    static const std::shared_ptr<engine::Mesh> mesh = [] {
        constexpr float halfWidth = 1.15f, depth = 1.5f, bar = 1.5f; // metres
        engine::MeshData data;
        for (const float side : {-1.0f, 1.0f}) {
            const Vector3 tip{0, 0, depth}, notch{0, 0, depth - bar};
            const Vector3 end{side * halfWidth, 0, 0}, back{side * halfWidth, 0, -bar};
            // The bars are mirror images, so their corners go in opposite order to keep both
            // facing the same way.
            if (side < 0) {
                data.AddQuad(back, end, tip, notch);
            } else {
                data.AddQuad(notch, tip, end, back);
            }
        }
        return engine::Mesh::Create(std::move(data), "Way Arrow");
    }();
    return mesh;
}

const std::shared_ptr<engine::Material>& GetArrowMaterial() {
    static const std::shared_ptr<engine::Material> material = [] {
        std::shared_ptr<engine::Material> made = engine::Material::Create("guide", "Way Arrow");
        made->renderQueue = engine::RenderQueue::transparent;
        made->castsShadow = false;
        return made;
    }();
    return material;
}

// The light that holds beyond a waypoint, when `before` is the one that held up to it: from its stop line until the
// junction is behind.
Ref<TrafficSignal> FindSignal(int waypoint, const Ref<TrafficSignal>& before) {
    const Ref<RuntimePathMergeSystem> roads = RuntimePathMergeSystem::TryGetInstance();
    const Ref<TrafficRuleSystem> rules = TrafficRuleSystem::TryGetInstance();
    int tags = 0;
    if (!roads || !rules || !roads->GetPathQuery()->TryGetWaypointTags(waypoint, tags)) {
        return nullptr;
    }
    const Ref<WaypointSystemDefinition> system = WaypointSystemRegistry::Get("Vehicle");
    // JunctionStart is asked first, so a waypoint that ends one junction and begins the next takes
    // the new light. Where no signal controls the start there is none, and GetColor shows that
    // like open road.
    return (tags & system->TagBit("JunctionStart")) != 0 ? rules->TryGetControl(waypoint).As<TrafficSignal>()
           : (tags & system->TagBit("JunctionEnd")) != 0 ? Ref<TrafficSignal>()
                                                         : before;
}

engine::Color GetColor(const Ref<TrafficSignal>& signal) {
    const SignalPhase phase = signal ? signal->GetPhase() : SignalPhase::Yellow;
    return phase == SignalPhase::Red     ? ui::colors::berry
           : phase == SignalPhase::Green ? ui::colors::leaf
                                         : ui::colors::sun;
}

} // namespace

void GPSArrowManager::WhenCreated() {
    // A spacing of 0 would make fmod in Follow return NaN and let Draw heap the arrows in one
    // place.
    _arrowSpacing = std::max(_arrowSpacing, 0.5f);
    for (int i = 0; i < _gpsArrowCount; ++i) {
        SceneObject& object = GetObject().AddChild("Arrow");
        object.SetLayer(static_cast<int>(foundation::Layer::Marker));
        auto& arrow = object.AddComponent<MeshRenderer>();
        arrow.SetMesh(GetArrowMesh(), GetArrowMaterial());
        arrow.shadowCasting = engine::ShadowCasting::Off;
        arrow.isForcedOff = true;
        // With 30 arrows, numbers 0 to 22 get the full 0.9 and the last gets 0.9 / 8, about 0.11.
        // ShowSignals changes the colour later but keeps this alpha.
        const float share = std::min(1.0f, static_cast<float>(_gpsArrowCount - i) / fading);
        arrow.tint = ui::colors::sun.WithAlpha(0.9f * share);
        _arrows.push_back(&arrow);
    }
    _signals.resize(_arrows.size());
}

void GPSArrowManager::OnGPSUpdate(const GPSInfoData& info) {
    // Objects are compared, not contents, so a changed route must come as a new object. It must
    // not be null; an empty one hides the arrows.
    if (info.route != _route) {
        Follow(info.route);
        Draw();
    }
    ShowSignals();
}

// Arrows stay where they are when the route only gets shorter: the curve through what is left remains the same, and
// what the bus has left behind is taken off the way to the next arrow. Another route begins with an arrow.
void GPSArrowManager::Follow(const std::shared_ptr<const GPSRoute>& route) {
    const std::vector<int>& old = _route->waypointIds;
    const auto known = route->waypointIds.empty() ? old.end() : std::ranges::find(old, route->waypointIds[0]);
    // Tested before begin(), which equals end() while the old route is empty. A phase of one full
    // spacing puts the first arrow right on the first point.
    if (known == old.end()) {
        _arrowPhase = _arrowSpacing;
        _before.reset();
    } else if (known != old.begin()) {
        const auto passed = static_cast<std::size_t>(known - old.begin());
        for (std::size_t i = 0; i < passed; ++i) {
            _arrowPhase += Segment(_route->gpsPoints, i, _before).Measure();
        }
        // With a spacing of 8, a phase of 3 and 10 m left behind, 13 mod 8 = 5: the next arrow
        // comes 3 m on, where it stood before.
        _arrowPhase = std::fmod(_arrowPhase, _arrowSpacing);
        // Set after the loop, which still needs the old point for its first segment. It keeps the
        // bend of the new first segment as it was.
        _before = _route->gpsPoints[passed - 1];
    }
    _route = route;
}

void GPSArrowManager::Draw() {
    const std::vector<Vector3>& points = _route->gpsPoints;
    int placed = 0;
    float sinceLast = _arrowPhase;
    Ref<TrafficSignal> signal;
    for (std::size_t i = 0; i + 1 < points.size() && placed < _gpsArrowCount; ++i) {
        signal = FindSignal(_route->waypointIds[i], signal);
        const Segment segment(points, i, _before);
        for (int step = 0; step < stepsPerSegment; ++step) {
            const Vector3 from = segment.At(Segment::GetShare(step)), to = segment.At(Segment::GetShare(step + 1));
            const float length = Distance(from, to);
            sinceLast += length;
            while (sinceLast >= _arrowSpacing && placed < _gpsArrowCount) {
                sinceLast -= _arrowSpacing;
                // sinceLast is now what lies beyond the arrow. If 7 m had gone by before a piece
                // of 2 m, 9 - 8 = 1 m is left, so share = 1 - 1 / 2 = 0.5.
                const float share = length > 0.00001f ? engine::Clamp01(1 - sinceLast / length) : 1.0f;
                const Vector3 tangent = segment.GetTangent(Segment::GetShare(step) + share / stepsPerSegment);
                _signals[static_cast<std::size_t>(placed)] = signal;
                Place(placed++, Lerp(from, to, share), tangent);
            }
        }
    }
    for (std::size_t i = 0; i < _arrows.size(); ++i) {
        _arrows[i]->isForcedOff = static_cast<int>(i) >= placed;
    }
}

void GPSArrowManager::Place(int arrow, Vector3 position, Vector3 forward) {
    // Lifted a little, since an arrow level with the road would flicker against it.
    _arrows[static_cast<std::size_t>(arrow)]->GetObject().SetPose(position + Vector3{0, aboveRoad, 0},
                                                                  engine::Quaternion::LookRotation(forward));
}

void GPSArrowManager::ShowSignals() const {
    for (std::size_t i = 0; i < _arrows.size(); ++i) {
        _arrows[i]->tint = GetColor(_signals[i]).WithAlpha(_arrows[i]->tint.a);
    }
}

} // namespace traffic
