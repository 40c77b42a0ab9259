#pragma once
// NPCObjectPool: where characters come from: one weighted pool for each id, made of a pool for each of its templates.

#include "game/people/passengers/Passenger.h"

#include <map>

namespace people {

struct NPCData {
    engine::Ref<NPCBase> passenger; // a template
    float ratio = 1.0f;             // how often, beside the others

    RECORD(NPCData, passenger, ratio)
};

class NPCPoolData : public engine::DataAsset {
    DATA_ASSET(NPCPoolData, DataAsset)

public:
    std::string poolId;
    std::vector<NPCData> npcDatas;
    FIELDS(poolId, npcDatas)
};

// How a character is placed that is taken out.
struct NPCInitParameter {
    engine::Ref<engine::SceneObject> parent;
    engine::Vector3 position;
    engine::Quaternion rotation;
    NPCState npcState = NPCState::None;
    PassengerState passengerState = PassengerState::None;
    engine::Ref<vehicle::IBus> bus;
};

class NPCProbabilityPool {
public:
    explicit NPCProbabilityPool(const NPCPoolData& data);

    // None when there is nobody, or when the one drawn isn't of this kind.
    engine::Ref<NPCBase> TryGetNPC(const engine::ComponentType& kind);

private:
    struct Entry {
        float probability;
        std::shared_ptr<CharacterPool> pool;
    };

    std::vector<Entry> _pools;
};

class NPCObjectPool : public engine::Component {
    COMPONENT(NPCObjectPool, Component)

public:
    static constexpr const char* RESOURCE_PATH = "NPCObjectPool";

    std::vector<engine::Ref<NPCPoolData>> _poolDatas; // known from the start
    FIELDS(_poolDatas)

    // Made from its template at first use. None when that is missing.
    static engine::Ref<NPCObjectPool> GetInstance();

    void RegisterToPool(const NPCPoolData& data);
    bool HasPool(const engine::Ref<NPCPoolData>& data) const { return data && _pool.contains(data->poolId); }
    int GetRegisteredPoolCount() const { return static_cast<int>(_pool.size()); }

    template <class T>
    engine::Ref<T> TryGetNPC(const engine::Ref<NPCPoolData>& data) {
        return Take(data, T::GetStaticType()).template As<T>();
    }

    template <class T>
    engine::Ref<T> TryGetNPC(const engine::Ref<NPCPoolData>& data, const NPCInitParameter& parameter) {
        const engine::Ref<T> npc = TryGetNPC<T>(data);
        if (npc) {
            Place(*npc, parameter);
        }
        return npc;
    }

private:
    void WhenCreated();
    void WhenDestroyed();
    engine::Ref<NPCBase> Take(const engine::Ref<NPCPoolData>& data, const engine::ComponentType& kind);
    static void Place(NPCBase& npc, const NPCInitParameter& parameter);

    static inline engine::Ref<NPCObjectPool> _instance;
    std::map<std::string, NPCProbabilityPool> _pool;
};

} // namespace people
