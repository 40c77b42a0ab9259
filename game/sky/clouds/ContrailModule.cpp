/*
 * Moves a handful of aircraft trails over a flat map of the sky in kilometres, and hands their
 * state to the shader that draws them. A start or a snap clears the trails, may put some in the
 * sky half way through their flight and sets the countdown to the next one. Each tick then moves
 * the active trails, runs the countdown while the weather has contrails, and publishes the result.
 * The fixed array of trails is what all steps share: an inactive slot is free, and the index of a
 * slot is also the number of its strip in the mesh.
 */
#include "game/sky/clouds/ContrailModule.h"

#include "engine/render/MeshRenderer.h"
#include "game/sky/SkyWeatherSystem.h"

#include <algorithm>
#include <cmath>

namespace sky {

using engine::Lerp;
using engine::MoveTowards;
using engine::Ref;
using engine::Vector2;
using engine::Vector3;
using engine::Vector4;

COMPONENT_CODE(ContrailModule)

// A strip for each trail: x is how far behind the aircraft, y the side, z the trail. The shader gives them their
// places.
static std::shared_ptr<engine::Mesh> MakeStrips() {
    constexpr int steps = 24;
    engine::MeshData data;
    for (int trail = 0; trail < ContrailModule::MaxTrails; ++trail) {
        for (int i = 0; i <= steps; ++i) {
            const float behind = static_cast<float>(i) / steps, which = static_cast<float>(trail);
            const std::uint32_t left = data.AddVertex({{behind, -1, which}, Vector3::Up(), {}, engine::Color::White()});
            const std::uint32_t right = data.AddVertex({{behind, 1, which}, Vector3::Up(), {}, engine::Color::White()});
            // The first pair of points has no pair before it, which also keeps one trail from
            // being joined to the next. Two vertices are added at each step, so `left - 2` and
            // `right - 2` are the pair before: with left 2 and right 3 the triangles are 0, 1, 2
            // and 1, 3, 2.
            if (i > 0) {
                data.AddTriangle(left - 2, right - 2, left);
                data.AddTriangle(right - 2, right, left);
            }
        }
    }
    return engine::Mesh::Create(std::move(data), "Contrails");
}

// A trail that fades out still counts, because it stays active until `fadeOut` has reached zero.
int ContrailModule::GetActiveCount() const {
    return static_cast<int>(std::ranges::count(_trails, true, &Trail::active));
}

float ContrailModule::GetAmount() const { return GetSystem() ? GetSystem()->weather.GetState().contrails : 0.0f; }

void ContrailModule::OnModuleStart() {
    _random = seed == 0 ? WeatherRandom::FromTime() : WeatherRandom(seed);
    GetSystem()->weather.OnWeatherChanged.Add(this, &ContrailModule::HandleWeatherChanged);
    Restart();
}

void ContrailModule::OnModuleStop() {
    // The event is only let go if there still is a system; the trails are cleared either way.
    if (SkyWeatherSystem* system = GetSystem()) {
        system->weather.OnWeatherChanged.Remove(this, &ContrailModule::HandleWeatherChanged);
    }
    _trails.fill({});
    // The view is hidden and kept, so a later start uses the same mesh and material again.
    if (_view) {
        _view->SetActive(false);
    }
}

void ContrailModule::HandleWeatherChanged(Ref<WeatherType> previous, Ref<WeatherType> current) {
    // Only the step from no contrails to some brings trails at once. No previous weather counts as
    // none, and a change between two weathers that both have them leaves the sky as it is.
    if (current->contrails > 0.0f && (!previous || previous->contrails <= 0.0f)) {
        Prewarm();
    }
}

void ContrailModule::Restart() {
    // Clearing comes first, since SpawnNow needs free slots and counts the active ones.
    _trails.fill({});
    Prewarm();
    ScheduleNext();
    Publish();
}

void ContrailModule::Prewarm() {
    if (GetAmount() <= 0.0f || _random.NextFloat() > prewarmChance) {
        return;
    }
    // One or two with equal chance, but no more than `maxAircraft`, so its default of 1 allows
    // just one.
    const int wanted = _random.NextFloat() < 0.5f ? 1 : 2;
    for (int i = 0; i < std::min(wanted, maxAircraft); ++i) {
        SpawnNow(true);
    }
}

void ContrailModule::ScheduleNext() {
    const float amount = GetAmount();
    // The logarithm gives random waits with a mean of 0.7, and with the fixed 0.3 the mean is 1.
    // The lower bound of 1e-4 keeps the logarithm finite and the factor below 6.75: with 75
    // seconds and an amount of 1 the wait lies between 22.5 and about 506 seconds. Without
    // contrails it is zero, so one is due as soon as the weather has some.
    const float wait = amount > 0.0f ? 0.3f - 0.7f * std::log(std::max(_random.NextFloat(), 1e-4f)) : 0.0f;
    _nextSpawn = meanIntervalSeconds / std::max(amount, 0.05f) * wait;
}

// They pass in front of the camera, from one side of the sky to the other.
bool ContrailModule::SpawnNow(bool alreadyFlying) {
    const auto free = std::ranges::find(_trails, false, &Trail::active);
    if (free == _trails.end() || GetActiveCount() >= maxAircraft) {
        return false;
    }
    // This random direction stays in use if there is no camera, or if it looks almost straight up
    // or down and has no direction on the map.
    float azimuth = _random.NextFloat() * 2.0f * engine::pi;
    if (const Ref<engine::Camera> camera = GetSystem() ? GetSystem()->GetTargetCamera() : nullptr) {
        const Vector3 forward = camera->GetObject().GetForward();
        azimuth = forward.x * forward.x + forward.z * forward.z > 1e-4f ? std::atan2(forward.z, forward.x) : azimuth;
    }
    // Up to about 60 degrees to either side of where the camera looks.
    const float angle = azimuth + _random.Range(-1.05f, 1.05f);
    const Vector2 nearest{std::cos(angle), std::sin(angle)};
    const float side = _random.NextFloat() < 0.5f ? 1.0f : -1.0f;
    const float approach = Lerp(closestApproachKm.x, closestApproachKm.y, _random.NextFloat());
    // The path is a chord of the sky's circle, and this is half of it, by Pythagoras: a closest
    // approach of 48 km gives the root of 6400 - 2304, which is 64 km. The heading is at right
    // angles to `nearest`, so going back by this much from the closest point puts the head on the
    // edge of the sky.
    const float halfWay = std::sqrt(std::max(SkyRadiusKm * SkyRadiusKm - approach * approach, 1.0f));
    Trail trail{.active = true, .head = {}, .heading = Vector2{-nearest.y, nearest.x} * side};
    trail.head = nearest * approach - trail.heading * halfWay;
    trail.maxLength = Lerp(trailLengthKm.x, trailLengthKm.y, _random.NextFloat());
    if (alreadyFlying) {
        // With a half way of 64 km it has flown 19 to 70 km, so it is somewhere between well
        // before and just past its closest point. It is fully visible at once.
        trail.travelled = halfWay * _random.Range(0.3f, 1.1f);
        trail.head += trail.heading * trail.travelled;
        trail.opacity = 1.0f;
    }
    trail.spread = Lerp(spread.x, spread.y, _random.NextFloat());
    *free = trail;
    return true;
}

void ContrailModule::Fly(Trail& trail, float deltaTime) {
    constexpr float fadesIn = 6.0f, fadesOut = 20.0f; // seconds
    const WeatherState& weather = GetSystem()->weather.GetState();
    const float way = speedKmPerSecond * deltaTime;
    trail.travelled += way;
    trail.opacity = MoveTowards(trail.opacity, 1.0f, deltaTime / fadesIn);
    // Wind carries the head as well, and 0.001 turns its metres into kilometres. `travelled`
    // counts only the aircraft's own way, so wind doesn't make the trail longer.
    trail.head += weather.GetWindDirectionXZ() * (0.001f * weather.windSpeed * deltaTime) + trail.heading * way;
    // A young trail reaches back only as far as it has flown, so it grows from its starting point
    // up to `maxLength`.
    const Vector2 tail = trail.head - trail.heading * std::min(trail.travelled, trail.maxLength);
    // Both ends are also outside, or on the edge, when a trail begins. The sign of the product
    // tells the two cases apart: it is negative on arrival, and positive once the tail has passed
    // the closest point.
    const bool hasLeft =
        trail.head.Length() > SkyRadiusKm && tail.Length() > SkyRadiusKm && Dot(tail, trail.heading) > 0.0f;
    if (hasLeft || weather.contrails <= 0.0f) {
        // `fadeOut` never rises again, so a trail that began to fade keeps what it lost even if
        // the weather changes back. At zero the slot becomes free.
        trail.fadeOut = MoveTowards(trail.fadeOut, 0.0f, deltaTime / fadesOut);
        trail.active = trail.fadeOut > 0.0f;
    }
}

void ContrailModule::OnModuleTick(float deltaTime) {
    for (Trail& trail : _trails) {
        if (trail.active) {
            Fly(trail, deltaTime);
        }
    }
    if (GetAmount() > 0.0f) {
        _nextSpawn -= deltaTime;
        if (_nextSpawn <= 0.0f) {
            // With a full sky this does nothing, and the turn is skipped: the next wait begins all
            // the same.
            SpawnNow(false);
            ScheduleNext();
        }
    }
    Publish();
}

engine::SceneObject& ContrailModule::GetView() {
    if (!_view) {
        _material = engine::Material::Create("contrail", "Contrails");
        _material->renderQueue = engine::RenderQueue::transparent - 100; // behind all that is nearer
        _material->isTwoSided = true;
        _material->castsShadow = false;
        _view = &GetObject().AddChild("Contrails");
        auto& renderer = _view->AddComponent<engine::MeshRenderer>();
        renderer.SetMesh(MakeStrips(), _material);
        renderer.shadowCasting = engine::ShadowCasting::Off;
    }
    return *_view;
}

// Drawn in any weather that may have some, so that its shader is made in time.
void ContrailModule::Publish() {
    const float amount = GetAmount();
    const Ref<engine::Camera> camera = GetSystem()->GetTargetCamera();
    const bool isSeen = camera && (amount > 0.0f || GetActiveCount() > 0);
    // Until there is something to show, neither mesh nor material is made. Once made, the view is
    // only switched on and off.
    if (!isSeen && !_view) {
        return;
    }
    engine::SceneObject& view = GetView();
    view.SetActive(isSeen);
    if (!isSeen) {
        return;
    }
    const engine::SceneObject& eye = camera->GetObject();
    view.SetPosition(eye.GetPosition() + eye.GetForward() * 2.0f); // in sight, wherever they are
    // All slots are sent each time, also the free ones with a strength of zero, because the mesh
    // has a strip for each.
    std::vector<Vector4> places(MaxTrails), looks(MaxTrails);
    for (std::size_t i = 0; i < MaxTrails; ++i) {
        const Trail& trail = _trails[i];
        // From an amount of 0.5 the weather allows full strength. An amount of 0.3 with an opacity
        // of 0.5 and no fading gives 0.6 * 0.5 = 0.3.
        const float shown = trail.active ? engine::Clamp01(2.0f * amount) * trail.opacity * trail.fadeOut : 0.0f;
        places[i] = {trail.head.x, trail.head.y, trail.heading.x, trail.heading.y};
        looks[i] = {std::min(trail.travelled, trail.maxLength), trail.spread, shown,
                    trail.head.Length() < SkyRadiusKm ? 0.8f * shown : 0.0f};
    }
    _material->values.SetVectors("_SW_ContrailA", std::move(places));
    _material->values.SetVectors("_SW_ContrailB", std::move(looks));
}

} // namespace sky
