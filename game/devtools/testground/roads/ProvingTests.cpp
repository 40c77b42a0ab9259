// Pages for geometry, lines and simple vehicles, on the proving ground.

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "game/devtools/proving/Rod.h"
#include "game/devtools/testground/TestGround.h"
#include "game/devtools/testground/TesterPanel.h"
#include "game/devtools/testground/roads/GeometryTesters.h"
#include "game/devtools/testground/roads/LineTesters.h"
#include "game/devtools/testground/roads/ObjectLogs.h"
#include "game/devtools/testground/roads/SceneTools.h"
#include "game/devtools/testground/roads/VehicleTesters.h"
#include "game/devtools/testground/roads/WorldTesters.h"
#include "game/foundation/scene/RotateAroundLocalAxis.h"
#include "game/foundation/scene/SplineHelper.h"
#include "game/vehicle/PlayerVehicleManager.h"
#include "game/vehicle/collisions/PlayerCollisionCounter.h"

#include <array>
#include <cmath>

using namespace engine;

namespace devtools {

namespace {

constexpr Color red = Color::FromHex(0xE0532F);
constexpr Color yellow = Color::FromHex(0xF2B632);

VehicleController& GetBus() { return *VehicleController::GetActive(); }

SceneObject& AddBlock(SceneObject& page, const char* name, Vector3 size, Vector3 place, Color color = red) {
    SceneObject& block = AddRod(&page, name, size, {0, 0.5f * size.y, 0}, color);
    block.SetPosition(place);
    return block;
}

// Where the keys drive something else, the bus steps aside and another camera looks.
void LookFrom(Vector3 eye, Vector3 at) {
    Scenes::FindObject("Ride Camera")->SetActive(false);
    GetBus().GetObject().SetActive(false);
    SceneObject& camera = SceneObject::Create("Camera");
    camera.SetTag("MainCamera");
    camera.AddComponent<Camera>().farClip = 1500.0f;
    camera.SetPosition(eye);
    camera.LookAt(at);
}

void LetTurn(SceneObject& object) {
    object.SetActive(false); // it takes its axis when it begins
    object.AddComponent<foundation::RotateAroundLocalAxis>().localAxisToRotateAround = foundation::LocalAxis::up;
    object.SetActive(true);
}

std::vector<Vector3> MakeRing(float radius, int points) {
    constexpr float height = 0.1f;
    std::vector<Vector3> ring;
    for (int i = 0; i < points; ++i) {
        const float angle = 2.0f * pi * static_cast<float>(i) / static_cast<float>(points);
        ring.push_back({radius * std::sin(angle), height, radius * std::cos(angle)});
    }
    return ring;
}

// --- What the log tells ---

// The bus drives into the wall. One that only rolls counts as standing, and is never to blame.
void PlayerCollisionTester(SceneObject& page) {
    GetBus().GetObject().AddComponent<LogCollision>();
    GetBus().GetBody()->Teleport({8, 0.3f, 30}, Quaternion::Euler(0, 25, 0));
    GetBus().GetBody()->SetVelocity(GetBus().GetObject().GetForward() * 9.0f);
    const auto counter = GetBus().GetComponent<vehicle::PlayerVehicleManager>()->playerCollisionCounter;
    GetBus().input.OnModify.Add(&page, [counter] {
        float& throttle = GetBus().input.values.throttle;
        throttle = counter->GetCollisionCount() == 0 ? 1.0f : throttle;
    });
    TesterPanel::Add(page).Say([counter] { return Format("{0} collisions count", counter->GetCollisionCount()); });
}

// --- Geometry ---

void ShowIntersection(SceneObject& page) {
    LookFrom({0, 6, -9}, {0, 1.2f, 0});
    SceneObject& box = AddBlock(page, "Box", {3, 3, 3}, {});
    box.AddComponent<BoxCollider>().SetBox({0, 1.5f, 0}, {3, 3, 3});
    LetTurn(box);
    auto& tester = box.AddComponent<LineIntersectionTester>();
    tester.lineSegment = {{-5, 2, -1.7f}, {5, 2, -1.7f}}; // only corners reach it
    tester.boxCollider = box.GetComponent<BoxCollider>();
    TesterPanel::Add(page).Say([&tester] { return tester.Describe(); });
}

// Somebody walks from the left to the post on the right, past one who looks on.
void ShowSides(SceneObject& page) {
    LookFrom({0, 9, -14}, {0, 0, 2});
    SceneObject& walker = AddBlock(page, "Walker", {0.6f, 1.7f, 0.6f}, {-10, 0, 8}, yellow);
    SceneObject& post = AddBlock(page, "Post", {0.2f, 3, 0.2f}, {10, 0, 8});
    walker.AddComponent<Vehicle_Movement>().target = &post;
    auto& sides = walker.AddComponent<DirLeftRightTesting>();
    sides.current = &AddBlock(page, "Looker", {0.6f, 1.7f, 0.6f}, {});
    sides.target = &walker;
    auto& places = walker.AddComponent<ApproximateTester>();
    places.pointOne = &walker;
    places.pointTwo = &post;
    TesterPanel& panel = TesterPanel::Add(page);
    panel.Say([&sides] { return std::array{"To the left", "Ahead", "To the right"}.at(sides.GetSide() + 1); });
    panel.Say([&places] { return places.IsSame() ? "Is Same Position" : "On the way"; });
}

// --- Lines ---

void DrawLineOverTimeTester(SceneObject& page) {
    LookFrom({0, 24, -12}, {0, 0, 26});
    page.SetPosition({0, 0.1f, 0});
    page.AddComponent<Ribbon>().SetColor(red);
    const Spline path({{0, 0, 0}, {-12, 0, 12}, {12, 0, 24}, {-12, 0, 36}, {0, 0, 60}});
    page.AddComponent<DrawLineOverTime>().Initialize(path);
    TesterPanel::Add(page).AddText(Format("{0:0.00} m", path.GetLength()));
}

// As a hand would draw it over three places.
void DrawRouteInMapTesting(SceneObject& page) {
    constexpr int numberOfPoints = 100;
    constexpr float maxOffset = 0.4f; // metres
    LookFrom({0, 24, -12}, {0, 0, 26});
    const std::vector<Vector3> path{{0, 0.1f, 0}, {-14, 0.1f, 24}, {8, 0.1f, 56}};
    std::vector<Vector3> points;
    for (std::size_t i = 0; i + 1 < path.size(); ++i) {
        std::ranges::copy(foundation::SplineHelper::GeneratePointsWithOffset(
                              path[i], path[i + 1], numberOfPoints / static_cast<int>(path.size() - 1), maxOffset),
                          std::back_inserter(points));
    }
    auto& road = page.AddComponent<Ribbon>();
    road.SetColor(red);
    road.SetPoints(std::move(points));
}

// A trailer runs after a post that goes round.
void ShowRope(SceneObject& page) {
    LookFrom({0, 22, -24}, {0, 0, 2});
    SceneObject& middle = page.AddChild("Middle");
    LetTurn(middle);
    SceneObject& post = AddRod(&middle, "Post", {0.4f, 3, 0.4f}, {0, 1.5f, 0}, yellow);
    post.SetLocalPosition({0, 0, 14});

    SceneObject& trailer = AddRod(&page, "Trailer", {1.6f, 1, 4}, {0, 0.6f, 0}, red);
    auto& line = trailer.AddComponent<VerletLine>();
    for (Ref<VerletPoint> VerletLine::* point : {&VerletLine::_point1, &VerletLine::_point2}) {
        SceneObject& wheel = page.AddChild("Wheel");
        wheel.SetPosition({-6, 0, point == &VerletLine::_point1 ? 0.0f : -4.0f});
        line.*point = &wheel.AddComponent<VerletPoint>();
    }
    auto& tester = trailer.AddComponent<VerletLineTesting>();
    tester._verletLine = &line;
    tester._point1 = line._point1;
    tester.speed = 0.3f;
    tester.bodyTransform = &trailer;
    tester.target = &post;
}

// --- What comes from elsewhere ---

// Space puts one more truck beside the others.
class ResourceTester : public Component {
    COMPONENT(ResourceTester, Component)

private:
    void EachFrame() {
        if (Input::WasKeyPressed(Key::Space)) {
            const Vector3 place{-24.0f + 6.0f * static_cast<float>(GetObject().GetChildCount()), 0, 24};
            Instantiate(*Resources::LoadTemplate("Road Events/Breakdown/Truck"), place, {}, &GetObject());
        }
    }
};

COMPONENT_CODE(ResourceTester)

void ShowCopies(SceneObject& page) {
    LookFrom({0, 14, -20}, {0, 0, 10});
    page.AddComponent<ResourceTester>();
}

// Posts of three sizes, in two rows.
void ShowSpots(SceneObject& page) {
    LookFrom({0, 14, -20}, {0, 0, 10});
    auto& tool = page.AddComponent<PrefabSpawnerTool>();
    tool.parentObject = &page.AddChild("Posts");
    for (const float height : {1.0f, 2.0f, 4.0f}) {
        SceneObject& post = AddBlock(page, "Post", {0.5f, height, 0.5f}, {}, height > 1.0f ? red : yellow);
        post.SetActive(false);
        tool.prefabs.emplace_back(&post);
    }
    for (int i = 0; i < 6; ++i) {
        for (const float side : {-1.0f, 1.0f}) {
            SceneObject& spot = page.AddChild("Spot");
            spot.SetPosition({side * 4.0f, 0, 5.0f * static_cast<float>(i)});
            (side < 0.0f ? tool.leftPositions : tool.rightPositions).emplace_back(&spot);
        }
    }
    tool.leftRules = {{"Up and down", {0, 1, 2, 2, 1}}};
    tool.rightRules = {{"In turns", {0, 2, 0, 2, 0, 2}}};
    TesterPanel& panel = TesterPanel::Add(page);
    using Mode = PrefabSpawnerTool::SpawnMode;
    for (const auto& [words, mode] :
         {std::pair{"Alike", Mode::SameObject}, {"Any", Mode::Random}, {"By rules", Mode::RuleBased}}) {
        panel.AddButton(words, &tool, [&tool, mode] {
            tool.currentMode = mode;
            tool.Spawn();
        });
    }
    tool.Spawn();
}

// A ring of posts that the driver never reaches.
void ShowSurroundings(SceneObject& page) {
    auto& follower = page.AddComponent<CamFollow>();
    follower.followCam = Camera::GetMain();
    follower.skyMesh = &page.AddChild("Ring");
    follower.isPosition = true;
    for (const Vector3 place : MakeRing(60, 24)) {
        AddRod(&*follower.skyMesh, "Post", {0.6f, 12, 0.6f}, {}, yellow).SetLocalPosition(place);
    }
}

// --- Vehicles ---

void ShowTrain(SceneObject& page) {
    LookFrom({0, 22, -34}, {0, 0, 2});
    const Spline rails(MakeRing(16, 12), true);
    std::vector<Vector3> track;
    for (int i = 0; i <= 120; ++i) {
        track.push_back(rails.GetAtShare(static_cast<float>(i) / 120.0f).position);
    }
    page.AddComponent<Ribbon>().SetPoints(std::move(track));
    for (int i = 0; i < 4; ++i) {
        SceneObject& cart = AddRod(&page, "Cart", {2, 1.6f, 4}, {0, 1, 0}, i == 0 ? red : yellow);
        const SplineSample place = rails.GetAtDistance(40.0f - 5.0f * static_cast<float>(i));
        cart.SetPose(place.position, Quaternion::LookRotation(place.direction));
        cart.AddComponent<TrainCart>().splineComputer = rails;
        cart.AddComponent<TrainEngine>().power = 3.0f;
        cart.GetComponent<Body>()->usesGravity = false;
        auto& rolling = cart.AddComponent<WheelRotationScript>();
        for (const auto& [x, z] : {std::pair{-1.1f, -1.2f}, {1.1f, -1.2f}, {-1.1f, 1.2f}, {1.1f, 1.2f}}) {
            SceneObject& wheel = AddRod(&cart, "Wheel", {0.2f, 0.8f, 0.8f}, {}, red);
            wheel.SetLocalPosition({x, 0.4f, z});
            rolling.wheels.emplace_back(&wheel);
        }
    }
}

void ShowPlainCar(SceneObject& page) {
    LookFrom({0, 14, -20}, {0, 0, 4});
    SceneObject& car = AddBlock(page, "Car", {1.8f, 1.2f, 4}, {});
    car.AddComponent<BoxCollider>().SetBox({0, 0.6f, 0}, {1.8f, 1.2f, 4});
    car.AddComponent<TestCarController>();
}

void TestingController(SceneObject& page) {
    auto& places = page.AddComponent<TestVehicleSpawnController>();
    places._toggleSpwanLocationButton = &TesterPanel::Add(page).AddButton("Next place");
    places._vehicleController = &GetBus();
    for (const auto& [x, z, yaw] : {std::tuple{0.0f, 0.0f, 0.0f}, {0.0f, 100.0f, 0.0f}, {-40.0f, 60.0f, 90.0f}}) {
        SceneObject& place = AddBlock(page, "Place", {0.4f, 0.05f, 8}, {x, 0, z}, yellow);
        place.SetEulerAngles({0, yaw, 0});
        places._spawnPoints.emplace_back(&place);
    }
    places.Init();
}

// --- Neighbours ---

// Something goes round among posts, and knows those that are near.
void SpatialHashTesting(SceneObject& page) {
    constexpr float radius = 120.0f;
    LookFrom({0, 150, -190}, {0, 0, -10});
    auto& grid = page.AddComponent<AITestController>();
    const auto add = [](SceneObject& object) -> foundation::GridClient& {
        auto& client = object.AddComponent<foundation::GridClient>();
        client.extents = {2, 2, 2};
        client.searchMin = {-30, -5, -30};
        client.searchMax = {30, 5, 30};
        return client;
    };
    SceneObject& middle = page.AddChild("Middle");
    LetTurn(middle);
    SceneObject& target = AddRod(&middle, "Target", {6, 6, 6}, {0, 3, 0}, red);
    target.SetLocalPosition({0, 0, 0.8f * radius});
    grid._target = &add(target);
    grid._target->shouldUpdateNearbyClients = true;
    for (const Vector3 place : MakeRing(radius, 24)) {
        grid.GetComponent<foundation::SpatialGridManager>()->AddClient(
            add(AddBlock(page, "Post", {3, 14, 3}, place, yellow)));
    }
    TesterPanel& panel = TesterPanel::Add(page);
    panel.AddButton("Delete Target", &grid, &AITestController::DeleteTarget);
    panel.AddButton("Add New Target", &grid, &AITestController::AddNewTarget);
    panel.Say([&grid] { return Format("{0} neighbours", grid._target ? grid._target->nearByClients.size() : 0); });
}

// --- A camera on its rails ---

void TestVirtualCameraCollider(SceneObject&) { RunCommand("proving.camera Sweep"); }

const TestPages pages = {
    {"collisions", TestBase::Proving, "the log tells what a bus runs into", &PlayerCollisionTester},
    {"line and box", TestBase::Proving, "where a line meets a turning box", &ShowIntersection},
    {"sides", TestBase::Proving, "on which side somebody passes", &ShowSides},
    {"growing line", TestBase::Proving, "a line that is drawn along a curve", &DrawLineOverTimeTester},
    {"drawn road", TestBase::Proving, "a line as a hand would draw it", &DrawRouteInMapTesting},
    {"rope", TestBase::Proving, "a trailer runs after a post", &ShowRope},
    {"copies", TestBase::Proving, "Space puts down one more truck", &ShowCopies},
    {"spots", TestBase::Proving, "things in two rows, alike or by rules", &ShowSpots},
    {"surroundings", TestBase::Proving, "posts that go with the camera, as a sky does", &ShowSurroundings},
    {"train", TestBase::Proving, "carts on their line; W and S push them", &ShowTrain},
    {"plain car", TestBase::Proving, "a body that the arrows move", &ShowPlainCar},
    {"places", TestBase::Proving, "a button puts the bus from place to place", &TestingController},
    {"camera track", TestBase::Proving, "a camera goes round the bus", &TestVirtualCameraCollider},
    {"neighbours", TestBase::Proving, "what the grid finds around something", &SpatialHashTesting},
};

} // namespace

} // namespace devtools
