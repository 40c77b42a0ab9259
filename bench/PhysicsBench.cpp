// Physics with the load of a busy street: eight tiles with houses and a road of triangles, and traffic on them.

#include "engine/World.h"
#include "engine/core/Time.h"
#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "engine/physics/StaticTile.h"
#include "engine/physics/TriangleMesh.h"
#include "engine/scene/Scene.h"
#include "engine/vehicle/VehicleController.h"
#include "game/foundation/Layers.h"
#include "game/vehicle/PlayerBus.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <random>

using namespace engine;
using foundation::groundLayers;
using foundation::Layer;

namespace physics_bench {

// Measures rays, casts and overlaps in a street, physics steps with driving and with idle cars,
// the making of shapes, and the adding and removing of a tile while traffic runs. Street clears
// the world and fills it with tiles, which share one road and one set of houses, and with cars.
// Traffic builds on it, adding the player's bus and a callback that drives the cars before each
// solve. The random numbers have a fixed seed, so results can be compared from run to run.
constexpr float tileSize = 512.0f;

// Each one starts the same sequence, so a result depends on the number and order of the rolls made
// with it.
class Dice {
public:
    float Roll(float low, float high) { return std::uniform_real_distribution<float>(low, high)(_random); }

private:
    std::mt19937 _random{5};
};

// A gently waving ground of 2 * side * side triangles.
std::shared_ptr<const TriangleMesh> MakeRoad(int side) {
    std::vector<Vector3> vertices;
    std::vector<std::uint32_t> indices;
    // A row has one vertex more than cells: 161 for a side of 160.
    const auto row = static_cast<std::uint32_t>(side + 1);
    for (int z = 0; z <= side; ++z) {
        for (int x = 0; x <= side; ++x) {
            const float u = static_cast<float>(x) / static_cast<float>(side) * tileSize;
            const float v = static_cast<float>(z) / static_cast<float>(side) * tileSize;
            vertices.push_back({u, 0.3f * std::sin(u * 0.03f) * std::sin(v * 0.02f), v});
        }
    }
    for (std::uint32_t z = 0; z + 1 < row; ++z) {
        for (std::uint32_t x = 0; x + 1 < row; ++x) {
            // The corner with the lowest x and z; a + 1 is its neighbour along x, a + row the one
            // along z. With a row of 161, cell 0 becomes 0, 161, 1 and 1, 161, 162. Both triangles
            // run the same way round, and the cross product of their edges points up.
            const std::uint32_t a = z * row + x;
            indices.insert(indices.end(), {a, a + row, a + 1, a + 1, a + row, a + row + 1});
        }
    }
    return CookTriangles(vertices, indices);
}

// The centres lie 12 to 52 m into each strip of 64 m. A house is at most 12 m by 12 m and so
// reaches no more than 8.5 m from its centre, however it is turned: one at 52 ends before 60.5.
// That leaves the lines at multiples of 64 free, where Street puts its cars.
std::shared_ptr<const StaticShapes> MakeHouses(int count) {
    Dice dice;
    std::vector<StaticBox> boxes;
    for (int i = 0; i < count; ++i) {
        // Braces are evaluated from left to right, so the rolls are made in a fixed order; as
        // arguments in parentheses they would not be.
        const Vector3 size{dice.Roll(0.5f, 12), dice.Roll(1, 12), dice.Roll(0.5f, 12)};
        // Along streets that run every 64 m.
        const float lane = 64.0f * std::floor(dice.Roll(0, 8)) + dice.Roll(12, 52);
        // Half the height as y lets the house stand on 0: one of 8 m has its centre at 4.
        boxes.push_back(
            {{lane, size.y * 0.5f, dice.Roll(0, tileSize)}, size, Quaternion::Euler(0, dice.Roll(0, 360), 0)});
    }
    return std::make_shared<StaticShapes>(boxes);
}

// A tile object has one layer, so the road and the houses of the same place are two objects. The
// shapes are shared, not copied, by the tiles that get the same pointer.
StaticTile& AddTile(std::shared_ptr<const StaticShapes> shapes, Vector3 position, Layer layer) {
    SceneObject& object = SceneObject::Create("Tile");
    object.SetPosition(position);
    object.SetLayer(static_cast<int>(layer));
    auto& tile = object.AddComponent<StaticTile>();
    tile.SetShapes(std::move(shapes));
    return tile;
}

struct Street {
    std::vector<Ref<Body>> cars;
    Dice dice;

