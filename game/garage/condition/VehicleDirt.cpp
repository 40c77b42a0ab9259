#include "game/garage/condition/VehicleDirt.h"

#include "engine/core/Time.h"
#include "engine/render/Material.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Shader.h"
#include "engine/scene/Scene.h"
#include "engine/vehicle/VehicleController.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/sky/WeatherBridge.h"
#include "game/vehicle/wipers/WiperRotation.h"

#include <algorithm>
#include <cmath>

using namespace engine;

namespace garage {

COMPONENT_CODE(VehicleDirt)

VehicleDirt& VehicleDirt::Attach(SceneObject& bus, const std::string& uniqueID, float kilometresPerMetre) {
    const Ref<VehicleDirt> known = bus.GetComponent<VehicleDirt>();
    VehicleDirt& dirt = known ? *known : bus.AddComponent<VehicleDirt>();
    const GarageSaveData::Bus own = GarageSaveData::TryGetTruckSaveData(uniqueID);
    dirt._uniqueID = uniqueID;
    dirt._kilometresPerMetre = kilometresPerMetre;
    dirt._state = own ? own->dirt : VehicleDirtState();
    dirt._savedVisibility = dirt._state.visibility;
    dirt._wipers = bus.GetComponentInChildren<vehicle::WiperReference>(true);
    if (own && dirt._state.ProcessIdleDays(VehicleDirtState::Today())) {
        dirt.Save();
    }
    dirt.Apply();
    return dirt;
}

Ref<VehicleDirt> VehicleDirt::FindLive(const std::string& uniqueID) {
    for (const Ref<VehicleDirt>& dirt : Scenes::FindAll<VehicleDirt>()) {
        if (dirt->_uniqueID == uniqueID && (!uniqueID.empty() || dirt->_kilometresPerMetre > 0.0f)) {
            return dirt;
        }
    }
    return {};
}

void VehicleDirt::SetVisibility(float share) {
    _washLeft = 0.0f;
    _state.SetVisibility(share);
    Save();
    Apply();
}

void VehicleDirt::Wash() {
    _washFrom = _state.visibility;
    _washMudguardFrom = _state.mudguard;
    _state.Wash(VehicleDirtState::Today());
    Save();
    _washLeft = WashFadeSeconds;
    TickWashFade(0.0f);
    Apply();
}

void VehicleDirt::EndWash() {
    TickWashFade(_washLeft);
    Apply();
}

// The record in the garage is clean already.
void VehicleDirt::TickWashFade(float time) {
    if (_washLeft > 0.0f) {
        _washLeft = std::max(0.0f, _washLeft - time);
        const float share = _washLeft / WashFadeSeconds;
        _state.visibility = _state.body = _state.glass = _washFrom * share;
        _state.mudguard = _washMudguardFrom * share;
    }
}

void VehicleDirt::EachFrame() {
    constexpr float worthSaving = 0.01f;
    if (_washLeft > 0.0f) {
        TickWashFade(Time::GetDelta());
        return Apply();
    }
    if (_kilometresPerMetre <= 0.0f) {
        return;
    }
    constexpr float leastRain = 0.05f;
    constexpr float firstSeconds = 3.0f; // behind the loading screen it rains for a few pictures
    const float before = _state.visibility;
    const float metres = std::abs(GetComponent<VehicleController>()->GetSpeed()) * Time::GetDelta();
    float rain = 0.0f;
    sky::WeatherBridge::TryGetRain(rain);
    _rainSeconds = rain > leastRain ? _rainSeconds + Time::GetDelta() : 0.0f;
    if (_rainSeconds > firstSeconds) {
        _state.RunRain(rain, Time::GetDelta());
        _state.AddDrivingInRain(metres * _kilometresPerMetre);
    } else {
        _state.AddDriving(metres * _kilometresPerMetre);
    }
    if (_wipers && _wipers->IsOn()) {
        _state.RunWipers(Time::GetDelta());
    } else {
        _state.GatherOnWindscreen(std::max(_state.visibility - before, 0.0f));
    }
    if (std::fabs(_state.visibility - _savedVisibility) >= worthSaving ||
        std::fabs(_state.mudguard - _savedMudguard) >= worthSaving) {
        Save();
    }
    Apply();
}

static bool HasShader(const MeshRenderer& renderer, std::string_view name) {
    return std::ranges::any_of(renderer.materials, [&](const std::shared_ptr<Material>& material) {
        return material && material->GetShader() && material->GetShader()->GetName() == name;
    });
}

void VehicleDirt::Apply() {
    const std::uint32_t value = _state.Pack();
    if (value != _applied) {
        _applied = value;
        Write(_state);
    }
}

// Others below the bus, as its passengers, read something else in their value.
void VehicleDirt::Write(const VehicleDirtState& state) {
    for (const Ref<MeshRenderer>& renderer : GetObject().GetComponentsInChildren<MeshRenderer>(true)) {
        if (HasShader(*renderer, "wheel")) {
            renderer->userValue = state.PackWheels();
        } else if (HasShader(*renderer, "livery") || HasShader(*renderer, "glass")) {
            renderer->userValue = state.Pack();
        }
    }
}

void VehicleDirt::CleanCaptureScope::Show(bool isClean) {
    for (const Ref<VehicleDirt>& dirt : Scenes::FindAll<VehicleDirt>()) {
        dirt->Write(isClean ? VehicleDirtState() : dirt->_state);
    }
}

// One that is still being washed is clean in the garage.
void VehicleDirt::Flush() {
    if (_kilometresPerMetre > 0.0f && _washLeft <= 0.0f) {
        Save();
    }
}

void VehicleDirt::Save() {
    GarageSaveData::SetDirt(_uniqueID, _state);
    _savedVisibility = _state.visibility;
    _savedMudguard = _state.mudguard;
}

} // namespace garage
