#include "game/menus/MenuScreens.h"

#include "game/career/player/PlayerStatsController.h"
#include "game/menus/HomeScreen.h"
#include "game/menus/career/ChestRewardScreen.h"
#include "game/menus/career/CompanyPromote.h"
#include "game/menus/career/DailyRewardsUI.h"
#include "game/menus/career/LevelupScreen.h"
#include "game/menus/career/LiveEventScreen.h"
#include "game/menus/career/MilestoneScreen.h"
#include "game/menus/career/OtherGamePromotions.h"
#include "game/menus/career/PickerWheelController.h"
#include "game/menus/career/PlayerLevelUpScreen.h"
#include "game/menus/career/SkillTreeControllerNew.h"
#include "game/menus/career/StoreScreenController.h"
#include "game/menus/company/CompanyMenuNew.h"
#include "game/menus/drivers/EmployeeMenu.h"
#include "game/menus/garage/AmenitiesUpgradeScreen.h"
#include "game/menus/garage/BrandMenuController.h"
#include "game/menus/garage/BrandScreenShotController.h"
#include "game/menus/garage/CompanyTrucksTab.h"
#include "game/menus/garage/CustomizationScreenControllerV2.h"
#include "game/menus/garage/NewGarageScreen.h"
#include "game/menus/garage/TruckRepairReplaceContainer.h"
#include "game/menus/jobs/NewJobMenu.h"
#include "game/menus/jobs/custom/CustomModeMenu.h"
#include "game/menus/jobs/ticket/JobConfirmationScreen.h"
#include "game/menus/jobs/ticket/TicketScreenController.h"
#include "game/menus/map/CityLootBoxMenu.h"
#include "game/menus/map/CityScreen.h"
#include "game/menus/map/CitySelectionMenu.h"
#include "game/menus/onboarding/CompanyNameSelectionMenu.h"
#include "game/menus/onboarding/OnBoardingUI.h"
#include "game/menus/onboarding/PlayerNameSelectionMenu.h"
#include "game/menus/onboarding/TermsAndCondition.h"
#include "game/menus/showroom/GetYourFirstTruck.h"
#include "game/menus/showroom/TruckShowRoomMenu.h"
#include "game/ui/popups/PopUpController.h"
#include "game/ui/rewards/RewardCollectionCanvas.h"
#include "game/ui/screens/ScreenTable.h"
#include "game/ui/settings/NewSettingsScreen.h"

using namespace ui;

namespace menus {

void RegisterMenuScreens() {
    RegisterScreens({.name = menuScreens,
                     .defaultScreen = screens::home,
                     .popUp = screens::popUp,
                     .screens = {
                         {screens::home, &HomeScreen::Build, ScreenRow::never},
                         {screens::terms, &TermsAndCondition::Build},
                         {screens::onboarding, &OnBoardingUI::Build},
                         {screens::playerName, &PlayerNameSelectionMenu::Build},
                         {screens::companyName, &CompanyNameSelectionMenu::Build},
                         {screens::jobs, &NewJobMenu::Build},
                         {screens::ticket, &TicketScreenController::Build},
                         {screens::jobConfirmation, &JobConfirmationScreen::Build},
                         {screens::customMode, &CustomModeMenu::Build},
                         {screens::drivers, &EmployeeMenu::Build},
                         {screens::showroom, &TruckShowRoomMenu::Build},
                         {screens::firstBus, &GetYourFirstTruck::Build},
                         {screens::garage, &NewGarageScreen::Build},
                         {screens::company, &CompanyTrucksTab::Build},
                         {screens::headquarters, &CompanyMenuNew::Build},
                         {amenitiesScreen, &AmenitiesUpgradeScreen::Build},
                         {busPartsScreen, &TruckRepairReplaceContainer::Build},
                         {customizationScreen, &CustomizationScreenControllerV2::Build},
                         {screens::branding, &BrandMenuController::Build},
                         {brandCardScreen, &BrandScreenShotController::Build},
                         {screens::store, &StoreScreenController::Build},
                         {screens::dailyReward, &DailyRewardsUI::Build},
                         {screens::luckySpin, &PickerWheelController::Build},
                         {followScreen, &CompanyPromote::Build},
                         {gamesScreen, &OtherGamePromotions::Build},
                         {screens::milestones, &MilestoneScreen::Build},
                         {screens::levelUp, &LevelupScreen::Build},
                         {chestScreen, &ChestRewardScreen::Build},
                         {screens::liveEvent, &LiveEventScreen::Build},
                         {screens::masterLevel, &PlayerLevelUpScreen::Build},
                         {screens::skillTree, &SkillTreeControllerNew::Build},
                         {screens::cities, &CityScreen::Build},
                         {screens::map, &CitySelectionMenu::Build},
                         {cityLootBoxScreen, &CityLootBoxMenu::Build},
                         {screens::statistics, &career::PlayerStatsController::Build},
                         {screens::settings, &NewSettingsScreen::Build},
                         {screens::rewards, &RewardCollectionCanvas::Build},
                         {screens::popUp, &PopUpController::Build},
                     }});
}

} // namespace menus
