#include "game/weatherfx/skylife/SkyBirds.h"

#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/maths/Flat.h"
#include "engine/maths/Maths.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scene.h"
#include "game/foundation/device/DeviceTierManager.h"
#include "game/sky/SkyWeatherSystem.h"

#include <algorithm>
#include <cmath>

using namespace engine;
using foundation::QualityPreset;

namespace weatherfx {

COMPONENT_CODE(SkyBirds)

// Its own, so that what is only seen changes nothing else.
static Random& GetDice() {
    static Random dice(31);
    return dice;
}

static float Between(float from, float to) { return GetDice().Range(from, to); }

static float Between(Vector2 range) { return Between(range.x, range.y); }

static const std::shared_ptr<Material>& GetMaterial() {
    static const std::shared_ptr<Material> material = [] {
        std::shared_ptr<Material> made = Material::Create("skybird", "Sky Bird");
        made->isTwoSided = true;
        made->castsShadow = false;
        return made;
    }();
    return material;
}

static Vector2 GetGroupSize(QualityPreset preset) {
    switch (preset) {
    case QualityPreset::Low:
        return {2, 5};
    case QualityPreset::Mid:
        return {3, 8};
    default:
        return {3, 12};
    }
}

SkyBirds& SkyBirds::Install(const Ref<Camera>& camera) {
    if (const Ref<SkyBirds> found = Scenes::FindFirst<SkyBirds>()) {
        found->targetCamera = camera;
        return *found;
    }
    SkyBirds& birds = SceneObject::Create("Sky Birds").AddComponent<SkyBirds>();
    birds.targetCamera = camera;
    birds.groupSize = GetGroupSize(foundation::DeviceTierManager::GetCurrentPreset());
    return birds;
}

void SkyBirds::WhenEnabled() {
    _birds.clear();
    _gap = Between(5, 20);
    Camera::OnBeforeAny.Remove(this, &SkyBirds::Draw);
    Camera::OnBeforeAny.Add(this, &SkyBirds::Draw);
}

bool SkyBirds::SkyAllows() const {
    constexpr float dry = 0.05f;
    const Ref<sky::SkyWeatherSystem> sky = sky::SkyWeatherSystem::Active;
    if (!sky) {
        return true;
    }
    const sky::WeatherState& weather = sky->weather.GetState();
    return sky->time.GetSunAltitude() >= minSunAltitude && weather.rain < dry && weather.snow < dry &&
           weather.cloudCoverage < maxCloudCoverage;
}

Vector3 SkyBirds::GetGroupCentre() const {
    Vector3 sum;
    for (const Bird& bird : _birds) {
        sum += bird.position;
    }
    return _birds.empty() ? sum : sum / static_cast<float>(_birds.size());
}

bool SkyBirds::IsOutOfView(float deltaTime) {
    constexpr float longestBehind = 3.0f; // seconds
    const SceneObject& eye = targetCamera->GetObject();
    const Vector3 away = GetGroupCentre() - eye.GetPosition();
    const Vector2 flat = FromAbove(away), ahead = FromAbove(eye.GetForward());
    const bool isBehind = Dot(flat, ahead) < -0.3f * flat.Length() * ahead.Length();
    _behindTime = isBehind ? _behindTime + deltaTime : 0.0f;
    return flat.Length() > targetCamera->farClip * despawnOfFar ||
           std::atan2(away.y, flat.Length()) * radiansToDegrees > outOfViewElevation || _behindTime > longestBehind;
}

void SkyBirds::EachFrame() {
    if (!targetCamera || !targetCamera->IsActiveAndEnabled()) {
        return;
    }
    const float time = Time::GetDelta();
    _time += time;
    if (!_birds.empty() && IsOutOfView(time)) {
        _birds.clear();
        _gap = Between(gapSeconds);
    }
    if (_birds.empty()) {
        _gap -= time;
        if (_gap > 0.0f || !SkyAllows()) {
            return;
        }
        SpawnGroup();
    } else if (!_leaving && !SkyAllows()) {
        Leave();
    }
    for (Bird& bird : _birds) {
        Fly(bird, time);
    }
}

void SkyBirds::SpawnGroup() {
    const SceneObject& eye = targetCamera->GetObject();
    const Vector3 ahead = eye.GetForward();
    const float chance = Between(0, 1);
    _leaving = false;
    _behindTime = 0.0f;
    _style = chance < 0.6f ? Style::Kettle : chance < 0.85f ? Style::Glide : Style::Wander;
    const int count = GetDice().Range(static_cast<int>(groupSize.x), static_cast<int>(groupSize.y) + 1);

    // All of a flock share these.
    const float direction = std::atan2(ahead.x, ahead.z) + Between(-0.5f, 0.5f);
    const float distance = targetCamera->farClip * Between(spawnDistanceOfFar);
    const Vector3 middle = eye.GetPosition() + Vector3{std::sin(direction), 0, std::cos(direction)} * distance;
    const float height = eye.GetPosition().y + distance * std::tan(Between(spawnElevation) * degreesToRadians);
    const float heading =
        direction + (Between(0, 1) < 0.5f ? 0.5f : -0.5f) * pi + Between(-0.6f, 0.6f); // across the view

    _birds.assign(static_cast<std::size_t>(Clamp(count, 1, MaxBirds)), {});
    for (Bird& bird : _birds) {
        const bool isCircling = _style == Style::Kettle;
        const float apart = distance * (isCircling ? 0.06f : 0.12f);
        bird.position = bird.centre = middle + Vector3{Between(-apart, apart), 0, Between(-apart, apart)};
        bird.baseHeight = height + (isCircling ? Between(-10, 15) : Between(-8, 8));
        bird.position.y = bird.baseHeight;
        bird.yaw = heading + Between(-0.25f, 0.25f);
        bird.radius = distance * Between(0.08f, 0.2f);
        bird.turn = Between(0, 1) < 0.8f ? 1.0f : -1.0f;
        bird.angle = Between(0, 2 * pi);
        bird.speed = glideSpeed * Between(0.85f, 1.15f);
        bird.scale = Between(1.6f, 2.0f); // smaller ones would be specks
        bird.seed = Between(0, 1);
        bird.flapTimer = Between(0, 10);
        bird.flapPhase = Between(0, 2 * pi);
    }
}

// Away from the camera, with more haste.
void SkyBirds::Leave() {
    _leaving = true;
    _style = Style::Glide;
    const Vector3 eye = targetCamera->GetObject().GetPosition();
    for (Bird& bird : _birds) {
        bird.yaw = std::atan2(bird.position.x - eye.x, bird.position.z - eye.z) + Between(-0.2f, 0.2f);
        bird.speed *= 1.4f;
        bird.isFlapping = true;
        bird.flapTimer = Between(1.5f, 3.0f);
    }
}

// Returns how sharply it turns.
float SkyBirds::Steer(Bird& bird, float deltaTime) const {
    constexpr float sharpest = 0.35f; // radians a second
    if (_style == Style::Kettle) {
        const float rate = bird.turn * std::min(bird.speed / bird.radius, sharpest);
        bird.angle += rate * deltaTime;
        const float x = std::cos(bird.angle), z = std::sin(bird.angle);
        bird.position.x = bird.centre.x + bird.radius * x;
        bird.position.z = bird.centre.z + bird.radius * z;
        bird.yaw = std::atan2(-bird.turn * z, bird.turn * x);
        return -rate;
    }
    const float rate = _style == Style::Glide ? 0.04f * std::sin(0.13f * _time + 6.3f * bird.seed)
                                              : 0.22f * std::sin(0.21f * _time + 6.3f * bird.seed);
    bird.yaw += rate * deltaTime;
    bird.position += Vector3{std::sin(bird.yaw), 0, std::cos(bird.yaw)} * (bird.speed * deltaTime);
    return rate;
}

void SkyBirds::Fly(Bird& bird, float deltaTime) const {
    const float steer = Steer(bird, deltaTime);
    bird.position.y = bird.baseHeight + 5.0f * std::sin(0.25f * _time + 6.3f * bird.seed);
    bird.bank += Clamp01(1.0f - std::exp(-3.0f * deltaTime)) * (Clamp(-0.9f * steer, -0.6f, 0.6f) - bird.bank);
    Flap(bird, deltaTime);
}

void SkyBirds::Flap(Bird& bird, float deltaTime) {
    constexpr float beats = 2.8f; // a second
    bird.flapTimer -= deltaTime;
    if (bird.flapTimer <= 0.0f) {
        bird.isFlapping = !bird.isFlapping;
        bird.flapTimer = bird.isFlapping ? Between(0.8f, 2.4f) : Between(5, 16);
    }
    bird.flap = MoveTowards(bird.flap, bird.isFlapping ? 1.0f : 0.0f, 2.5f * deltaTime);
    if (bird.flap > 0.001f) {
        bird.flapPhase = Repeat(bird.flapPhase + 2.0f * pi * beats * deltaTime, 2.0f * pi);
    }
}

void SkyBirds::Draw(Camera& camera) {
    if (&camera != targetCamera.Get() || _birds.empty()) {
        return;
    }
    _places.clear();
    _flaps.clear();
    for (const Bird& bird : _birds) {
        const Quaternion turn = Quaternion::AngleAxis(bird.yaw * radiansToDegrees, Vector3::Up()) *
                                Quaternion::AngleAxis(bird.bank * radiansToDegrees, Vector3::Forward());
        _places.push_back(Matrix4x4::Trs(bird.position, turn, Vector3::One() * bird.scale));
        _flaps.push_back({bird.flapPhase, bird.flap, 0, 1});
    }
    Renderer::Draw({.mesh = GetSkyBirdMesh(),
                    .material = GetMaterial(),
                    .places = _places,
                    .tints = _flaps,
                    .bounds = {camera.GetObject().GetPosition(), Vector3::One() * (1.25f * camera.farClip)},
                    .shadowCasting = ShadowCasting::Off,
                    .onlyCamera = targetCamera});
}

} // namespace weatherfx
