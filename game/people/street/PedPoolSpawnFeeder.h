#pragma once
// PedPoolSpawnFeeder: tells the spawn system on the same object which people walk in the street, and gives some of them
// company: a child, or a friend. Children never come alone.

#include "game/people/street/PedTypes.h"
#include "game/people/street/UtilityPedestrian.h"
#include "game/traffic/spawning/TrafficSpawnSystem.h"

namespace people {

class PedPoolAsset : public engine::DataAsset {
    DATA_ASSET(PedPoolAsset, DataAsset)

public:
    struct Entry {
        engine::Ref<engine::SceneObject> prefab;
        int agentType = 0;
        int percent = 100; // how common, beside the others
        bool ignore = false;
        RECORD(Entry, prefab, agentType, percent, ignore)
    };

    std::vector<Entry> pedestrians;
    FIELDS(pedestrians)
};

class PedPoolSpawnFeeder : public engine::Component {
    COMPONENT(PedPoolSpawnFeeder, Component)

public:
    static constexpr int executionOrder = -50; // before the spawn system makes its pools
    using RequiredComponents = engine::ComponentList<traffic::TrafficSpawnSystem>;

    engine::Ref<PedPoolAsset> _pool;
    int _preWarmPerEntry = 1;
    float _childChance = 0.15f;  // that somebody who may lead a child does
    float _friendChance = 0.15f; // that a grown-up doesn't go alone
    FIELDS(_pool, _preWarmPerEntry, _childChance, _friendChance)

private:
    static constexpr float ChildReserveShare = 0.5f;
    static constexpr float CompanionRetrySeconds = 1.0f;

    struct Companion {
        engine::Ref<engine::SceneObject> prefab;
        PedGender gender = PedGender::Unspecified;
        float weight = 1.0f;
        bool isChild = false;
    };
    struct Pending {
        engine::Ref<UtilityPedestrian> leader;
        double deadline = 0.0; // on the game's clock
        bool wantsChild = false;
    };

    void WhenCreated();
    void WhenEnabled();
    void WhenDisabled();
    void EachFrame();

    void FeedPool();
    void UpdateReserve(float chance);
    void OnAgentSpawned(const traffic::ActiveAgent& agent);
    // Whether nothing is left to do for him.
    bool TryGiveCompany(const Pending& pending);
    const Companion* PickCompanion(const UtilityPedestrian& leader, bool isChild) const;

    engine::Ref<traffic::TrafficSpawnSystem> _spawnSystem;
    std::vector<Companion> _companions;
    std::vector<Pending> _pending;
    int _reservedForChildren = 0; // slots, and for friends
    bool _isGivingCompany = false;
};

} // namespace people
