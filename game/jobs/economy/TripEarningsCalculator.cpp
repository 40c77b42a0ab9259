#include "game/jobs/economy/TripEarningsCalculator.h"

#include "engine/maths/Maths.h"
#include "game/garage/GarageInfo.h"

#include <algorithm>
#include <cmath>

using engine::RoundToInt;

namespace jobs {

float TripEarningsCalculator::Market::GetFillRate(int price) const {
    if (minPrice >= maxPrice) {
        return engine::Clamp01(economy.maxFill + fillRateBoost);
    }
    const float room = static_cast<float>(maxPrice - price) / static_cast<float>(maxPrice - minPrice);
    const float share = std::sqrt(engine::Clamp01(room)) * economy.maxFill;
    return engine::Clamp01(std::max(share, economy.minFill) + fillRateBoost);
}

int TripEarningsCalculator::Market::GetPassengers(int price) const {
    return std::clamp(RoundToInt(GetFillRate(price) * static_cast<float>(seats)), 0, seats);
}

int TripEarningsCalculator::Market::FindOptimalPrice() const {
    int best = minPrice;
    int mostEarned = GetPassengers(best) * best;
    for (int price = minPrice; price <= maxPrice; price += std::max(economy.optimalPriceScanStep, 1)) {
        const int earned = GetPassengers(price) * price;
        if (earned > mostEarned) {
            best = price;
            mostEarned = earned;
        }
    }
    return best;
}

std::optional<TripEarnings> TripEarningsCalculator::Calculate(const garage::VehicleSO& model,
                                                              const Amenities& installedAmenities, float routeKm) {
    const EconomyConfigSO& economy = EconomyConfigSO::Get();
    const BusClassConfig* config = economy.TryGetClassConfig(model.truckType, model.busSeatCategory);
    const DistanceSegmentConfig* segment = economy.TryGetSegmentForKm(routeKm);
    const garage::VehicleSeatsSO* seats = nullptr;
    if (!config || !segment ||
        !garage::GarageInfo::Get().vehicleSeatsInfo->TryGetVehicleSeatsSO(model.vehicleID, seats)) {
        return std::nullopt;
    }
    float ceilingBoost = 0.0f;
    float fillRateBoost = 0.0f;
    for (const garage::AmenityType type : installedAmenities) {
        const Amenity* amenity = AmenitiesSO::Get().TryGetAmenity(type);
        const AmenityRevenueCategory kind = amenity ? amenity->revenueCategory : AmenityRevenueCategory::None;
        if (kind == AmenityRevenueCategory::Comfort || kind == AmenityRevenueCategory::Convenience) {
            ceilingBoost += amenity->boostPercent;
        } else if (kind != AmenityRevenueCategory::None) {
            fillRateBoost += amenity->boostPercent;
        }
    }
    const float highest =
        (1.0f + std::min(ceilingBoost, economy.maxPriceCeilingBoost)) * static_cast<float>(config->maxPrice);
    const Market market = {economy, seats->GetTotalSeats(), config->minPrice, RoundToInt(highest),
                           std::min(fillRateBoost, economy.maxFillRateBoost)};
    TripEarnings trip;
    trip.ticketPrice = market.FindOptimalPrice();
    trip.fillRate = market.GetFillRate(trip.ticketPrice);
    trip.passengers = market.GetPassengers(trip.ticketPrice);
    trip.gross = trip.passengers * trip.ticketPrice;
    trip.fuelCost = RoundToInt(model.fuel.GetConsumptionPerHour() * (economy.fuelBaselineMinutes / 60.0f) *
                               economy.fuelCostPerUnit);
    trip.netFinal = RoundToInt(static_cast<float>(trip.gross - trip.fuelCost) * segment->netProfitMultiplier);
    return trip;
}

} // namespace jobs
