#include "game/foundation/Registration.h"
#include "game/career/milestones/MilestoneManager.h"
#include "game/career/player/PlayerStatsController.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/garage/BusOutfit.h"
#include "game/garage/GarageCommands.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/catalogue/VehicleInfoSO.h"
#include "game/garage/deals/BusDeals.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/world/yard/HeadOffice.h"

namespace garage {

static int CountBuses() { return static_cast<int>(GarageSaveData::Instance()->truckSaveDatas.size()); }

static void AnswerCareer() {
    career::PlayerStatsController::askBuses = &CountBuses;
    auto& resolvers = career::MilestoneManager::TaskResolvers;
    resolvers[career::TaskType::BuyTruck] = &CountBuses;
    resolvers[career::TaskType::BuyTruckSlot] = [] {
        return GarageInfo::Get().truckInfo->CanBuyTruckSlot() ? 0 : 1; // none is left to buy
    };
}

// The head office wears what the buses do.
static world::HeadOfficePlan DescribeOffice() {
    const world::BusLivery company = GetCompanyLivery();
    return {.level = company::HeadQuartersSaveData::Instance()->currentLevel,
            .wall = company.body,
            .accent = company.wave,
            .ink = company.text,
            .name = company.name};
}

static void DressHeadOffice() { world::HeadOffice::askCompany = &DescribeOffice; }

extern const foundation::Registration registration = {
    .atRegistration = {STEP(VehicleSO::RegisterPictures), STEP(AddGarageCommands), STEP(AnswerCareer),
                       STEP(BusDeals::RegisterGifts), STEP(DressHeadOffice)},
};

} // namespace garage
