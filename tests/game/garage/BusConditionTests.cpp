// How a bus wears, what it then costs to mend it, and that its record has what was lost on the road.

#include "engine/core/Time.h"
#include "engine/physics/Body.h"
#include "engine/vehicle/VehicleController.h"
#include "engine/vehicle/VehicleSounds.h"
#include "game/career/currencies/CurrencyHelper.h"
#include "game/career/player/PlayerData.h"
#include "game/facilities/care/BusConditionEmergency.h"
#include "game/facilities/care/BusRepairService.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/condition/BusConditionEffects.h"
#include "game/garage/condition/BusConditionTracker.h"
#include "game/garage/condition/VehicleDirt.h"
#include "game/garage/damage/DamageHandler.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/services/ads/AdController.h"
#include "game/ui/popups/CommonPopup.h"
#include "game/vehicle/PlayerBus.h"
#include "game/vehicle/collisions/PlayerCollisionCounter.h"
#include "game/vehicle/collisions/VehicleCollisionHandler.h"
#include "game/vehicle/hud/CruiseControlManager.h"
#include "game/world/builders/BusBuilder.h"
#include "tests/game/ui/Player.h"

using namespace player;
using facilities::BusConditionStatus;
using facilities::BusRepairResult;
using facilities::BusRepairService;

namespace garage {
namespace {

constexpr VehicleID model = VehicleID::KARO_Deluxe; // costs 47,000

// The rows lie close to whole numbers on purpose. 99.6 reads as 100 and asks for nothing, while
// 99.4 reads as 99 and is already charged 440, although both are Good. So state and need for
// repair are two separate answers, and one can't be derived from the other.
TEST(BusCondition, PricesAndStatesGoByWhatThePlayerReads) {
    struct Case {
        float condition;
        BusConditionState state;
        int cash; // 0 is not offered
        bool needsRepair;
        bool canStartRide;
    };
    const BusConditionConfigSO& rules = BusConditionConfigSO::Get();
    // 11.5 may still start a ride and 10.5 may not, so the limit lies between these two rows. From
    // Poor downwards the expected cash is 0: such a bus needs a repair, but cash is no longer a
    // way to get it.
    for (const Case& each :
         {Case{100.0f, BusConditionState::Good, 0, false, true}, Case{99.6f, BusConditionState::Good, 0, false, true},
          Case{99.4f, BusConditionState::Good, 440, true, true},
          Case{79.4f, BusConditionState::Maintenance, 1320, true, true},
          Case{70.5f, BusConditionState::Worn, 2200, true, true},
          Case{50.4f, BusConditionState::Damaged, 3080, true, true},
          Case{11.5f, BusConditionState::Poor, 0, true, true}, Case{10.5f, BusConditionState::Unusable, 0, true, false},
          Case{2.5f, BusConditionState::Unusable, 0, true, false}}) {
        SCOPED_TRACE(each.condition);
        const BusRepairOptions repair = rules.GetRepairOptions(each.condition, 100, model);
        EXPECT_EQ(repair.state, each.state);
        // The cost counts only while cash is available, so a cost that is left in the options
        // without an offer doesn't fail the row.
        EXPECT_EQ(repair.cashAvailable ? repair.cashCost : 0, each.cash);
        EXPECT_EQ(repair.needsRepair, each.needsRepair);
        // The ad is there whenever a repair is needed. In the three lowest rows it is therefore
        // the one offer of the two that remains.
        EXPECT_EQ(repair.adAvailable, each.needsRepair);
        EXPECT_EQ(repair.isCritical, !each.canStartRide);
        EXPECT_EQ(rules.CanStartRide(each.condition), each.canStartRide);
    }
}

// Puts one bought bus into an otherwise empty garage and the same model on the road, with a
// tracker that knows no bus yet. A test links the two by calling Initialize with the id in `own`;
// before that a change of the tracker has no record named to go to.
class BusWearTest : public testing::Test {
protected:
    BusWearTest() {
        career::PlayerData::Load();
        // The list and the count of owned buses are separate fields, so both are reset. With a
        // count left over from an earlier test the purchase below could find no free slot, and
        // `own` would name no bus.
        GarageSaveData::Instance()->truckSaveDatas.clear();
        GarageSaveData::Instance()->currentlyOwnedTruckCount = 0;
        GarageSaveData::CreateTruckSaveData(GarageInfo::Get().truckInfo->GetBusSO("Karo Express")->GenerateBaseTruck(),
                                            own);
        const world::Bus made = world::AddBus(SceneObject::Create("Road"), "Bus");
        vehicle::PlayerVehicleManager& bus = vehicle::MakePlayerBus(made);
        collisions = bus.playerCollisionCounter;
        // Added but not initialized, because the tests differ in whose bus it is and in what must
        // happen before the tracker starts.
        tracker = &bus.GetObject().AddComponent<BusConditionTracker>();
    }
    // The world outlives the fixture, so the bus and its listeners are removed here, before the
    // next test builds its own.
    ~BusWearTest() override { World::Clear(); }