    // Only one street can be in use at a time, since making another clears the world with the cars
    // of the first. A road side of 160 gives 51,200 triangles.
    Street(int tileCount, int houseCount, int carCount, int roadSide = 160) {
        World::Clear();
        // The road has no boxes, only its mesh; the houses are the other way round.
        const auto road = std::make_shared<StaticShapes>(std::span<const StaticBox>(), MakeRoad(roadSide));
        const auto houses = MakeHouses(houseCount);
        for (int i = 0; i < tileCount; ++i) {
            AddTile(road, {0, 0, tileSize * static_cast<float>(i)}, Layer::Road);
            AddTile(houses, {0, 0, tileSize * static_cast<float>(i)}, Layer::Environment);
        }
        for (int i = 0; i < carCount; ++i) {
            SceneObject& car = SceneObject::Create("Car");
            car.SetLayer(static_cast<int>(Layer::AIVehicle));
            // Seven lanes, and in each a car every 7 m: car 0 is at x = 64, z = 10, car 7 right
            // behind it at z = 17, and car 1023 at x = 128, z = 1032, already on the third tile.
            car.SetPosition({64.0f * static_cast<float>(1 + i % 7), 1.2f, 7.0f * static_cast<float>(i / 7) + 10.0f});
            car.AddComponent<BoxCollider>().SetBox(Vector3::Zero(), {1.8f, 1.2f, 4.2f});
            for (int part = 0; part < 8; ++part) { // wheels, lamps and doors, which have no part in physics
                car.AddChild("Part");
            }
            Body& body = car.AddComponent<Body>();
            body.mass = 1200.0f;
            cars.emplace_back(&body);
        }
    }

