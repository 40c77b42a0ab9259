#pragma once
// BusConditionConfigSO: how a bus wears, what a worn one is like, and what it costs to mend it: the data asset
// "Garage/Condition".
//
// The condition of a bus is a number of points, 100 for a new one of most models. What the player reads is that number,
// rounded; prices and states go by what he reads.

#include "engine/assets/DataAsset.h"
#include "game/garage/VehicleIds.h"
#include "game/garage/catalogue/VehicleInfoSO.h"

#include <vector>

namespace garage {

GAME_ENUM(BusConditionState, int, Good, Maintenance, Worn, Damaged, Poor, Unusable)

// What can be done for a bus.
struct BusRepairOptions {
    bool needsRepair = false;
    BusConditionState state = BusConditionState::Good;
    bool isCritical = false; // it can't begin a ride
    bool cashAvailable = false;
    int cashCost = 0;
    bool adAvailable = false;
};

class BusConditionConfigSO : public engine::DataAsset {
    DATA_ASSET(BusConditionConfigSO, DataAsset)

public:
    static constexpr float MaxCapacityUpperLimit = 100.0f;

    // A model that differs from the others.
    struct BusCapacityEntry {
        VehicleID vehicleID = VehicleID::None;
        float maxCapacity = 100.0f;
        float topSpeedReductionTrigger = 50.0f;
        RECORD(BusCapacityEntry, vehicleID, maxCapacity, topSpeedReductionTrigger)
    };

    struct ConditionBand {
        BusConditionState state = BusConditionState::Good;
        std::int32_t minPercent = 0; // that still belongs to it
        float cashRepairRate = 0.0f; // percent of what the bus cost; 0 is none for cash
        bool adRepair = true;
        RECORD(ConditionBand, state, minPercent, cashRepairRate, adRepair)
    };

    // --- Wear ---

    float defaultCapacity = 100.0f;
    std::vector<BusCapacityEntry> busCapacities;
    float distanceWearPerKm = 0.1f;
    float conditionFloor = 0.0f;
    float aiVehicleCollisionWear = 1.0f;
    float environmentCollisionWear = 1.0f;
    float collisionCooldown = 1.0f; // seconds

    // --- States and prices, best first ---

    std::vector<ConditionBand> bands{
        {BusConditionState::Good, 80, 1.0f}, {BusConditionState::Maintenance, 71, 3.0f},
        {BusConditionState::Worn, 51, 5.0f}, {BusConditionState::Damaged, 31, 7.0f},
        {BusConditionState::Poor, 11, 0.0f}, {BusConditionState::Unusable, 3, 0.0f},
    };
    bool unusableAdRepair = true; // without any bands
    engine::Ref<VehicleInfoSO> vehicleInfo;

    // --- How a worn bus drives and sounds ---

    float topSpeedReductionTrigger = 50.0f;
    float topSpeedMultiplier = 0.5f;
    float topSpeedTaperKph = 3.0f; // over which its power fades
    float engineSoundTrigger = 50.0f;
    float engineDegradedExtraDistortion = 0.25f;
    float engineDegradedPitchOffsetDelta = -0.05f;
    float engineDegradedLoopVolume = 0.5f;
    float brakeSqueakTrigger = 30.0f;
    float brakeSqueakVolume = 0.6f;
    float brakeSqueakMinBrakeInput = 0.3f;
    float brakeSqueakMinSpeedKph = 5.0f;
    float brakeSqueakMaxSpeedKph = 40.0f;
    float brakeSqueakCooldown = 4.0f; // seconds

    // --- About to break down on the road ---

    float emergencyTrigger = 3.0f;
    float emergencySkipRestore = 5.0f;
    bool emergencyAdRestoresCapacity = true;
    std::int32_t emergencyMaxPerRide = 1; // below 1 is any number

    // --- The tow service ---

    std::int32_t towRespawnCost = 0;
    std::int32_t towRecoverCost = 5000;
    bool towRecoverAdAvailable = true;
    bool towRecoverNearestAnyDirection = true;
    float towAheadToleranceMeters = 20.0f; // else nothing farther ahead than this counts
    bool offerRepairAtStations = true;

    FIELDS(defaultCapacity, busCapacities, distanceWearPerKm, conditionFloor, aiVehicleCollisionWear,
           environmentCollisionWear, collisionCooldown, bands, unusableAdRepair, vehicleInfo, topSpeedReductionTrigger,
           topSpeedMultiplier, topSpeedTaperKph, engineSoundTrigger, engineDegradedExtraDistortion,
           engineDegradedPitchOffsetDelta, engineDegradedLoopVolume, brakeSqueakTrigger, brakeSqueakVolume,
           brakeSqueakMinBrakeInput, brakeSqueakMinSpeedKph, brakeSqueakMaxSpeedKph, brakeSqueakCooldown,
           emergencyTrigger, emergencySkipRestore, emergencyAdRestoresCapacity, emergencyMaxPerRide, towRespawnCost,
           towRecoverCost, towRecoverAdAvailable, towRecoverNearestAnyDirection, towAheadToleranceMeters,
           offerRepairAtStations)

    // The one of the game.
    static const BusConditionConfigSO& Get();

    float GetCapacity(VehicleID model) const; // 1..100
    float GetTopSpeedReductionTrigger(VehicleID model) const;
    float Clamp(float condition, float capacity) const;

    static int ToDisplayPercent(float condition);
    const ConditionBand* GetBand(float condition) const; // null below all of them
    BusConditionState GetState(float condition) const;
    bool CanStartRide(float condition) const;

    int GetBusPrice(VehicleID model) const;
    int GetRepairCost(float condition, VehicleID model) const; // 0 where cash doesn't help
    BusRepairOptions GetRepairOptions(float condition, float capacity, VehicleID model) const;

    bool IsTopSpeedReduced(float condition, VehicleID model) const {
        return condition <= GetTopSpeedReductionTrigger(model);
    }
    bool IsEngineDegraded(float condition) const { return condition <= engineSoundTrigger; }
    bool IsBrakeSqueaking(float condition) const { return condition <= brakeSqueakTrigger; }
    bool IsEmergency(float condition) const { return condition <= emergencyTrigger; }

private:
    const BusCapacityEntry* FindEntry(VehicleID model) const;
};

} // namespace garage
