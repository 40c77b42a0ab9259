/*
 * Sets up the wear records of a bus, lowers them by the distance driven and sums them up as one
 * weighted condition. MakeNew gives each part its own rates, which ApplyDamage then spends trip by
 * trip. Only health enters the condition and is restored by a repair; maxHealth is worn
 * separately.
 */
#include "game/garage/record/PartsHealth.h"

#include "engine/maths/Maths.h"

#include <cmath>

using engine::Clamp01;

namespace garage {

static constexpr float wearDistance = 150.0f; // km

PartsSaveCollection PartsSaveCollection::MakeNew(PartWear engine, PartWear gearBox) {
    const auto part = [](TruckPart kind, PartWear wear, RepairHealthType type = RepairHealthType::ConstantMaxHelath) {
        return PartsSaveData{.repairHealthType = type,
                             .truckPart = kind,
                             .healthReduceFactor = wear.health,
                             .maxHealthReduceFactor = wear.maxHealth};
    };
    return {{part(TruckPart::Engine, engine, RepairHealthType::ReducingMaxHealth),
             part(TruckPart::GearBox, gearBox, RepairHealthType::ReducingMaxHealth),
             part(TruckPart::Suspension, {0.02f, 0.0025f}), part(TruckPart::Brakes, {0.015f, 0.0025f}),
             part(TruckPart::Tyres, {0.03f, 0.0025f})}};
}

void PartsSaveCollection::ApplyDamage(float tripKm, float totalKm) {
    constexpr float runIn = 800.0f; // km in which nothing is lost for good
    constexpr float old = 5000.0f;  // km from which on parts age faster and faster
    for (PartsSaveData& part : partsSaveDatas) {
        // Rates are per 150 km: tyres with 0.03 lose 0.06 on a trip of 300 km.
        part.health = Clamp01(part.health - part.healthReduceFactor / wearDistance * tripKm);
        if (totalKm <= runIn || part.repairHealthType != RepairHealthType::ReducingMaxHealth) {
            continue;
        }
        part.maxHealth -= part.maxHealthReduceFactor / wearDistance * tripKm;
        if (totalKm >= old) {
            // This replaces the rate from MakeNew and counts from the next call on, as this trip's
            // loss is already taken. At 10,000 km it is 0.005 + 0.2 * 0.025 = 0.01.
            part.maxHealthReduceFactor = 0.005f + (totalKm - old) / 25'000.0f * 0.025f;
        }
    }
}

void PartsSaveCollection::RepairAllParts() {
    for (PartsSaveData& part : partsSaveDatas) {
        part.health = 1.0f;
    }
}

// The five weights add up to 1, which keeps the sum within 0..1: brakes at half health alone give
// 0.9.
static float GetWeight(TruckPart part) {
    switch (part) {
    case TruckPart::Engine:
    case TruckPart::GearBox:
        return 0.3f;
    case TruckPart::Brakes:
        return 0.2f;
    case TruckPart::Tyres:
    case TruckPart::Suspension:
        return 0.1f;
    }
    return 0.0f;
}

float PartsSaveCollection::GetOverAllHealth() const {
    float health = 0.0f;
    for (const PartsSaveData& part : partsSaveDatas) {
        health += GetWeight(part.truckPart) * part.health;
    }
    return health;
}

} // namespace garage
