#include "game/people/street/PedPoolSpawnFeeder.h"

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"

#include <algorithm>
#include <cmath>

namespace people {

using engine::Random;
using engine::Ref;
using engine::Time;

DATA_ASSET_CODE(PedPoolAsset)
COMPONENT_CODE(PedPoolSpawnFeeder)

void PedPoolSpawnFeeder::WhenCreated() {
    _spawnSystem = GetComponent<traffic::TrafficSpawnSystem>();
    if (!_pool || _pool->pedestrians.empty()) {
        engine::Log::Error("[PedPoolSpawnFeeder] No PedPoolAsset assigned (or it is empty).");
        return;
    }
    FeedPool();
}

void PedPoolSpawnFeeder::FeedPool() {
    std::vector<traffic::SpawnEntry> entries;
    for (const PedPoolAsset::Entry& entry : _pool->pedestrians) {
        const Ref<UtilityPedestrian> person = entry.prefab ? entry.prefab->GetComponent<UtilityPedestrian>() : nullptr;
        if (!entry.prefab || entry.ignore) {
            continue;
        }
        const auto weight = static_cast<float>(std::max(entry.percent, 1));
        const bool isChild = person && person->_age == PedAge::Child;
        if (person) {
            _companions.push_back({entry.prefab, person->_gender, weight, isChild});
        }
        entries.push_back({.prefab = entry.prefab,
                           .pedType = entry.agentType,
                           .weight = weight,
                           .preWarm = _preWarmPerEntry,
                           .scriptedOnly = isChild});
    }
    if (entries.empty()) {
        engine::Log::Error("[PedPoolSpawnFeeder] Pool has no usable entries (all null/ignored).");
        return;
    }
    _spawnSystem->_spawnEntries = std::move(entries);
}

void PedPoolSpawnFeeder::WhenEnabled() {
    traffic::TraffciSpawnEvent::OnSpawned.Add(this, &PedPoolSpawnFeeder::OnAgentSpawned);
}

void PedPoolSpawnFeeder::WhenDisabled() {
    traffic::TraffciSpawnEvent::OnSpawned.Remove(this, &PedPoolSpawnFeeder::OnAgentSpawned);
    _pending.clear();
    UpdateReserve(0);
}

// Half of those who could come are kept room for: some of them find no place.
void PedPoolSpawnFeeder::UpdateReserve(float chance) {
    const float share = chance * static_cast<float>(_spawnSystem->_maxAgents) * ChildReserveShare;
    const int slots = _companions.empty() ? 0 : static_cast<int>(std::ceil(share));
    _spawnSystem->_reservedAgentSlots += slots - _reservedForChildren;
    _reservedForChildren = slots;
}

void PedPoolSpawnFeeder::EachFrame() {
    UpdateReserve(_childChance + _friendChance);
    if (const Ref<PedSensorManager> sensors = PedSensorManager::GetInstance()) {
        sensors->SetPlayerTransform(_spawnSystem->GetPlayer());
    }
    const std::vector<Pending> pending = std::exchange(_pending, {});
    for (const Pending& each : pending) {
        const bool isOver = !each.leader || !each.leader->GetObject().IsActive() || each.leader->GetWard() ||
                            Time::GetNow() > each.deadline;
        if (!isOver && !TryGiveCompany(each)) {
            _pending.push_back(each);
        }
    }
}

void PedPoolSpawnFeeder::OnAgentSpawned(const traffic::ActiveAgent& agent) {
    const Ref<UtilityPedestrian> person = agent.obj ? agent.obj->GetComponent<UtilityPedestrian>() : nullptr;
    if (!person || _isGivingCompany || person->GetAge() == PedAge::Child) {
        return;
    }
    const float chance = Random::Shared().Value();
    const bool wantsChild = person->CanBeGuardian() && chance < _childChance;
    if (wantsChild || chance > 1 - _friendChance) {
        _pending.push_back({person, Time::GetNow() + CompanionRetrySeconds, wantsChild});
    }
}

const PedPoolSpawnFeeder::Companion* PedPoolSpawnFeeder::PickCompanion(const UtilityPedestrian& leader,
                                                                       bool isChild) const {
    // Friends are of the same gender.
    const auto getWeight = [&](const Companion& each) {
        const bool fits =
            each.isChild == isChild && (isChild ? UtilityPedestrian::GenderMayLead(leader.GetGender(), each.gender)
                                                : leader.GetGender() == each.gender);
        return fits ? each.weight : 0.0f;
    };
    float total = 0.0f;
    for (const Companion& each : _companions) {
        total += getWeight(each);
    }
    float drawn = Random::Shared().Range(0.0f, total);
    const Companion* chosen = nullptr;
    for (const Companion& each : _companions) {
        if (const float weight = getWeight(each); weight > 0 && (!chosen || drawn >= 0)) {
            chosen = &each;
            drawn -= weight;
        }
    }
    return chosen;
}

bool PedPoolSpawnFeeder::TryGiveCompany(const Pending& pending) {
    const Companion* companion = PickCompanion(*pending.leader, pending.wantsChild);
    if (!companion) {
        return true;
    }
    _isGivingCompany = true;
    const Ref<engine::SceneObject> object =
        _spawnSystem->TrySpawnAt(companion->prefab, pending.leader->GetSpawnWaypointId(), false, true);
    _isGivingCompany = false;
    if (!object) {
        return false;
    }
    const Ref<UtilityPedestrian> person = object->GetComponent<UtilityPedestrian>();
    person->AppearBeside(*pending.leader);
    if (pending.wantsChild) {
        pending.leader->TryTakeWard(person);
    } else {
        pending.leader->TryTakeCompanion(person);
    }
    return true;
}

} // namespace people
