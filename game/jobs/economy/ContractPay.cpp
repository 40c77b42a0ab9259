/*
 * Scales the promised pay of a contract by how much more the given bus earns than the first model
 * of its class over the same distance. The part for an advertisement is kept out of the scaling.
 * An unknown model gets the promised pay, only rounded.
 */
#include "game/jobs/economy/ContractPay.h"

#include "game/garage/GarageInfo.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/jobs/economy/JobRewardUtils.h"
#include "game/jobs/economy/TripEarningsCalculator.h"
#include "game/jobs/records/JobLevelData.h"

using engine::Ref;

namespace jobs {

static float GetAdvantage(const garage::VehicleSO& model, const std::vector<garage::AmenityType>& amenities, float km) {
    std::vector<Ref<garage::VehicleSO>> models;
    garage::GarageInfo::Get().truckInfo->TryGetTruckSOList(model.truckType, models);
    const auto usual = TripEarningsCalculator::Calculate(*models.front(), {}, km);
    const auto own = TripEarningsCalculator::Calculate(model, amenities, km);
    // A usual net of 0 or less would make the ratio meaningless, so the factor is then 1.
    return usual && own && usual->netFinal > 0 ? static_cast<float>(own->netFinal) / static_cast<float>(usual->netFinal)
                                               : 1.0f;
}

int GetContractPay(const JobLevelData& job, const garage::GarageSaveItem& bus) {
    Ref<garage::VehicleSO> model;
    const bool isKnown = garage::GarageInfo::Get().truckInfo->TryGetTruckSO(bus.truckID, model);
    const float advantage =
        isKnown ? GetAdvantage(*model, bus.GetInstalledAmenities(), job.distanceInMeters / 1000.0f) : 1.0f;
    // With 5000 promised, 1000 for the advertisement and an advantage of 1.2, the pay is 6000 +
    // 1000 = 7000.
    const float forAd = job.reward - job.GetRewardWithoutAd();
    return JobRewardUtils::RoundToNearestHundreds(job.GetRewardWithoutAd() * advantage + forAd);
}

} // namespace jobs