    // Raises the counter's event directly, so no physics is needed and the moment of each hit is
    // exact. The listener gets the layer as a plain number.
    void Hit(foundation::Layer what) { collisions->OnPlayerCollisionEvent.Raise(static_cast<int>(what)); }
    // Reads the garage's record and not the tracker, which shows that a change was passed on. It
    // needs `own` to be in the garage, for the result of the search isn't checked.
    float GetStored() const { return GarageSaveData::TryGetTruckSaveData(own)->GetBusCondition(); }

    std::string own;
    Ref<vehicle::PlayerCollisionCounter> collisions;
    Ref<BusConditionTracker> tracker;
    career::CurrencyResolver wallet;
};

// A new bus starts at 100. Two hits without time between them take one point together, to 99; a
// third after 1.1 seconds takes another, to 98. The event is raised once for each point lost,
// hence two calls for three hits.
TEST_F(BusWearTest, EachHitCostsAPointThatTheGarageKnows) {
    int hits = 0;
    tracker->OnCollisionHit.Add([&hits] { ++hits; });
    tracker->Initialize(own, model);
    Hit(foundation::Layer::AIVehicle);
    Hit(foundation::Layer::Obstacle); // of the same crash
    EXPECT_NEAR(GetStored(), 99, 0.01f);
    World::StepFor(1.1);
    Hit(foundation::Layer::Obstacle);
    EXPECT_NEAR(GetStored(), 98, 0.01f);
    EXPECT_EQ(hits, 2);

    tracker->SetCondition(0);
    // Without this pause the next hit could pass for a part of the previous crash, and the test
    // would not show that it is the empty condition that stops it.
    World::StepFor(1.1);
    Hit(foundation::Layer::AIVehicle);
    EXPECT_EQ(tracker->GetCondition(), 0);
    EXPECT_EQ(hits, 2) << "nothing was left to lose";
}

TEST_F(BusWearTest, AllTheDirtOfARideIsKept) {
    // Far more than a real metre is worth, so that a short drive leaves measurable dust: half a
    // second at 10 m/s is 5 metres and counts as 5 kilometres.
    constexpr float kilometresPerMetre = 1.0f;
    const VehicleDirt& dirt = VehicleDirt::Attach(tracker->GetObject(), own, kilometresPerMetre);
    tracker->GetComponent<Body>()->SetVelocity({0, 0, 10});
    World::StepFor(0.5);
    // Copied before the bus is destroyed, since the reference to the dirt must not be used after
    // that.
    const float gathered = dirt.GetDust();
    ASSERT_GT(gathered, 0.002f);
    tracker->GetObject().Destroy(); // the ride is over
    // Gives the destruction a step to run its course before the record is read. That step may
    // still add some dust, so the comparison below is "at least" and not "equal".
    World::Step();
    EXPECT_GE(GarageSaveData::TryGetTruckSaveData(own)->dirt.visibility, gathered);
}

TEST_F(BusWearTest, ACrashLeavesMarksUntilTheBusIsRepaired) {
    SceneObject& bus = tracker->GetObject();
    SceneObject& wall = SceneObject::Create("Wall");
    wall.SetLayer(static_cast<int>(foundation::Layer::Environment));
    // Makes up a contact as the physics would report it and hands it to the collision handler. The
    // place is given in the bus's own space and turned into a world point. The impulse is mass
    // times lost speed, so that dividing it by the mass gives the lost speed back, whatever this
    // model weighs.
    const auto crash = [&](Vector3 place, float lostSpeed) {
        Contact contact;
        contact.otherObject = &wall;
        contact.points = {{.point = bus.GetLocalToWorld().TransformPoint(place), .normal = Vector3{0, 0, -1}}};
        contact.impulse = Vector3{0, 0, -lostSpeed * bus.GetComponent<Body>()->mass};
        contact.relativeVelocity = Vector3{0, 0, -lostSpeed};
        bus.GetComponent<vehicle::VehicleCollisionHandler>()->OnCollisionEnterHandler.Raise(contact);
    };
    const auto getDamage = [&](const char* part) { return GarageSaveData::TryGetTruckSaveData(own)->GetDamage(part); };
    // Left is negative x and the front is positive z, so this is the front left corner. The later
    // {1.2, 1, -5.9} is the one diagonally opposite.
    const Vector3 corner{-1.2f, 1.0f, 5.9f};
    DamageHandler& damage = DamageHandler::Attach(bus, own);
    crash(corner, 5); // nobody counts it yet
    damage.Enable();
    World::StepFor(0.6);
    crash(corner, 10);
    EXPECT_TRUE(damage.GetDamages().empty()) << "others ran into it while it stood";
    VehicleInput& pedals = bus.GetComponent<VehicleController>()->input;
    // The throttle is set each time the input is modified, as if a foot stayed on the pedal. This
    // is what makes the next crash the driver's own, unlike the one before, which hit a bus at
    // rest without throttle.
    pedals.OnModify.Add([&pedals] { pedals.values.throttle = 1.0f; });
    World::StepFor(0.1);
    crash(corner, 10);
    // Only 0.3 seconds after the crash at the front, the blow at the rear right still belongs to
    // it. That is why "Rear Right" is expected to be exactly 0 although the speed lost is the
    // same.
    World::StepFor(0.3);
    crash({1.2f, 1, -5.9f}, 10); // of the same crash
    // The checks below read the garage's record, which gets the damages of this ride here.
    damage.Store();
    // The damage goes by distance from the point of contact: the corner that was hit takes about
    // 0.22, its neighbour at the front less than 0.1.
    EXPECT_NEAR(getDamage("Front Left"), 0.22f, 0.03f);
    EXPECT_LT(getDamage("Front Right"), 0.1f);
    EXPECT_EQ(getDamage("Rear Right"), 0.0f);
    const Transmission& gearbox = bus.GetComponent<VehicleController>()->transmission;
    EXPECT_NEAR(gearbox.damage, 0.25f, 0.01f);
    // The gearbox that drives and the one on record must hold the same number, or the bus would
    // shift differently after it is loaded again.
    EXPECT_EQ(getDamage("Gearbox"), gearbox.damage);

    wall.SetLayer(static_cast<int>(foundation::Layer::Road));
    // Longer than the 0.3 seconds that still counted as one crash above, so that the layer is what
    // decides here and not the time.
    World::StepFor(0.6);
    crash(corner, 10);
    // Nothing has been stored since the first crash, so the record still has the engine's former
    // damage. If the live value, first in the list, still equals it, the bump added nothing.
    EXPECT_NEAR(damage.GetDamages().front().Damage, getDamage("Engine"), 1e-4f) << "a bump of the road";

    // The tracker joins only now, as the crashes above are to be judged by the damage handler
    // alone. A condition of 60 makes the bus one that can be repaired for cash.
    tracker->Initialize(own, model);
    tracker->SetCondition(60);
    career::PlayerData::Instance()->cash = 100'000;
    EXPECT_EQ(BusRepairService::RepairWithCash(own, wallet, "test"), BusRepairResult::Repaired);
    EXPECT_TRUE(damage.GetDamages().empty()) << "at once, as it stands there";
    EXPECT_TRUE(GarageSaveData::TryGetTruckSaveData(own)->damageDatas.empty());
    // Attaching once more checks that the old marks don't come back from the record.
    EXPECT_TRUE(DamageHandler::Attach(bus, own).GetDamages().empty());
}

TEST_F(BusWearTest, ARepairOnTheRoadIsTheSameAsInTheGarage) {
    struct Case {
        const char* what;
        bool isOwn;
        int cash;
        BusRepairResult result;
        int price;
    };
    // At 60 the repair costs 2200, so 2199 is one short and must leave both cash and condition as
    // they were. The lent bus costs the same and is paid from the same cash.
    for (const Case& each : {Case{"his own", true, 5000, BusRepairResult::Repaired, 2200},
                             Case{"too little cash", true, 2199, BusRepairResult::InsufficientCash, 0},
                             Case{"a lent one", false, 5000, BusRepairResult::Repaired, 2200}}) {
        SCOPED_TRACE(each.what);
        const std::string id = each.isOwn ? own : "";
        tracker->Initialize(id, model);
        // Set anew in each row, because a paid repair in the row before has put the tracker at
        // 100.
        tracker->SetCondition(60);
        career::PlayerData::Instance()->cash = each.cash;
        EXPECT_EQ(BusRepairService::RepairWithCash(id, wallet, "test"), each.result);
        EXPECT_EQ(career::PlayerData::Instance()->cash, each.cash - each.price);
        const float after = each.price > 0 ? 100.0f : 60.0f;
        EXPECT_NEAR(tracker->GetCondition(), after, 0.01f);
        BusConditionStatus status;
        ASSERT_TRUE(BusRepairService::TryGetStatus(id, status));
        EXPECT_EQ(status.isOwned, each.isOwn);
        tracker->EndRide();
        EXPECT_EQ(BusRepairService::TryGetStatus(id, status), each.isOwn) << "a lent bus is gone with its ride";
    }
    // The second row left the player's own bus at 60, and the lent one didn't change that. The
    // third row left 5000 - 2200 = 2800 in cash, enough for this 2200. The second attempt then
    // finds a whole bus and is refused, not charged.
    EXPECT_EQ(BusRepairService::RepairWithCash(own, wallet, "test"), BusRepairResult::Repaired); // left at 60
    EXPECT_EQ(BusRepairService::RepairWithCash(own, wallet, "test"), BusRepairResult::NotAllowed);
    EXPECT_EQ(BusRepairService::RepairWithCash("nobody's", wallet, "test"), BusRepairResult::NotOwned);
}

TEST_F(BusWearTest, AWornBusPullsNoMoreAtSpeedAndSoundsLikeIt) {
    tracker->Initialize(own, model);
    auto& effects = tracker->GetObject().AddComponent<BusConditionEffects>();
    effects.Initialize();
    VehicleController& drive = *tracker->GetComponent<VehicleController>();
    // Kept as a reference, so that the checks inside `measure` see the value the effects have just
    // set.
    const EngineRunningSound& sound = tracker->GetComponent<VehicleSounds>()->engineRunning;
    // The model's own value, taken before any wear, to which a bus in full condition must return.
    const float roughness = sound.maxDistortion;
    drive.engine.Start();
    // The engine needs time to get going; a share of no power at all would mean nothing.
    World::StepFor(1.5);
    // Takes the power of a whole bus first and that of a worn one right after, at the same speed
    // and without a step between, so only the condition differs. Each call begins at 100, which
    // also proves that the effects can be undone, as the call before ended at 20.
    const auto measure = [&](float kph) { // the share of its power that is left
        tracker->SetCondition(100);
        tracker->GetComponent<Body>()->SetVelocity(tracker->GetObject().GetForward() * (kph / 3.6f));
        World::StepFor(Time::physicsStep);
        const float power = drive.engine.GetAvailablePower();
        EXPECT_FALSE(effects.IsSpeedReduced());
        EXPECT_EQ(sound.maxDistortion, roughness);
        tracker->SetCondition(20);
        EXPECT_TRUE(effects.IsSpeedReduced());
        EXPECT_GT(sound.maxDistortion, roughness);
        return drive.engine.GetAvailablePower() / power;
    };
    const float top = effects.CappedTopSpeedKph();
    EXPECT_NEAR(top, vehicle::CruiseControlManager::GetTopSpeedInKPH(drive) / 2, 0.1f);
    // The cap is half the top speed, and the power fades towards it instead of stopping short: 4
    // km/h below it is whole, 1.5 below about half is left, and 1 above nothing.
    EXPECT_EQ(measure(top - 4), 1);
    EXPECT_NEAR(measure(top - 1.5f), 0.5f, 0.15f);
    EXPECT_EQ(measure(top + 1), 0);
}

TEST_F(BusWearTest, WhoseBusFallsApartIsAskedOnceARideAndDrivesOn) {
    if (!ui::CommonPopup::GetInstance()) {
        ui::CommonPopup::Create();
    }
    struct Case {
        bool hasAds;
        const char* answer;
        float after;
    };
    // Skipping leaves the bus at 5, enough to drive on, and a watched ad makes it whole. The last
    // row has no ads, so the popup must do without that button and still let the player go.
    for (const Case& each : {Case{true, "SKIP", 5}, Case{true, "WATCH AD", 100}, Case{false, "SKIP", 5}}) {
        SCOPED_TRACE(each.answer);
        services::AdController::Instance()->hasAds = each.hasAds;
        tracker->Initialize(own, model);
        // Lifts the bus out of the critical range, where the row before left it at 2, before a new
        // emergency starts to watch it.
        tracker->SetCondition(50);
        auto& emergency = tracker->GetObject().AddComponent<facilities::BusConditionEmergency>();
        std::vector<bool> holds;
        // Notes each change in order, which lets the end of the row check that the bus was held
        // once and then released, and nothing more.
        emergency.OnHeld.Add(&emergency, [&holds](bool isHeld) { holds.push_back(isHeld); });
        emergency.Initialize(*tracker);
        // 3.2 and 2.9 both round to 3, but only the second brings up the popup. So the limit is
        // compared with the exact condition.
        tracker->SetCondition(3.2f);
        EXPECT_TRUE(holds.empty());
        tracker->SetCondition(2.9f);
        Wait();
        EXPECT_TRUE(Sees("BUS CONDITION CRITICAL"));
        EXPECT_EQ(Sees("WATCH AD"), each.hasAds);
        Tap(each.answer);
        // As long as an ad runs and a little more. The wait is the same after skipping, where it
        // does no harm.
        Wait(services::AdController::adSeconds + 0.5);
        EXPECT_NEAR(GetStored(), each.after, 0.01f);
        tracker->SetCondition(2);
        Wait();
        EXPECT_FALSE(Sees("BUS CONDITION CRITICAL")) << "again";
        EXPECT_EQ(holds, (std::vector<bool>{true, false}));
        emergency.Destroy();
    }
    // The controller is shared with other tests, and the last row has switched its ads off.
    services::AdController::Instance()->hasAds = true;
}

} // namespace
} // namespace garage