    // Covers the first tile only, which is the only one when queries are measured.
    Vector3 GetPlace(float height) { return {dice.Roll(0, tileSize), height, dice.Roll(0, tileSize)}; }
};

// Asks once per pass in a street of one tile, 5,000 houses and 300 cars. The function passed in
// returns how much it found, where a bool counts as 0 or 1, so the counter is the average per
// query and shows whether the queries meet anything. Rolling the place and the direction is part
// of the time.
template <class Ask>
void MeasureQueries(benchmark::State& state, Ask&& ask) {
    Street street(1, 5000, 300);
    World::Step(Time::physicsStep);
    int hits = 0;
    for (auto _ : state) {
        hits += ask(street);
    }
    state.counters["hits"] = static_cast<double>(hits) / static_cast<double>(state.iterations());
}

void WheelRay(benchmark::State& state) {
    // The hit lives in the lambda and is used again by each call, which is why the lambda is
    // mutable.
    MeasureQueries(state, [hit = Hit()](Street& street) mutable {
        // From 1 m above zero to 1 m below it; the road waves by 0.3 m at most, so the ray crosses
        // its height.
        return Physics::Raycast({street.GetPlace(1.0f), Vector3::Down()}, 2.0f, hit, {.layers = groundLayers});
    });
}

// The same ray without a filter, so houses and cars can stop it too; the difference to WheelRay is
// what the layers save.
void WheelRayOnAllLayers(benchmark::State& state) {
    MeasureQueries(state, [hit = Hit()](Street& street) mutable {
        return Physics::Raycast({street.GetPlace(1.0f), Vector3::Down()}, 2.0f, hit);
    });
}

void LevelRay100m(benchmark::State& state) {
    MeasureQueries(state, [hit = Hit()](Street& street) mutable {
        // A full circle in radians, while Quaternion::Euler in the box queries takes degrees.
        const float angle = street.dice.Roll(0, 6.283f);
        return Physics::Raycast({street.GetPlace(1.0f), {std::cos(angle), 0, std::sin(angle)}}, 100.0f, hit);
    });
}

void LevelRay100mAll(benchmark::State& state) {
    // Room for 16 hits, kept from call to call so that nothing is allocated for them.
    MeasureQueries(state, [hits = std::array<Hit, 16>()](Street& street) mutable {
        const float angle = street.dice.Roll(0, 6.283f);
        return static_cast<int>(
            Physics::RaycastAll({street.GetPlace(1.0f), {std::cos(angle), 0, std::sin(angle)}}, 100.0f, hits));
    });
}

void BoxCast60m(benchmark::State& state) {
    MeasureQueries(state, [hit = Hit()](Street& street) mutable {
        const float angle = street.dice.Roll(0, 360);
        const Quaternion rotation = Quaternion::Euler(0, angle, 0);
        // The box goes the way it faces, as a vehicle would that looks ahead.
        return Physics::BoxCast(street.GetPlace(1.6f), {1.2f, 1, 3}, rotation, rotation * Vector3::Forward(), 60.0f,
                                hit);
    });
}

void OverlapBox(benchmark::State& state) {
    MeasureQueries(state, [found = std::array<Ref<Collider>, 16>()](Street& street) mutable {
        const Quaternion rotation = Quaternion::Euler(0, street.dice.Roll(0, 360), 0);
        return static_cast<int>(Physics::OverlapBox(street.GetPlace(1.6f), {1.2f, 1, 3}, rotation, found));
    });
}

BENCHMARK(WheelRay);
BENCHMARK(WheelRayOnAllLayers);
BENCHMARK(LevelRay100m);
BENCHMARK(LevelRay100mAll);
BENCHMARK(BoxCast60m);
BENCHMARK(OverlapBox);

constexpr std::array<Vector3, 4> wheelMounts = {
    {{-0.8f, 0, 1.4f}, {0.8f, 0, 1.4f}, {-0.8f, 0, -1.4f}, {0.8f, 0, -1.4f}}};

// Holds a car on its four wheels and at its speed, with the least that does it.
void Drive(Body& car, float seconds) {
    // Both the length of the ray and the length at which the spring is at rest, so a wheel that
    // only just touches gets no force.
    constexpr float reach = 1.3f;
    const Frame& frame = car.GetFrame();
    const Vector3 velocity = car.GetVelocity();
    // Takes a tenth of what is missing to 10 m/s in each step: 1 m/s from standing, 0.1 m/s at 9.
    // It does not depend on the length of the step.
    car.ApplyImpulse(frame.forward * (0.1f * car.mass * (10.0f - Dot(velocity, frame.forward))), frame.origin);
    // Takes away half of the sideways speed in each step, in place of the grip of tyres.
    car.ApplyImpulse(frame.right * (-0.5f * car.mass * Dot(velocity, frame.right)), frame.origin);
    for (const Vector3 mount : wheelMounts) {
        const Vector3 place = frame.PointToWorld(mount);
        Hit hit;
        // The car itself is left out, as the ray starts within reach of its own box. A wheel that
        // finds no ground gets no force.
        if (Physics::Raycast({place, -frame.up}, reach, hit, {.layers = groundLayers, .ignored = &car})) {
            // How fast the car moves away from the ground at this wheel, its turning included, so
            // that each corner is damped by its own movement.
            const float speed =
                Dot(car.GetVelocity() + Cross(car.GetAngularVelocity(), place - frame.origin), hit.normal);
            // Spring less damper: ground at 1.2 m gives 4,000, and rising at 0.5 m/s takes 2,000
            // of it away.
            const float force = 40000.0f * (reach - hit.distance) - 4000.0f * speed;
            // A wheel may push but not pull, or the damper would hold a rising car down. Force
            // times seconds is the impulse.
            car.ApplyImpulse(hit.normal * (std::max(0.0f, force) * seconds), hit.point);
        }
    }
}

// The player's, on its way.
void AddDrivingBus() {
    const world::Bus bus = world::AddBus(SceneObject::Create("Street"), "Bus");
    bus.root->SetPosition({30, 0.5f, 20});
    VehicleController& vehicle = *vehicle::MakePlayerBus(bus).GetPhysicsController();
    vehicle.engine.Start();
    vehicle.input.isAutomatic = false;
    vehicle.input.values.throttle = 0.5f;
}

// A street whose cars drive, with four wheel rays each, and the player's bus among them.
struct Traffic : Street {
    Token token;

    // The street comes first because it clears the world, and the bus would go with it.
    explicit Traffic(int carCount) : Street(8, 3000, carCount) {
        AddDrivingBus();
        // The callback keeps a pointer to this object, which therefore must stay where it is until
        // the destructor removes the callback.
        token = Physics::OnBeforeSolve.Add([this](float seconds) {
            for (const Ref<Body>& car : cars) {
                Drive(*car, seconds);
            }
        });
        // The cars come to rest on their springs and gain speed before anything is measured. After
        // 100 steps 0.9 to the power of 100 is left of the missing speed, next to nothing.
        for (int i = 0; i < 100; ++i) {
            World::Step(Time::physicsStep);
        }
    }

