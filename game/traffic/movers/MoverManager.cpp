#include "game/traffic/movers/MoverManager.h"

#include "engine/maths/Flat.h"
#include "engine/navigation/OnFoot.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "game/foundation/Layers.h"
#include "game/foundation/PersistentService.h"
#include "game/foundation/updates/ManagedUpdateHub.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"

#include <algorithm>

namespace traffic {

using engine::Ref;
using engine::Vector3;

COMPONENT_CODE(MoverManager)

static Ref<MoverManager> current;

static bool FindGround(Vector3 place, engine::Hit& ground) {
    constexpr float above = 1.0f, reach = 4.0f; // metres
    return engine::Physics::Raycast({place + Vector3{0, above, 0}, {0, -1, 0}}, reach, ground,
                                    {.layers = foundation::groundLayers});
}

static bool IsCarriageway(const engine::Hit& ground) {
    return ground.collider->GetObject().GetTag() == foundation::carriagewayTag;
}

void MoverManager::Register(IMover& mover) {
    if (!current) {
        foundation::MakePersistentService<MoverManager>("MoverManager");
    }
    if (std::ranges::find(current->_movers, &mover) == current->_movers.end()) {
        mover._ground.reset(); // he comes from elsewhere
        current->_movers.emplace_back(&mover);
        engine::OnFoot::Add(mover.GetTransform(), *current);
    }
}

void MoverManager::Unregister(IMover& mover) {
    engine::OnFoot::Remove(mover.GetTransform());
    if (current) {
        std::erase(current->_movers, Ref<IMover>(&mover));
    }
}

bool MoverManager::Knows(int moverId) {
    return current && std::ranges::any_of(current->_movers, [moverId](const Ref<IMover>& mover) {
               return mover && mover->GetMoverId() == moverId;
           });
}

std::span<const Ref<IMover>> MoverManager::GetMovers() {
    return current ? std::span<const Ref<IMover>>(current->_movers) : std::span<const Ref<IMover>>();
}

float MoverManager::GetLookAhead() { return current ? current->_avoidance.lookAhead : 0.0f; }

void MoverManager::WhenCreated() {
    using foundation::Layer;
    current = this;
    // Whoever walks into a standing vehicle would wait for it, and its driver for him. Only the player's bus shoves.
    for (const Layer walker : {Layer::Pedestrian, Layer::Passenger}) {
        for (const Layer other :
             {Layer::AIVehicle, Layer::Environment, Layer::BoundryColliders, Layer::Obstacle, Layer::Road,
              Layer::Terrain, Layer::IgnoreRaycast, Layer::Pedestrian, Layer::Passenger}) {
            engine::Physics::SetLayersCollide(static_cast<int>(walker), static_cast<int>(other), false);
        }
    }
}

void MoverManager::WhenEnabled() { foundation::ManagedUpdateHub::Register(this); }

void MoverManager::WhenDisabled() { foundation::ManagedUpdateHub::Unregister(this); }

void MoverManager::WhenDestroyed() {
    if (current == this) {
        current = nullptr;
    }
}

void MoverManager::ManagedUpdate(float deltaTime) {
    const Ref<RuntimePathMergeSystem> graph = RuntimePathMergeSystem::TryGetInstance();
    if (_movers.empty() || !graph) {
        return;
    }
    const IPathQueryService& roads = *graph->GetPathQuery();
    const std::vector<Ref<IMover>> movers = _movers; // some may come or go meanwhile
    for (const Ref<IMover>& mover : movers) {
        if (!mover) {
            continue;
        }
        mover->PreUpdate(deltaTime);
        if (mover->Follow(roads, deltaTime)) {
            mover->OnPathComplete();
        }
    }
    AvoidEachOther(deltaTime);
    for (const Ref<IMover>& mover : _movers) {
        mover->Move(deltaTime);
    }
    StandOnGround();
    for (const Ref<IMover>& mover : movers) {
        if (mover) {
            mover->PostUpdate(deltaTime);
        }
    }
}

void MoverManager::AvoidEachOther(float deltaTime) {
    _agents.clear();
    _avoiders.clear();
    for (const Ref<IMover>& mover : _movers) {
        mover->_avoidanceVelocity = {};
        mover->_avoidanceBlockerId = 0;
        if (mover->AvoidanceEnabled()) {
            const Vector3 place = mover->GetCurrentPosition(), velocity = mover->_velocity;
            _avoiders.push_back(mover.Get());
            _agents.push_back({.id = mover->GetMoverId(),
                               .companionId = mover->GetCompanionId(),
                               .position = FromAbove(place),
                               .height = place.y,
                               .velocity = FromAbove(velocity),
                               .radius = mover->GetRadius(),
                               .maxSpeed = std::max(mover->GetMaxSpeed(), velocity.Length()), // he may hurry
                               .isImmovable = mover->AvoidanceImmovable()});
        }
    }
    for (const engine::OnFoot::Person& other : engine::OnFoot::GetAll()) {
        constexpr int passenger = -1; // keeps clear of movers himself, and yields to none
        if (other.mover != this) {
            _agents.push_back({.id = passenger,
                               .position = FromAbove(other.place),
                               .height = other.place.y,
                               .velocity = FromAbove(other.velocity),
                               .radius = 0.25f,
                               .isImmovable = true});
        }
    }
    _avoidance.Update(_agents, _avoiders.size(), deltaTime);
    for (std::size_t i = 0; i < _avoiders.size(); ++i) {
        IMover& mover = *_avoiders[i];
        const engine::Vector2 velocity = _agents[i].velocity;
        mover._avoidanceVelocity = Vector3{velocity.x - mover._velocity.x, 0, velocity.y - mover._velocity.z};
        mover._avoidanceBlockerId = _agents[i].blockerId;
    }
}

Vector3 MoverManager::GetGround(Vector3 place) {
    engine::Hit ground;
    return FindGround(place, ground) ? ground.point : place;
}

bool MoverManager::HasRoom(Vector3 place) {
    return engine::Physics::IsBoxFree(place + Vector3{0, 1.0f, 0}, {0.15f, 0.6f, 0.15f}, {},
                                      {.layers = foundation::wallLayers});
}

bool MoverManager::IsCarriageway(Vector3 place) {
    engine::Hit ground;
    return FindGround(place, ground) && traffic::IsCarriageway(ground);
}

void MoverManager::StandOnGround() {
    constexpr float near = 20.0f; // metres
    const Ref<engine::Camera> camera = engine::Camera::GetMain();
    const Vector3 eyes = camera ? camera->GetObject().GetPosition() : Vector3{0, engine::infinity, 0};
    const auto isNear = [&](const IMover& mover) {
        return (mover.GetCurrentPosition() - eyes).SquareLength() < near * near;
    };
    for (const Ref<IMover>& mover : _movers) {
        if (isNear(*mover)) {
            FeelGround(*mover, true);
        }
    }
    const std::size_t count = std::min(_movers.size(), static_cast<std::size_t>(_groundChecksPerFrame));
    for (std::size_t i = 0; i < count; ++i) {
        _groundCursor = (_groundCursor + 1) % _movers.size();
        if (IMover& mover = *_movers[_groundCursor]; !isNear(mover)) {
            FeelGround(mover, false);
        }
    }
}

// One step ahead: drivers see him before he is on the road, and he them. Onto a kerb he rises with his first foot, and
// down from it he goes with his last.
void MoverManager::FeelGround(IMover& mover, bool isNear) {
    constexpr float step = 0.3f, goes = 0.2f; // metres and m/s
    const Vector3 place = mover.GetCurrentPosition(), movement = Flat(mover.GetMovement());
    const Vector3 ahead = movement.Length() > goes ? movement.Normalized() * step : Vector3{};
    engine::Hit ground;
    if (!FindGround(place + ahead, ground)) {
        return;
    }
    mover._standsOnCarriageway = traffic::IsCarriageway(ground);
    mover._ground = ground.point.y;
    if (isNear && ahead != Vector3{} && FindGround(place, ground)) {
        mover._standsOnCarriageway |= traffic::IsCarriageway(ground);
        mover._ground = std::max(*mover._ground, ground.point.y);
    }
}

} // namespace traffic
