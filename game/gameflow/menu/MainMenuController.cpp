#include "game/gameflow/menu/MainMenuController.h"

#include "engine/animation/Tween.h"
#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/StoredSettings.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/career/levels/LevelSystemSO.h"
#include "game/career/permits/HeadQuartersStatePermitRegisterer.h"
#include "game/career/permits/StatePermitData.h"
#include "game/career/player/PlayerData.h"
#include "game/career/rewards/CreditReward.h"
#include "game/company/CompanyDeals.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/gameflow/BundleSceneLoader.h"
#include "game/gameflow/end/RideRewards.h"
#include "game/gameflow/menu/MenuRecords.h"
#include "game/gameflow/menu/PlayerCompensation.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/jobs/generation/RideForecast.h"
#include "game/jobs/records/JobSaveData.h"
#include "game/jobs/records/TakenJobs.h"
#include "game/ui/messages/Toast.h"
#include "game/ui/popups/PopUpData.h"
#include "game/ui/rewards/RewardCollectionCanvas.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/world/builders/StateBoards.h"
#include "game/world/builders/Surfaces.h"
#include "game/world/map/RouteInfo.h"

#include <algorithm>
#include <limits>
#include <memory>

using namespace engine;
using career::PlayerData;
using foundation::GameDebug;
using ui::ScreenParameter;

