/*
 * Splits the pay of a contract into the items that a player sees. The constructor looks up the
 * bus, its market and the best price once, and Get then works out a Fare for each price asked.
 * Where no market could be made, Get falls back to the promised pay.
 */
#include "game/jobs/economy/Fares.h"

#include "game/company/offices/BranchOffices.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/jobs/economy/JobRewardUtils.h"
#include "game/jobs/records/JobLevelData.h"

#include <algorithm>

using engine::Ref;
using garage::GarageSaveData;

namespace jobs {

static int GetUsualNet(const garage::VehicleSO& model, float km) {
    std::vector<Ref<garage::VehicleSO>> models;
    garage::GarageInfo::Get().truckInfo->TryGetTruckSOList(model.truckType, models);
    const auto usual = TripEarningsCalculator::TryCalculate(*models.front(), {}, km);
    return usual ? usual->netFinal : 0;
}

Fares::Fares(const JobLevelData& job, const std::string& busID)
    : _promised(job.GetRewardWithoutAd()), _forAd(job.reward - job.GetRewardWithoutAd()),
      _officeBoost(company::BranchOfficeHelper::GetRevenueBoost(job.sourceID, job.destinationID)) {
    const GarageSaveData::Bus own = GarageSaveData::TryGetTruckSaveData(busID);
    garage::VehicleID modelID = own ? own->truckID : garage::VehicleID::None;
    // A rented bus is looked for only when the id finds no own one.
    _isRented = !own && GarageSaveData::TryGetRentedTruck(modelID);
    Ref<garage::VehicleSO> model;
    if (!garage::GarageInfo::Get().truckInfo->TryGetTruckSO(modelID, model)) {
        return;
    }
    const float km = job.distanceInMeters / 1000.0f;
    _usualNet = GetUsualNet(*model, km);
    // Get divides by _usualNet, so a market is made only when it is above 0.
    if (_usualNet > 0) {
        _market = TripEarningsCalculator::TryGetMarket(
            *model, own ? own->GetInstalledAmenities() : TripEarningsCalculator::Amenities(), km);
        _bestPrice = _market ? TripEarningsCalculator::FindOptimalPrice(*_market) : 0;
    }
}

Fare Fares::Get(int ticketPrice) const {
    Fare fare;
    fare.forAd = JobRewardUtils::RoundToNearestHundreds(_forAd);
    int pay = JobRewardUtils::RoundToNearestHundreds(_promised);
    int usualPay = pay;
    if (_market) {
        // A price of 0 or less means the best one; others are brought into the allowed range,
        // whose lowest price mustn't exceed its highest.
        const TripEarnings trip = TripEarningsCalculator::Calculate(
            *_market, ticketPrice > 0 ? std::clamp(ticketPrice, GetLowestPrice(), GetHighestPrice()) : _bestPrice);
        fare.ticketPrice = trip.ticketPrice;
        fare.passengers = std::max(trip.passengers, 1);
        fare.seats = TripEarningsCalculator::SplitSeatBuckets(*_market, trip);
        fare.tickets = trip.gross;
        fare.diesel = -trip.fuelCost;
        usualPay = trip.netFinal;
        // With 5000 promised, a usual net of 4000 and a net of 6000 here, the pay is 7500. A loss
        // ends at 0, as the rounding never goes below it.
        pay = JobRewardUtils::RoundToNearestHundreds(_promised * static_cast<float>(trip.netFinal) /
                                                     static_cast<float>(_usualNet));
    }
    // These two are remainders that make the items add up, so they have to be taken before the
    // offices raise pay. With tickets of 8000, diesel of -500 and the numbers above, way is -1500
    // and demand 1500.
    fare.way = usualPay - fare.tickets - fare.diesel;
    fare.demand = pay - usualPay;
    fare.offices = JobRewardUtils::RoundToNearestHundreds(_officeBoost * static_cast<float>(pay));
    pay += fare.offices;
    if (_isRented) {
        // The lender shares in the offices' and the advertisement's money, too: of 10000 he takes
        // 7500.
        fare.lendersPart = -JobRewardUtils::RoundToNearestHundreds(lendersShare * static_cast<float>(pay + fare.forAd));
    }
    fare.left = pay + fare.forAd + fare.lendersPart;
    return fare;
}

} // namespace jobs
