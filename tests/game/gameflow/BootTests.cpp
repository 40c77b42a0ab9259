// From the first picture to the company's yard, and from one scene to another.

#include "engine/assets/Resources.h"
#include "engine/core/StoredSettings.h"
#include "engine/core/Time.h"
#include "engine/render/Camera.h"
#include "game/career/places/BusPlaces.h"
#include "game/career/places/CityInfo.h"
#include "game/career/places/StateSO.h"
#include "game/career/player/AvatarInfo.h"
#include "game/career/player/PlayerData.h"
#include "game/career/player/PreparedPlayer.h"
#include "game/company/PreparedCompany.h"
#include "game/gameflow/BundleSceneLoader.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/loading/RideLoadGuard.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/world/map/RouteInfo.h"
#include "game/world/regions/RegionSO.h"
#include "game/world/routes/TerrainPrefab.h"
#include "tests/game/ui/Player.h"

using namespace player;

namespace gameflow {
namespace {

constexpr int plainScene = 195;
constexpr int brokenScene = 196;

class Boot : public testing::Test {
protected:
    Boot() {
        Greetings::RemoveAll(); // his company has no city yet, and the menu would ask for one at once
        career::PreparePlayer();
        Scenes::Register({.buildIndex = plainScene, .name = "plain", .build = [](Scene& scene) {
                              scene.AddObject("Camera").AddComponent<Camera>();
                          }});
        Scenes::Register({.buildIndex = brokenScene, .name = "broken", .build = [](Scene&) {
                              throw std::runtime_error("nothing there");
                          }});
    }

    ~Boot() override {
        Time::SetScale(1.0f);
        World::Clear();
    }

