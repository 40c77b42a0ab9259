#pragma once
// The five parts of a bus that wear with the kilometres: what a buyer of the used bus looks at. What the player reads
// of it, and pays for, is its condition.

#include "engine/core/Fields.h"

#include <vector>

namespace garage {

GAME_ENUM(RepairHealthType, int, ConstantMaxHelath, ReducingMaxHealth)
GAME_ENUM(TruckPart, int, Engine, GearBox, Tyres, Brakes, Suspension)

// What a part loses on 150 km.
struct PartWear {
    float health = 0.0f;
    float maxHealth = 0.0f;
};

struct PartsSaveData {
    RepairHealthType repairHealthType = RepairHealthType::ConstantMaxHelath;
    TruckPart truckPart = TruckPart::Engine;
    float health = 1.0f;    // 0..1
    float maxHealth = 1.0f; // falls on old buses, also below 0
    float healthReduceFactor = 0.0f;
    float maxHealthReduceFactor = 0.0f;
    RECORD(PartsSaveData, repairHealthType, truckPart, health, maxHealth, healthReduceFactor, maxHealthReduceFactor)
};

struct PartsSaveCollection {
    std::vector<PartsSaveData> partsSaveDatas;
    RECORD(PartsSaveCollection, partsSaveDatas)

    static PartsSaveCollection MakeNew(PartWear engine, PartWear gearBox);

    // `totalKm` of the bus, this trip included.
    void ApplyDamage(float tripKm, float totalKm);
    void RepairAllParts();
    float GetOverAllHealth() const; // 0..1; engine and gearbox count most
};

} // namespace garage
