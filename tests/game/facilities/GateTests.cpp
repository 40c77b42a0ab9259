// Gates of yards open for vehicles.

#include "engine/physics/Body.h"
#include "game/facilities/stops/DepotGateTriggerPoint.h"
#include "game/foundation/Layers.h"
#include "tests/game/ui/Player.h"

using namespace player;
using foundation::Layer;

namespace facilities {
namespace {

TEST(GateTest, AGateStaysOpenUntilTheLastVehicleHasLeft) {
    World::Clear();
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
    World::Clear();
}

} // namespace
} // namespace facilities
