#include "game/menus/jobs/PremiumJobUpsell.h"

#include "engine/core/Format.h"
#include "engine/core/Text.h"
#include "engine/maths/Maths.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/JobEvents.h"
#include "game/career/player/PlayerData.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/jobs/records/JobSaveData.h"
#include "game/services/ads/AdController.h"
#include "game/services/remote/ABTestingManager.h"
#include "game/ui/popups/PopUpData.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"

using engine::Format;
using engine::RoundToInt;
using foundation::CashFormatUtility;
using jobs::JobLevelData;

namespace menus {

namespace {

struct Offer {
    JobLevelData premium;
    JobLevelData regular;

    bool IsSameCategory() const { return premium.distanceType == regular.distanceType; }
    int GetPremiumPay() const { return RoundToInt(premium.reward); }
    int GetRegularPay() const { return RoundToInt(regular.reward); }
};

// The best paid one of the same length, or else of all; null when none pays more.
const JobLevelData* FindPremiumAdJob(const JobLevelData& regular) {
    const JobLevelData* best = nullptr;
    const auto isBetter = [&](const JobLevelData& job) {
        if (!job.isAdJob || job.reward <= regular.reward) {
            return false;
        }
        const bool isSame = job.distanceType == regular.distanceType;
        const bool isBestSame = best && best->distanceType == regular.distanceType;
        return !best || (isSame != isBestSame ? isSame : job.reward > best->reward);
    };
    for (const JobLevelData& job : jobs::JobSaveData::Instance()->quickJobsData) {
        best = isBetter(job) ? &job : best;
    }
    return best;
}

void LogPremiumUpsell(const std::string& action, const Offer& offer) {
    analytics::IAnalyticsManager& reports = analytics::AnalyticsManagerWrapper::GetInstance();
    if (action == "shown") {
        reports.LogEvent(analytics::AdJobOfferedEventArgs{.curatedJobId = offer.premium.curatedSOIndex,
                                                          .visibleWindowIds = {},
                                                          .positionInWindow = -1,
                                                          .jobBoard = "quick",
                                                          .surface = "upsell"});
    }
    const std::string category = engine::ToLower(engine::ToText(offer.regular.distanceType));
    reports.LogEvent(analytics::PremiumJobUpsellEventArgs{.action = action,
                                                          .premiumReward = offer.GetPremiumPay(),
                                                          .regularReward = offer.GetRegularPay(),
                                                          .sameCategory = offer.IsSameCategory(),
                                                          .category = category});
}

std::string GetMessage(const Offer& offer) {
    const int more = offer.GetPremiumPay() - offer.GetRegularPay();
    const std::string share =
        offer.GetRegularPay() < 1 ? "" : Format(" ({0}% more)", RoundToInt(more * 100.0 / offer.GetRegularPay()));
    return "A <b>PREMIUM JOB</b> is waiting on your board, paying <color=#1FAA3A><b>" +
           CashFormatUtility::ToCashFormat(offer.GetPremiumPay()) + " cash</b></color>.\n\nThat's <b>" +
           CashFormatUtility::ToCashFormat(more) + " more</b>" + share + " than this job's " +
           CashFormatUtility::ToCashFormat(offer.GetRegularPay()) +
           ".\n\nWatch one short ad and drive away with the bigger payout.";
}

} // namespace

bool TryShowPremiumJobUpsell(ui::CanvasScreenControllerSO& screens, const JobLevelData& regular,
                             const std::function<void(const JobLevelData&)>& take) {
    bool isWanted = true;
    services::ABTestingManager::Instance().TryGetValue("quick_job_premium_upsell", isWanted, true);
    const JobLevelData* premium = FindPremiumAdJob(regular);
    const bool isFirstRide = career::PlayerData::Instance()->isFirstTime; // which was made for him
    if (!isWanted || isFirstRide || !premium || !services::AdController::Instance()->hasAds) {
        return false;
    }
    const Offer offer{*premium, regular};
    LogPremiumUpsell("shown", offer);
    const auto takePremium = [take, offer] {
        LogPremiumUpsell("premium", offer);
        take(offer.premium);
    };
    const auto takeRegular = [take, offer] {
        LogPremiumUpsell("regular", offer);
        take(offer.regular);
    };
    ui::PopUpData question = ui::PopUpData::YesAndNo("Don't Leave Money Behind!", GetMessage(offer), takePremium,
                                                     takeRegular, "Take Premium Job", "Take Regular Job\n(Low Pay)");
    question.confirmCost = ui::Cost::Film();
    question.onClose = [offer] { LogPremiumUpsell("closed", offer); };
    ui::ShowPopUp(screens, question);
    return true;
}

} // namespace menus
