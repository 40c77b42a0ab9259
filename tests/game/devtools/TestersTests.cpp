// Testers must measure right what they show.

#include "engine/World.h"
#include "engine/assets/Resources.h"
#include "engine/core/Text.h"
#include "game/devtools/testground/menus/MultiplayerGameData.h"
#include "game/devtools/testground/roads/Cargo.h"
#include "game/devtools/testground/roads/GeometryTesters.h"
#include "game/devtools/testground/roads/LineTesters.h"
#include "game/devtools/testground/roads/VehicleTesters.h"
#include "tests/game/career/CareerTest.h"

namespace devtools {
namespace {

using namespace engine;

class Testers : public career::CareerTest {};

TEST_F(Testers, ALineMeetsABoxWhereItEntersIt) {
    struct Case {
        LineSegment segment;
        float yaw;
        bool isMet;
        Vector3 point;
        bool isWithin;
    };
    const float corner = 0.5f * std::sqrt(2.0f);
    for (const Case& each : {
             Case{{{-5, 0, 0}, {5, 0, 0}}, 0, true, {-0.5f, 0, 0}, true},
             Case{{{2, 0, 0}, {5, 0, 0}}, 0, true, {-0.5f, 0, 0}, false}, // it ends before the box
             Case{{{0, 0, 0}, {5, 0, 0}}, 0, true, {-0.5f, 0, 0}, false}, // it begins inside
             Case{{{-5, 0.6f, 0}, {5, 0.6f, 0}}, 0, false, {}, false},
             Case{{{-5, 0, 0}, {5, 0, 0}}, 45, true, {-corner, 0, 0}, true},
             Case{{{-5, 0, 0.6f}, {5, 0, 0.6f}}, 45, true, {0.6f - corner, 0, 0.6f}, true}, // only a corner reaches it
             Case{{{0, 0, 0}, {0, 0, 0}}, 30, true, {0, 0, 0}, true},
         }) {
        SceneObject& object = SceneObject::Create("Box");
        object.SetEulerAngles({0, each.yaw, 0});
        const auto& box = object.AddComponent<BoxCollider>();
        Vector3 point;
        ASSERT_EQ(LineSegmentIntersection::IntersectsBoxWithRotation(each.segment, box, point), each.isMet);
        if (each.isMet) {
            EXPECT_LT(Distance(point, each.point), 1e-4f) << each.yaw;
            EXPECT_EQ(LineSegmentIntersection::IsPointInLineSegment(point, each.segment), each.isWithin);
        }
    }
}

TEST_F(Testers, ATrailerTurnsFasterTheMoreItLooksAway) {
    auto& rope = SceneObject::Create("Rope").AddComponent<VerletLineTesting>();
    rope._point1 = &SceneObject::Create("Front").AddComponent<VerletPoint>();
    rope.target = &SceneObject::Create("Target");
    for (const auto& [place, speed] : {std::pair{Vector3{0, 0, 5}, 0.0f}, {{5, 0, 0}, 5.5f * 90}, {{0, 0, -5}, 1800}}) {
        rope.target->SetPosition(place);
        EXPECT_NEAR(rope.GetMaxRotation(), speed, 0.1f);
    }
}

TEST_F(Testers, ALineGrowsFiveStepsForEachOfItsPoints) {
    auto& line = SceneObject::Create("Line").AddComponent<DrawLineOverTime>();
    int completed = 0;
    line.OnDrawComplete.Add(&line, [&] { ++completed; });
    line.Initialize(Spline({{0, 0, 0}, {0, 0, 10}, {10, 0, 10}, {10, 0, 0}}));
    for (int i = 0; i < 19; ++i) {
        World::Step();
    }
    EXPECT_TRUE(line.IsDrawing());
    World::Step();
    EXPECT_FALSE(line.IsDrawing());
    EXPECT_EQ(completed, 1);
    EXPECT_EQ(line.GetComponent<Ribbon>()->GetPoints().back(), (Vector3{10, 0, 0}));
}

TEST_F(Testers, AVehicleGoesRoundItsPlaces) {
    SceneObject& bus = SceneObject::Create("Bus");
    auto& places = SceneObject::Create("Places").AddComponent<TestVehicleSpawnController>();
    places._vehicleController = &bus.AddComponent<VehicleController>();
    places._toggleSpwanLocationButton = &places.GetObject().AddComponent<Button>();
    for (const float x : {0.0f, 10.0f, 20.0f}) {
        SceneObject& place = SceneObject::Create("Place");
        place.SetPosition({x, 50, 0});
        places._spawnPoints.emplace_back(&place);
    }
    places.Init();
    for (const float x : {10.0f, 20.0f, 0.0f, 10.0f}) {
        EXPECT_NEAR(bus.GetPosition().x, x, 1e-3f);
        EXPECT_FALSE(places._toggleSpwanLocationButton->IsInteractable());
        World::Step();
        EXPECT_TRUE(places._toggleSpwanLocationButton->IsInteractable());
        EXPECT_FALSE(bus.GetComponent<Body>()->IsKinematic());
        places._toggleSpwanLocationButton->Click();
    }
}

TEST_F(Testers, ALorryTakesTheFirstLoadOfAKindAndHidesTheOthers) {
    SceneObject& place = SceneObject::Create("Place");
    place.SetPosition({0, 1, 5});
    auto& spawner = SceneObject::Create("Lorry").AddComponent<CargoSpwaner>();
    for (const CargoTypeEnum type : {CargoTypeEnum::Tipper, CargoTypeEnum::MilkTank, CargoTypeEnum::MilkTank}) {
        Cargo& cargo = SceneObject::Create("Cargo").AddComponent<Cargo>();
        cargo.cargoTypeEnum = type;
        spawner.cargos.emplace_back(&cargo);
    }
    const auto getShown = [&spawner] {
        std::vector<bool> shown;
        for (const Ref<Cargo>& cargo : spawner.cargos) {
            shown.push_back(cargo->GetObject().IsActive());
        }
        return shown;
    };
    spawner.Init(CargoTypeEnum::MilkTank, place);
    EXPECT_EQ(getShown(), (std::vector{false, true, false}));
    EXPECT_EQ(spawner.cargos[1]->GetObject().GetPosition(), place.GetPosition());
    spawner.Init(CargoTypeEnum::Flatbed, place);
    EXPECT_EQ(getShown(), (std::vector{false, false, false}));
}

TEST_F(Testers, APlayerIsFoundByHisNumberAndByLettersOfHisName) {
    const auto data = Resources::Load<MultiplayerGameData>("Ride/Players");
    ASSERT_TRUE(data->IsDataAvailable());
    const MultiplayerGameDataItem* second = data->TryGetGameDataItem(2);
    ASSERT_TRUE(second);
    EXPECT_EQ(data->TryGetGameDataItem(second->playerName.substr(1, 4)), second);
    EXPECT_FALSE(data->TryGetGameDataItem(ToUpper(second->playerName)));
    EXPECT_FALSE(data->TryGetGameDataItem(99));
}

} // namespace
} // namespace devtools
