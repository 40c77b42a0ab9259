#include "game/foundation/Registration.h"
#include "game/career/milestones/MilestoneManager.h"
#include "game/career/player/PlayerStatsController.h"
#include "game/company/CompanyDeals.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/company/drivers/EmployeeSaveData.h"
#include "game/ui/widgets/PlayerLevelLock.h"

namespace company {

static void AnswerLevelLocks() {
    ui::ReachedLevels::askHeadquarters = [] { return HeadQuartersSaveData::Instance()->currentLevel; };
}

static void AnswerCareer() {
    using career::TaskType;
    const auto countDrivers = [] {
        return static_cast<int>(EmployeeSaveData::Instance()->employeeSaveDatas.size()); // whoever pays for them
    };
    career::PlayerStatsController::askDrivers = countDrivers;
    auto& resolvers = career::MilestoneManager::TaskResolvers;
    resolvers[TaskType::HireDriver] = countDrivers;
    resolvers[TaskType::GarageLevel] = [] { return HeadQuartersSaveData::Instance()->currentLevel > 1 ? 1 : 0; };
}

extern const foundation::Registration registration = {
    .atRegistration = {STEP(AnswerLevelLocks), STEP(AnswerCareer), STEP(CompanyDeals::RegisterGifts)},
};

} // namespace company
