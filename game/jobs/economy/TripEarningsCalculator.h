#pragma once
// TripEarningsCalculator: what a trip with passengers brings: how many come at a price, what they pay, and what is left
// after the fuel. Better amenities let people pay more, or let more of them come.
//
//   if (const auto trip = TripEarningsCalculator::TryCalculate(model, amenities, 250.0f)) ...     // at the best price
//
// Code that asks for many prices in the same bus keeps its TripMarket.

#include "game/garage/catalogue/VehicleInfoSO.h"
#include "game/jobs/AmenitiesSO.h"
#include "game/jobs/economy/EconomyConfigSO.h"

#include <optional>
#include <vector>

namespace jobs {

struct TripEarnings {
    int ticketPrice = 0;
    int adjustedMaxPrice = 0; // hardly anybody pays more
    float fillRate = 0.0f;    // 0..1
    int passengers = 0;
    int gross = 0;
    int fuelCost = 0;
    int netBeforeDistance = 0;
    float distanceMultiplier = 1.0f; // what the length of the way is worth
    int netFinal = 0;
};

// What one bus meets on one way, whatever its tickets cost.
struct TripMarket {
    int totalSeats = 0;
    int classMinPrice = 0;
    int classMaxPrice = 0;
    float ceilingBoost = 0.0f;  // that amenities add to the highest price, as a share
    float fillRateBoost = 0.0f; // and to the seats that are sold
    float amenityWeightSum = 0.0f;
    float fuelPerHour = 0.0f; // litres
    float distanceMultiplier = 1.0f;
    float demandLevel = 0.5f;

    int GetAdjustedMaxPrice() const;
};

struct SeatBuckets {
    int guaranteed = 0;
    int maybe = 0;
    int unsold = 0;
};

class TripEarningsCalculator {
public:
    using Amenities = std::vector<garage::AmenityType>;

    static constexpr int optimalPrice = 0;

    // Nothing for a model whose class or seats aren't in the tables.
    static std::optional<TripEarnings> TryCalculate(const garage::VehicleSO& model, const Amenities& installedAmenities,
                                                    float routeKm, int ticketPrice = optimalPrice);
    static std::optional<TripMarket> TryGetMarket(const garage::VehicleSO& model, const Amenities& installedAmenities,
                                                  float routeKm);

    static float CalculateFillRate(const TripMarket& market, int ticketPrice);
    static TripEarnings Calculate(const TripMarket& market, int ticketPrice);
    static int FindOptimalPrice(const TripMarket& market); // the lower one of two
    // Passengers who may still stay away: those who come for the amenities only, or else as many as the economy says.
    static SeatBuckets SplitSeatBuckets(const TripMarket& market, const TripEarnings& trip);

private:
    static void SumAmenityBoosts(const Amenities& installedAmenities, TripMarket& market);
};

} // namespace jobs
