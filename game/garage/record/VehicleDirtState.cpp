/*
 * Raises and lowers the dirt of a bus by distance, idle days, rain and washing, and packs it into
 * bits for shaders. visibility is the leading level: whatever changes it gradually calls
 * SyncLayers, which passes it on to body, glass and mudguards. The wiper level runs on its own,
 * and mud from wet roads goes to the mudguards alone.
 */
#include "game/garage/record/VehicleDirtState.h"

#include "engine/core/DateTime.h"
#include "engine/maths/Maths.h"

#include <algorithm>
#include <cmath>

namespace garage {

std::int64_t VehicleDirtState::Today() { return engine::WallClock::GetNow().ticks / engine::TimeSpan::ticksPerDay; }

// A clock that was set back adds nothing.
bool VehicleDirtState::ProcessIdleDays(std::int64_t today) {
    if (today == idleDay) {
        return false;
    }
    // On first sight only the day is stored. Later, three days add 0.3.
    if (idleDay > 0 && today > idleDay) {
        visibility = std::min(1.0f, visibility + static_cast<float>(today - idleDay) * IdleGainPerDay);
        SyncLayers();
    }
    idleDay = today;
    return true;
}

void VehicleDirtState::AddDriving(float km) {
    visibility = std::min(1.0f, visibility + km / ThresholdKm);
    SyncLayers();
}

void VehicleDirtState::RunRain(float rain, float seconds) {
    constexpr float washSeconds = 90.0f; // that a cloudburst takes for the dirtiest bus
    if (visibility > 0.0f) {
        visibility = std::max(0.0f, visibility - rain * seconds / washSeconds);
        rainResidue = true;
        SyncLayers();
    }
}

void VehicleDirtState::AddDrivingInRain(float km) {
    constexpr float mudguardRainMultiplier = 2.0f;
    mudguard = std::min(1.0f, mudguard + mudguardRainMultiplier * MudguardLead * km / ThresholdKm);
}

void VehicleDirtState::RunWipers(float seconds) {
    constexpr float clearSeconds = 1.5f;
    wiper = std::min(1.0f, wiper + seconds / clearSeconds);
}

void VehicleDirtState::GatherOnWindscreen(float dirt) { wiper = std::max(0.0f, wiper - 4.0f * dirt); }

void VehicleDirtState::SetVisibility(float share) {
    visibility = engine::Clamp01(share);
    mudguard = 0.0f;
    SyncLayers();
}

// Dividing by the lead brings mudguards back to the scale of visibility: 0.9 there counts as 0.6.
float VehicleDirtState::GetShare() const { return std::max(visibility, mudguard / MudguardLead); }

// Everything else returns to its default; keeping the day stops the time before the wash from
// counting as idle.
void VehicleDirtState::Wash(std::int64_t today) { *this = {.idleDay = today}; }

void VehicleDirtState::SyncLayers() {
    body = glass = visibility;
    // Mudguards never fall here, so rain can't clean them; SetVisibility must therefore zero them
    // first. A visibility of 0.4 lifts them to 0.6.
    mudguard = std::max(mudguard, std::min(1.0f, MudguardLead * visibility));
}

static std::uint32_t GetLevel(float share) {
    return static_cast<std::uint32_t>(std::nearbyint(engine::Clamp01(share) * 63.0f));
}

std::uint32_t VehicleDirtState::Pack() const {
    const std::uint32_t levels =
        GetLevel(mudguard) | GetLevel(body) << 6 | GetLevel(glass) << 12 | GetLevel(wiper) << 18;
    // The rain bit is dropped when all levels round to 0.
    return levels | (rainResidue && levels != 0 ? 1U << 31 : 0U);
}

std::uint32_t VehicleDirtState::PackWheels() const { return GetLevel(mudguard) | GetLevel(body) << 6 | 1U << 12; }

} // namespace garage
