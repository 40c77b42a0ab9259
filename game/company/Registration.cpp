#include "game/foundation/Registration.h"
#include "game/company/CompanyDeals.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/company/PreparedCompany.h"
#include "game/ui/widgets/PlayerLevelLock.h"

namespace company {

static void AnswerLevelLocks() {
    ui::ReachedLevels::askHeadquarters = [] { return HeadQuartersSaveData::Instance()->currentLevel; };
}

extern const foundation::Registration registration = {
    .atRegistration = {STEP(AnswerLevelLocks), STEP(CompanyDeals::RegisterGifts)},
    .beforeFirstScene = {STEP(PrepareCompany)},
};

} // namespace company
