#include "game/foundation/Registration.h"
#include "game/analytics/AnalyticsHelper.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/breadcrumbs/BootBreadcrumbs.h"
#include "game/ui/screens/CanvasScreen.h"

namespace analytics {

static void ReportScreens() {
    [[maybe_unused]] static const engine::Token listener = ui::CanvasScreen::OnScreenViewed.Add(
        [](engine::Ref<ui::CanvasScreenIdSO> screen) { AnalyticsHelper::LogScreenViewed(screen); });
}

extern const foundation::Registration registration = {
    // The measurement begins before career stores when the game was first started.
    .atRegistration = {STEP(BootBreadcrumbs::ResetStatics), STEP(ReportScreens),
                       STEP(AnalyticsHelper::BeginColdStartMeasurement)},
    .beforeFirstScene = {STEP(AnalyticsManagerWrapper::Initialize)},
};

} // namespace analytics
