#include "game/garage/condition/BusConditionEffects.h"

#include "engine/assets/Resources.h"
#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "engine/vehicle/VehicleController.h"
#include "engine/vehicle/VehicleSounds.h"
#include "game/garage/condition/BusConditionConfigSO.h"
#include "game/garage/condition/BusConditionTracker.h"
#include "game/vehicle/hud/CruiseControlManager.h"

using namespace engine;

namespace garage {

COMPONENT_CODE(BusConditionEffects)

static const BusConditionConfigSO& GetRules() { return BusConditionConfigSO::Get(); }

void BusConditionEffects::Initialize() {
    _tracker = GetComponent<BusConditionTracker>();
    _vehicle = GetComponent<VehicleController>();
    _sounds = GetComponent<VehicleSounds>();
    _cappedTopSpeedKph = vehicle::CruiseControlManager::GetTopSpeedInKPH(*_vehicle) * GetRules().topSpeedMultiplier;
    _powerModifier = _vehicle->engine.AddPowerModifier(this, [this] { return ConditionPowerModifier(); });
    if (_sounds) {
        _baseMaxDistortion = _sounds->engineRunning.maxDistortion;
        _basePitchOffset = _sounds->engineRunning.pitchOffset;
    }
    _tracker->OnConditionChanged.Add(this, &BusConditionEffects::HandleConditionChanged);
    HandleConditionChanged(_tracker->GetCondition(), _tracker->GetCapacity());
}

void BusConditionEffects::WhenDisabled() {
    if (_vehicle) {
        _vehicle->engine.RemovePowerModifier(_powerModifier);
    }
    if (std::exchange(_engineDegraded, false)) {
        ApplyEngineSound(false);
    }
}

void BusConditionEffects::HandleConditionChanged(float condition, float /*capacity*/) {
    const BusConditionConfigSO& rules = GetRules();
    _speedReduced = rules.IsTopSpeedReduced(condition, _tracker->GetVehicleID());
    _brakeSqueak = rules.IsBrakeSqueaking(condition);
    const bool isDegraded = rules.IsEngineDegraded(condition);
    if (std::exchange(_engineDegraded, isDegraded) != isDegraded) {
        ApplyEngineSound(isDegraded);
    }
}

// --- What one feels ---

// Its power fades just below the speed that it still reaches.
float BusConditionEffects::ConditionPowerModifier() const {
    if (!_speedReduced || _cappedTopSpeedKph <= 0.0f) {
        return 1.0f;
    }
    return Clamp01((_cappedTopSpeedKph - _vehicle->GetSpeed() * 3.6f) / GetRules().topSpeedTaperKph);
}

// --- What one hears ---

void BusConditionEffects::ApplyEngineSound(bool isDegraded) {
    if (!_sounds) {
        return;
    }
    EngineRunningSound& sound = _sounds->engineRunning;
    sound.maxDistortion =
        isDegraded ? Clamp01(_baseMaxDistortion + GetRules().engineDegradedExtraDistortion) : _baseMaxDistortion;
    sound.pitchOffset = _basePitchOffset + (isDegraded ? GetRules().engineDegradedPitchOffsetDelta : 0.0f);
    if (!isDegraded && _degradedLoopSource) {
        _degradedLoopSource->Stop();
    }
}

void BusConditionEffects::EachFrame() {
    if (!_sounds) {
        return;
    }
    if (_engineDegraded) {
        FollowEngine();
    }
    if (_brakeSqueak) {
        SqueakWhenBraking();
    }
}

static Ref<AudioSource> CreateSource(VehicleSounds& sounds, const char* name, const std::string& group, bool loops) {
    AudioSource& source = sounds.CreateSource(name, group, loops);
    source.clip = Resources::Load<AudioClip>(std::string("Sounds/Bus/") + name);
    source.spatialBlend = 0.0f; // the driver hears it from wherever he looks
    return &source;
}

void BusConditionEffects::FollowEngine() {
    if (!_degradedLoopSource) {
        _degradedLoopSource = CreateSource(*_sounds, "Rattle", _sounds->engineGroup, true);
    }
    const bool isHeard = _vehicle->engine.IsRunning() && Time::GetScale() > 0.0f;
    if (isHeard != _degradedLoopSource->IsPlaying()) {
        isHeard ? _degradedLoopSource->Play() : _degradedLoopSource->Pause();
    }
    _degradedLoopSource->volume =
        GetRules().engineDegradedLoopVolume * Lerp(0.4f, 1.0f, Clamp01(_vehicle->engine.GetLoad()));
}

void BusConditionEffects::SqueakWhenBraking() {
    const BusConditionConfigSO& rules = GetRules();
    const float speed = _vehicle->GetSpeed() * 3.6f;
    if (Time::GetNow() < _nextSqueakTime || _vehicle->input.values.brake < rules.brakeSqueakMinBrakeInput ||
        speed < rules.brakeSqueakMinSpeedKph || speed > rules.brakeSqueakMaxSpeedKph) {
        return;
    }
    if (!_squeakSource) {
        _squeakSource = CreateSource(*_sounds, "Brake Squeak", _sounds->otherGroup, false);
    }
    _squeakSource->PlayOneShot(_squeakSource->clip, rules.brakeSqueakVolume);
    _nextSqueakTime = Time::GetNow() + rules.brakeSqueakCooldown;
}

} // namespace garage
