/*
 * Turns the stars of single rides into a rating for each bus, and those into one for the company.
 * ApplyTripRating finds the bus, has AddToRecentAverage update its list of rides, then stores the
 * result and saves. The two getters only read, and fall back to the configured default when there
 * is no bus.
 */
#include "game/garage/record/RatingSystem.h"

#include "engine/assets/Resources.h"
#include "game/garage/record/GarageSaveData.h"

#include <algorithm>
#include <numeric>

namespace garage {

DATA_ASSET_CODE(RatingConfigSO)

RatingConfigSO& RatingConfigSO::Get() { return *engine::Resources::Load<RatingConfigSO>("Garage/Ratings"); }

float RatingConfigSO::ClampRating(float value) const { return std::clamp(value, minRating, maxRating); }

void RatingSystem::ApplyTripRating(const std::string& uniqueID, float stars) {
    if (const auto bus = GarageSaveData::TryGetTruckSaveData(uniqueID)) {
        bus->vehicleRating = AddToRecentAverage(*bus, stars);
        GarageSaveData::Save();
    }
}

// Rides that a young bus hasn't made yet count as usual ones, and what it was worth before as one.
float RatingSystem::AddToRecentAverage(GarageSaveItem& bus, float stars) {
    const RatingConfigSO& config = RatingConfigSO::Get();
    std::vector<float>& recent = bus.recentTripRatings;
    // The old rating must be taken over before the new ride is added, as only an empty list shows
    // that none was recorded.
    if (recent.empty() && bus.vehicleRating > 0.0f) {
        recent.push_back(config.ClampRating(bus.vehicleRating));
    }
    recent.push_back(config.ClampRating(stars));
    // At least 1, since the window is the divisor below.
    const std::ptrdiff_t window = std::max(config.recentTripWindow, 1);
    recent.erase(recent.begin(), recent.end() - std::min(std::ssize(recent), window));
    const float missing = static_cast<float>(window - std::ssize(recent));
    // With a window of 5, a default of 3, an old rating of 4 and a ride of 5 stars, the sum is 3 *
    // 3 + 4 + 5 = 18, so the rating is 3.6.
    const float sum = std::accumulate(recent.begin(), recent.end(), config.defaultVehicleRating * missing);
    return config.ClampRating(sum / static_cast<float>(window));
}

float RatingSystem::GetVehicleRating(const std::string& uniqueID) {
    const auto bus = GarageSaveData::TryGetTruckSaveData(uniqueID);
    return bus ? bus->vehicleRating : RatingConfigSO::Get().defaultVehicleRating;
}

float RatingSystem::GetCompanyRating() {
    const RatingConfigSO& config = RatingConfigSO::Get();
    const auto& buses = GarageSaveData::Instance()->truckSaveDatas;
    if (buses.empty()) {
        return config.defaultVehicleRating;
    }
    const float sum = std::accumulate(buses.begin(), buses.end(), 0.0f,
                                      [](float all, const auto& bus) { return all + bus->vehicleRating; });
    return config.ClampRating(sum / static_cast<float>(buses.size()));
}

} // namespace garage
