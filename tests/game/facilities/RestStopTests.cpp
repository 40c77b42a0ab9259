// The player's bus at a rest stop: whoever gets out is back before it drives on.

#include "engine/assets/Resources.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/physics/Body.h"
#include "engine/render/MeshRenderer.h"
#include "engine/vehicle/VehicleController.h"
#include "game/facilities/rest/CommissionScreenController.h"
#include "game/facilities/rest/RestStopMapItem.h"
#include "game/facilities/stops/BusPassengerBridge.h"
#include "game/facilities/stops/StopPoint.h"
#include "game/people/boarding/RestStopPoints.h"
#include "game/people/passengers/CommonPassengerAgent.h"
#include "game/people/passengers/PassengerNeeds.h"
#include "game/people/passengers/PassengerSpawnSystem.h"
#include "game/people/passengers/PassengerTemplates.h"
#include "game/ui/fades/UIFadeController.h"
#include "game/vehicle/BusController.h"
#include "game/vehicle/PlayerBus.h"
#include "game/vehicle/PlayerVehicleManager.h"
#include "game/vehicle/passengers/PassengerModuleWrapper.h"
#include "game/world/tiles/TileTemplates.h"
#include "tests/game/ui/Player.h"

using namespace player;
using people::CommonPassengerAgent;
using people::PassengerState;

namespace facilities {
namespace {

class RestStopTest : public testing::Test {
protected:
    static constexpr int count = 6;

    RestStopTest() {
        Random::Shared().Seed(5);
        Instantiate(world::TileTemplates::Prepare("rest"));
        stop = Scenes::FindFirst<RestStopMapItem>();
        stop->OnAllPassengersBoarded.Add(stop.Get(), [this] { ++boarded; });
        auto& box = SceneObject::Create("Stop Point").AddComponent<StopPoint>();
        bus = vehicle::MakePlayerBus(world::AddBus(SceneObject::Create("Road"), "Bus")).busController;
        World::StepFor(0.2);
        Board();
        box.Initialize(bus->GetComponent<VehicleController>());
        stop->InitializeStopMarker(&box);
        bus->GetComponent<Body>()->Teleport(box.GetObject().GetPosition(), box.GetObject().GetRotation());
        World::StepFor(1);
    }
    ~RestStopTest() override { World::Clear(); }

    void Board() {
        auto& spawner = SceneObject::Create("Spawner").AddComponent<people::PassengerSpawnSystem>();
        spawner._poolData = Resources::Load<people::NPCPoolData>(people::passengerPool);
        spawner.SpawnPassengers(bus->busPassengerBridge, count, true);
        guests = bus->GetComponentInChildren<BusPassengerBridge>()->GetPassengerAgents();
        for (const Ref<CommonPassengerAgent>& guest : guests) {
            guest->needToUseRestStop = guest != guests.front();
            guest->useRestroom = 0.3f;
        }
    }

    void OpenDoor() {
        ASSERT_TRUE(bus->CanOpenDoor());
        bus->GetComponentInChildren<vehicle::PassengerModuleWrapper>()->OnDoorBtnClicked();
    }
    int CountAboard() const { return bus->GetCurrentPassengerCount(); }

