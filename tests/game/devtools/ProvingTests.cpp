// Tools of the proving ground that must get their sums right.

#include "engine/World.h"
#include "engine/core/StoredSettings.h"
#include "game/devtools/proving/AssignTyres.h"
#include "game/devtools/proving/BusPhysicsDebugPanel.h"
#include "game/devtools/proving/ConfigurableJointRestPose.h"
#include "game/devtools/proving/FabrikIK.h"
#include "game/devtools/proving/SignalController.h"
#include "game/devtools/proving/TreeGendrator.h"
#include "game/devtools/proving/VehiclePhysicsProfile.h"
#include "game/devtools/proving/VerletLine.h"
#include "game/ui/messages/NotificationPopup.h"
#include "game/vehicle/springs/SpringClass.h"
#include "game/vehicle/springs/VisualBodyRoll.h"
#include "tests/game/career/CareerTest.h"

#include <cmath>
#include <stdexcept>

namespace devtools {
namespace {

using namespace engine;
using vehicle::BodySpring3AxisPositionRotationDelta;
using vehicle::SpringAxis;
using vehicle::SpringClass;
using vehicle::VisualBodyRoll;

class Proving : public career::CareerTest {
protected:
    static SceneObject& Put(const char* name, Vector3 place, SceneObject* parent = nullptr) {
        SceneObject& object = parent ? parent->AddChild(name) : SceneObject::Create(name);
        object.SetLocalPosition(place);
        return object;
    }
};

TEST_F(Proving, TheTuningIsKeptAndNonsenseChangesNothing) {
    VehiclePhysicsExperiment::Forget();
    EXPECT_EQ(VehiclePhysicsExperiment::GetActive(), VehiclePhysicsVariant::Control);
    VehiclePhysicsExperiment::SetVariant(" Modified ");
    VehiclePhysicsExperiment::SetVariant("something else");
    VehiclePhysicsExperiment::Forget();
    EXPECT_EQ(VehiclePhysicsExperiment::GetActive(), VehiclePhysicsVariant::Modified);
    StoredSettings::SetText("VehiclePhysicsVariant", "MODIFIED");
    VehiclePhysicsExperiment::Forget();
    EXPECT_EQ(VehiclePhysicsExperiment::GetActive(), VehiclePhysicsVariant::Control);
}

TEST_F(Proving, TreesStandThereInTheNumberThatWasTyped) {
    SceneObject& screen = Put("Screen", {});
    screen.AddComponent<Canvas>();
    TreeGendrator& tool = TreeGendrator::Add(screen);
    const std::pair<const char*, int> typed[] = {{"7", 7}, {"many", 7}, {"3x", 7}, {"-4", 0}, {"12", 12}, {"0", 0}};
    for (const auto& [text, expected] : typed) {
        tool.TreesCountInputField->SetText(text);
        tool.SpawnTrees2();
        World::Step(0.02f);
        EXPECT_EQ(tool.GetTreesCount(), expected) << text;
        EXPECT_EQ(tool.AllTrees->GetChildCount(), expected) << text;
    }
}

TEST_F(Proving, ABodyOnItsJointGetsTheValuesOfItsTuningAndItsOwnBack) {
    SceneObject& bus = Put("Capela (Clone)", {});
    bus.AddComponent<Body>();
    bus.AddComponent<VehicleController>();
    SceneObject& cab = Put("Body Parent", {0, 1, 0}, &bus);
    cab.AddComponent<Body>();
    auto& joint = cab.AddComponent<ConfigurableJoint>();
    joint.angularXDrive.positionSpring = 700.0f;
    auto& applier = bus.AddComponent<VehiclePhysicsProfileApplier>();
    applier.controlProfile = &CreateAsset<VehiclePhysicsProfileSO>("Control");
    applier.modifiedProfile = &CreateAsset<VehiclePhysicsProfileSO>("Modified");
    applier.controlProfile->buses = {{.busId = "Capela", .mass = 9000}};
    applier.modifiedProfile->buses = {{.busId = "Capela", .mass = 9500, .angularXSpring = 50}};
    for (const auto& [variant, mass, spring] :
         {std::tuple{"modified", 9500.0f, 50.0f}, {"control", 9000.0f, 700.0f}, {"modified", 9500.0f, 50.0f}}) {
        VehiclePhysicsExperiment::SetVariant(variant);
        applier.Apply();
        EXPECT_EQ(bus.GetComponent<Body>()->mass, mass) << variant;
        EXPECT_EQ(joint.angularXDrive.positionSpring, spring) << variant;
    }
}

TEST_F(Proving, ABodyOnItsJointStaysWhereItWasBuilt) {
    SceneObject& bus = Put("Bus", {3, 1, 0});
    bus.SetEulerAngles({0, 90, 0});
    bus.AddComponent<Body>().SetKinematic(true);
    SceneObject& cab = Put("Body Parent", {0, 1, 0}, &bus);
    cab.AddComponent<Body>();
    auto& joint = cab.AddComponent<ConfigurableJoint>();
    joint.connectedBody = bus.GetComponent<Body>();
    joint.anchor = {0, 0.7f, 0};
    cab.AddComponent<ConfigurableJointRestPose>(); // before the joint has held anything
    for (const char* time : {"built", "switched on again"}) {
        for (int i = 0; i < 25; ++i) {
            World::Step(0.02f);
        }
        EXPECT_LT(Distance(cab.GetPosition(), {3, 2, 0}), 0.02f) << time;
        cab.SetActive(false);
        cab.SetActive(true);
    }
}

TEST_F(Proving, ARopeKeepsItsLengthAndCoasts) {
    auto& line = SceneObject::Create("Line").AddComponent<VerletLine>();
    EXPECT_THROW(line.Initialize(), std::invalid_argument);
    line._point1 = &Put("First", {0, 0, 2}).AddComponent<VerletPoint>();
    line._point2 = &Put("Second", {}).AddComponent<VerletPoint>();
    line.Initialize();
    line._point1->GetObject().SetPosition({0, 0, 3});
    line.Hold();
    EXPECT_NEAR(line._point1->GetObject().GetPosition().z, 2.5f, 1e-4f);
    EXPECT_NEAR(line._point2->GetObject().GetPosition().z, 0.5f, 1e-4f);
    EXPECT_EQ(line.GetRotation(), Quaternion::Identity());
    line._point1->Move();
    EXPECT_NEAR(line._point1->GetObject().GetPosition().z, 2.5f + 0.5f * VerletPoint::FRICTION, 1e-4f);
}

TEST_F(Proving, AnArmReachesWhatIsNearAndStretchesTowardsTheRest) {
    SceneObject& shoulder = Put("Shoulder", {1, 0, 0});
    SceneObject& elbow = Put("Elbow", {0, 0, 1}, &shoulder);
    SceneObject& hand = Put("Hand", {0, 0, 1}, &elbow);
    auto& arm = hand.AddComponent<FabrikIK>();
    for (const Vector3 goal : {Vector3{1.5f, 0.8f, 1}, {0, -1, 0.4f}}) {
        arm.target->SetPosition(goal);
        arm.ResolveIK();
        EXPECT_LT(Distance(hand.GetPosition(), goal), 0.01f);
        EXPECT_NEAR(Distance(elbow.GetPosition(), shoulder.GetPosition()), 1.0f, 1e-3f);
        EXPECT_NEAR(Distance(elbow.GetPosition(), hand.GetPosition()), 1.0f, 1e-3f);
    }
    arm.target->SetPosition({1, 9, 0});
    arm.ResolveIK();
    EXPECT_LT(Distance(hand.GetPosition(), {1, 2, 0}), 0.01f);
    arm.ChainLength = 7;
    EXPECT_THROW(arm.ResolveIK(), std::invalid_argument);
}

TEST_F(Proving, AGarlandSwingsWithTheShorterTurnOfItsBus) {
    SceneObject& bus = Put("Bus", {});
    bus.SetEulerAngles({0, 359, 0});
    SceneObject& garland = Put("Garland", {}, &bus);
    garland.SetActive(false);
    auto& spring = garland.AddComponent<SpringClass>();
    spring.axes = {{.part = {}, .output = SpringAxis::X, .byRotation = SpringAxis::Y}};
    garland.SetActive(true);
    auto& driver = bus.AddComponent<BodySpring3AxisPositionRotationDelta>();
    driver.parts = {&spring};
    bus.SetEulerAngles({0, 1, 0});
    driver.ManagedUpdate(0.02f);
    EXPECT_NEAR(spring.GetAngle(0), 2.0f * (1.0f - 0.02f * spring.dampings) * 0.02f, 1e-3f);
    for (int i = 0; i < 500; ++i) {
        driver.ManagedUpdate(0.02f);
    }
    EXPECT_NEAR(spring.GetAngle(0), 0.0f, 0.01f);
}

TEST_F(Proving, ABusLeansOutOfItsTurnHoweverSlowThePictureIs) {
    for (const double frame : {0.02, 0.15}) {
        SceneObject& bus = Put("Bus", {});
        auto& body = bus.AddComponent<Body>();
        SceneObject& shell = Put("Shell", {}, &bus);
        shell.AddComponent<VisualBodyRoll>();
        for (double time = 0.0; time < 3.0; time += frame) {
            body.SetVelocity(bus.GetForward() * 10.0f);
            body.SetAngularVelocity({0, 0.3f, 0});
            World::Step(frame);
        }
        EXPECT_NEAR(std::remainder(shell.GetLocalEulerAngles().z, 360.0f), -1.8f, 0.2f) << frame;
        bus.DestroyNow();
    }
}

TEST_F(Proving, OlderSignalsGiveEachApproachItsTurn) {
    SceneObject& junction = SceneObject::Create("Junction");
    junction.SetActive(false);
    auto& controller = junction.AddComponent<SignalController>();
    controller.signalType = SignalType::Normal;
    for (int i = 0; i < 3; ++i) {
        controller.items.push_back(&Put("Head", {}, &junction).AddComponent<SignalItem>());
    }
    controller.items.insert(controller.items.begin(), nullptr);
    junction.SetActive(true);
    struct Moment {
        double wait;
        std::array<SignalState, 3> states;
        std::array<int, 3> seconds;
    };
    using enum SignalState;
    for (const Moment& each : {Moment{0.5, {Green, Red, Red}, {10, 13, 26}}, Moment{10, {Yellow, Red, Red}, {3, 3, 16}},
                               Moment{3, {Red, Green, Red}, {26, 10, 13}}}) {
        World::StepFor(each.wait);
        for (std::size_t i = 0; i < 3; ++i) {
            EXPECT_EQ(controller.items.at(i)->state, each.states[i]) << each.wait << ", " << i;
            EXPECT_NEAR(controller.items.at(i)->GetSecondsLeft(), each.seconds[i], 1) << each.wait << ", " << i;
        }
    }
}

TEST_F(Proving, CardsComeOneAfterTheOtherAndAllOfThemGo) {
    SceneObject& screen = SceneObject::Create("Screen");
    screen.AddComponent<Canvas>();
    ui::NotificationPopup& popup = ui::NotificationPopup::Add(screen);
    for (int i = 0; i < 5; ++i) {
        popup.GetQueue()->EnqueueMessage(
            {.type = ui::MessageQueueType::NotificationPopup, .value = "Slower!", .intValue = i});
    }
    World::StepFor(3); // all of them have been read from the queue
    EXPECT_EQ(popup.GetQueue()->GetMessageCount(), 0);
    EXPECT_EQ(popup.GetCardCount(), 3) << "the others wait for room";
    World::StepFor(20);
    EXPECT_EQ(popup.GetCardCount(), 0);
}

TEST_F(Proving, NewTyresTakeTheOldOnesPlaceAgainAndAgain) {
    auto& tool = SceneObject::Create("Tool").AddComponent<AssignTyres>();
    SceneObject& wheel = Put("Wheel", {1, 0, 0});
    Put("Old Tyre", {}, &wheel);
    tool.wheelsParent = {&wheel};
    EXPECT_THROW(tool.AssignTyresToWheels(), std::invalid_argument);
    tool.tyreObject = {&Put("Chosen", {1, 0.2f, 0})};
    for (int run = 0; run < 2; ++run) {
        tool.AssignTyresToWheels();
        ASSERT_EQ(wheel.GetChildCount(), 1);
        EXPECT_EQ(wheel.GetChild(0).GetName(), "Old Tyre");
        EXPECT_EQ(wheel.GetChild(0).GetPosition(), (Vector3{1, 0.2f, 0}));
    }
}

TEST_F(Proving, AClosedPhysicsPanelLeavesTheHullAsItWas) {
    SceneObject& bus = Put("Capela", {});
    bus.AddComponent<Body>();
    bus.AddComponent<VehicleController>();
    const auto hull = std::make_shared<PhysicsMaterial>();
    Collider& walls = Put("Hull", {}, &bus).AddComponent<BoxCollider>();
    walls.material = hull;
    const Collider& floor = Put("Floor", {}, &bus).AddComponent<BoxCollider>();
    SceneObject& screen = Put("Screen", {});
    screen.AddComponent<Canvas>();
    BusPhysicsDebugPanel& panel = BusPhysicsDebugPanel::Add(screen, true);
    World::Step(0.02f);
    ASSERT_NE(walls.material, hull);
    panel.GetObject().DestroyNow();
    EXPECT_EQ(walls.material, hull);
    EXPECT_EQ(floor.material, nullptr);
}

} // namespace
} // namespace devtools
