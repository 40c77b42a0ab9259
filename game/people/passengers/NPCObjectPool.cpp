#include "game/people/passengers/NPCObjectPool.h"

#include "engine/assets/Resources.h"
#include "engine/core/Random.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/foundation/structures/WeightedRandom.h"

namespace people {

using engine::Ref;
using foundation::GameDebug;

DATA_ASSET_CODE(NPCPoolData)
COMPONENT_CODE(NPCObjectPool)

NPCProbabilityPool::NPCProbabilityPool(const NPCPoolData& data) {
    for (const NPCData& npc : data.npcDatas) {
        try {
            _pools.push_back({npc.ratio, std::make_shared<CharacterPool>(*npc.passenger)});
        } catch (...) {
            GameDebug::LogException();
        }
    }
}

Ref<NPCBase> NPCProbabilityPool::TryGetNPC(const engine::ComponentType& kind) {
    Entry entry;
    if (!foundation::WeightedRandom::TryPick(_pools, [](const Entry& e) { return e.probability; }, entry)) {
        return nullptr;
    }
    NPCBase& npc = entry.pool->GetItem();
    npc.ObjectPool = entry.pool;
    if (!npc.GetType().IsA(kind)) {
        npc.ReturnToPool();
        return nullptr;
    }
    return &npc;
}

Ref<NPCObjectPool> NPCObjectPool::GetInstance() {
    if (_instance) {
        return _instance;
    }
    const Ref<engine::SceneObject> sample = engine::Resources::LoadTemplate(RESOURCE_PATH);
    if (!sample) {
        GameDebug::LogError(std::string("No template ") + RESOURCE_PATH);
        return nullptr;
    }
    return engine::Instantiate(*sample).GetComponent<NPCObjectPool>();
}

void NPCObjectPool::WhenCreated() {
    if (_instance) {
        GetObject().Destroy();
        return;
    }
    _instance = this;
    for (const Ref<NPCPoolData>& data : _poolDatas) {
        try {
            RegisterToPool(*data);
        } catch (...) {
            GameDebug::LogException();
            GameDebug::LogError("[NPCObjectPool] Pool '" + (data ? data->poolId : "null") + "' failed to register.");
        }
    }
}

void NPCObjectPool::WhenDestroyed() {
    if (_instance.Get() == this) {
        _instance = nullptr;
    }
}

void NPCObjectPool::RegisterToPool(const NPCPoolData& data) {
    GameDebug::Log("Registering pool with id " + data.poolId);
    _pool.insert_or_assign(data.poolId, NPCProbabilityPool(data));
}

Ref<NPCBase> NPCObjectPool::Take(const Ref<NPCPoolData>& data, const engine::ComponentType& kind) {
    const auto pool = data ? _pool.find(data->poolId) : _pool.end();
    return pool == _pool.end() ? nullptr : pool->second.TryGetNPC(kind);
}

void NPCObjectPool::Place(NPCBase& npc, const NPCInitParameter& parameter) {
    npc.GetObject().SetParent(parameter.parent.Get(), false);
    npc.GetObject().SetPose(parameter.position, parameter.rotation);
    if (const Ref<NPCBaseElement> body = npc.GetContext()->TryGet<NPCBaseElement>()) {
        body->state = parameter.npcState;
    }
    if (const Ref<CommonPassengerAgent> agent = npc.GetContext()->TryGet<CommonPassengerAgent>()) {
        agent->state = parameter.passengerState;
        agent->bus = parameter.bus;
    }
}

} // namespace people
