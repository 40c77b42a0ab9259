// The people of the street, and what brings them there.

#include "engine/assets/Resources.h"
#include "engine/core/Console.h"
#include "engine/core/Format.h"
#include "engine/physics/Body.h"
#include "game/foundation/Layers.h"
#include "game/people/figures/FigureDriver.h"
#include "game/people/street/Pedestrian.h"
#include "game/traffic/graph/WaypointSystemDefinition.h"
#include "game/traffic/spawning/TrafficSpawnSystem.h"

namespace people {

using engine::Resources;
using engine::SceneObject;
using foundation::Layer;

namespace {

std::string GetTemplatePath(Figure figure) { return "People/Street/" + std::string(engine::ToText(figure)); }

const char* GetAgentName(const FigureInfo& info) {
    switch (info.age) {
    case AgeGroup::Child:
        return info.isWoman ? "Girl" : "Boy";
    case AgeGroup::Old:
        return "Old";
    case AgeGroup::Adult:
        break;
    }
    return info.isWoman ? "Woman" : "Man";
}

int GetAgentMask(Figure figure) {
    return traffic::WaypointSystemRegistry::Get("PedSystem")->AgentBit(GetAgentName(Figures::GetInfo(figure)));
}

void BuildPedestrian(SceneObject& person, Figure figure) {
    const FigureInfo& info = Figures::GetInfo(figure);
    person.SetLayer(static_cast<int>(Layer::Passenger));
    // Whoever hits him shoves him aside.
    auto& body = person.AddComponent<engine::Body>();
    body.mass = 70.0f;
    body.usesGravity = false;
    body.linearDamping = 3.0f;
    body.constraints = {.freezePitch = true, .freezeYaw = true, .freezeRoll = true};
    person.AddComponent<engine::BoxCollider>().SetBox({0, info.height * 0.5f + 0.1f, 0},
                                                      {0.45f, info.height - 0.2f, 0.35f});
    Figures::Add(person, figure);
    auto& pedestrian = person.AddComponent<Pedestrian>();
    pedestrian._figure = figure;
    pedestrian._pedType = GetAgentMask(figure);
    pedestrian._maxSpeed = info.walkSpeed;
    person.AddComponent<FigureDriver>();
}

void BuildSpawner(SceneObject& root) {
    auto& spawner = root.AddComponent<traffic::TrafficSpawnSystem>();
    for (const Figure figure : engine::EnumValues<Figure>()) {
        if (figure != Figure::Conductor) { // he works
            const bool isAdult = Figures::GetInfo(figure).age == AgeGroup::Adult;
            spawner._spawnEntries.push_back({.prefab = Resources::LoadTemplate(GetTemplatePath(figure)),
                                             .pedType = GetAgentMask(figure),
                                             .weight = isAdult ? 1.0f : 0.4f});
        }
    }
    spawner._maxAgents = 80;
    spawner._initialBunchCount = 80;
    spawner._innerGridRadius = 2;
    spawner._outerGridRadius = 8;
    spawner._backGridRadius = 4;
    spawner._backInnerGridRadius = 1;
    spawner._spawnInterval = 0.1f;
    spawner._retryDelay = 0.5f;
    spawner._minAgentSpacing = 3.0f;
    spawner._spawnCheckHalfExtents = {0.3f, 0.8f, 0.3f};
    spawner._spawnBlockerMask =
        foundation::MaskOf({Layer::AIVehicle, Layer::Player, Layer::Pedestrian, Layer::Environment, Layer::Passenger});
    spawner._visibilityBlockerMask = foundation::MaskOf({Layer::Environment, Layer::Terrain});
}

std::string FillFootpaths(const std::vector<std::string>& words) {
    auto& spawner =
        *engine::Instantiate(*Resources::LoadTemplate("Traffic/Pedestrian Spawner"), &SceneObject::Create("Crowd"))
             .GetComponent<traffic::TrafficSpawnSystem>();
    if (!words.empty()) {
        spawner.SetMaxAgents(std::atoi(words[0].c_str()));
    }
    spawner.SetPlayer(&engine::Camera::GetMain()->GetObject());
    return engine::Format("{0} people", spawner.SpawnInitialBunch(true));
}

} // namespace

void RegisterPedestrians() {
    for (const Figure figure : engine::EnumValues<Figure>()) {
        Resources::RegisterTemplate(GetTemplatePath(figure),
                                    [figure](SceneObject& root) { BuildPedestrian(root, figure); });
    }
    Resources::RegisterTemplate("Traffic/Pedestrian Spawner", BuildSpawner);
    engine::Console::Add("people.street", "[COUNT]: people walk along the footpaths around the camera", FillFootpaths);
}

} // namespace people