    // Runs before the list of cars in the base is destroyed, so no later step can call back into a
    // street that is gone.
    ~Traffic() { Physics::OnBeforeSolve.Remove(token); }
};

void StepWithTraffic(benchmark::State& state) {
    const Traffic street(static_cast<int>(state.range(0)));
    for (auto _ : state) {
        World::Step(Time::physicsStep);
    }
    // Height and speed of the first car tell whether the traffic really drives: the speed should
    // be near 10. This needs at least one car.
    state.counters["height"] = street.cars[0]->GetObject().GetPosition().y;
    state.counters["speed"] = street.cars[0]->GetVelocity().Length();
}

// The same number of boxes, strewn over the road.
void StepWithBoxesOnTheRoad(benchmark::State& state) {
    Street street(8, 3000, static_cast<int>(state.range(0)));
    // Nothing drives these cars, so they drop onto the road and have 100 steps to settle before
    // the timing.
    for (int i = 0; i < 100; ++i) {
        World::Step(Time::physicsStep);
    }
    for (auto _ : state) {
        World::Step(Time::physicsStep);
    }
}

BENCHMARK(StepWithTraffic)->Arg(22)->Arg(256)->Arg(1024)->Unit(benchmark::kMillisecond);
BENCHMARK(StepWithBoxesOnTheRoad)->Arg(256)->Unit(benchmark::kMillisecond);

void CookRoadOf50000Triangles(benchmark::State& state) {
    for (auto _ : state) {
        // 2 * 158 * 158 are 49,928 triangles.
        benchmark::DoNotOptimize(MakeRoad(158));
    }
}

void BuildTileOf3000Boxes(benchmark::State& state) {
    for (auto _ : state) {
        benchmark::DoNotOptimize(MakeHouses(3000));
    }
}

BENCHMARK(CookRoadOf50000Triangles)->Unit(benchmark::kMillisecond);
BENCHMARK(BuildTileOf3000Boxes)->Unit(benchmark::kMillisecond);

// Adds a ninth tile to the street, steps, and takes it away again.
void StreamTile(benchmark::State& state) {
    const Traffic street(256);
    // Made before the timing, so that adding a tile does not include cooking its shapes.
    const auto road = std::make_shared<StaticShapes>(std::span<const StaticBox>(), MakeRoad(160));
    const auto houses = MakeHouses(3000);
    using Clock = std::chrono::steady_clock;
    const auto since = [](Clock::time_point start) {
        return std::chrono::duration<double, std::milli>(Clock::now() - start).count();
    };
    double adding = 0.0;
    double removing = 0.0;
    // One sum for each of the five steps after the adding, over all passes, so that a cost that
    // comes a step or two late can be seen.
    std::array<double, 5> steps{};
    for (auto _ : state) {
        auto start = Clock::now();
        // The eight tiles end at 4,096 m, and this one begins there.
        SceneObject& a = AddTile(road, {0, 0, tileSize * 8}, Layer::Road).GetObject();
        SceneObject& b = AddTile(houses, {0, 0, tileSize * 8}, Layer::Environment).GetObject();
        adding += since(start);
        for (double& step : steps) {
            start = Clock::now();
            World::Step(Time::physicsStep);
            step += since(start);
        }
        start = Clock::now();
        a.DestroyNow();
        b.DestroyNow();
        removing += since(start);
        // Lets the physics run once without the tile before the next pass adds it again. It counts
        // in the time of the benchmark but in none of the counters.
        World::Step(Time::physicsStep);
    }
    const auto count = static_cast<double>(state.iterations());
    state.counters["add_ms"] = adding / count;
    state.counters["remove_ms"] = removing / count;
    // The last of the five, when the adding is furthest behind, to compare with the worst one.
    state.counters["step_ms"] = steps.back() / count;
    state.counters["worst_step_ms"] = std::ranges::max(steps) / count; // on the average of that step after the adding
}

// A fixed number of passes, so each average in the counters is over 200 tiles.
BENCHMARK(StreamTile)->Unit(benchmark::kMillisecond)->Iterations(200);

} // namespace physics_bench