namespace gameflow {

COMPONENT_CODE(MainMenuController)

static Ref<MainMenuController> instance;

Ref<MainMenuController> MainMenuController::GetInstance() { return instance; }

IMenuController* IMenuController::GetInstance() { return instance ? &*instance : nullptr; }

// --- Start ---

void MainMenuController::WhenCreated() {
    instance = this;
    routeInfo->Init();
    career::LevelSystemSO::Get()._screenController = _screenController;
    _container = MakeContainer();
    PlayerData::Load();
    FollowScreens();
    GameVersionHandler::OnGameVersionChanged.Add(this, &MainMenuController::OnGameVersionChanged);
    analytics::AnalyticsManagerWrapper::GetInstance().SetPlayerBehaviour(analytics::BehaviourType::Monetization,
                                                                         PlayerData::GetMonetizationSegment());
}

void MainMenuController::WhenDestroyed() {
    Tweens::KillAll();
    _screenController->UnloadAllLoadedScreens();
    _container.reset();
}

// The records wait until the bar is past its middle, so that they are read behind the loading screen in any case. Where
// there is none, as when a developer starts in the menu, nothing waits.
Routine MainMenuController::WhenStarted() {
    co_await Until([] { return BundleSceneLoader::GetInstance() != nullptr; });
    jobs::PrepareForecasts();
    const bool isCompensated = PlayerCompensation::CheckWhetherPlayerCompensationNeedToGiven();
    StartRoutine(BringSurroundings()); // with the bus that he has now
    co_await NextFrame();
    if (BundleSceneLoader::GetInstance()->IsLoadingScreenOpen()) {
        // The loader outlives this routine, which may end at any time.
        const auto isHalfDone = std::make_shared<bool>(false);
        const Token progress = BundleSceneLoader::GetInstance()->OnSceneLoading.Add(
            this, [isHalfDone](float share) { *isHalfDone |= share >= 0.5f; });
        co_await Until([&] { return *isHalfDone || !BundleSceneLoader::GetInstance()->IsLoadingScreenOpen(); });
        BundleSceneLoader::GetInstance()->OnSceneLoading.Remove(progress);
    }
    co_await AfterLoadingScreenClose(isCompensated);
}

// Shops round the yard, and what stands on his buses, with their number plates.
static void WriteInLanguageOf(world::TerrainID home) {
    const world::State* state = nullptr;
    if (world::RegionSO::Get().TryGetState(static_cast<int>(home), state)) {
        const auto stateID = static_cast<world::StateID>(state->stateID);
        world::ShowStateBoards(stateID);
        world::RegisterBuses(stateID);
    }
}

// The bus in the yard is painted as it comes.
Routine MainMenuController::BringSurroundings() {
    WriteInLanguageOf(company::HeadQuartersSaveData::Instance()->headQuartersID);
    co_await BundleSceneLoader::GetInstance()->LoadAdditiveScene(static_cast<int>(SceneIndex::MenuSurroundings));
}

Routine MainMenuController::AfterLoadingScreenClose(bool isCompensated) {
    MenuRecords::Load();
    UpdateTopBar(false);
    if (!tryPlayOnboarding || !tryPlayOnboarding()) {
        topBarMenu->Open();
        _screenController->UpdateScreen(_screenController->GetDefaultScreen(), ScreenParameter::OpenExclusive());
    }
    for (int i = 0; i < 3; ++i) {
        co_await NextFrame();
    }
    _onDataLoaded->RaiseEvent();
    CreditLastRide();
    PermitHomeState();
    OpenHomeState();
    if (isCompensated) {
        TellOfRetiredBuses();
    }
    GameVersionHandler::CheckAndUpdateGameVersion();
    JobGen();
    PlayerData::RecordBuildNumber();
    if (PlayerData::Instance()->seasionInfo.tripCount == 0 || PlayerData::IsCurrentSessionExpired()) {
        PlayerData::SetCurrentSessionEndTime();
    }
    GameDebug::Log("Loading End");
    _isStartUpDone = true;
}

// What the last ride brought and nobody has added yet, as when the game was closed before its pay was taken.
void MainMenuController::CreditLastRide() {
    const auto player = PlayerData::Instance();
    const int cash = player->unclaimedPay.cash;
    const std::int64_t experience = std::int64_t(player->skillPoints) + player->unclaimedPay.experience;
    if (experience <= 0 && cash <= 0) {
        return;
    }
    PlayerData::InOneWrite([&] {
        player->skillPoints = 0;
        RideRewards::Pay(cash, static_cast<int>(std::min<std::int64_t>(experience, std::numeric_limits<int>::max())),
                         career::ResourceArg::ItemTypeAndID("JobFinish", "Unclaimed"));
    });
    if (cash > 0) {
        UpdateTopBar(true);
        const std::string amount = foundation::CashFormatUtility::ToCashFormat(cash);
        ui::ShowPopUp(*_screenController,
                      ui::PopUpData::Ok("Your Pay", "Your last ride earned " + amount + ". It is in your account now.",
                                        {}, "Ok"));
    }
}

void MainMenuController::OnHeadQuartersSelected(world::TerrainID city) {
    WriteInLanguageOf(city);
    career::HeadQuartersStatePermitRegisterer& permits =
        GetObject().GetOrAddComponent<career::HeadQuartersStatePermitRegisterer>();
    permits._regionSO = &world::RegionSO::Get();
    permits.RegisterHeadQuarters(city, PlayerData::Instance()->gameLevel);
    if (const world::State* state = nullptr; permits._regionSO->TryGetState(static_cast<int>(city), state)) {
        jobs::JobSaveData::Instance()->prefferdState = static_cast<world::StateID>(state->stateID);
        jobs::JobSaveData::Save();
    }
    UpdateTopBar(false);
}

// Companies of older games have none.
void MainMenuController::PermitHomeState() {
    const world::TerrainID home = company::HeadQuartersSaveData::Instance()->headQuartersID;
    const world::State* state = nullptr;
    if (world::RegionSO::Get().TryGetState(static_cast<int>(home), state) &&
        !career::StatePermitData::IsStatePermitBought(static_cast<world::StateID>(state->stateID))) {
        OnHeadQuartersSelected(home);
    }
}

// The offices of his home state come with the first bus. A player who has had a bus for longer gets them now.
void MainMenuController::OpenHomeState() {
    garage::VehicleID rented{};
    const bool hasBus = garage::GarageSaveData::HasTrucks() || garage::GarageSaveData::TryGetRentedTruck(rented);
    if (!hasBus || company::CompanyDeals::FindMissingAtHome().empty()) {
        return;
    }
    for (const ui::RewardData& card : career::CreditReward({.things = {{career::GiftKind::HomeState}}}).cards) {
        ui::ShowToast(card.rewardDescription);
    }
    engine::Resources::Load<foundation::GameEventSO>("Events/Menu/RenewContracts")->RaiseEvent(); // between them
}

// What the last scene has left to do on the job boards. Each request is carried out once; one to refresh counts before
// one to fill.
void MainMenuController::JobGen() {
    using jobs::JobType;
    const auto take = [](const char* setting) -> std::optional<JobType> {
        const auto board = static_cast<JobType>(StoredSettings::GetInt(setting, -1));
        if (board != JobType::Quick && board != JobType::Freight) {
            return {};
        }
        StoredSettings::DeleteKey(setting);
        StoredSettings::Save();
        return board;
    };
    if (const auto board = take(jobs::TakenJobs::boardToRefresh)) {
        (board == JobType::Freight ? _refreshFreightJobs : _refreshQuickJobs)->RaiseEvent();
    } else if (const auto other = take(jobs::TakenJobs::boardToFill)) {
        (other == JobType::Freight ? _removeFreightJob : _refreshQuickJobs)->RaiseEvent();
    }
}

// Whoever has only buses that the game no longer knows, as after an update or with progress of an older machine.
void MainMenuController::TellOfRetiredBuses() {
    ui::ShowPopUp(*_screenController,
                  ui::PopUpData::Ok("Alert", "We are refreshing our line-up. Some older models will now be sale-only",
                                    {}, "Okay"));
}

// Once for each record of an older game: this one has other jobs, too.
void MainMenuController::OnGameVersionChanged() {
    _refreshFreightJobs->RaiseEvent();
    _refreshQuickJobs->RaiseEvent();
}

// --- Music, and the purse ---

void MainMenuController::FollowScreens() {
    const auto isOverlay = [this](const Ref<ui::CanvasScreenIdSO>& screen) {
        return screen == _screenController->GetPopUp() || screen == ui::screens::rewards.GetId() ||
               screen == ui::screens::levelUp.GetId();
    };
    _screenController->OnScreenOpened.Add(this, [this, isOverlay](Ref<ui::CanvasScreenIdSO> screen) {
        if (isOverlay(screen)) {
            _overlays.push_back(screen);
            ToggleBgmSound(true);
        } else if (topBarMenu->GetPlayerCash() != GetShownCash()) {
            UpdateTopBar(true);
        }
    });
    _screenController->OnScreenClosed.Add(this, [this](Ref<ui::CanvasScreenIdSO> screen) {
        if (std::erase(_overlays, screen) > 0) {
            ToggleBgmSound(!_overlays.empty()); // another one may have opened meanwhile
        }
        if (screen == ui::screens::rewards.GetId()) {
            UpdateTopBar(true); // no coins fly for whoever goes back, and it is his all the same
        }
    });
}

void MainMenuController::ToggleBgmSound(bool reduce) {
    if (_bgmSource) {
        _bgmSource->FadeTo(reduce ? 0.15f : 0.5f, 0.25f);
    }
}

void MainMenuController::LoadGameScene() {
    if (const Ref<BundleSceneLoader> loader = BundleSceneLoader::GetInstance()) {
        loader->LoadSingleScene(static_cast<int>(SceneIndex::Ride));
    }
}

// --- Wallet ---

void MainMenuController::Buy(const Items& items, const career::ResourceArg& arg) {
    CurrencyResolver::Buy(items, arg);
    UpdateTopBar(true);
}

void MainMenuController::Add(const Items& items, const career::ResourceArg& arg, Items& balances) {
    CurrencyResolver::Add(items, arg, balances);
    UpdateTopBar(true);
}

// All that he has. Only on the home screen, where he is told of new levels next, and while he is told, their pay is
// still to come.
int MainMenuController::GetShownCash() const {
    const Ref<ui::CanvasScreenIdSO> screen = _screenController->GetActiveScreen();
    const bool isLevelNext =
        !screen || _screenController->IsActiveScreenIsDefaultScreen() || screen == ui::screens::levelUp.GetId();
    return std::max(PlayerData::Instance()->cash - (isLevelNext ? career::LevelSystemSO::Get().GetUntoldPay() : 0), 0);
}

void MainMenuController::UpdateTopBar(bool animate) {
    constexpr float countSeconds = 1.5f;
    const auto player = PlayerData::Instance();
    const int cash = GetShownCash();
    if (!animate) {
        topBarMenu->WritePlayerCash(cash);
        topBarMenu->WritePlayerGems(player->gems);
        return;
    }
    topBarMenu->CountCash(cash, countSeconds);
    topBarMenu->playerUpdateGemsText->Begin(topBarMenu->GetPlayerGems(), player->gems, countSeconds);
    topBarMenu->SetPlayerGem(player->gems);
}

void MainMenuController::ResolveDeficitCommodities(const Items& items, Items& deficit) {
    CurrencyResolver::ResolveDeficitCommodities(items, deficit);
    if (deficit.empty()) {
        return;
    }
    const std::string currency = career::CurrencyHelper::GetCurrencyString(deficit.front().itemBuyValue);
    const std::string shown = currency == "Key" ? "Keys" : currency;
    TellMissing(shown, shown, ui::ScreenData(currency));
}

void MainMenuController::InsufficientCash(int /*cashRequired*/, const std::string& /*actionLabel*/) {
    TellMissing("Cash", "cash", {});
}

void MainMenuController::InsufficientGems(int /*gemsRequired*/) { TellMissing("Gems", "gems", {}); }

void MainMenuController::TellMissing(const std::string& title, const std::string& currency, ui::ScreenData storeData) {
    const std::string message = "You Don't have enough " + currency + " to buy this item";
    if (!_screenController->HasScreen(ui::screens::store)) {
        ui::ShowPopUp(*_screenController, ui::PopUpData::Ok("Insufficient " + title, message, {}, "Ok"));
        return;
    }
    const auto openStore = [this, storeData] {
        _screenController->UpdateScreen(ui::screens::store, ScreenParameter::OpenExclusive().SetData(storeData));
    };
    ui::ShowPopUp(*_screenController,
                  ui::PopUpDataWithImage::Ok("Insufficient " + title, message, "Store", openStore, "Go to Store"));
}

} // namespace gameflow