    Ref<RestStopMapItem> stop;
    Ref<vehicle::BusController> bus;
    std::vector<Ref<CommonPassengerAgent>> guests;
    int boarded = 0;
};

TEST_F(RestStopTest, PeopleWalkOffAndComeBackToTheirSeats) {
    ASSERT_EQ(guests.size(), count);
    OpenDoor();
    ASSERT_TRUE(World::StepFor(60, [this] { return CountAboard() == 1; })) << CountAboard();
    EXPECT_FALSE(bus->CanCloseDoor());
    ASSERT_TRUE(World::StepFor(120, [this] { return boarded > 0; })) << CountAboard();
    EXPECT_EQ(CountAboard(), count);
    EXPECT_TRUE(bus->CanCloseDoor());
    World::StepFor(20); // nobody gets up again
    EXPECT_EQ(CountAboard(), count);
    for (const Ref<CommonPassengerAgent>& guest : guests) {
        EXPECT_TRUE(guest->GetSeat());
    }
    EXPECT_EQ(boarded, 1);
}

TEST_F(RestStopTest, WhoeverVanishesOrAppearsIsBehindAClosedDoor) {
    const auto isHidden = [](const Ref<CommonPassengerAgent>& guest) {
        return guest->GetCtx().GetSelf().GetComponentInChildren<MeshRenderer>()->isForcedOff;
    };
    const std::vector<Ref<people::Restroom>> rooms = Scenes::FindAll<people::Restroom>();
    std::vector<Vector3> closed; // behind which doors, until this frame
    std::vector<bool> were(guests.size(), false);
    int changes = 0;
    OpenDoor();
    World::StepFor(150, [&] {
        for (std::size_t i = 0; i < guests.size(); ++i) {
            const bool isNow = isHidden(guests[i]);
            if (isNow != were[i]) {
                const Vector3 place = guests[i]->GetCtx().GetSelf().GetPosition();
                EXPECT_TRUE(std::ranges::any_of(closed, [&](Vector3 room) { return Distance(room, place) < 0.1f; }));
                ++changes;
            }
            were[i] = isNow;
        }
        closed.clear();
        for (const Ref<people::Restroom>& room : rooms) {
            if (room->_door->GetLocalRotation() == Quaternion::Identity()) {
                closed.push_back(room->GetObject().TransformPoint(people::Restroom::inside));
            }
        }
        return boarded > 0;
    });
    EXPECT_EQ(changes, 2 * (count - 1));
}

// Whatever keeps them, the ride goes on, with all of them.
TEST_F(RestStopTest, NobodyIsLostOnTheWay) {
    OpenDoor();
    ASSERT_TRUE(World::StepFor(60, [this] { return CountAboard() <= 3; }));
    const auto outside =
        std::ranges::find_if(guests, [](const auto& guest) { return guest->Has(PassengerState::OutSideBus); });
    (*outside)->GetCtx().GetSelf().SetPosition({300, 0, 300});                   // no way leads back from there
    guests.back()->GetCtx().TryGet<people::ObjectPoolElement>()->ReturnToPool(); // gone for good
    stop->_longestStandstill = 20;
    ASSERT_TRUE(World::StepFor(200, [this] { return boarded > 0; })) << CountAboard();
    EXPECT_GE(CountAboard(), count - 1);
    EXPECT_TRUE(bus->CanCloseDoor());
}

TEST_F(RestStopTest, ADriverInAHurryHasThemBackAtOnce) {
    OpenDoor();
    ASSERT_TRUE(World::StepFor(60, [this] { return CountAboard() <= 3; }));
    people::PassengerNeeds{0.9f, 0.0f}.ApplyTo(*bus->busPassengerBridge);
    auto& button = *bus->GetComponentInChildren<vehicle::PassengerModuleWrapper>();
    button.OnSkipButtonClicked();
    World::StepFor(1);
    EXPECT_EQ(boarded, 1);
    EXPECT_EQ(CountAboard(), count);
    EXPECT_LT(people::PassengerNeeds::Measure(*bus->busPassengerBridge).hunger, 0.1f) << "they have just had a break";
}

TEST(Commission, IsAShareOfFullHundreds) {
    EXPECT_EQ(CommissionScreenController::GetCommission(250), 30);
    EXPECT_EQ(CommissionScreenController::GetCommission(99), 0);
}

TEST(Commission, IsCollectedByTheFirstPressAndOnceByWhoOnlyClosesTheCard) {
    Scenes::Register({.buildIndex = 907, .name = "commission", .build = [](Scene& scene) {
                          CommissionScreenController::Add(scene);
                      }});
    Scenes::Load("commission");
    World::Step();
    const Ref<CommissionScreenController> card = Scenes::FindFirst<CommissionScreenController>();
    int collected = 0;
    card->OnCollected.Add(card.Get(), [&collected] { ++collected; });
    ui::UIFadeController::Create(); // as while the last ones are put into their seats
    ui::UIFadeController::Cover([card] { card->Open(12); });
    Press(GamepadButton::RightShoulder);
    Wait(2.2); // until he sees it, and has looked
    Press(GamepadButton::South);
    EXPECT_EQ(collected, 1);
    Input::InjectGamepad(false);

    card->Open(12);
    Wait(1);
    PressBack();
    Wait();
    EXPECT_FALSE(Sees("Commission"));
    PressBack();
    EXPECT_EQ(collected, 2);
    World::Clear();
}

} // namespace
} // namespace facilities