    static BundleSceneLoader& MakeLoader() {
        Scenes::Load(plainScene);
        World::Step();
        BundleSceneLoader::Create();
        World::Step();
        return *BundleSceneLoader::GetInstance();
    }
};

} // namespace

TEST_F(Boot, LeadsToTheYardWithoutWaiting) {
    Scenes::Load("boot");
    Wait(1.0);
    EXPECT_TRUE(Sees("Marigold Travels"));
    ASSERT_TRUE(Sees("%"));
    EXPECT_NEAR(std::stoi(Find("%")->GetText()), 20, 2);
    Wait(4.2); // the five seconds of its bar, and a few frames
    ASSERT_FALSE(BundleSceneLoader::GetInstance()->IsLoadingScreenOpen());
    EXPECT_TRUE(MainMenuController::GetInstance()->IsStartUpDone());
    EXPECT_TRUE(Sees("Level 1"));
    EXPECT_TRUE(Sees("5,000"));

    EXPECT_TRUE(Sees("None yet"));

    Tap("Jobs");
    EXPECT_FALSE(Sees("Level 1"));
    PressBack();
    EXPECT_TRUE(Sees("Level 1"));
}

TEST_F(Boot, ARideLoadsUntilItsBusStandsOnTheRoad) {
    StoredSettings::DeleteKey("ride_load_pending");
    BundleSceneLoader& loader = MakeLoader();
    GameData& ride = *GameData::Load();
    ride.BeginRide();
    ride.playableRouteData.source = world::TerrainID::Chennai;
    ride.playableRouteData.destination = world::TerrainID::Vellore;
    ride.playableRouteData.needToVisitRestStop = false;
    ride.HandOver();
    loader.LoadSingleScene(static_cast<int>(SceneIndex::Ride));
    Wait(1.0);
    EXPECT_TRUE(Sees("Chennai – Vellore"));
    EXPECT_EQ(StoredSettings::GetInt("ride_load_pending"), 1);
    for (int i = 0; i < 20 && loader.IsLoadingScreenOpen(); ++i) {
        Wait(1.0);
    }
    EXPECT_FALSE(loader.IsLoadingScreenOpen()) << "waits for " << GameManager::GetInstance()->GetStep();
    EXPECT_TRUE(GameManager::GetInstance()->bus->TruckTransform);
    EXPECT_EQ(StoredSettings::GetInt("ride_load_pending"), 0);
}

TEST_F(Boot, TheMenuOffersItsServicesAndTakesThemWithIt) {
    Scenes::Load("menu");
    World::Step();
    BundleSceneLoader::Create();
    Wait();
    foundation::ContainerImpl& services = *foundation::ContainerImpl::GetInstance();
    EXPECT_TRUE(services.Resolve<MainMenuController>());
    EXPECT_TRUE(services.Resolve<career::TopBarMenu>());
    EXPECT_TRUE(services.Resolve<GameData>());
    EXPECT_TRUE(services.Resolve<garage::GarageInfo>());
    EXPECT_TRUE(services.Resolve<garage::VehicleAmenitiesInfoSO>());
    EXPECT_TRUE(services.Resolve<world::RouteInfo>());
    EXPECT_TRUE(services.Resolve<world::RegionSO>());
    EXPECT_TRUE(services.Resolve<world::TerrainPrefabInfo>());
    EXPECT_TRUE(services.Resolve<career::StateSO>());
    EXPECT_TRUE(services.Resolve<career::CityInfo>());
    EXPECT_TRUE(services.Resolve<career::FactoryInfo>());
    EXPECT_TRUE(services.Resolve<career::DepotInfo>());
    EXPECT_TRUE(services.Resolve<career::AvatarInfo>());
    EXPECT_EQ(&*services.Resolve<career::ICurrencyResolver>(), &*MainMenuController::GetInstance());

    for (int i = 0; i < 2; ++i) { // a second menu has services of its own
        BundleSceneLoader::GetInstance()->LoadSingleScene(i == 0 ? plainScene : static_cast<int>(SceneIndex::Menu));
        Wait(6.0);
        EXPECT_EQ(foundation::ContainerImpl::GetInstance() != nullptr, i == 1);
    }
}

TEST_F(Boot, ThePlayersOwnBusStandsInTheYard) {
    const std::string name = "Grandmother's Pride";
    std::string id;
    Ref<garage::VehicleSO> model;
    ASSERT_TRUE(garage::GarageInfo::Get().truckInfo->TryGetTruckSO(garage::VehicleID::KARO_Deluxe, model));
    ASSERT_TRUE(garage::GarageSaveData::CreateTruckSaveData(model->GenerateBaseTruck(), id));
    garage::GarageSaveData::SetTruckName(id, name);
    company::PrepareCompany(); // else he chooses its first city there
    Scenes::Load("menu");
    World::Step();
    BundleSceneLoader::Create();
    Wait(3.0);
    EXPECT_TRUE(Sees(name));
    EXPECT_TRUE(Scenes::FindObject(model->vehicleName));
    garage::GarageSaveData::DeleteTruckSaveData(id);
}

TEST_F(Boot, ExperienceOfTheLastRideIsAddedOnce) {
    career::PlayerData::Instance()->skillPoints = 7;
    const int before = career::PlayerData::Instance()->gameExp;
    career::PlayerData::Save();
    for (int i = 0; i < 2; ++i) {
        Scenes::Load("menu");
        World::Step();
        BundleSceneLoader::Create();
        Wait();
        EXPECT_EQ(career::PlayerData::Instance()->gameExp, before + 7);
        EXPECT_EQ(career::PlayerData::Instance()->skillPoints, 0);
    }
}

TEST_F(Boot, RequestsToTheJobBoardReachTheNextMenuOnce) {
    std::string heard;
    std::vector<std::pair<Ref<foundation::GameEventSO>, engine::Token>> listeners;
    for (const auto& [channel, letter] :
         {std::pair("RefreshContracts", 'c'), {"RefreshQuickJobs", 'q'}, {"RemoveContract", 'r'}}) {
        const auto asset = Resources::Load<foundation::GameEventSO>(std::string("Events/Menu/") + channel);
        listeners.emplace_back(asset, asset->AddListenerResponse([&heard, letter = letter] { heard += letter; }));
    }
    const auto openMenu = [&heard] {
        heard.clear();
        Scenes::Load("menu");
        World::Step();
        BundleSceneLoader::Create();
        Wait();
        return heard;
    };
    openMenu(); // a game that is new on this machine makes both boards anew
    StoredSettings::SetInt("RefreshJob", 1);
    StoredSettings::SetInt("RemoveJob", 1);
    EXPECT_EQ(openMenu(), "c");
    EXPECT_EQ(openMenu(), "r");
    EXPECT_EQ(openMenu(), "");
    StoredSettings::SetInt("RefreshJob", 0);
    EXPECT_EQ(openMenu(), "q");
    StoredSettings::SetInt("RemoveJob", 0);
    EXPECT_EQ(openMenu(), "q");
    EXPECT_EQ(openMenu(), "");
    for (const auto& [channel, listener] : listeners) { // other tests use these, too
        channel->RemoveListenerResponse(listener);
    }
}

TEST_F(Boot, EveryLoadLeavesTheLastSceneBehind) {
    BundleSceneLoader& loader = MakeLoader();
    Time::SetScale(0.0f); // as in a pause
    const Ref<Camera> old = Scenes::FindFirst<Camera>();
    loader.LoadSingleScene(plainScene);
    loader.LoadAdditiveScene(static_cast<int>(SceneIndex::MenuSurroundings)); // arrives meanwhile, and changes nothing
    World::StepFor(2.0);
    EXPECT_EQ(Time::GetScale(), 1.0f);
    EXPECT_FALSE(old);
    EXPECT_TRUE(loader.IsLoadingScreenOpen());
    EXPECT_EQ(Scenes::FindFirst<Camera>()->cullingMask, 0u);
    World::StepFor(3.2);
    EXPECT_FALSE(loader.IsLoadingScreenOpen());
    EXPECT_NE(Scenes::FindFirst<Camera>()->cullingMask, 0u);
}

TEST_F(Boot, AdditiveScenesGoUnderWhateverKeyTheyCame) {
    BundleSceneLoader& loader = MakeLoader();
    const std::size_t before = Scenes::GetLoaded().size();
    loader.LoadAdditiveScene(plainScene);
    Wait(0.1);
    loader.LoadAdditiveScene(plainScene, 7001);
    Wait(0.1);
    EXPECT_EQ(Scenes::GetLoaded().size(), before + 2);
    loader.UnloadAllAdditiveScenes();
    Wait(0.1);
    EXPECT_EQ(Scenes::GetLoaded().size(), before);
}

TEST_F(Boot, ASceneThatCantBeBuiltLeadsToTheMenu) {
    BundleSceneLoader& loader = MakeLoader();
    loader.LoadSingleScene(1234); // unknown: the player stays where he is
    Wait();
    EXPECT_FALSE(loader.IsLoadingScreenOpen());
    EXPECT_EQ(Scenes::GetActive().GetName(), "plain");
    loader.LoadSingleScene(brokenScene);
    Wait(6.0);
    EXPECT_FALSE(loader.IsLoadingScreenOpen());
    EXPECT_TRUE(Sees("Jobs"));
}

TEST_F(Boot, AListenerThatFailsLocksNobodyIn) {
    BundleSceneLoader& loader = MakeLoader();
    const Token starting = loader.OnLoadingStart.Add([] { throw std::runtime_error("no picture"); });
    const Token complete = loader.OnLoadingComplete.Add([](const auto&) { throw std::runtime_error("no list"); });
    loader.LoadSingleScene(plainScene);
    Wait(6.0);
    loader.OnLoadingStart.Remove(starting);
    loader.OnLoadingComplete.Remove(complete);
    loader.LoadSingleScene(static_cast<int>(SceneIndex::Menu));
    Wait(6.0);
    EXPECT_TRUE(Sees("Jobs"));
}

TEST_F(Boot, TheScreenWaitsForWhoeverClosesItButNotForEver) {
    BundleSceneLoader& loader = MakeLoader();
    int closed = 0;
    const Token listener = loader.onLoadingScreenClosed.Add([&closed] { ++closed; });
    for (const bool isForgotten : {false, true}) {
        loader.LoadSingleScene(plainScene);
        loader.ToggleAutoClose(false); // as the new scene does
        Wait(6.0);
        EXPECT_TRUE(loader.IsLoadingScreenOpen());
        EXPECT_TRUE(loader.IsMinimumTimeOver());
        EXPECT_FALSE(Sees("100%")) << "and nothing seems to happen any more";
        if (isForgotten) {
            Wait(BundleSceneLoader::StuckCloseSeconds);
        } else {
            loader.Close();
        }
        EXPECT_FALSE(loader.IsLoadingScreenOpen());
    }
    EXPECT_EQ(closed, 2) << "once each time";
    loader.onLoadingScreenClosed.Remove(listener);
}

TEST(RideLoadGuard, UnfinishedLoadsMakeTheNextOnesEasier) {
    const auto load = [](bool isFinished) {
        RideLoadGuard::Begin();
        if (isFinished) {
            RideLoadGuard::End();
        }
        return RideLoadGuard::GetSafeLevel();
    };
    const std::vector<std::pair<bool, int>> loads = {{false, 0}, {false, 1}, {false, 2}, {true, 2},
                                                     {true, 2},  {true, 1}, // the first of these counts as unfinished
                                                     {true, 1},  {true, 1},  {true, 0},  {true, 0}};
    for (std::size_t i = 0; i < loads.size(); ++i) {
        EXPECT_EQ(load(loads[i].first), loads[i].second) << "load " << i;
    }
}

TEST(RideLoadGuard, TheLastPhaseOfAnUnfinishedLoadIsKnownLater) {
    RideLoadTiming::Begin();
    RideLoadTiming::Mark(ridePhase::busReady);
    StoredSettings::Reload();
    EXPECT_EQ(RideLoadTiming::GetPreviousLastPhase(), "bus_ready");
    EXPECT_EQ(RideLoadTiming::Get(ridePhase::splines), -1);
    RideLoadTiming::Report(false, 1);
    StoredSettings::Reload();
    EXPECT_EQ(RideLoadTiming::GetPreviousLastPhase(), "");
}

} // namespace gameflow
