#include "game/people/street/PedSensorManager.h"

#include "engine/maths/Flat.h"
#include "engine/physics/Body.h"
#include "game/foundation/grid/GridData.h"
#include "game/people/street/PedPoiMarker.h"

#include <algorithm>
#include <chrono>
#include <cmath>

namespace people {

using engine::Ref;
using engine::Vector3;

COMPONENT_CODE(PedSensorManager)

void PedSensorManager::WhenCreated() { Instance = this; }

void PedSensorManager::WhenDestroyed() {
    if (Instance == this) {
        Instance = nullptr;
    }
}

void PedSensorManager::Register(Ref<IPedSensorTarget> target) {
    if (_places.try_emplace(target->GetMoverId(), _targets.size()).second) {
        _targets.push_back(target);
    }
}

void PedSensorManager::Unregister(int moverId) {
    const auto found = _places.find(moverId);
    if (found == _places.end()) {
        return;
    }
    const std::size_t place = found->second;
    _places.erase(found);
    if (place + 1 < _targets.size()) {
        _targets[place] = _targets.back();
        _places[_targets[place]->GetMoverId()] = place;
    }
    _targets.pop_back();
    if (_targets.size() < _next) {
        _next = 0;
    }
}

void PedSensorManager::EachFrame() {
    if (_targets.empty()) {
        return;
    }
    foundation::GridData::TickAutoUpdate();
    const auto begin = std::chrono::steady_clock::now();
    const std::size_t count = std::min(_targets.size(), static_cast<std::size_t>(std::max(_batchSize, 0)));
    for (std::size_t i = 0; i < count; ++i) {
        _next = _next < _targets.size() ? _next : 0;
        Sense(*_targets[_next++]);
    }
    _lastBatchMs = std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begin).count();
    WarnOfPlayer();
}

void PedSensorManager::Sense(IPedSensorTarget& target) const {
    const Vector3 place = target.GetSensorPosition();
    PedSensorResult result;
    if (_playerTransform) {
        const Vector3 player = _playerTransform->GetPosition();
        const float squared = (player - place).SquareLength();
        target.SetDistanceToPlayerSqr(squared);
        if (_cullDistance > 0 && squared > _cullDistance * _cullDistance) {
            target.OnSensorUpdate(result); // or he would come back a long way for what he saw last
            return;
        }
        if (squared <= _playerSenseRadius * _playerSenseRadius) {
            result.IsPlayerNearby = true;
            result.PlayerPosition = player;
        }
    }
    FindNearestPedestrian(target, result);
    PedPoiRegistry::QueryAll(place, _poiSenseRadius, result);
    target.OnSensorUpdate(result);
}

// The targets are few enough to ask each of them.
void PedSensorManager::FindNearestPedestrian(const IPedSensorTarget& target, PedSensorResult& result) const {
    const Vector3 place = target.GetSensorPosition();
    float best = _npcSenseRadius * _npcSenseRadius;
    for (const Ref<IPedSensorTarget>& other : _targets) {
        const float squared = (other->GetSensorPosition() - place).SquareLength();
        if (other.Get() != &target && squared < best) {
            best = squared;
            result.NearestNPCTransform = &other->GetSensorTransform();
        }
    }
    result.HasNearbyNPC = static_cast<bool>(result.NearestNPCTransform);
}

// --- The player's bus ---

float PedSensorManager::JudgeDanger(Vector3 person, Vector3 vehicle, Vector3 velocity) {
    constexpr float slow = 4.0f;                          // m/s: nobody minds a bus that rolls
    constexpr float halfLength = 6.0f, halfWidth = 1.25f; // metres
    constexpr float warning = 1.5f;                       // seconds before it is there
    constexpr float tooNear = 1.1f;                       // metres beside it
    const float speed = Flat(velocity).Length();
    if (speed < slow) {
        return 0.0f;
    }
    const Vector3 way = velocity / speed, offset = person - vehicle;
    const float ahead = offset.x * way.x + offset.z * way.z;
    const float beside = std::fabs(offset.x * way.z - offset.z * way.x) - halfWidth;
    if (ahead < -halfLength || ahead > halfLength + speed * warning || std::fabs(offset.y) > 3 || beside > tooNear) {
        return 0.0f;
    }
    return engine::Clamp01(1.0f - 0.5f * std::max(beside, 0.0f) / tooNear);
}

void PedSensorManager::WarnOfPlayer() const {
    const Ref<engine::Body> bus = _playerTransform ? _playerTransform->GetComponentInParents<engine::Body>() : nullptr;
    if (!bus) {
        return;
    }
    const Vector3 place = _playerTransform->GetPosition(), velocity = bus->GetVelocity();
    for (const Ref<IPedSensorTarget>& target : _targets) {
        const Vector3 person = target->GetSensorPosition();
        if (const float danger = JudgeDanger(person, place, velocity); danger > 0) {
            const Vector3 way = velocity.Normalized();
            target->OnThreat(danger, place + way * Dot(person - place, way)); // from there he shies away
        }
    }
}

} // namespace people
