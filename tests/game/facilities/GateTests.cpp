// Gates of yards open for vehicles.

#include "engine/core/Log.h"
#include "engine/physics/Body.h"
#include "game/facilities/depots/DepotMapItem.h"
#include "game/facilities/depots/FactoryGateController.h"
#include "game/facilities/depots/OpenCloseGate.h"
#include "game/facilities/stops/DepotGateTriggerPoint.h"
#include "game/foundation/Layers.h"
#include "tests/game/ui/Player.h"

using namespace player;
using foundation::Layer;

namespace facilities {
namespace {

TEST(GateTest, AGateStaysOpenUntilTheLastVehicleHasLeft) {
    SceneObject& yard = SceneObject::Create("Yard");
    yard.SetActive(false);
    auto& trigger = yard.AddComponent<BoxCollider>();
    trigger.SetBox({}, {10, 4, 20});
    trigger.SetTrigger(true);
    SceneObject& boom = yard.AddChild("Boom");
    yard.AddComponent<DepotGateTriggerPoint>().gates = {{&boom, {}, {0, 0, 80}}, {}};
    yard.SetActive(true);
    const auto add = [](const char* name, Layer layer) -> Body& {
        SceneObject& object = SceneObject::Create(name);
        object.SetLayer(static_cast<int>(layer));
        object.SetPosition({0, 0, -50});
        object.AddComponent<BoxCollider>();
        auto& body = object.AddComponent<Body>();
        body.SetKinematic(true);
        return body;
    };
    const auto put = [](Body& body, Vector3 place) {
        body.Teleport(place, Quaternion::Identity());
        World::StepFor(1.5);
    };
    const auto getAngle = [&] { return Angle(boom.GetLocalRotation(), Quaternion::Identity()); };
    Body& bus = add("Bus", Layer::Player);
    Body& car = add("Car", Layer::AIVehicle);
    Body& person = add("Person", Layer::Pedestrian);

    put(person, {0, 0, 0});
    EXPECT_NEAR(getAngle(), 0, 0.1f);
    put(bus, {2, 0, 0});
    EXPECT_NEAR(getAngle(), 80, 0.1f);
    put(car, {-2, 0, 5});
    put(bus, {0, 0, 50});
    EXPECT_NEAR(getAngle(), 80, 0.1f);
    car.GetObject().SetActive(false); // it was taken off the road
    World::StepFor(0.2);
    EXPECT_GT(getAngle(), 20);
    World::StepFor(1.5);
    EXPECT_NEAR(getAngle(), 0, 0.1f);

    yard.GetComponent<DepotGateTriggerPoint>()->closesAfter = 1.0f;
    car.GetObject().SetActive(true);
    put(car, {0, 0, 0});
    put(bus, {0, 1, -20});
    put(car, {0, 0, 50});
    World::StepFor(4);
    EXPECT_NEAR(getAngle(), 80, 0.1f) << "it comes down before the bus that is about to follow";
    put(bus, {0, 0, 50});
    World::StepFor(4);
    EXPECT_NEAR(getAngle(), 0, 0.1f);
    World::Clear();
}

class DepotGateTest : public testing::Test {
protected:
    void SetUp() override { yard.SetActive(false); }
    void TearDown() override { World::Clear(); }

    void PutBus(float away, double seconds) {
        bus.SetPosition({0, 0, away});
        World::StepFor(seconds);
    }
    static float GetAngle(const SceneObject& leaf) { return Angle(leaf.GetLocalRotation(), Quaternion::Identity()); }

    SceneObject& yard = SceneObject::Create("Yard");
    SceneObject& bus = SceneObject::Create("Bus");
};

TEST_F(DepotGateTest, AGateTellsOfItsFirstOpeningAlone) {
    SceneObject& leaf = yard.AddChild("Leaf");
    auto& gate = yard.AddComponent<OpenCloseGateAnim>();
    gate._checkPoint = &yard;
    gate._factoryGateType = FactoryGateType::Poll;
    gate.speed = 2.0f;
    gate.factoryGateDatas = {{&leaf, {}, {}, {0, 100, 0}, {}}};
    auto& controller = yard.AddComponent<OpenCloseGateController>();
    const engine::LogRecorder log;
    controller.Init(&bus);
    EXPECT_TRUE(log.Contains("no gates on this terrain"));
    controller._container = &yard;
    controller.Init(&bus);
    EXPECT_EQ(controller.GetGates().size(), 1u);
    int openings = 0;
    gate.OnOpened.Add([&] { openings += GetAngle(leaf) < 0.1f ? 1 : 100; });
    yard.SetActive(true);

    PutBus(40, 3);
    EXPECT_EQ(openings, 0);
    for (int visit = 0; visit < 2; ++visit) {
        PutBus(15, 3);
        EXPECT_NEAR(GetAngle(leaf), 100, 0.5f);
        PutBus(-30, 3);
        EXPECT_NEAR(GetAngle(leaf), 0, 0.5f);
    }
    EXPECT_EQ(openings, 1);
}

// Without gates of its own for each way, the first checker moves all of a yard.
TEST_F(DepotGateTest, AYardMovesTheGatesOfTheWayThatIsUsed) {
    std::vector<SceneObject*> leaves;
    auto& gates = yard.AddComponent<FactoryGateController>();
    gates.gateAnimationCoroutine = 1.0f;
    for (const float place : {0.0f, 100.0f}) {
        SceneObject& way = yard.AddChild("Way");
        way.SetPosition({0, 0, place});
        leaves.push_back(&way.AddChild("Leaf"));
        gates.factoryGates.push_back(
            {{{leaves.back(), {}, {0, 90, 0}}}, EntranceType::Entrance, &way.AddComponent<TriggerChecker>()});
    }
    yard.SetActive(true);
    PutBus(50, 0.1);
    gates.Initialize(&bus);
    const auto expectAngles = [&](float first, float second) {
        EXPECT_NEAR(GetAngle(*leaves[0]), first, 0.5f);
        EXPECT_NEAR(GetAngle(*leaves[1]), second, 0.5f);
    };
    PutBus(98, 4);
    expectAngles(0, 90);
    PutBus(50, 4);
    PutBus(0, 4);
    expectAngles(90, 90);
    PutBus(50, 4);
    expectAngles(0, 0);
}

TEST_F(DepotGateTest, ARideKnowsOneDepotUntilThatHasGone) {
    auto& controller = SceneObject::Create("Depots").AddComponent<DepotController>();
    Ref<DepotMapItem> first = &yard.AddComponent<DepotMapItem>();
    Ref<DepotMapItem> second = &bus.AddComponent<DepotMapItem>();
    yard.SetActive(true);
    controller.AddDepot(first);
    controller.AddDepot(second);
    EXPECT_EQ(controller.GetDepot(), first);
    yard.SetActive(false);
    EXPECT_FALSE(controller.GetDepot());
    controller.AddDepot(second);
    EXPECT_EQ(controller.GetDepot(), second);
}

} // namespace
} // namespace facilities
