/*
 * Connects the garage to the career and the head office at registration. Those two ask through
 * hooks, and the steps at the end fill the hooks with functions from here. The functions read the
 * save data when they are called, so an answer follows what the player owns at that moment.
 */
#include "game/foundation/Registration.h"
#include "game/career/milestones/MilestoneManager.h"
#include "game/career/player/PlayerStatsController.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/garage/BusOutfit.h"
#include "game/garage/GarageCommands.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/catalogue/BrandSigns.h"
#include "game/garage/catalogue/VehicleInfoSO.h"
#include "game/garage/deals/BusDeals.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/world/yard/HeadOffice.h"

#include <algorithm>

namespace garage {

static int CountBuses() { return static_cast<int>(GarageSaveData::Instance()->truckSaveDatas.size()); }

// What the player has bought for his buses himself.
static int CountAmenities() {
    // Signed, because count_if returns a signed difference.
    std::ptrdiff_t count = 0;
    for (const auto& bus : GarageSaveData::Instance()->truckSaveDatas) {
        const VehicleAmenitiesSO* offer = nullptr;
        // Without an offer, what came with the model cannot be told from what was bought, so such
        // a bus adds nothing.
        if (GarageInfo::Get().vehicleAmenitiesInfo->TryGetVehicleAmenitiesSO(bus->truckID, offer)) {
            count += std::ranges::count_if(bus->GetInstalledAmenities(), [offer](AmenityType type) {
                return std::ranges::count(offer->defaultAmenities, type) == 0;
            });
        }
    }
    return static_cast<int>(count);
}

static int CountSounds() {
    std::size_t count = 0;
    for (const auto& bus : GarageSaveData::Instance()->truckSaveDatas) {
        count += bus->purchasedHorns.size() + bus->purchasedReverseSounds.size();
    }
    return static_cast<int>(count);
}

static void AnswerCareer() {
    career::PlayerStatsController::askBuses = &CountBuses;
    // A reference, since entries written to a copy would be lost.
    auto& resolvers = career::MilestoneManager::TaskResolvers;
    resolvers[career::TaskType::BuyTruck] = &CountBuses;
    resolvers[career::TaskType::BuyAmenities] = &CountAmenities;
    resolvers[career::TaskType::CustomizeHorn_ReverseAndTier] = &CountSounds;
    // Not a count of slots: the answer is 0 while one can still be bought, and 1 after that.
    resolvers[career::TaskType::BuyTruckSlot] = [] {
        return GarageInfo::Get().truckInfo->CanBuyTruckSlot() ? 0 : 1; // none is left to buy
    };
}

// The head office wears what the buses do.
static world::HeadOfficePlan DescribeOffice() {
    // An undesigned company gets the standard colours here too, with its own name.
    const world::BusLivery company = GetCompanyLivery();
    return {.level = company::HeadQuartersSaveData::Instance()->currentLevel,
            .wall = company.body,
            .accent = company.wave,
            .ink = company.text,
            .name = company.name};
}

// Hands over the function, not a finished plan, so level and colours are read when the office
// asks.
static void DressHeadOffice() { world::HeadOffice::askCompany = &DescribeOffice; }

// Without extern, a const at namespace scope would be visible in this source file only.
extern const foundation::Registration registration = {
    .atRegistration = {STEP(VehicleSO::RegisterPictures), STEP(RegisterBrandSigns), STEP(AddGarageCommands),
                       STEP(AnswerCareer), STEP(BusDeals::RegisterGifts), STEP(DressHeadOffice)},
};

} // namespace garage
