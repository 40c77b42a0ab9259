#pragma once
// People on footpaths as they were before they had wishes and needs: UtilityPedestrian has replaced them.
// "people.older" lets them walk around the camera.

#include "game/people/figures/Figures.h"
#include "game/people/street/PedAnimatorBase.h"
#include "game/traffic/movers/MoverBase.h"
#include "game/traffic/spawning/IAgent.h"

namespace older {

// Strolls from one random path to the next, with a rest after each. The traffic spawn system lets him come and go.
class Pedestrian : public traffic::MoverBase, public traffic::IAgent {
    COMPONENT(Pedestrian, MoverBase)

public:
    int _pedType = 1; // kind of agent
    bool _enableAvoidance = false;
    people::Figure _figure = people::Figure::Clerk;
    engine::Ref<people::PedAnimatorBase> _animator;
    FIELDS(_pedType, _enableAvoidance, _figure, _animator)

    int GetAgentType() const override { return _pedType; }
    void OnSpawned(const traffic::RuntimeWaypoint& spawnWaypoint, engine::Ref<engine::SceneObject> player) override;
    void OnDespawned() override { ClearPath(); }
    bool AvoidanceEnabled() const override { return _enableAvoidance; }

protected:
    void OnPathComplete() override;
    void PreUpdate(float deltaTime) override;
    void PostUpdate(float deltaTime) override;

private:
    void Stroll(int fromWaypoint);

    float _idleTime = 0.0f; // seconds
};

// Runs along the path that he is given, and says in the log when he sets out and arrives.
class PedestrianMover : public traffic::MoverBase, public traffic::IAgent {
    COMPONENT(PedestrianMover, MoverBase)

public:
    int _pedType = 0;                               // kind of agent
    engine::Ref<people::PedAnimatorBase> _animator; // none takes the one on him, or on what he consists of
    FIELDS(_pedType, _animator)

    int GetAgentType() const override { return _pedType; }
    void OnSpawned(const traffic::RuntimeWaypoint& /*waypoint*/, engine::Ref<engine::SceneObject> /*player*/) override {
    }
    void OnDespawned() override { GetObject().SetActive(false); }

protected:
    void OnPathComplete() override;
    void PreUpdate(float deltaTime) override;

private:
    void WhenCreated();

    bool _isUnderWay = false;
};

void AddPlainPedestrians();

} // namespace older
