/*
 * Puts walkers on the footpaths around the main camera, and a runner ahead of it, on a console
 * command. AddPlainPedestrians must have registered the templates before the command loads them.
 * The traffic spawn system brings the walkers in through OnSpawned; from there they go on by
 * themselves, from path to rest to a new path that begins where the last one ended. The runner is
 * handed a single path and stays at its end. Both leave the moving to MoverBase and choose their
 * animation by the speed that comes of it.
 */
#include "game/older/people/PlainPedestrians.h"

#include "engine/assets/Resources.h"
#include "engine/core/Console.h"
#include "engine/core/Format.h"
#include "engine/core/Random.h"
#include "engine/core/ReadNumber.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/people/street/GPUPedAnimator.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/traffic/spawning/TrafficSpawnSystem.h"

#include <algorithm>

using engine::Format;
using engine::Random;
using engine::Ref;
using engine::SceneObject;
using foundation::GameDebug;
using people::Figure;
using people::Figures;

namespace older {

COMPONENT_CODE(Pedestrian)
COMPONENT_CODE(PedestrianMover)

static bool TryFindStroll(int fromWaypoint, std::vector<int>& path) {
    constexpr int shortest = 5, longest = 20; // waypoints
    const auto graph = traffic::RuntimePathMergeSystem::TryGetInstance();
    return graph && graph->GetPathQuery()->TryFillRandomPathFromWaypoint(fromWaypoint, shortest, longest, path);
}

// --- Pedestrian ---

void Pedestrian::OnSpawned(const traffic::RuntimeWaypoint& spawnWaypoint, Ref<SceneObject> player) {
    if (_animator) {
        _animator->OnPedSpawned(player);
    }
    // The walking speed of the animation becomes the top speed, so that steps and movement agree.
    // Without an animator, or without speeds from it, the mover's own value stays.
    if (float walk, run; _animator && _animator->TryGetLocomotionSpeeds(walk, run)) {
        _maxSpeed = walk;
    }
    if (GetComponent<engine::MeshRenderer>()) {
        Figures::ChangeClothes(GetObject(), _figure);
    }
    GetObject().SetPosition(spawnWaypoint.worldPosition);
    // A rest left over from an earlier spawn would run out during the new path and replace it with
    // another.
    _idleTime = 0.0f;
    Stroll(spawnWaypoint.globalId);
}

void Pedestrian::Stroll(int fromWaypoint) {
    if (std::vector<int> path; TryFindStroll(fromWaypoint, path)) {
        SetPath(std::move(path));
    }
}

// Only the rest is set here, in whole seconds; PostUpdate counts it down and starts the next
// stroll.
void Pedestrian::OnPathComplete() { _idleTime = static_cast<float>(Random::Shared().Range(5, 10)); }

void Pedestrian::PreUpdate(float deltaTime) {
    if (_animator) {
        _animator->Tick(deltaTime, -1.0f);
    }
}

void Pedestrian::PostUpdate(float deltaTime) {
    // Fires once for each rest: with 0.01 s left and a frame of 0.02 s the time falls to -0.01 and
    // he sets out, and from the next frame on the first test fails. The finished path must still
    // be there, as its last waypoint is the new start.
    if (_idleTime > 0.0f && (_idleTime -= deltaTime) <= 0.0f) {
        Stroll(GetCurrentPath().back());
    }
    if (_animator) {
        _animator->SetFloat(people::animations::locomotion, std::min(GetVelocity().Length(), 1.0f));
    }
}

// --- PedestrianMover ---

void PedestrianMover::WhenCreated() {
    // An animator set beforehand wins; otherwise one is looked for on him and his children. Unlike
    // Pedestrian, he takes the running speed as his top speed.
    _animator = _animator ? _animator : GetComponentInChildren<people::PedAnimatorBase>(true);
    if (float walk, run; _animator && _animator->TryGetLocomotionSpeeds(walk, run)) {
        _maxSpeed = run;
    }
}

void PedestrianMover::PreUpdate(float deltaTime) {
    constexpr float standing = 0.5f; // m/s
    // The exchange marks him as under way and returns the old value, so the start is logged once
    // for a path and not in each frame. OnPathComplete clears the mark for the next one.
    if (HasActivePath() && !std::exchange(_isUnderWay, true)) {
        GameDebug::Log(Format("Pedestrian {0} started following path ({1} waypoints)", GetObject().GetName(),
                              GetCurrentPath().size()));
    }
    if (_animator) {
        _animator->SetFloat(people::animations::locomotion, GetVelocity().Length() > standing ? 2.0f : 0.0f);
        _animator->Tick(deltaTime, -1.0f);
    }
}

void PedestrianMover::OnPathComplete() {
    _isUnderWay = false;
    GameDebug::Log("Pedestrian " + GetObject().GetName() + " reached destination");
}

// --- To be looked at ---

static std::string GetTemplatePath(Figure figure) { return "People/Older/" + std::string(engine::ToText(figure)); }

static void BuildPedestrian(SceneObject& person, Figure figure) {
    Figures::Add(person, figure);
    auto& pedestrian = person.AddComponent<Pedestrian>();
    pedestrian._figure = figure;
    pedestrian._enableAvoidance = true;
    // Pedestrian doesn't look for an animator by itself, so it has to be given one here.
    pedestrian._animator = &person.AddComponent<people::GPUPedAnimator>();
}

static void BuildRunner(SceneObject& person) {
    Figures::Add(person, Figure::Youth);
    // Comes before the mover, which looks for an animator when it is created.
    person.AddComponent<people::GPUPedAnimator>();
    person.AddComponent<PedestrianMover>();
}

// Ahead of the camera.
static void SendRunner(const SceneObject& eye) {
    constexpr float ahead = 12.0f, around = 60.0f; // metres
    const auto graph = traffic::RuntimePathMergeSystem::TryGetInstance();
    int start;
    std::vector<int> path;
    // Without a graph, a footpath waypoint within 60 m of the point 12 m ahead, or a path from
    // there, no runner appears and the command goes on.
    if (graph &&
        graph->GetPathQuery()->TryGetNearestWaypoint(eye.TransformPoint({0, 0, ahead}), around, start,
                                                     traffic::WaypointType::Pedestrian) &&
        TryFindStroll(start, path)) {
        const traffic::RuntimeWaypoint& waypoint = *graph->GetPathQuery()->TryGetWaypoint(start);
        SceneObject& runner = engine::Instantiate(*engine::Resources::LoadTemplate("People/Older/Runner"),
                                                  waypoint.worldPosition, waypoint.worldRotation);
        runner.GetComponent<PedestrianMover>()->SetPath(std::move(path));
    }
}

static std::string FillFootpaths(const std::vector<std::string>& words) {
    const Ref<engine::Camera> camera = engine::Camera::GetMain();
    if (!camera) {
        throw std::invalid_argument("There is no camera around which they could walk.");
    }
    SceneObject& crowd = SceneObject::Create("Older Pedestrians");
    crowd.SetActive(false); // until it knows who may come
    auto& spawner = crowd.AddComponent<traffic::TrafficSpawnSystem>();
    for (const Figure figure : engine::EnumValues<Figure>()) {
        // Figures that are at work have templates too, but don't join the strolling crowd.
        if (!Figures::GetInfo(figure).isAtWork) {
            spawner._spawnEntries.push_back(
                {.prefab = engine::Resources::LoadTemplate(GetTemplatePath(figure)), .pedType = ~0});
        }
    }
    // The limit and the first bunch get the same number, so the first bunch may fill the crowd at
    // once.
    spawner._maxAgents = spawner._initialBunchCount = engine::ReadNumber<int>(words, 0, 40);
    spawner._minAgentSpacing = 3.0f;
    crowd.SetActive(true);
    spawner.SetPlayer(&camera->GetObject());
    SendRunner(camera->GetObject());
    return Format("{0} people", spawner.SpawnInitialBunch(true));
}

void AddPlainPedestrians() {
    for (const Figure figure : engine::EnumValues<Figure>()) {
        // The figure is captured by value, because the builder may run long after this loop has
        // ended.
        engine::Resources::RegisterTemplate(GetTemplatePath(figure),
                                            [figure](SceneObject& person) { BuildPedestrian(person, figure); });
    }
    engine::Resources::RegisterTemplate("People/Older/Runner", BuildRunner);
    engine::Console::Add("people.older",
                         "[COUNT]: plain people walk along the footpaths around the camera, and one runs",
                         FillFootpaths);
}

} // namespace older
