// The player's bus at a pump, and on the road without fuel: what he pays, what he gets, and that he can drive on.

#include "engine/assets/Resources.h"
#include "engine/physics/Body.h"
#include "engine/render/Camera.h"
#include "engine/vehicle/VehicleController.h"
#include "engine/vehicle/VehicleModules.h"
#include "game/career/currencies/CurrencyHelper.h"
#include "game/career/player/PlayerData.h"
#include "game/facilities/fuel/FuelChecker.h"
#include "game/facilities/fuel/FuelHose.h"
#include "game/facilities/fuel/PetrolBunkController.h"
#include "game/facilities/stops/FoldedOffer.h"
#include "game/facilities/stops/MapDistances.h"
#include "game/facilities/stops/MapMark.h"
#include "game/facilities/stops/StopMarker.h"
#include "game/foundation/helpers/RuntimePlayerData.h"
#include "game/services/ads/AdController.h"
#include "game/traffic/gps/GPSCamera.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/popups/CommonPopup.h"
#include "game/vehicle/PlayerBus.h"
#include "game/vehicle/PlayerVehicleManager.h"
#include "game/vehicle/hud/GPSInfoUI.h"
#include "game/world/tiles/TileTemplates.h"
#include "tests/game/ui/Player.h"

using namespace player;
using career::PlayerData;

namespace facilities {
namespace {

struct PoorWallet : career::CurrencyResolver {
    void InsufficientCash(int cashRequired, const std::string& /*actionLabel*/) override { missed += cashRequired; }
    int missed = 0;
};

class FuelTest : public testing::Test {
protected:
    FuelTest() {
        PlayerData::Load();
        Scenes::Register({.buildIndex = 905, .name = "fuel", .build = [](Scene& scene) {
                              scene.AddObject("Stations").AddComponent<PetrolBunkController>()._petrolBunkUI =
                                  &PetrolBunkUI::Add(scene);
                              FoldedOffer::Add(scene);
                          }});
        Scenes::Load("fuel");
        World::Step();
        controller = Scenes::FindFirst<PetrolBunkController>();
        screen = controller->_petrolBunkUI;
        tile = &Instantiate(world::TileTemplates::Prepare("highway"));
        const world::Bus made = world::AddBus(SceneObject::Create("Road"), "Bus");
        vehicle::MakePlayerBus(made);
        bus = made.root;
        drive = bus->GetComponent<VehicleController>();
        tank = bus->GetComponent<FuelTank>();
        World::StepFor(0.2);
        controller->AddPetrolPunkItems(*tile);
        controller->AddPetrolPunkItems(*tile); // again
        controller->InitializeFuelChecker(bus->GetComponent<FuelChecker>(), wallet, isQuickJob);
    }
    ~FuelTest() override { World::Clear(); }

    void HaltAt(const PetrolBunkItem& pump) {
        const SceneObject& place = pump.stopMarker->GetObject();
        bus->GetComponent<Body>()->Teleport(place.GetPosition(), place.GetRotation());
        bus->GetComponent<Body>()->SetVelocity({});
        ASSERT_TRUE(World::StepFor(2, [this] { return screen->IsOpen(); }));
        Wait();
    }
    void LeavePump() {
        bus->GetComponent<Body>()->Teleport({100, 3, 100}, Quaternion::Identity());
        World::StepFor(0.1);
    }
    void SetCash(int cash) { PlayerData::Instance()->cash = cash; }
    void TapPrice() { Tap(screen->_fillFuelButton->GetComponentInChildren<Label>()->GetLayout().plainText); }

