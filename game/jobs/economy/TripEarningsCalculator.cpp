/*
 * Models a trip as a market and a ticket price. TryGetMarket gathers what doesn't depend on the
 * price from the model, its amenities, the distance and the economy asset. CalculateFillRate turns
 * a price into a share of the seats, Calculate turns that into money, and FindOptimalPrice tries
 * prices one after another. TryCalculate joins these steps, and SplitSeatBuckets sorts the seats
 * of a finished trip.
 */
#include "game/jobs/economy/TripEarningsCalculator.h"

#include "engine/maths/Maths.h"
#include "game/garage/GarageInfo.h"

#include <algorithm>
#include <cmath>

using engine::Clamp01;
using engine::RoundToInt;

namespace jobs {

int TripMarket::GetAdjustedMaxPrice() const {
    return RoundToInt((1.0f + ceilingBoost) * static_cast<float>(classMaxPrice));
}

// The share falls with the square root of the room left below the highest price, slowly at first
// and then steeply. Between 100 and 200, with maxFill at 0.97, a price of 100 fills 0.97, 175
// fills 0.485, and 200 only minFill. The boost is added after that lower limit, so it counts at
// each price.
float TripEarningsCalculator::CalculateFillRate(const TripMarket& market, int ticketPrice) {
    const EconomyConfigSO& economy = EconomyConfigSO::Get();
    const int highest = market.GetAdjustedMaxPrice();
    // Without a span between the prices the division below would fail.
    if (market.classMinPrice >= highest) {
        return Clamp01(economy.maxFill + market.fillRateBoost);
    }
    const float room = static_cast<float>(highest - ticketPrice) / static_cast<float>(highest - market.classMinPrice);
    const float share = std::sqrt(Clamp01(room)) * economy.maxFill;
    return Clamp01(std::max(share, economy.minFill) + market.fillRateBoost);
}

static int GetPassengers(const TripMarket& market, float fillRate) {
    return std::clamp(RoundToInt(fillRate * static_cast<float>(market.totalSeats)), 0, market.totalSeats);
}

TripEarnings TripEarningsCalculator::Calculate(const TripMarket& market, int ticketPrice) {
    const EconomyConfigSO& economy = EconomyConfigSO::Get();
    TripEarnings trip;
    trip.ticketPrice = ticketPrice;
    trip.adjustedMaxPrice = market.GetAdjustedMaxPrice();
    trip.fillRate = CalculateFillRate(market, ticketPrice);
    trip.passengers = GetPassengers(market, trip.fillRate);
    trip.gross = trip.passengers * ticketPrice;
    // Charges a fixed running time, whatever the distance: 20 litres an hour for 7 minutes at 50
    // each cost 117.
    trip.fuelCost = RoundToInt(market.fuelPerHour * (economy.fuelBaselineMinutes / 60.0f) * economy.fuelCostPerUnit);
    trip.netBeforeDistance = trip.gross - trip.fuelCost;
    trip.distanceMultiplier = market.distanceMultiplier;
    // The multiplier acts on what is left after the fuel, so it scales a loss as well.
    trip.netFinal = RoundToInt(static_cast<float>(trip.netBeforeDistance) * trip.distanceMultiplier);
    return trip;
}

// The fuel costs the same at each price.
int TripEarningsCalculator::FindOptimalPrice(const TripMarket& market) {
    // A step of 0 or less would keep the loop from ending.
    const int step = std::max(EconomyConfigSO::Get().optimalPriceScanStep, 1);
    const int highest = market.GetAdjustedMaxPrice();
    int best = market.classMinPrice;
    int mostEarned = -1;
    // The highest price is tried only if the steps meet it: from 100 to 125 by tens, the last one
    // is 120.
    for (int price = market.classMinPrice; price <= highest; price += step) {
        const int earned = GetPassengers(market, CalculateFillRate(market, price)) * price;
        // Only a higher income replaces the best, so the lower price wins a tie.
        if (earned > mostEarned) {
            best = price;
            mostEarned = earned;
        }
    }
    return best;
}

SeatBuckets TripEarningsCalculator::SplitSeatBuckets(const TripMarket& market, const TripEarnings& trip) {
    const EconomyConfigSO& economy = EconomyConfigSO::Get();
    SeatBuckets seats{.unsold = std::max(market.totalSeats - trip.passengers, 0)};
    if (economy.seatBucketStrategy == SeatBucketStrategy::AmenityAttribution) {
        // Asks how many would come at the same price without amenities. If 30 of 40 seats are
        // sold, but only 24 without them, 24 are guaranteed, 6 maybe and 10 unsold.
        TripMarket plain = market;
        plain.ceilingBoost = plain.fillRateBoost = 0.0f;
        const int baseline = GetPassengers(plain, CalculateFillRate(plain, trip.ticketPrice));
        seats.guaranteed = std::min(baseline, trip.passengers);
        seats.maybe = trip.passengers - seats.guaranteed;
        return seats;
    }
    // At least 1, as it is a divisor.
    const int room = std::max(trip.adjustedMaxPrice - market.classMinPrice, 1);
    // 1 at the lowest price, 0 at the highest.
    const float lowness =
        1.0f - Clamp01(static_cast<float>(trip.ticketPrice - market.classMinPrice) / static_cast<float>(room));
    // With the default coefficients, a weight of 4, a price halfway and a demand of 0.5, this is
    // 0.3 - 0.06 - 0.1 - 0.05 = 0.09. Of 30 passengers, 3 are then uncertain.
    const float share = economy.baseUncertainty - economy.amenityWeightCoeff * market.amenityWeightSum -
                        lowness * economy.lowPriceCoeff - economy.routeDemandCoeff * market.demandLevel;
    // The minimum is applied last, so it wins if the two limits are ever set the wrong way round.
    const float limited = std::max(std::min(share, economy.maxUncertainty), economy.minUncertainty);
    seats.maybe = std::clamp(RoundToInt(limited * static_cast<float>(trip.passengers)), 0, trip.passengers);
    seats.guaranteed = trip.passengers - seats.maybe;
    return seats;
}

// Adds to what the market already holds, so the boosts must start at 0. An amenity listed twice
// counts twice, and one that isn't in the table is skipped.
void TripEarningsCalculator::SumAmenityBoosts(const Amenities& installedAmenities, TripMarket& market) {
    for (const garage::AmenityType type : installedAmenities) {
        const Amenity* amenity = AmenitiesSO::Get().TryGetAmenity(type);
        if (!amenity) {
            continue;
        }
        // The weight counts for each amenity found, even one whose category gives no boost.
        market.amenityWeightSum += amenity->weight;
        if (amenity->revenueCategory == AmenityRevenueCategory::Comfort ||
            amenity->revenueCategory == AmenityRevenueCategory::Convenience) {
            market.ceilingBoost += amenity->boostPercent;
        } else if (amenity->revenueCategory != AmenityRevenueCategory::None) {
            market.fillRateBoost += amenity->boostPercent;
        }
    }
    // Limits the sums and not the single boosts: 0.3 and 0.4 together give 0.54 with the default
    // limit. The weight has no limit.
    market.ceilingBoost = std::min(market.ceilingBoost, EconomyConfigSO::Get().maxPriceCeilingBoost);
    market.fillRateBoost = std::min(market.fillRateBoost, EconomyConfigSO::Get().maxFillRateBoost);
}

std::optional<TripMarket> TripEarningsCalculator::TryGetMarket(const garage::VehicleSO& model,
                                                               const Amenities& installedAmenities, float routeKm) {
    const EconomyConfigSO& economy = EconomyConfigSO::Get();
    const BusClassConfig* config = economy.TryGetClassConfig(model.truckType, model.busSeatCategory);
    const DistanceSegmentConfig* segment = economy.TryGetSegmentForKm(routeKm);
    const garage::VehicleSeatsSO* seats = nullptr;
    // Each of the three lookups is needed, so a missing one leaves no market, rather than one with
    // zeros in it.
    if (!config || !segment ||
        !garage::GarageInfo::Get().vehicleSeatsInfo->TryGetVehicleSeatsSO(model.vehicleID, seats)) {
        return std::nullopt;
    }
    TripMarket market{.totalSeats = seats->GetTotalSeats(),
                      .classMinPrice = config->minPrice,
                      .classMaxPrice = config->maxPrice,
                      .fuelPerHour = model.fuel.GetConsumptionPerHour(),
                      .distanceMultiplier = segment->netProfitMultiplier,
                      .demandLevel = segment->demandLevel};
    SumAmenityBoosts(installedAmenities, market);
    return market;
}

std::optional<TripEarnings> TripEarningsCalculator::TryCalculate(const garage::VehicleSO& model,
                                                                 const Amenities& installedAmenities, float routeKm,
                                                                 int ticketPrice) {
    const std::optional<TripMarket> market = TryGetMarket(model, installedAmenities, routeKm);
    // 0 stands for the best price and can't be asked for as a price itself. Other prices are used
    // as given, without being brought into the range of the class.
    return market ? std::optional(
                        Calculate(*market, ticketPrice == optimalPrice ? FindOptimalPrice(*market) : ticketPrice))
                  : std::nullopt;
}

} // namespace jobs
