// The people of the street, and what brings them there.

#include "game/people/street/PedestrianTemplates.h"

#include "engine/assets/Resources.h"
#include "engine/core/Console.h"
#include "engine/core/Format.h"
#include "engine/core/ReadNumber.h"
#include "engine/physics/Body.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "game/foundation/Layers.h"
#include "game/people/figures/HeldThings.h"
#include "game/people/street/GPUPedAnimator.h"
#include "game/people/street/PedActionTable.h"
#include "game/people/street/PedActions.h"
#include "game/people/street/PedPoolSpawnFeeder.h"
#include "game/people/street/UtilityPedestrian.h"
#include "game/traffic/TrafficReach.h"
#include "game/traffic/control/Crosswalk.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/traffic/graph/WaypointSystemDefinition.h"

#include <algorithm>
#include <stdexcept>

namespace people {

using engine::Ref;
using engine::Resources;
using engine::SceneObject;
using engine::Vector3;
using foundation::Layer;
using traffic::TrafficReach;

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

PedAge GetAge(AgeGroup age) {
    return age == AgeGroup::Child ? PedAge::Child : age == AgeGroup::Old ? PedAge::Old : PedAge::Adult;
}

// Whoever hits him shoves him aside.
void AddBody(SceneObject& person, float height) {
    auto& body = person.AddComponent<engine::Body>();
    body.mass = 70.0f;
    body.usesGravity = false;
    body.linearDamping = 3.0f;
    body.constraints = {.freezePitch = true, .freezeYaw = true, .freezeRoll = true};
    person.AddComponent<engine::BoxCollider>().SetBox({0, height * 0.5f + 0.1f, 0}, {0.45f, height - 0.2f, 0.35f});
}

template <class Action>
void AddAction(SceneObject& mind, const PedActionTable& table, const char* id) {
    mind.AddComponent<Action>()._actionDefinition = table.Find(id);
}

void AddActions(SceneObject& person) {
    const Ref<PedActionTable> table = Resources::Load<PedActionTable>("People/StreetActions");
    SceneObject& mind = person.AddChild("Actions");
    AddAction<WanderPedAction>(mind, *table, "ped_wander");
    AddAction<IdlePedAction>(mind, *table, "ped_idle");
    AddAction<LookAroundPedAction>(mind, *table, "ped_look");
    AddAction<GiveWayPedAction>(mind, *table, "ped_giveway");
    AddAction<SitPedAction>(mind, *table, "ped_sit");
    AddAction<RestPedAction>(mind, *table, "ped_rest");
    AddAction<EatPedAction>(mind, *table, "ped_eat");
    AddAction<DrinkPedAction>(mind, *table, "ped_drink");
    AddAction<TradePedAction>(mind, *table, "ped_trade");
    AddAction<SmokePedAction>(mind, *table, "ped_smoke");
    AddAction<RelieveStressPedAction>(mind, *table, "ped_relieve");
    AddAction<GreetPlayerPedAction>(mind, *table, "ped_greet");
    AddAction<StartConversationPedAction>(mind, *table, "ped_convo");
    AddAction<GossipPedAction>(mind, *table, "ped_gossip");
    AddAction<FleePedAction>(mind, *table, "ped_flee");
    AddAction<CallForHelpPedAction>(mind, *table, "ped_callhelp");
    AddAction<LeanOnWallPedAction>(mind, *table, "ped_lean");
    AddAction<InspectObjectPedAction>(mind, *table, "ped_inspect");
    AddAction<SleepPedAction>(mind, *table, "ped_sleep");
    AddAction<HealPedAction>(mind, *table, "ped_heal");
    AddAction<WorkTaskPedAction>(mind, *table, "ped_work");
    AddAction<PatrolPedAction>(mind, *table, "ped_patrol");
    AddAction<DeliverItemPedAction>(mind, *table, "ped_deliver");
    AddAction<HidePedAction>(mind, *table, "ped_hide");
    AddAction<InvestigateNoisePedAction>(mind, *table, "ped_investigate");
    AddAction<AskForHelpPedAction>(mind, *table, "ped_askhelp");
    AddAction<FightPedAction>(mind, *table, "ped_fight");
}

void BuildPedestrian(SceneObject& person, Figure figure) {
    const FigureInfo& info = Figures::GetInfo(figure);
    person.SetLayer(static_cast<int>(Layer::Passenger));
    AddBody(person, info.height);
    Figures::Add(person, figure);
    auto& pedestrian = person.AddComponent<UtilityPedestrian>();
    pedestrian._animator = &person.AddComponent<GPUPedAnimator>();
    pedestrian._pedVoice = &person.AddComponent<PedVoice>();
    pedestrian._figure = figure;
    pedestrian._pedType = GetAgentMask(figure);
    pedestrian._gender = info.isWoman ? PedGender::Female : PedGender::Male;
    pedestrian._age = GetAge(info.age);
    pedestrian._canBeGuardian = info.age != AgeGroup::Child;
    pedestrian._oldWalkScale = 1.0f; // their figures walk slowly as it is
    if (info.age != AgeGroup::Child) {
        HeldThings::Give(person, figure, {animations::eating, animations::smoke});
        HeldThings::AddShopping(person, figure);
        AddActions(person);
    }
}

PedPoolAsset& MakePool() {
    auto& pool = engine::CreateAsset<PedPoolAsset>("Street");
    for (const Figure figure : engine::EnumValues<Figure>()) {
        if (!Figures::GetInfo(figure).isAtWork) {
            const bool isAdult = Figures::GetInfo(figure).age == AgeGroup::Adult;
            pool.pedestrians.push_back({.prefab = Resources::LoadTemplate(GetTemplatePath(figure)),
                                        .agentType = GetAgentMask(figure),
                                        .percent = isAdult ? 100 : 60});
        }
    }
    return pool;
}

void BuildSpawner(SceneObject& root) {
    auto& spawner = root.AddComponent<traffic::TrafficSpawnSystem>();
    root.AddComponent<PedPoolSpawnFeeder>()._pool = &MakePool();
    root.AddComponent<PedSensorManager>();
    root.AddComponent<PedDialogueFeed>();
    root.AddComponent<PedProfileFeeder>()._profiles = Resources::Load<PedProfileSet>("People/StreetProfiles");
    spawner._maxAgents = 160;
    spawner._initialBunchCount = 160;
    spawner._innerGridRadius = 2;
    spawner._outerGridRadius = 6;
    spawner._roadGridRadius = static_cast<int>(TrafficReach::seenWithin) / traffic::SpawnRing::cellSize + 3;
    spawner._noSpawnInViewDistance = TrafficReach::seenWithin;
    spawner._despawnHiddenBeyond = spawner._exitDespawnVisibleBeyond = TrafficReach::seenWithin;
    spawner._backGridRadius = 3;
    spawner._minAgentsPerGrid = 3; // or the road ahead would fill up too slowly
    spawner._maxAgentsPerGrid = 5;
    spawner._backInnerGridRadius = 1;
    spawner._spawnInterval = 0.1f;
    spawner._retryDelay = 0.5f;
    spawner._minAgentSpacing = 3.0f;
    spawner._spawnCheckHalfExtents = {0.3f, 0.8f, 0.3f};
    spawner._spawnBlockerMask =
        foundation::MaskOf({Layer::AIVehicle, Layer::Player, Layer::Pedestrian, Layer::Environment, Layer::Passenger});
    spawner._visibilityBlockerMask = foundation::wallLayers | foundation::MaskOf({Layer::Terrain});
}

std::string FillFootpaths(const std::vector<std::string>& words) {
    auto& spawner =
        *engine::Instantiate(*Resources::LoadTemplate("Traffic/Pedestrian Spawner"), &SceneObject::Create("Crowd"))
             .GetComponent<traffic::TrafficSpawnSystem>();
    if (!words.empty()) {
        spawner.SetMaxAgents(engine::ReadNumber<int>(words, 0));
    }
    spawner.SetPlayer(&engine::Camera::GetMain()->GetObject());
    return engine::Format("{0} people", spawner.SpawnInitialBunch(true));
}

// Puts the camera before somebody who is busy with this.
std::string WatchPerson(const std::vector<std::string>& words) {
    const std::string action = words.empty() ? "ped_wander" : words[0];
    int skipped = engine::ReadNumber<int>(words, 1, 0);
    for (const Ref<UtilityPedestrian>& person : engine::Scenes::FindAll<UtilityPedestrian>()) {
        if (person->GetCurrentActionId() == action && skipped-- == 0) {
            const engine::Vector3 place = person->GetCurrentPosition() + engine::Vector3{0, 1, 0};
            SceneObject& eye = engine::Camera::GetMain()->GetObject();
            eye.SetPosition(person->GetObject().TransformPoint({1.5f, 1.9f, 4.0f}));
            eye.LookAt(place);
            return engine::Format("{0} at {1:F1} {2:F1}", person->GetObject().GetName(), place.x, place.z);
        }
    }
    return "Nobody does that.";
}

Ref<traffic::Crosswalk> FindOpenZebra(const SceneObject& eye) {
    Ref<traffic::Crosswalk> nearest;
    float distance = engine::infinity;
    for (const Ref<traffic::Crosswalk>& zebra : engine::Scenes::FindAll<traffic::Crosswalk>()) {
        const Vector3 way = zebra->GetObject().GetPosition() - eye.GetPosition();
        if (!zebra->_roadSignal && Dot(way, eye.GetForward()) > 0.0f && way.Length() < distance) {
            nearest = zebra;
            distance = way.Length();
        }
    }
    return nearest;
}

// From both sides, one behind the other.
std::string SendOverZebra(const std::vector<std::string>& words) {
    constexpr float apart = 0.8f; // metres
    const Ref<traffic::Crosswalk> zebra = FindOpenZebra(engine::Camera::GetMain()->GetObject());
    if (!zebra) {
        throw std::invalid_argument("No zebra without a signal lies ahead.");
    }
    const auto roads = traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery();
    std::vector<int> kerbs = zebra->GetBoundWaypointIds();
    std::erase_if(kerbs,
                  [&](int id) { return roads->TryGetWaypoint(id)->waypointType != traffic::WaypointType::Pedestrian; });
    const int count = engine::ReadNumber<int>(words, 0, 4);
    for (int i = 0; i < count; ++i) {
        std::ranges::reverse(kerbs);
        const traffic::RuntimeWaypoint& kerb = *roads->TryGetWaypoint(kerbs.front());
        const Vector3 across = (roads->TryGetWaypoint(kerbs.back())->worldPosition - kerb.worldPosition).Normalized();
        const auto figure = static_cast<Figure>(i % figureCount);
        SceneObject& object =
            engine::Instantiate(*Resources::LoadTemplate(GetTemplatePath(figure)), kerb.worldPosition, {});
        auto& person = *object.GetComponent<UtilityPedestrian>();
        person.OnSpawned(kerb, nullptr);
        person.DeInitialize(); // decides nothing
        object.SetPosition(kerb.worldPosition - across * (apart * static_cast<float>(i / 2)));
        person.SetPath(kerbs);
    }
    const Vector3 place = zebra->GetObject().GetPosition();
    return engine::Format("at {0:F1} {1:F1}", place.x, place.z);
}

} // namespace

void RegisterPedestrians() {
    for (const Figure figure : engine::EnumValues<Figure>()) {
        Resources::RegisterTemplate(GetTemplatePath(figure),
                                    [figure](SceneObject& root) { BuildPedestrian(root, figure); });
    }
    Resources::RegisterTemplate("Traffic/Pedestrian Spawner", BuildSpawner);
    engine::Console::Add("people.street", "[COUNT]: people walk along the footpaths around the camera", FillFootpaths);
    engine::Console::Add("people.cross", "[COUNT]: so many walk over the next zebra without a signal", SendOverZebra);
    engine::Console::Add("people.watch", "[ACTION NUMBER]: shows somebody of the street who does this", WatchPerson);
}

} // namespace people