    PoorWallet wallet;
    bool isQuickJob = true;
    Ref<PetrolBunkController> controller;
    Ref<PetrolBunkUI> screen;
    Ref<SceneObject> tile, bus;
    Ref<VehicleController> drive;
    Ref<FuelTank> tank;
};

TEST_F(FuelTest, APumpTakesThePriceOfWhatItDelivers) {
    struct Case {
        const char* what;
        float share; // in the tank
        int cash;
        const char* amount; // what is tapped
        float delivered;    // litres
        bool isShort;
    };
    ASSERT_EQ(controller->GetPetrolBunkItems().size(), 4U);
    tank->capacity = 200;
    for (const Case& each :
         {Case{"a part", 0.4f, 20000, "60 L", 60, false}, Case{"half a tank", 0.4f, 20000, "100 L", 100, false},
          Case{"what is missing", 0.4f, 20000, "Full", 120, false},
          Case{"little is missing", 0.9f, 20000, "Full", 20, false}, Case{"no money", 0.4f, 2999, "60 L", 0, true}}) {
        SCOPED_TRACE(each.what);
        tank->amount = each.share * tank->capacity;
        SetCash(each.cash);
        wallet.missed = 0;
        const int spent = controller->GetMoneySpentedInFuel();
        HaltAt(*controller->GetPetrolBunkItems().front());
        EXPECT_TRUE(bus->GetComponent<Body>()->IsKinematic());
        EXPECT_EQ(Sees("60 L"), each.share < 0.7f) << "where it doesn't fit";
        EXPECT_LE(screen->GetCashFromPetrolSlider(), each.cash) << "he is offered what he can't pay";
        Tap(each.amount);
        TapPrice();
        TapPrice(); // while it flows
        const int price = static_cast<int>(each.delivered * 50);
        EXPECT_EQ(PlayerData::Instance()->cash, each.cash - price);
        EXPECT_EQ(controller->GetMoneySpentedInFuel() - spent, price);
        EXPECT_NEAR(tank->amount, each.share * tank->capacity + each.delivered, 0.01f);
        EXPECT_EQ(wallet.missed > 0, each.isShort);
        EXPECT_EQ(controller->GetPetrolBunkItems().front()->hose->IsInUse(), !each.isShort);
        PressBack(); // fuel that flows isn't interrupted
        EXPECT_EQ(screen->IsOpen(), !each.isShort);
        ASSERT_TRUE(World::StepFor(5, [this] { return !screen->IsOpen(); }));
        EXPECT_FALSE(bus->GetComponent<Body>()->IsKinematic());
        LeavePump();
    }
}

TEST_F(FuelTest, ByKeysOnePressChoosesAndTheNextOnePays) {
    ui::CommonPopup::Create();
    tank->amount = 0.4f * tank->capacity;
    SetCash(20000);
    HaltAt(*controller->GetPetrolBunkItems().front());
    const auto press = [](Key key) {
        Press(key);
        Wait(1);
    };
    press(Key::Down); // brings the ring
    Wait(2);
    for (int i = 0; i < 4 && ui::FocusArea::GetFocus().Get() != screen->_fillFuelButton.Get(); ++i) {
        press(Key::Down);
    }
    ASSERT_EQ(ui::FocusArea::GetFocus().Get(), screen->_fillFuelButton.Get());
    press(Key::Enter); // he went there himself
    EXPECT_FALSE(Sees("Yes"));
    const int cash = PlayerData::Instance()->cash;
    EXPECT_LT(cash, 20000);

    World::StepFor(5);
    LeavePump();
    HaltAt(*controller->GetPetrolBunkItems().front());
    Wait(2);
    EXPECT_NE(ui::FocusArea::GetTarget().Get(), screen->_fillFuelButton.Get()) << "its key would be shown there";
    press(Key::Enter); // on the amount that is proposed: he wants it
    EXPECT_EQ(PlayerData::Instance()->cash, cash);
    press(Key::Enter);
    EXPECT_FALSE(Sees("Yes"));
    EXPECT_LT(PlayerData::Instance()->cash, cash);
}

TEST_F(FuelTest, OnePumpOfEachStationLeadsOnToItsWashAndOthersStandBehindTheMechanic) {
    const auto isBeforeWash = [this](const Ref<PetrolBunkItem>& pump) { return controller->IsBeforeWash(*pump); };
    EXPECT_EQ(std::ranges::count_if(controller->GetPetrolBunkItems(), isBeforeWash), 2);
    const auto isBehindWorkshop = [this](const Ref<PetrolBunkItem>& pump) {
        return controller->IsBehindWorkshop(*pump);
    };
    EXPECT_GE(std::ranges::count_if(controller->GetPetrolBunkItems(), isBehindWorkshop), 2);
}

// Seen from afar, they all lie in the same direction.
TEST_F(FuelTest, OnTheMapAWorkshopStandsBesideItsPumpAndDistancesCanBeRead) {
    const auto player = engine::Resources::Load<foundation::RuntimePlayerData>("Ride/Player");
    player->SetPlayer(&*bus);
    SceneObject& eye = SceneObject::Create("Map Camera");
    eye.AddComponent<Camera>().SetAspect(1);
    eye.AddComponent<traffic::GPSCamera>()._runtimePlayerData = player;
    bus->GetComponent<Body>()->SetKinematic(true);
    const Vector3 station = MapMark::FindNext(MapMarkKind::Fuel)->GetPlace();
    SceneObject& restStop = SceneObject::Create("Rest Stop");
    restStop.SetPosition(station + Vector3{20, 0, 300});
    MapMark::Add(restStop, MapMarkKind::Rest);
    SceneObject& map = SceneObject::Create("Canvas").AddComponent<engine::Canvas>().GetObject().AddChild("Map");
    map.AddComponent<engine::RectTransform>().Place({0, 1}, {}, {260, 260});
    MapDistances::Add(map);
    const auto find = [&](const SceneObject& object) { // from the map's middle
        const Vector3 seen = eye.GetComponent<Camera>()->WorldToViewport(object.GetPosition());
        return engine::Vector2{seen.x - 0.5f, seen.y - 0.5f} * 260.0f;
    };
    for (const float away :
         {700.0f, 400.0f, 250.0f, 60.0f, -800.0f}) { // at last they wait below the arrow, close to it
        bus->SetPose({0, 0, station.z - away}, Quaternion::Identity());
        World::StepFor(3);
        const Ref<MapMark> pump = MapMark::FindNext(MapMarkKind::Fuel),
                           workshop = MapMark::FindNext(MapMarkKind::Repair),
                           rest = MapMark::FindNext(MapMarkKind::Rest);
        ASSERT_TRUE(pump && workshop && rest) << away;
        EXPECT_EQ(pump->IsOnRim(), std::abs(away) > 200) << away;
        EXPECT_GT(Distance(pump->GetObject().GetPosition(), workshop->GetObject().GetPosition()), 40.0f) << away;
        const std::vector<Ref<engine::Label>> texts = map.GetComponentsInChildren<engine::Label>();
        ASSERT_EQ(texts.size(), std::abs(away) > 200 ? 2u : 1u) << away;

        std::vector<std::pair<engine::Vector2, float>> taken; // and half its width
        for (const SceneObject* mark : {&*bus, &pump->GetObject(), &workshop->GetObject(), &rest->GetObject()}) {
            taken.emplace_back(find(*mark), 10.0f);
        }
        for (const Ref<engine::Label>& text : texts) {
            const SceneObject& plate = *text->GetObject().GetParent();
            const engine::Vector2 place = plate.GetComponent<engine::RectTransform>()->GetAnchoredPosition();
            text->SetText(MapDistances::Describe(131'500)); // longer ones there are none
            const float half = text->GetPreferredSize().x / 2;
            for (const auto& [other, room] : taken) {
                const engine::Vector2 gap = place - other;
                EXPECT_TRUE(std::abs(gap.x) > half + room || std::abs(gap.y) > 24) << "from " << away << " m";
            }
            taken.emplace_back(place, half + 6);
        }
    }

    const Ref<engine::Label> distance = map.GetComponentInChildren<engine::Label>();
    vehicle::GPSInfoUI& otherSide = vehicle::GPSInfoUI::Add(map, map.AddChild("Picture").AddComponent<engine::Image>());
    for (const bool isTurnedOver : {true, false}) {
        isTurnedOver ? otherSide.Open() : otherSide.Close();
        World::StepFor(0.1);
        EXPECT_NE(distance->IsActiveAndEnabled(), isTurnedOver);
    }

    bus->SetPose({0, 0, station.z - 700.0f}, Quaternion::Identity());
    const Ref<MapMark> across = MapMark::FindNext(MapMarkKind::Fuel); // the road, and no way leads there
    across->SetWay(infinity);
    EXPECT_NE(MapMark::FindNext(MapMarkKind::Fuel), across);
    across->SetWay(900.0f);
    for (int i = 0; i < 121; ++i) { // every 50 m around it
        SceneObject& workshop = SceneObject::Create("Workshop");
        workshop.SetPosition(bus->GetPosition() +
                             Vector3{static_cast<float>(i % 11 - 5), 0, static_cast<float>(i / 11 - 5)} * 50.0f);
        MapMark::Add(workshop, MapMarkKind::Repair);
    }
    World::StepFor(3);
    EXPECT_FALSE(distance->IsActiveAndEnabled()) << "without room it is left out";
}

TEST_F(FuelTest, AFullTankGetsOnlyAWord) {
    SetCash(20000);
    HaltAt(*controller->GetPetrolBunkItems().back());
    EXPECT_TRUE(Sees("Your tank is full"));
    EXPECT_FALSE(Sees("50/L"));
    PressBack();
    EXPECT_FALSE(screen->IsOpen());
    World::StepFor(2); // still there
    EXPECT_FALSE(screen->IsOpen());
    EXPECT_EQ(PlayerData::Instance()->cash, 20000);
}

TEST_F(FuelTest, WhoHaltsBesideTheBoxHearsWhichWayItIs) {
    for (const Ref<StopMarker>& each : Scenes::FindAll<StopMarker>()) { // workshops, too
        each->Initialize(drive);
    }
    const SceneObject& box = controller->GetPetrolBunkItems().back()->stopMarker->GetObject();
    const auto halt = [&](float ahead, double seconds = 2.5) {
        bus->GetComponent<Body>()->Teleport(box.TransformPoint({0, 0, ahead}), box.GetRotation());
        bus->GetComponent<Body>()->SetVelocity({});
        World::StepFor(seconds);
    };
    for (const char* metres : {"14", "7"}) {
        halt(-std::stof(metres));
        EXPECT_TRUE(Sees(metres + std::string(" m farther"))) << "the workshop behind him calls him back";
    }
    LeavePump();
    World::StepFor(5);
    halt(7);
    EXPECT_TRUE(Sees("Too far"));
    halt(0, 1);
    EXPECT_TRUE(screen->IsOpen());
    PressBack();
    EXPECT_FALSE(Sees("Too far")) << "he stands in it";
    World::StepFor(5);
    halt(7); // on his way out, behind others
    EXPECT_FALSE(Sees("Too far"));
    for (const float ahead : {-4.5f, 4.5f}) {
        LeavePump();
        World::StepFor(1);
        halt(ahead, 1);
        EXPECT_TRUE(screen->IsOpen());
        PressBack();
        World::StepFor(3);
        EXPECT_FALSE(Sees("Too far") || Sees(" m farther")) << "workshop or wash call him away from his pump";
    }
}

TEST_F(FuelTest, WhoCrawlsThroughTheBoxWithHisFootOnTheThrottleIsntHeldThere) {
    const SceneObject& box = controller->GetPetrolBunkItems().back()->stopMarker->GetObject();
    const auto isOpen = [this] { return screen->IsOpen(); };
    Input::InjectKey(Key::W, true);
    World::StepFor(0.5);
    bus->GetComponent<Body>()->Teleport(box.GetPosition(), box.GetRotation());
    EXPECT_FALSE(World::StepFor(2, isOpen));
    Input::InjectKey(Key::W, false);
    EXPECT_TRUE(World::StepFor(2, isOpen));
}

TEST_F(FuelTest, WhoClosesTheMenuBringsItBackHimselfWhileHeStandsThere) {
    const Ref<FoldedOffer> folded = Scenes::FindFirst<FoldedOffer>();
    controller->OnPutAside.Add(&*folded, [folded](StopMarker& pump) { folded->Fold("Fuel", pump); });
    tank->amount = 0.2f * tank->capacity;
    HaltAt(*controller->GetPetrolBunkItems().back());
    PressBack();
    EXPECT_FALSE(World::StepFor(20, [this] { return screen->IsOpen(); })) << "he has said no";
    folded->SetHidden(false);
    Press(Key::R);
    EXPECT_TRUE(screen->IsOpen());
    EXPECT_FALSE(folded->IsOpen());

    LeavePump(); // towed away, or put back onto the road
    EXPECT_FALSE(screen->IsOpen());
    World::StepFor(1);
    EXPECT_FALSE(folded->IsOpen()) << "far from the pump";
}

// Whatever he chooses, the engine runs again.
TEST_F(FuelTest, WhoRunsDryOnTheRoadCanAlwaysDriveOn) {
    struct Case {
        const char* what;
        bool isQuickJob;
        int cash;
        const char* answer; // none closes the screen
        float litres;
        int price;
    };
    LeavePump();
    tank->capacity = 200;
    for (const Case& each :
         {Case{"pays", true, 9000, "6,000", 60, 6000}, Case{"sees an ad", true, 0, "60 L free", 60, 0},
          Case{"buys nothing", true, 9000, nullptr, 5, 0}, Case{"has no money", true, 0, "6,000", 5, 0},
          Case{"buys nothing with a contract", false, 9000, nullptr, 2, 0}}) {
        SCOPED_TRACE(each.what);
        controller->InitializeFuelChecker(bus->GetComponent<FuelChecker>(), wallet, each.isQuickJob);
        SetCash(each.cash);
        tank->amount = 50;
        drive->engine.Start();
        ASSERT_TRUE(World::StepFor(5, [this] { return drive->engine.IsRunning(); }));
        tank->amount = 0;
        ASSERT_TRUE(World::StepFor(1, [this] { return screen->IsOpen(); }));
        Wait();
        EXPECT_FALSE(drive->engine.IsRunning());
        EXPECT_GT(drive->input.values.handbrake, 0.9f); // the pedal would select reverse
        EXPECT_TRUE(Sees(each.isQuickJob ? "get 5 L for nothing" : "get 2 L for nothing"));
        if (each.answer) {
            Tap(each.answer);
            World::StepFor(5); // the ad
        }
        if (screen->IsOpen()) {
            PressBack();
        }
        EXPECT_FALSE(screen->IsOpen());
        EXPECT_NEAR(tank->amount, each.litres, 0.1f);
        EXPECT_EQ(PlayerData::Instance()->cash, each.cash - each.price);
        EXPECT_TRUE(World::StepFor(5, [this] { return drive->engine.IsRunning(); }));
    }
}

TEST_F(FuelTest, TheWayOutOfAnAdvertisementLeadsBackToTheCard) {
    LeavePump();
    tank->amount = 0;
    controller->InitializeFuelChecker(bus->GetComponent<FuelChecker>(), wallet, isQuickJob);
    const std::function<void()> waysOut[] = {[] { Press(Key::Escape); }, [] { Press(GamepadButton::East); }};
    for (const auto& leave : waysOut) {
        Wait();
        Tap("L free");
        Wait(services::AdController::closableAfter + 0.5);
        EXPECT_TRUE(Sees("Close without the reward"));
        leave();
        Wait();
        EXPECT_FALSE(services::AdController::IsFullscreenAdShowing());
        EXPECT_TRUE(screen->IsOpen());
        EXPECT_EQ(tank->amount, 0.0f);
    }
}

// The ride was left while it was empty: its engine dies before anybody watches.
TEST_F(FuelTest, WhoComesBackWithAnEmptyTankIsOfferedFuel) {
    LeavePump();
    tank->amount = 0;
    controller->InitializeFuelChecker(bus->GetComponent<FuelChecker>(), wallet, isQuickJob);
    ASSERT_TRUE(screen->IsOpen());
    Wait();
    PressBack();
    EXPECT_GT(tank->amount, 0.0f);
    EXPECT_TRUE(World::StepFor(5, [this] { return drive->engine.IsRunning(); }));
}

} // namespace
} // namespace facilities
