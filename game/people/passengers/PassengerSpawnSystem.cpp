#include "game/people/passengers/PassengerSpawnSystem.h"

#include "engine/core/Format.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/maths/Flat.h"
#include "engine/maths/Maths.h"
#include "engine/maths/RandomPoints.h"
#include "engine/navigation/OnFoot.h"
#include "engine/navigation/WalkArea.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/people/passengers/Movers.h"

#include <algorithm>
#include <cmath>

namespace people {

using engine::Random;
using engine::Ref;
using engine::SceneObject;
using engine::Vector3;
using foundation::GameDebug;

COMPONENT_CODE(PassengerSpawnSystem)
COMPONENT_CODE(NonPassengerSpawnSystem)

namespace {

engine::Quaternion DrawRotation() {
    return engine::Quaternion::Euler(0, static_cast<float>(Random::Shared().Range(0, 360)), 0);
}

// Where nobody stands yet, if one is found.
template <class Draw>
Vector3 DrawFreePlace(const Draw& draw) {
    constexpr int draws = 40;
    constexpr float room = 0.7f; // metres
    Vector3 place = draw();
    for (int i = 1; i < draws && !engine::OnFoot::IsFree(place, room); ++i) {
        place = draw();
    }
    return place;
}

// On walkable ground. What lies beside it is drawn anew: else people would stand in a row along its edge.
Vector3 DrawAround(Vector3 point, float spread) {
    constexpr int draws = 20;
    constexpr float onGround = 0.01f; // square metres
    Vector3 nearest = point;
    for (int i = 0; i < draws; ++i) {
        const engine::Vector2 aside = engine::InsideUnitCircle(Random::Shared()) * spread;
        const Vector3 place = point + Vector3{aside.x, 0, aside.y};
        nearest = engine::WalkArea::FindNearest(place, spread).value_or(point);
        if (Flat(nearest - place).SquareLength() < onGround) {
            break;
        }
    }
    return nearest;
}

float DrawNeed() { return Random::Shared().Range(0.25f, 0.5f); }

void DrawNeeds(const NPCBase& npc) {
    if (const Ref<NPCBaseElement> body = npc.GetContext()->TryGet<NPCBaseElement>()) {
        body->hunger = DrawNeed();
    }
    if (const Ref<NPCAdvancedElement> needs = npc.GetContext()->TryGet<NPCAdvancedElement>()) {
        needs->sitting = DrawNeed();
        needs->talkOnMobile = DrawNeed();
        needs->useRestRoom = DrawNeed();
    }
}

} // namespace

// --- Passengers ---

void PassengerSpawnSystem::SpawnPassengers(Ref<vehicle::IBus> bus, int count, bool boardOnSpawn) {
    if (!_npcParent) {
        _npcParent = &GetObject().AddChild("Passengers");
    }
    int luggageBudget = static_cast<int>(_luggageSpawnRate * static_cast<float>(count));
    const std::size_t before = _spawnedPassengers.size();
    const Ref<NPCObjectPool> pool = NPCObjectPool::GetInstance();
    const std::string& name = GetObject().GetName();
    const std::string poolId = _poolData ? _poolData->poolId : "none";
    if (count > 0 && pool && _poolData && !pool->HasPool(_poolData)) {
        GameDebug::LogError(engine::Format("[PassengerSpawnSystem] '{0}': pool '{1}' was not registered ({2} pools, "
                                           "enabled={3}); registering it now.",
                                           name, poolId, pool->GetRegisteredPoolCount(), pool->IsEnabled()));
        try {
            pool->RegisterToPool(*_poolData);
        } catch (...) {
            GameDebug::LogException();
        }
    }
    for (int i = 0; i < count; ++i) {
        SpawnPassenger(bus, boardOnSpawn, luggageBudget);
    }
    const auto spawned = static_cast<int>(_spawnedPassengers.size() - before);
    if (spawned < count) {
        GameDebug::LogError(engine::Format("[PassengerSpawnSystem] '{0}': asked for {1} passengers, spawned {2} (pool "
                                           "'{3}' registered={4}).",
                                           name, count, spawned, poolId, pool && pool->HasPool(_poolData)));
    }
    _areForOneBus = boardOnSpawn ? _areForOneBus : static_cast<bool>(bus); // those aboard say nothing of the others
    _standstill = 0.0f;
}

Vector3 PassengerSpawnSystem::DrawPlace() const {
    if (_spawnpoints.empty()) {
        return GetObject().GetPosition();
    }
    const int index = Random::Shared().Range(0, static_cast<int>(_spawnpoints.size()));
    const Vector3 point = _spawnpoints[static_cast<std::size_t>(index)]->GetPosition();
    return _spawnSpread > 0 ? DrawAround(point, _spawnSpread) : point;
}

bool PassengerSpawnSystem::SpawnPassenger(const Ref<vehicle::IBus>& bus, bool boardOnSpawn, int& luggageBudget) {
    const Ref<NPCObjectPool> pool = NPCObjectPool::GetInstance();
    const Vector3 place = DrawFreePlace([this] { return DrawPlace(); });
    const Ref<Passenger> npc =
        pool ? pool->TryGetNPC<Passenger>(
                   _poolData, {.parent = _npcParent, .position = place, .rotation = DrawRotation(), .bus = {}})
             : nullptr;
    if (!npc) {
        return false;
    }
    DrawNeeds(*npc);
    const Agent agent = npc->GetContext()->TryGet<CommonPassengerAgent>();
    agent->state = PassengerState::WaitingForBus | PassengerState::OutSideBus;
    agent->needToUseRestStop = Random::Shared().Value() > 0.5f;
    agent->useRestroom = Random::Shared().Range(0.2f, 0.5f);
    agent->bus = bus;
    _spawnedPassengers.push_back(agent);
    agent->OnBoardBus.Add(this, &PassengerSpawnSystem::HandleBoarded);
    if (boardOnSpawn) {
        agent->ForceEnterBus();
    }
    GiveLuggage(*npc, luggageBudget);
    return true;
}

void PassengerSpawnSystem::GiveLuggage(const NPCBase& npc, int& luggageBudget) {
    const Ref<PlayerPassengerAgent> agent = npc.GetContext()->TryGet<PlayerPassengerAgent>();
    const Ref<Luggage> sample =
        _luggagePoolData && luggageBudget > 0 && agent ? _luggagePoolData->GetLuggage(npc.gender) : nullptr;
    if (sample) {
        agent->SetLuggage(&engine::Instantiate(*sample, &npc.GetObject()));
        --luggageBudget;
    }
}

void PassengerSpawnSystem::RemovePassenger(Agent agent) {
    const auto found = std::ranges::find(_spawnedPassengers, agent);
    if (!agent || found == _spawnedPassengers.end()) {
        return;
    }
    _spawnedPassengers.erase(found);
    agent->OnBoardBus.Remove(this, &PassengerSpawnSystem::HandleBoarded);
    _standstill = 0.0f;
    if (_spawnedPassengers.empty()) {
        OnAllPassengerOnBoarded.Raise();
    }
}

void PassengerSpawnSystem::DespawnPassengers() {
    for (const Agent& agent : std::exchange(_spawnedPassengers, {})) {
        if (agent) {
            agent->OnBoardBus.Remove(this, &PassengerSpawnSystem::HandleBoarded);
            agent->ReturnToPool();
        }
    }
}

void PassengerSpawnSystem::EachFrame() {
    if (_spawnedPassengers.empty()) {
        return;
    }
    // Passengers who were taken away, or gave up this bus, aren't waited for.
    const std::size_t before = _spawnedPassengers.size();
    std::erase_if(_spawnedPassengers, [this](const Agent& agent) { return !agent || (_areForOneBus && !agent->bus); });
    if (_spawnedPassengers.size() < before && _spawnedPassengers.empty()) {
        OnAllPassengerOnBoarded.Raise();
        return;
    }
    const SceneObject& place = _spawnpoints.empty() ? GetObject() : *_spawnpoints.front();
    std::vector<Agent> boarding;
    std::ranges::copy_if(_spawnedPassengers, std::back_inserter(boarding),
                         [&place](const Agent& agent) { return agent->IsBusBoardingAt(place.GetPosition()); });
    if (!boarding.empty() && !isDriverAsked) {
        _standstill += engine::Time::GetDelta();
        if (_standstill >= _longestStandstill) {
            LetNearestIn(boarding);
        }
    }
}

void PassengerSpawnSystem::LetIn(Agent agent) {
    agent->ForceEnterBus();
    RemovePassenger(agent);
}

void PassengerSpawnSystem::LetAllIn() {
    const std::vector<Agent> waiting = _spawnedPassengers; // gets shorter meanwhile
    for (const Agent& agent : waiting) {
        if (agent) {
            LetIn(agent);
        }
    }
}

void PassengerSpawnSystem::LetNearestIn(const std::vector<Agent>& boarding) {
    const auto getDistance = [](const Agent& agent) {
        return (agent->GetCtx().GetPosition() - agent->bus->GetBusTransform().GetPosition()).SquareLength();
    };
    const Agent nearest = *std::ranges::min_element(boarding, {}, getDistance);
    GameDebug::LogWarning(engine::Format("[PassengerSpawnSystem] '{0}': nobody got in for {1}s - {2} is let in.",
                                         GetObject().GetName(), _longestStandstill,
                                         nearest->GetCtx().GetSelf().GetName()));
    LetIn(nearest);
}

// --- Bystanders ---

void NonPassengerSpawnSystem::WhenEnabled() {
    EntityBase::WhenEnabled();
    if (_playerPositionGridReference) {
        _playerPositionGridReference->OnPlayerPositionUpdated.Add(this, &NonPassengerSpawnSystem::HandlePlayerMoved);
        if (const Ref<PlayerPositionGrid> player = _playerPositionGridReference->TryGetPlayerPositionGrid()) {
            HandlePlayerMoved(player->GetWorldGridPosition());
        }
    }
}

void NonPassengerSpawnSystem::WhenDisabled() {
    if (_playerPositionGridReference) {
        _playerPositionGridReference->OnPlayerPositionUpdated.Remove(this, &NonPassengerSpawnSystem::HandlePlayerMoved);
    }
    EntityBase::WhenDisabled();
}

void NonPassengerSpawnSystem::HandlePlayerMoved(foundation::GridCell cell) {
    constexpr int lag = 3; // cells further away at which they go again
    const foundation::GridCell here = GetWorldGridPosition();
    const int distance = static_cast<int>(std::hypot(cell.x - here.x, cell.y - here.y));
    const bool isNear = distance <= _gridCheckRadius + (_isActive ? lag : 0);
    if (isNear == _isActive) {
        return;
    }
    _isActive = isNear;
    if (isNear) {
        SpawnNPCs();
    } else {
        DespawnNPCs();
    }
}

void NonPassengerSpawnSystem::SpawnNPCs() {
    const Ref<NPCObjectPool> pool = NPCObjectPool::GetInstance();
    if (!pool || _spawnpoints.empty()) {
        return;
    }
    if (!_npcParent) {
        const foundation::GridCell cell = GetWorldGridPosition();
        _npcParent = &GetObject().AddChild(engine::Format("NonPassengers_{0}_{1}", cell.x, cell.y));
    }
    const auto drawPlace = [this] {
        const int index = Random::Shared().Range(0, static_cast<int>(_spawnpoints.size()));
        const Vector3 point = _spawnpoints[static_cast<std::size_t>(index)]->GetPosition();
        return MoverExtension::GetRandomNavMeshPoint(10, point, 10);
    };
    for (int i = 0; i < _maxNPCCount; ++i) {
        const Ref<NonPassenger> npc = pool->TryGetNPC<NonPassenger>(
            _poolData,
            {.parent = _npcParent, .position = DrawFreePlace(drawPlace), .rotation = DrawRotation(), .bus = {}});
        if (npc) {
            DrawNeeds(*npc);
            _spawnedNPCs.emplace_back(npc);
        }
    }
}

void NonPassengerSpawnSystem::DespawnNPCs() {
    for (const Ref<NPCBase>& npc : std::exchange(_spawnedNPCs, {})) {
        if (npc) {
            npc->ReturnToPool();
        }
    }
}

} // namespace people
