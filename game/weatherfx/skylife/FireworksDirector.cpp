#include "game/weatherfx/skylife/FireworksDirector.h"

#include "engine/assets/Resources.h"
#include "engine/audio/SoundRecipes.h"
#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "engine/physics/Physics.h"
#include "game/sky/WeatherBridge.h"
#include "game/weather/EnvironmentDirector.h"
#include "game/weatherfx/skylife/FireworkPointSet.h"

#include <algorithm>
#include <cmath>

using namespace engine;

namespace weatherfx {

COMPONENT_CODE(FireworksDirector)

static constexpr float speedOfSound = 343.0f, minClimb = 10.0f;
static constexpr float drizzle = 0.1f; // more rain than that puts out their fuses
static constexpr std::array bangPaths{"Sounds/Weather/Bang 1", "Sounds/Weather/Bang 2"};

static float Between(Vector2 range) { return Random::Shared().Range(range.x, range.y); }

static Vector3 Choose(const std::vector<Vector3>& points) {
    return points[static_cast<std::size_t>(Random::Shared().Range(0, static_cast<int>(points.size())))];
}

static float GetChance() { return Random::Shared().Range(0.0f, 1.0f); }

void FireworksDirector::RegisterSounds() {
    AudioClip::Register(bangPaths[0], [] { return MakeFarBang(70.0f, 1.6f); });
    AudioClip::Register(bangPaths[1], [] { return MakeFarBang(95.0f, 1.1f); });
}

FireworksDirector& FireworksDirector::Add(SceneObject& parent) {
    SceneObject& object = parent.AddChild("Fireworks");
    auto& director = object.AddComponent<FireworksDirector>();
    for (Shot& shot : director._shots) {
        shot.Shell = &FireworkShell::Add(object);
        shot.Audio = &object.AddChild("Bang").AddComponent<AudioSource>();
        shot.Audio->group = "Master/World/Weather";
    }
    for (const char* bang : bangPaths) {
        Resources::LoadAny(bang); // making one takes longer than a frame
    }
    return director;
}

Routine FireworksDirector::WhenStarted() {
    constexpr float untilNextLook = 2.0f; // seconds
    for (;;) {
        const std::optional<Vector3> point = TryPickPoint();
        if (!point) {
            co_await Seconds(untilNextLook);
            continue;
        }
        Fire(*point);
        const bool isLate = weather::EnvironmentDirector::Current.Hour < _endHour;
        co_await Seconds(Between(_cooldown) * (isLate ? _lateCooldownScale : 1.0f));
    }
}

Vector3 FireworksDirector::GetEye() const { return _camera ? _camera->GetObject().GetPosition() : Vector3::Zero(); }

float FireworksDirector::GetFlatDistance(Vector3 point) const {
    const Vector3 away = point - GetEye();
    return std::hypot(away.x, away.z);
}

float FireworksDirector::GetFarness(float distance) const { return InverseLerp(_minDistance, _maxDistance, distance); }

float FireworksDirector::GetRadiusRatio(float distance) const {
    return std::tan(Lerp(_apparentRadius.x, _apparentRadius.y, GetFarness(distance)) * degreesToRadians);
}

float FireworksDirector::Raise(float height) const { return GetEye().y + _heightBoost * (height - GetEye().y); }

// Above the horizon with all of it.
float FireworksDirector::GetLeastHeight(float distance) const {
    return GetEye().y + distance * std::max(std::tan(_minElevation * degreesToRadians), 1.5f * _pickedRadius);
}

Vector3 FireworksDirector::GetOnScreen(float x, float y, float distance) const {
    const Ray ray = _camera->ViewportToRay({x, y});
    return ray.origin + ray.direction * (distance / std::max(std::hypot(ray.direction.x, ray.direction.z), 0.01f));
}

std::optional<Vector3> FireworksDirector::TryPickPoint() {
    _camera = Camera::GetMain();
    float rain = 0.0f;
    const bool isWet = sky::WeatherBridge::TryGetRain(rain) && rain > drizzle;
    if (!IsShowTime(weather::EnvironmentDirector::Current.Hour) || isWet || !bus) {
        return std::nullopt;
    }
    std::vector<Vector3> candidates;
    for (const Ref<FireworkPointSet>& set : FireworkPointSet::GetActive()) {
        std::ranges::copy_if(set->GetPoints(), std::back_inserter(candidates), [this](Vector3 point) {
            const Vector3 away = point - bus->GetPosition();
            const float distance = std::hypot(away.x, away.z);
            return distance >= _minDistance && distance <= _maxDistance;
        });
    }
    if (candidates.empty()) {
        return std::nullopt;
    }
    // Streets leave little of the sky: whom houses would hide tries elsewhere.
    constexpr int mostTries = 12;
    Vector3 chosen = Place(Choose(candidates));
    for (int i = 1; i < mostTries && IsHidden(chosen); ++i) {
        chosen = Place(Choose(candidates));
    }
    return chosen;
}

bool FireworksDirector::IsHidden(Vector3 point) const {
    return Physics::IsLineBlocked(GetEye(), point, {.ignored = bus->GetComponent<Body>()});
}

Vector3 FireworksDirector::Place(Vector3 point) {
    if (GetChance() < _frontBias) {
        return AimIntoSky(point);
    }
    const float distance = GetFlatDistance(point);
    _pickedRadius = GetRadiusRatio(distance);
    return {point.x, std::max(Raise(point.y), GetLeastHeight(distance)), point.z};
}

// As far away as the point, but where the camera looks, and with its top still on the screen.
Vector3 FireworksDirector::AimIntoSky(Vector3 point) {
    const float distance = GetFlatDistance(point);
    _pickedRadius = GetRadiusRatio(distance);
    if (!_camera) {
        return point;
    }
    const float margin = 0.5f * (1.0f - _frontScreenUse);
    const float halfView = 0.5f * _camera->fieldOfView;
    const float pitch = std::asin(_camera->GetObject().GetForward().y) * radiansToDegrees;
    _pickedRadius = std::min(_pickedRadius, std::tan(std::max(2.0f, 0.4f * (halfView + pitch)) * degreesToRadians));
    const Vector3 seen =
        GetOnScreen(Between({margin, 1.0f - margin}), Lerp(_skyHeight.x, _skyHeight.y, GetFarness(distance)), distance);
    const float below = _pickedRadius / (2.0f * std::tan(halfView * degreesToRadians));
    const float top = GetOnScreen(0.5f, 1.0f - below, distance).y;
    return {seen.x, std::max(std::min(Raise(seen.y), top), GetLeastHeight(distance)), seen.z};
}

// What is farther than the camera sees is drawn nearer, and smaller.
float FireworksDirector::FitToCamera(const Shot& shot) const {
    const Vector3 way = shot.Target - GetEye();
    const float distance = std::max(way.Length(), 0.01f);
    const float limit = _camera ? _camera->farClip * _farPlaneUse / (shot.Radius + 1.0f) : infinity;
    const float shown = std::min(distance, limit);
    const float scale = shot.Radius * shown / _burstReach;
    SceneObject& object = shot.Shell->GetObject();
    object.SetPosition(GetEye() + way * (shown / distance) - Vector3::Up() * (scale * shot.Climb));
    object.SetLocalScale(Vector3::One() * scale);
    return scale;
}

void FireworksDirector::EachLateFrame() {
    _camera = Camera::GetMain();
    for (const Shot& shot : _shots) {
        if (shot.End > Time::GetNow()) {
            FitToCamera(shot);
        }
    }
}

void FireworksDirector::Fire(Vector3 point) {
    Shot& shot = _shots[_nextShot];
    _nextShot = (_nextShot + 1) % _shots.size();
    shot.Target = point;
    shot.Radius = _pickedRadius > 0.0f ? _pickedRadius : GetRadiusRatio(GetFlatDistance(point));
    shot.End = Time::GetNow() + static_cast<double>(_burstDuration);
    shot.Climb = 0.0f;
    const float scale = FitToCamera(shot);
    const float height = shot.Shell->GetObject().GetPosition().y - GetEye().y;
    shot.Climb = std::max(height / scale, minClimb); // from as high as the eye
    FitToCamera(shot);
    const float distance = Distance(GetEye(), point);
    const float life = Lerp(_rocketLife.x, _rocketLife.y, GetFarness(distance));
    const std::string name = shot.Shell->Configure(GetEye() - point);
    shot.Shell->Launch(shot.Climb, life);
    PlayBang(shot, life);
    Log::Info(Format("[Fireworks] {0}, {1:0} m away, drawn at scale {2:0.00}", name, distance, scale));
}

void FireworksDirector::PlayBang(const Shot& shot, float delay) {
    const int count = static_cast<int>(bangPaths.size());
    const int chosen = Random::Shared().Range(0, count);
    _lastBang = chosen == _lastBang ? (chosen + 1) % count : chosen;
    const float distance = Distance(GetEye(), shot.Target);
    shot.Audio->clip = Resources::Load<AudioClip>(bangPaths[static_cast<std::size_t>(_lastBang)]);
    shot.Audio->volume = Lerp(1.0f, _farVolume, GetFarness(distance));
    shot.Audio->pitch = Between({0.92f, 1.05f});
    shot.Audio->Play(distance / speedOfSound + delay);
}

} // namespace weatherfx
