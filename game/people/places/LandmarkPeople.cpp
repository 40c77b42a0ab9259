#include "game/people/places/LandmarkPeople.h"

#include "engine/assets/Resources.h"
#include "engine/maths/Flat.h"
#include "game/people/figures/Motions.h"
#include "game/people/figures/Residents.h"
#include "game/world/dressing/TilePlacer.h"
#include "game/world/tiles/TileTemplates.h"

#include <cmath>

namespace people {

using engine::Quaternion;
using engine::SceneObject;
using engine::Vector2;
using engine::Vector3;

namespace {

// The same people at the same thing each time.
int GetNumber(const SceneObject& thing) {
    const Vector3 place = thing.GetLocalPosition();
    return std::abs(static_cast<int>(place.x * 3) + static_cast<int>(place.z * 5));
}

// People bathe and wash their clothes in the river, and sit on the steps until these are dry.
// They stand beside the steps among the objects, as a tile that comes wakes each object with all below it at once.
void AddBathers(const SceneObject& ghats) {
    SceneObject& steps = ghats.GetParent()->AddChild("Bathers");
    steps.SetLocalPose(ghats.GetLocalPosition(), ghats.GetLocalRotation());
    constexpr float rise = 0.33f, run = 1.3f; // of each step
    constexpr float water = -5.05f;           // below the uppermost one
    constexpr float shore = 20.5f;            // metres along the steps
    const auto wade = [&](Figure figure, int look, float x, float depth, float turn, std::vector<int> pastimes) {
        AddResident(steps, {figure, look, {x, water - depth, shore + 2.2f * depth}, turn, std::move(pastimes)});
    };
    const auto sit = [&](Figure figure, int look, float x, int step, float turn) {
        const float down = static_cast<float>(step + 1);
        AddResident(steps, {figure, look, {x, -rise * down, run * down + 0.05f}, turn, {animations::sitLow}});
    };
    wade(Figure::Uncle, 2, -8.0f, 0.95f, 10, {animations::bathe});
    wade(Figure::Youth, 1, -5.6f, 0.9f, 250, {animations::bathe, animations::talk});
    wade(Figure::KurtaMan, 3, 6.4f, 0.95f, 0, {animations::bathe});
    wade(Figure::Clerk, 6, 15.0f, 0.85f, 320, {animations::bathe});
    wade(Figure::Conductor, 3, 17.4f, 0.95f, 30, {animations::bathe});
    wade(Figure::Youth, 8, 18.6f, 0.9f, 260, {animations::bathe, animations::talk});
    wade(Figure::Youth, 5, 3.4f, 0.9f, 200, {animations::waveHand, animations::bathe});
    wade(Figure::Uncle, 6, 2.0f, 0.95f, 60, {animations::bathe, animations::talk});
    wade(Figure::Lady, 4, 10.6f, 0.4f, 190, {animations::wash});
    wade(Figure::Lady, 7, 12.4f, 0.4f, 165, {animations::wash});
    wade(Figure::Teacher, 5, -13.5f, 0.4f, 180, {animations::wash});
    wade(Figure::Lady, 1, -11.8f, 0.4f, 200, {animations::wash});
    wade(Figure::Grandmother, 2, 14.0f, 0.35f, 180, {animations::wash});
    sit(Figure::Lady, 2, 16.0f, 11, 340);
    sit(Figure::Teacher, 8, 17.1f, 11, 10);
    sit(Figure::Uncle, 5, 2.5f, 9, 12);
    sit(Figure::Clerk, 3, 3.6f, 9, 350);
    sit(Figure::KurtaMan, 1, -17.0f, 6, 25);
    sit(Figure::Youth, 4, -3.0f, 12, 0);
    AddResident(steps, {Figure::SchoolBoy, 2, {-14.0f, -rise * 4, run * 4.5f}, 0, {animations::waveHand}});
    AddResident(steps, {Figure::Grandmother, 0, {9.0f, -rise * 11, run * 11.5f}, 20, {animations::talk}});
}

// One hauls the net in, the other rests on the bench behind him.
void AddCrew(SceneObject& boat) {
    constexpr float floor = 0.34f, bench = 0.735f, benchAt = -2.2f; // metres
    const int number = GetNumber(boat);
    AddResident(boat, {Figure::Youth, number, {0.25f, floor, -0.1f}, 180, {animations::pick}});
    if (number % 3 != 0) {
        AddResident(boat,
                    {Figure::Uncle, number, {-0.2f, bench - stepHeight, benchAt + 0.16f}, 0, {animations::sitLow}});
    }
}

// He mends what hangs over the rim.
void AddMender(SceneObject& boat) {
    const int number = GetNumber(boat);
    const float side = number % 2 == 0 ? 1.0f : -1.0f;
    AddResident(boat, {Figure::Uncle, number, {side * 1.75f, -0.35f, 0.4f}, side * -90, {animations::pick}});
}

// One stall in three has a trader, and often a customer. Other traders have gone for tea: a village mustn't cost more
// than a city.
void AddTraders(SceneObject& stall) {
    const int number = GetNumber(stall);
    if (number % 3 != 0) {
        return;
    }
    constexpr Figure traders[] = {Figure::Uncle, Figure::Lady, Figure::KurtaMan, Figure::Grandmother};
    constexpr Figure customers[] = {Figure::Teacher, Figure::Clerk, Figure::Lady};
    const std::vector<int> busy{animations::pick, animations::talk};
    AddResident(stall, {traders[number / 3 % 4], number, {0.3f, 0, -0.85f}, 0, busy});
    if (number % 2 == 0) {
        AddResident(stall, {customers[number / 6 % 3], number + 3, {-0.5f, 0, 1.25f}, 170, busy});
    }
}

// He who makes the tea, and drivers whose lorries rest beside the stall.
void AddDrivers(SceneObject& stall) {
    const int number = GetNumber(stall);
    AddResident(stall, {Figure::Uncle, number, {0.2f, 0, -0.6f}, 0, {animations::pick, animations::talk}});
    AddResident(stall, {Figure::KurtaMan, number + 1, {-0.9f, 0, 1.3f}, 165, {animations::talk, animations::eating}});
    if (number % 2 == 0) {
        AddResident(stall,
                    {Figure::Youth, number + 2, {0.5f, 0, 1.5f}, 210, {animations::eating, animations::readPhone}});
    }
}

void PeopleThing(SceneObject& thing) {
    const std::string& name = thing.GetName();
    if (name == "Ghats") {
        AddBathers(thing);
    } else if (name == "Boat") {
        AddCrew(thing);
    } else if (name == "Beached Boat") {
        AddMender(thing);
    } else if (name == "Stall") {
        AddTraders(thing);
    } else if (name == "Lorry Stall") {
        AddDrivers(thing);
    }
}

// In the gardens beside a road through the hills, a group on each side of the pass.
void AddTeaPickers(SceneObject& root) {
    constexpr float fromRoad = 9.0f, steepest = 0.5f, apart = 300.0f; // metres
    const engine::Ref<world::PlannedTile> tile = root.GetComponent<world::PlannedTile>();
    if (!tile || !tile->plan->description.IsInHills()) {
        return;
    }
    const world::TilePlan& plan = *tile->plan;
    const float end = plan.GetRoad(0).curve.GetLength() - 150;
    for (float along = 150; along < end; along += 20) {
        const auto at = [&](float side, float further, float on) {
            const float across = side * (plan.GetEdge(0, along, side) + fromRoad + further);
            const Vector3 place = plan.Beside(0, along + on, across);
            return FromAbove(place);
        };
        for (const float side : {-1.0f, 1.0f}) {
            const Vector2 middle = at(side, 0, 0);
            const float above = plan.GetGroundHeight(middle) - plan.GetRoadHeight(middle);
            if (plan.GetSteepness(middle) > steepest || std::fabs(above) > 3 || plan.GetClearance(middle) < 6) {
                continue;
            }
            for (int i = 0; i < 4; ++i) {
                const auto number = static_cast<float>(i);
                const Vector2 place = at(side, i % 2 == 0 ? 0.0f : 1.8f, 2.1f * number);
                const Quaternion turn =
                    plan.LookAlong(0, along, 1) * Quaternion::Euler(0, side * 90 + 25 * (number - 1.5f), 0);
                AddResident(root, {.figure = Figure::Lady,
                                   .look = i + static_cast<int>(along),
                                   .place = plan.OnGround(place),
                                   .turn = turn.ToEuler().y,
                                   .pastimes = {animations::pick},
                                   .hasBasket = true});
            }
            along += apart;
            break;
        }
    }
}

} // namespace

void LandmarkPeople::Register() {
    [[maybe_unused]] static const engine::Token things = world::TilePlacer::OnPlaced.Add(&PeopleThing);
    [[maybe_unused]] static const engine::Token tiles = engine::Resources::OnTemplateBuilt.Add(&AddTeaPickers);
}

} // namespace people
