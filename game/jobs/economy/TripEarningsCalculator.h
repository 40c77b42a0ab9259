#pragma once
// TripEarningsCalculator: what a trip with passengers brings: how many come at a price, what they pay, and what is left
// after the fuel. Better amenities let people pay more, or let more of them come.

#include "game/garage/catalogue/VehicleInfoSO.h"
#include "game/jobs/AmenitiesSO.h"
#include "game/jobs/economy/EconomyConfigSO.h"

#include <optional>
#include <vector>

namespace jobs {

struct TripEarnings {
    int ticketPrice = 0;
    float fillRate = 0.0f; // 0..1
    int passengers = 0;
    int gross = 0;
    int fuelCost = 0;
    int netFinal = 0; // with what the length of the way is worth
};

class TripEarningsCalculator {
public:
    using Amenities = std::vector<garage::AmenityType>;

    // At the price that brings most. Nothing for a model whose class or seats aren't in the tables.
    static std::optional<TripEarnings> Calculate(const garage::VehicleSO& model, const Amenities& installedAmenities,
                                                 float routeKm);

private:
    struct Market {
        const EconomyConfigSO& economy;
        int seats;
        int minPrice;
        int maxPrice; // with what amenities add
        float fillRateBoost;

        float GetFillRate(int price) const;
        int GetPassengers(int price) const;
        int FindOptimalPrice() const;
    };
};

} // namespace jobs
