/*
 * Offers three ways to drive and sends the player on to the job board, or to a popup where the way
 * is closed. Act maps the chosen card to one of three methods, and each logs the choice before it
 * opens anything. Company jobs need a bus, owned or rented; without one, a popup leads to the
 * showroom or back to the quick jobs.
 */
#include "game/older/screens/company/JobSelectionScreen.h"

#include "game/analytics/AnalyticsHelper.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/OnboardingEvents.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/menus/jobs/NewJobMenu.h"
#include "game/ui/popups/PopUpData.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"

using analytics::PostOnboardingJourneyEventArgs;
using menus::NewJobMenu;
using ui::Icon;
using ui::PopUpData;
using ui::ScreenParameter;

namespace older {

COMPONENT_CODE(JobSelectionScreen)

enum Mode {
    // The values are card indexes: 0, 1 and 2 must match the order of the cards in Describe.
    Quick,
    Company,
    OpenWorld
};

static void Report(PostOnboardingJourneyEventArgs event) {
    analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(event);
}

static bool HasBus() {
    garage::VehicleID rented{};
    // The rented bus's ID is only there because the call wants somewhere to put it; the answer
    // alone counts.
    return garage::GarageSaveData::HasTrucks() || garage::GarageSaveData::TryGetRentedTruck(rented);
}

void JobSelectionScreen::Begin() {
    analytics::AnalyticsHelper::LogScreenViewed("drive");
    ChooseCard(Quick);
}

OlderView JobSelectionScreen::Describe() const {
    return {.cards = {{.picture = Icon::Job, .title = "Quick jobs", .note = "In a lent bus"},
                      {.picture = HasBus() ? Icon::Company : Icon::Lock,
                       .title = "Company jobs",
                       .note = HasBus() ? "In your own bus" : "Needs a bus"},
                      {.picture = Icon::Lock, .title = "Open world", .note = "Coming Soon"}},
            .heading = "What will you drive?",
            .action = "Choose"};
}

void JobSelectionScreen::Act() {
    // Any card other than the first two, not just the third, ends at the open world's popup.
    GetCard() == Quick ? OpenQuickJobs() : GetCard() == Company ? OpenCompanyJobs() : AnnounceOpenWorld();
}

void JobSelectionScreen::OpenBoard(int tab) {
    GetScreenController()->UpdateScreen(ui::screens::jobs, ScreenParameter::OpenExclusive().SetData(tab));
}

void JobSelectionScreen::OpenQuickJobs() {
    Report({.eventName = "game_mode_selected", .mode = "quick"});
    OpenBoard(NewJobMenu::quickJobsTab);
}

void JobSelectionScreen::OpenCompanyJobs() {
    // Logged before the check for a bus, so it also counts players who are then turned away.
    Report({.eventName = "game_mode_selected", .mode = "company"});
    if (HasBus()) {
        return OpenBoard(NewJobMenu::contractsTab);
    }
    Report({.eventName = "company_jobs_blocked", .redirectOffered = true, .redirectTarget = "quick_job"});
    const auto openShowroom = [this] {
        GetScreenController()->UpdateScreen(ui::screens::showroom, ScreenParameter::OpenExclusive());
    };
    ui::ShowPopUp(*GetScreenController(),
                  PopUpData::YesAndNo(
                      "No Buses Owned",
                      "Take Some <color=#005acb>Quick jobs</color>, Build your savings, And Buy your "
                      "first bus to unlock the Contract Job.",
                      openShowroom, [this] { OpenQuickJobs(); }, "Go to showroom", "Quick Job"));
}

void JobSelectionScreen::AnnounceOpenWorld() {
    Report({.eventName = "game_mode_selected", .mode = "open_world"});
    // Comes on top of the mode event, so one tap on this card logs two events.
    Report({.eventName = "open_world_placeholder_tap"});
    ui::ShowPopUp(
        *GetScreenController(),
        PopUpData::Ok("Coming Soon", "Open World mode is coming soon in a future update. Stay tuned!", {}, "Ok"));
}

} // namespace older
