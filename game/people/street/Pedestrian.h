#pragma once
// Pedestrian: strolls along the footpaths, waits at red lights, stands for a while, and walks on. The traffic spawn
// system lets him come and go.

#include "game/people/figures/Figures.h"
#include "game/people/street/CrossingGate.h"
#include "game/traffic/movers/MoverBase.h"
#include "game/traffic/spawning/IAgent.h"

namespace people {

class Pedestrian : public traffic::MoverBase, public traffic::IAgent {
    COMPONENT(Pedestrian, MoverBase)

public:
    int _pedType = 1;
    Figure _figure = Figure::Clerk;
    FIELDS(_pedType, _figure)

    int GetAgentType() const override { return _pedType; }
    void OnSpawned(const traffic::RuntimeWaypoint& spawnWaypoint, engine::Ref<engine::SceneObject> player) override;
    void OnDespawned() override;

protected:
    void OnPathComplete() override;
    void PreUpdate(float deltaTime) override;
    void PostUpdate(float deltaTime) override;

private:
    void Stroll(int from);
    bool IsOnRoad() const;
    void BeginPastime();
    void EndPastime();

    engine::Ref<GPUAnimator> _animator;
    CrossingGate _gate;
    float _idleTime = 0.0f; // seconds for which he still stands
    int _pastime = 0;       // the animator's switch that is on; 0 is none
};

// The template "Traffic/Pedestrian Spawner": a traffic spawn system that puts all kinds of people on the footpaths.
void RegisterPedestrians();

} // namespace people
