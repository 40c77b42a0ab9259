#include "game/weatherfx/spray/VehicleWheelSplash.h"

#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/maths/Flat.h"
#include "engine/maths/Maths.h"
#include "engine/render/MeshRenderer.h"
#include "game/ai_vehicles/physics/PhysicsVehicleController.h"
#include "game/world/builders/Surfaces.h"

#include <algorithm>
#include <cmath>

using namespace engine;

namespace weatherfx {

COMPONENT_CODE(VehicleWheelSplash)

static constexpr float tyreHalfWidth = 0.2f; // metres

// Its own, so that what is only seen changes nothing else.
static Random& GetDice() {
    static Random dice(47);
    return dice;
}

static float Between(float from, float to) { return GetDice().Range(from, to); }

static float Between(Vector2 range) { return Between(range.x, range.y); }

int VehicleWheelSplash::Roll(float count) { return FloorToInt(count + Between(0, 1)); }

void VehicleWheelSplash::UseTier(int qualityLevel) {
    const Ref<WheelSprayTiers> asset = WheelSprayTiers::GetActive();
    _tier = asset ? asset->For(qualityLevel) : WheelSprayTiers::Tier();
    TierScale = asset ? 1.0f : 0.0f;
}

void VehicleWheelSplash::WhenEnabled() {
    const Ref<WheelSprayTiers> asset = WheelSprayTiers::GetActive();
    if (!ShipInBuilds || !asset) {
        SetEnabled(false);
        return;
    }
    _body = GetComponentInParents<Body>();
    _hasLastPosition = false;
    if (_wheels.empty()) {
        FindWheels(*asset);
        Measure(*asset);
    }
    if (!_puffs) {
        BuildLayers(*asset);
    }
}

void VehicleWheelSplash::WhenDisabled() {
    for (const Ref<Particles>& layer : {_puffs, _streaks, _sheets, _ground, _drops}) {
        if (layer) {
            layer->Clear();
        }
    }
    ResetEmission();
    _velocity = {};
}

void VehicleWheelSplash::FindWheels(const WheelSprayTiers& asset) {
    const SceneObject& vehicle = GetObject();
    for (const Ref<VehicleWheel>& wheel : vehicle.GetComponentsInChildren<VehicleWheel>(true)) {
        Wheel found;
        found.controller = wheel;
        found.mount = vehicle.InverseTransformPoint(wheel->GetObject().GetPosition());
        found.radius = wheel->radius;
        _wheels.push_back(found);
    }
    _isTraffic = _wheels.empty();
    const auto traffic = GetComponent<ai_vehicles::PhysicsVehicleController>();
    if (_isTraffic && traffic) {
        for (const ai_vehicles::WheelData& wheel : traffic->wheels) {
            Wheel found;
            found.mount = wheel.mount;
            found.radius = wheel.wheelRadius;
            _wheels.push_back(found);
        }
    }
    const auto getPlace = [](const Wheel& wheel) { return wheel.mount.z; };
    const float last = _wheels.empty() ? 0.0f : std::ranges::min(_wheels, {}, getPlace).mount.z;
    for (Wheel& wheel : _wheels) {
        wheel.side = wheel.mount.x >= 0.0f ? 1.0f : -1.0f;
        wheel.rear = wheel.mount.z <= last + asset.rearAxleSpan;
        _rearCount += wheel.rear;
    }
}

// A small car throws up less than a bus, and not as high.
void VehicleWheelSplash::Measure(const WheelSprayTiers& asset) {
    Bounds body{{0, 1, 0}, {0.5f, 1, 1}};
    float track = 0.0f, radius = 0.0f;
    for (const Wheel& wheel : _wheels) {
        body.Encapsulate(Bounds{wheel.mount, Vector3::One() * wheel.radius});
        track = std::max(track, std::fabs(wheel.mount.x));
        radius += wheel.radius / static_cast<float>(_wheels.size());
    }
    for (const Ref<MeshRenderer>& renderer : GetObject().GetComponentsInChildren<MeshRenderer>()) {
        if (renderer->mesh) {
            const Bounds mesh = renderer->mesh->GetBounds();
            body.Encapsulate(Bounds{
                GetObject().InverseTransformPoint(renderer->GetObject().TransformPoint(mesh.center)), mesh.extents});
        }
    }
    _back = body.center.z - body.extents.z;
    _halfWidth = Clamp(body.extents.x, 0.5f, 1.6f);
    const auto compare = [](float value, float reference) { return Clamp(value / reference, 0.15f, 1.0f); };
    const bool isNarrow = track < asset.twoTrackHalfWidth;
    const float trackScale = isNarrow ? asset.twoTrackScale : 1.0f;
    const float wheels = Clamp01(radius / asset.refWheelRadius);
    const float high = compare(2.0f * body.extents.y, asset.refBodyHeight);
    const float footprint =
        std::sqrt(compare(track, asset.refTrackHalfWidth) * compare(2.0f * body.extents.z, asset.refBodyLength));
    const float less = _isTraffic && !isNarrow ? asset.trafficFourWheelScale : 1.0f;
    _sizeK = less * std::max(asset.minVehicleScale, std::sqrt(footprint * 0.5f * (wheels + high) * trackScale));
    _rateK = less * std::max(isNarrow ? asset.twoTrackMinRate : asset.minVehicleScale, footprint * trackScale);
    _liftK = std::max(asset.minVehicleScale, std::sqrt(high * footprint));
    _wakeK = isNarrow ? 0.0f : _rateK;
}

void VehicleWheelSplash::BuildLayers(const WheelSprayTiers& asset) {
    const auto add = [this](const char* name, float startSize, float endSize, float gravity, float drag) {
        auto& layer = GetObject().AddChild(std::string("VehicleWheelSplash_") + name).AddComponent<Particles>();
        layer.startSize = startSize;
        layer.endSize = endSize;
        layer.gravity = gravity;
        layer.drag = drag;
        return Ref(&layer);
    };
    _puffs = add("Puffs", 0.7f, 1.8f, 0.0f, asset.puffDrag);
    _puffs->overLife.keys = {{0.0f, Color{1, 1, 1, 0}}, {0.12f, Color::White()}}; // not at once
    _streaks = add("Streaks", 1.0f, 1.0f, 0.9f, 1.5f);
    _streaks->stretch = 0.04f;
    _sheets = add("Sheets", 0.7f, 1.4f, 0.0f, 0.0f);
    _sheets->isFan = true;
    _ground = add("Ground", 0.6f, 1.3f, 0.0f, 2.0f);
    _ground->isFlat = true;
    _drops = add("Drops", 1.0f, 0.8f, 1.2f, 0.6f);
    _drops->stretch = 0.01f;
}

std::size_t VehicleWheelSplash::CountParticles() const {
    std::size_t count = 0;
    for (const Ref<Particles>& layer : {_puffs, _streaks, _sheets, _ground, _drops}) {
        count += layer ? layer->GetCount() : 0;
    }
    return count;
}

bool VehicleWheelSplash::HasRoom() const {
    return _puffs->GetCount() + _streaks->GetCount() <
           static_cast<std::size_t>(std::max(_tier.maxParticlesPerVehicle, 3));
}

void VehicleWheelSplash::TrackVelocity(float time) {
    constexpr float fastest = 60.0f; // m/s; beyond that it was put elsewhere
    const Vector3 position = GetObject().GetPosition();
    Vector3 velocity = _hasLastPosition ? (position - _lastPosition) / time : Vector3::Zero();
    velocity = velocity.Length() > fastest ? Vector3::Zero() : velocity;
    if (_body && !_body->IsKinematic() && _body->GetVelocity().Length() > velocity.Length()) {
        velocity = _body->GetVelocity();
    }
    velocity.y = 0.0f;
    _lastPosition = position;
    _hasLastPosition = true;
    _velocity += (velocity - _velocity) * Clamp01(1.0f - std::exp(-10.0f * time));
}

void VehicleWheelSplash::ResetEmission() {
    for (Wheel& wheel : _wheels) {
        wheel.smooth = wheel.burst = 0.0f;
        wheel.hasPrev = false;
    }
}

void VehicleWheelSplash::Tick(const Vector3* eye, bool emitAllowed) {
    constexpr float fadeOut = 15.0f; // metres
    const Ref<WheelSprayTiers> asset = WheelSprayTiers::GetActive();
    const float time = std::max(Time::GetDelta(), 1e-4f);
    TrackVelocity(time);
    if (!asset || TierScale <= 0.001f || _wheels.empty()) {
        return;
    }
    const float distance = eye ? Distance(*eye, GetObject().GetPosition()) : 0.0f;
    const float keep = 1.0f - Clamp01((distance - (cullDistance - fadeOut)) / fadeOut);
    const float wet = Clamp01(RoadWaterSampler::GetGlobalWetness());
    const float slowest = asset->minSpeedKmh / 3.6f, fastest = std::max(slowest + 0.1f, asset->fullSpeedKmh / 3.6f);
    const float speed = _velocity.Length();
    if (!emitAllowed || distance > cullDistance || wet <= 0.001f || speed < slowest) {
        ResetEmission();
        return;
    }
    const float share = Clamp01((speed - slowest) / (fastest - slowest));
    const Vector3 forward = _velocity / speed;
    const float far =
        1.0f + asset->farAlphaGain * Clamp01(InverseLerp(asset->farAlphaStart, asset->farAlphaEnd, distance));
    const Frame frame{.asset = *asset,
                      .time = time,
                      .velocity = _velocity,
                      .forward = forward,
                      .right = Cross(Vector3::Up(), forward),
                      .speed = share,
                      .drive = keep * TierScale * wet * std::pow(share, std::max(asset->amountPower, 0.1f)),
                      .size = _sizeK * Clamp(distance / asset->farSizeStart, 1.0f, asset->farSizeMax),
                      .color = Color{0.86f, 0.88f, 0.9f, Clamp01(_tier.alpha * LightAlpha * far)}};
    float rear = 0.0f;
    for (Wheel& wheel : _wheels) {
        TickWheel(wheel, frame);
        rear += wheel.rear ? wheel.smooth : 0.0f;
    }
    if (_rearCount > 0) {
        EmitWake(frame, rear / static_cast<float>(_rearCount));
    }
}

void VehicleWheelSplash::TickWheel(Wheel& wheel, const Frame& frame) {
    const WheelSprayTiers& asset = frame.asset;
    if (wheel.controller && !wheel.controller->IsGrounded()) {
        wheel.burst = wheel.smooth = 0.0f;
        wheel.hasPrev = false;
        return;
    }
    const Vector3 contact = wheel.controller ? wheel.controller->GetHitPoint()
                                             : GetObject().TransformPoint(wheel.mount - Vector3{0, wheel.radius, 0});
    wheel.water = RoadWaterSampler::SampleWorldOnly(FromAbove(contact), world::GetRoadMaterial().get(), 1.0f);
    const float mask = wheel.water.waterMask;
    if (!wheel.inPuddle && mask >= asset.burstEnterMask) {
        wheel.burst = 1.0f;
    }
    wheel.inPuddle = wheel.inPuddle ? mask > asset.burstExitMask : mask >= asset.burstEnterMask;
    constexpr float soaked = 0.6f; // between puddles
    const float film = Clamp01(wheel.water.dampCover / soaked);
    const float target = frame.drive * std::max(film, mask) * (1.0f + mask * asset.puddleBoost);
    wheel.smooth += Clamp01(1.0f - std::exp(-6.0f * frame.time)) * (target - wheel.smooth);
    wheel.prevContact = wheel.hasPrev ? wheel.prevContact : contact - frame.velocity * frame.time;
    wheel.hasPrev = true;
    if (wheel.smooth >= 0.01f) {
        const float turned = Dot(frame.right, GetObject().GetRight()) < 0.0f ? -1.0f : 1.0f; // it drives backwards
        const Vector3 outward = frame.right * (wheel.side * turned);
        SpendBurst(wheel, frame, contact, outward);
        EmitAround(wheel, frame, contact, outward);
        if (wheel.rear) {
            EmitBehind(wheel, frame, contact, outward);
        }
    }
    wheel.prevContact = contact;
}

void VehicleWheelSplash::EmitMist(const Frame& frame, Particles::Start mist) {
    mist.color = frame.color;
    mist.lifetime *= _tier.puffLife;
    mist.size *= _tier.puffSize * frame.size;
    mist.height = Between(1.5f, 3);
    mist.way = (Vector3{0, Between(0.1f, 0.35f), 0} - frame.forward).Normalized();
    _puffs->Emit(mist);
}

void VehicleWheelSplash::SpendBurst(Wheel& wheel, const Frame& frame, Vector3 contact, Vector3 outward) {
    const WheelSprayTiers& asset = frame.asset;
    const float spent = std::min(wheel.burst, frame.time / std::max(asset.burstDuration, 0.02f));
    wheel.burst -= spent;
    const float share = spent * TierScale * (0.4f + 0.6f * frame.speed) * (wheel.rear ? asset.burstRearScale : 1.0f);
    const float fast = 0.5f + 0.5f * frame.speed;
    for (int i = Roll(share * _tier.burstPuffs * _rateK); i > 0 && HasRoom(); --i) {
        EmitMist(frame, {.position = Lerp(wheel.prevContact, contact, Between(0, 1)) + outward * Between(-0.1f, 0.5f) +
                                     Vector3{0, Between(0.05f, 0.5f), 0},
                         .velocity = frame.velocity * (asset.burstCarry * Between(0.3f, 1.5f)) +
                                     outward * (fast * Between(0.8f, 3)) + Vector3{0, Between(0.4f, 1.8f), 0},
                         .lifetime = asset.burstLifeScale * Between(0.8f, 1.3f),
                         .size = Between(1, 1.8f)});
    }
    for (int i = Roll(share * _tier.burstStreaks); i > 0 && HasRoom(); --i) {
        const float sign = Between(0, 1) < asset.fanInwardShare ? -1.0f : 1.0f;
        _streaks->Emit({.position = contact + outward * (sign * tyreHalfWidth) + Vector3{0, Between(0.05f, 0.3f), 0},
                        .velocity = frame.velocity * (asset.burstCarry * Between(0.5f, 1.5f)) +
                                    outward * (fast * sign * Between(2.5f, 5.5f)) + Vector3{0, Between(1.5f, 3.5f), 0},
                        .color = frame.color,
                        .lifetime = _tier.streakLife * Between(0.8f, 1.3f),
                        .size = frame.size * Between(0.15f, 0.3f)});
    }
    EmitSheets(wheel, frame, contact, outward, share * _tier.burstSheets);
    EmitGround(wheel, frame, contact, outward, share * _tier.burstGround);
    EmitDrops(frame, contact, outward, share * _tier.burstDrops, 1.6f);
}

// Each leaves the tyre in one place, backwards, outwards and up, and opens on its way.
void VehicleWheelSplash::EmitSheets(const Wheel& wheel, const Frame& frame, Vector3 contact, Vector3 outward,
                                    float count) {
    const WheelSprayTiers& asset = frame.asset;
    for (int i = Roll(count); i > 0; --i) {
        const float opening = Between(asset.sheetOpening) * degreesToRadians;
        const float rise = Between(asset.sheetRise) * degreesToRadians;
        const Vector3 aside = outward * std::sin(opening) - frame.forward * std::cos(opening);
        const Vector3 way = aside * std::cos(rise) + Vector3::Up() * std::sin(rise);
        const float width = wheel.radius * asset.sheetWidthScale * Between(0.8f, 1.2f);
        const float length = _sizeK * Between(asset.sheetLength) * (0.5f + 0.5f * frame.speed);
        _sheets->Emit({.position = contact + outward * tyreHalfWidth + way * (0.4f * length),
                       .velocity = frame.velocity * Between(asset.sheetCarry) + way * Between(asset.sheetOut),
                       .color = frame.color.WithAlpha(Clamp01(asset.sheetAlpha * LightAlpha)),
                       .lifetime = asset.sheetLife * Between(0.7f, 1.3f),
                       .size = width,
                       .height = length / width,
                       .way = way});
    }
}

// Water that is pressed out flat over the road.
void VehicleWheelSplash::EmitGround(const Wheel& wheel, const Frame& frame, Vector3 contact, Vector3 outward,
                                    float count) {
    const WheelSprayTiers& asset = frame.asset;
    for (int i = Roll(count); i > 0; --i) {
        _ground->Emit({.position = Lerp(wheel.prevContact, contact, Between(0, 1)) + outward * Between(0, 0.2f) +
                                   Vector3{0, 0.03f, 0},
                       .velocity = frame.velocity * Between(0.6f, 0.85f),
                       .color = frame.color.WithAlpha(asset.groundAlpha * frame.color.a),
                       .lifetime = asset.groundLife * Between(0.7f, 1.3f),
                       .size = _sizeK * asset.groundSize * (0.6f + 0.4f * frame.speed) * Between(0.8f, 1.3f)});
    }
}

// What every wheel does: mist, splashes on the road, and water to its sides.
void VehicleWheelSplash::EmitAround(const Wheel& wheel, const Frame& frame, Vector3 contact, Vector3 outward) {
    const WheelSprayTiers& asset = frame.asset;
    const auto wheels = static_cast<float>(_wheels.size());
    const float drive = wheel.smooth * frame.time * _rateK;
    const auto onWay = [&] { return Lerp(wheel.prevContact, contact, Between(0, 1)); };
    EmitSheets(wheel, frame, contact, outward,
               drive * Lerp(0.35f, 1.0f, wheel.water.waterMask) * _tier.sheetRate / wheels);
    EmitGround(wheel, frame, contact, outward, drive * _tier.groundRate / wheels);
    EmitDrops(frame, contact, outward, drive * _tier.dropRate / wheels, 1.0f);
    const float front = std::max(1.0f, wheels - static_cast<float>(_rearCount));
    for (int i = Roll(drive * _tier.fanRate / front * (wheel.rear ? asset.fanRearScale : 1.0f)); i > 0 && HasRoom();
         --i) {
        const float sign = Between(0, 1) < asset.fanInwardShare ? -1.0f : 1.0f;
        _streaks->Emit(
            {.position = onWay() + outward * (sign * tyreHalfWidth) + Vector3{0, Between(0.05f, 0.3f), 0},
             .velocity = frame.velocity * Between(0.35f, 0.65f) +
                         outward * (asset.fanOutSpeed * (0.4f + 0.6f * frame.speed) * sign * Between(0.5f, 1.1f)) +
                         Vector3{0, Between(1, 2.2f), 0},
             .color = frame.color,
             .lifetime = _tier.streakLife * Between(0.6f, 1),
             .size = frame.size * Between(0.1f, 0.18f)});
    }
    for (int i = Roll(drive * _tier.churnRate / wheels); i > 0 && HasRoom(); --i) {
        EmitMist(frame,
                 {.position = onWay() - frame.forward * Between(0, 0.5f) + outward * Between(-0.2f, 0.2f) +
                              Vector3{0, Between(0.05f, 0.8f * wheel.radius), 0},
                  .velocity = frame.velocity * Between(asset.churnCarry) +
                              (outward * Between(asset.churnOut) + Vector3{0, Between(asset.churnUp), 0}) * _liftK,
                  .lifetime = Between(0.6f, 1.4f),
                  .size = Between(0.8f, 1.2f)});
    }
}

// What only rear wheels throw back: nothing stands in its way.
void VehicleWheelSplash::EmitBehind(const Wheel& wheel, const Frame& frame, Vector3 contact, Vector3 outward) {
    const WheelSprayTiers& asset = frame.asset;
    const float drive = wheel.smooth * frame.time * _rateK / static_cast<float>(_rearCount);
    const Vector3 back = frame.forward * (-0.6f * wheel.radius);
    const float out = Lerp(asset.throwOut.x, asset.throwOut.y, frame.speed);
    for (int i = Roll(drive * _tier.throwRate); i > 0 && HasRoom(); --i) {
        EmitMist(frame,
                 {.position = Lerp(wheel.prevContact, contact, Between(0, 1)) + back + outward * Between(0, 0.3f) +
                              Vector3{0, Between(0.15f, wheel.radius), 0},
                  .velocity = frame.velocity * Between(asset.throwCarry) +
                              (outward * (out * Between(0.6f, 1.1f)) + Vector3{0, Between(asset.throwUp), 0}) * _liftK,
                  .lifetime = Between(0.6f, 1.4f),
                  .size = Between(0.8f, 1.3f)});
    }
    for (int i = Roll(drive * _tier.streakRate); i > 0 && HasRoom(); --i) {
        const Vector3 way = outward * (0.6f + 0.4f * out) + frame.velocity * 0.6f + Vector3{0, 1.4f, 0};
        _streaks->Emit(
            {.position = contact + back + Vector3{0, wheel.radius * Between(0.3f, 1.1f), 0},
             .velocity = Quaternion::Euler(Between(-20, 20), Between(-20, 20), 0) * way * Between(0.75f, 1.25f),
             .color = frame.color,
             .lifetime = _tier.streakLife * Between(0.75f, 1.25f),
             .size = frame.size * Between(0.12f, 0.22f)});
    }
}

void VehicleWheelSplash::EmitDrops(const Frame& frame, Vector3 contact, Vector3 outward, float count, float speed) {
    const WheelSprayTiers& asset = frame.asset;
    const float fast = speed * (0.5f + 0.5f * frame.speed);
    for (int i = Roll(count); i > 0; --i) {
        const float sign = Between(0, 1) < asset.fanInwardShare ? -1.0f : 1.0f;
        _drops->Emit({.position = contact + outward * (sign * tyreHalfWidth) + Vector3{0, Between(0.05f, 0.35f), 0},
                      .velocity = frame.velocity * Between(0.2f, 0.6f) + outward * (sign * fast * Between(2.5f, 5.5f)) +
                                  Vector3{0, speed * Between(1.5f, 3.5f), 0},
                      .color = frame.color.WithAlpha(asset.dropAlpha * LightAlpha),
                      .lifetime = asset.dropLife * Between(0.7f, 1.3f),
                      .size = asset.dropSize * Between(0.6f, 1.4f)});
    }
}

void VehicleWheelSplash::EmitWake(const Frame& frame, float drive) {
    const WheelSprayTiers& asset = frame.asset;
    for (int i = Roll(_tier.wakeRate * _wakeK * drive * frame.time); i > 0 && HasRoom(); --i) {
        const Vector3 place{Between(-_halfWidth, _halfWidth), Between(asset.wakeHeight) * _liftK,
                            _back - Between(0.0f, 2.0f)};
        EmitMist(frame, {.position = GetObject().TransformPoint(place),
                         .velocity = frame.velocity * Between(asset.wakeCarry) +
                                     frame.right * (Between(-0.6f, 0.6f) * frame.speed) +
                                     Vector3{0, Between(asset.wakeUp) * (0.4f + 0.6f * frame.speed), 0},
                         .lifetime = Between(0.7f, 1.3f),
                         .size = Between(1, 1.5f)});
    }
}

} // namespace weatherfx
