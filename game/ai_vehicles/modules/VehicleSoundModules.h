#pragma once
// What is heard of an AI vehicle: its engine, which sounds with its speed and fades with the distance, and its horn.

#include "engine/audio/AudioSource.h"
#include "game/ai_vehicles/modules/VehicleModuleBase.h"
#include "game/world/vehicles/RoadVehicles.h"

namespace ai_vehicles {

class VehicleHornModule : public VehicleModuleBase {
    COMPONENT(VehicleHornModule, VehicleModuleBase)

public:
    engine::Ref<engine::AudioSource> source;
    FIELDS(source)

private:
    void OnTick(const VehicleModuleState& state, float deltaTime) override;

    bool _prevHorn = false;
};

class VehicleEngineSoundModule : public VehicleModuleBase {
    COMPONENT(VehicleEngineSoundModule, VehicleModuleBase)

public:
    engine::Ref<engine::AudioSource> source;
    float idlePitch = 0.9f;
    float maxPitch = 2.2f;
    float idleVolume = 0.4f;
    float maxVolume = 1.0f;
    float responsiveness = 6.0f; // a second
    FIELDS(source, idlePitch, maxPitch, idleVolume, maxVolume, responsiveness)

private:
    void OnInitialize() override;
    void OnTick(const VehicleModuleState& state, float deltaTime) override;
    bool IsHeard() const;

    float _speedShare = 0.0f;
};

// With a source of its own for each, and the sounds that such vehicles have.
void AddVehicleSounds(engine::SceneObject& vehicle, world::VehicleKind kind);
void RegisterVehicleSounds();

} // namespace ai_vehicles
