#pragma once
// MainMenuController: the root of the menu's scene. It offers the services that the screens share, brings the company's
// yard, loads all records once the loading screen is half done, and then opens the first screen.
//
//   ContainerImpl::GetInstance()->Resolve<world::RouteInfo>();           // any service, from any screen
//   co_await Until([] { return MainMenuController::GetInstance()->IsStartUpDone(); });
//
// It is the menu's wallet, too: what it spends and earns is seen on the top bar.

#include "engine/scene/Component.h"
#include "game/career/currencies/CurrencyHelper.h"
#include "game/career/topbar/TopBarMenu.h"
#include "game/foundation/container/ContainerImpl.h"
#include "game/foundation/events/GameEventSO.h"
#include "game/gameflow/menu/IMenuController.h"
#include "game/ui/screens/ScreenData.h"
#include "game/ui/sounds/MusicPlayer.h"
#include "game/world/ids/WorldIds.h"

#include <functional>
#include <memory>

namespace world {
class RouteInfo;
}

namespace gameflow {

class MainMenuController : public engine::Component, public career::CurrencyResolver, public IMenuController {
    COMPONENT(MainMenuController, Component)

public:
    template <class T>
    using Ref = engine::Ref<T>;

    // Leads a newcomer through his first minutes, in place of the home screen. False when there is nobody to lead.
    static inline std::function<bool()> tryPlayOnboarding;

    // None outside the menu.
    static Ref<MainMenuController> GetInstance();

    Ref<ui::CanvasScreenControllerSO> _screenController;
    Ref<career::TopBarMenu> topBarMenu;
    Ref<world::RouteInfo> routeInfo;
    Ref<foundation::GameEventSO> _onDataLoaded;       // all records have been read
    Ref<foundation::GameEventSO> _refreshFreightJobs; // contracts
    Ref<foundation::GameEventSO> _refreshQuickJobs;
    Ref<foundation::GameEventSO> _removeFreightJob; // the contract that was just driven
    Ref<ui::MusicPlayer> _bgmSource;
    FIELDS(_screenController, topBarMenu, routeInfo, _onDataLoaded, _refreshFreightJobs, _refreshQuickJobs,
           _removeFreightJob, _bgmSource)

    bool IsStartUpDone() const { return _isStartUpDone; }

    // The company has its first city: it is at home there, and may work in all of the state.
    void OnHeadQuartersSelected(world::TerrainID city);

    // Leaves the menu for the ride that GameData describes.
    void LoadGameScene();

    // Softer under what lies over the screens.
    void ToggleBgmSound(bool reduce);

    // --- Wallet ---

    using career::CurrencyResolver::Add;
    using career::CurrencyResolver::Buy;
    void Buy(const Items& items, const career::ResourceArg& arg) override;
    void Add(const Items& items, const career::ResourceArg& arg, Items& balances) override;
    // Also tells the player what he lacks first, and shows him the way to the store.
    void ResolveDeficitCommodities(const Items& items, Items& deficit) override;
    void InsufficientCash(int cashRequired, const std::string& actionLabel) override;
    void InsufficientGems(int gemsRequired);
    void UpdateTopBar(bool animate);

private:
    void WhenCreated();
    engine::Routine WhenStarted();
    void WhenDestroyed();

    std::unique_ptr<foundation::ContainerImpl> MakeContainer();
    engine::Routine BringSurroundings();
    engine::Routine AfterLoadingScreenClose(bool isCompensated);
    void CreditLastRide();
    void PermitHomeState();
    void OpenHomeState();
    void TellOfRetiredBuses();
    void OnGameVersionChanged();
    void FollowScreens();
    int GetShownCash() const;
    void JobGen();
    void TellMissing(const std::string& title, const std::string& currency, ui::ScreenData storeData);

    std::unique_ptr<foundation::ContainerImpl> _container;
    std::vector<Ref<ui::CanvasScreenIdSO>> _overlays; // that are open over the screens
    bool _isStartUpDone = false;
};

} // namespace gameflow
