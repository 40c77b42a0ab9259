#pragma once
// SimCinematicAnchor: a place in the world from which a passing bus looks good, for the cinematic view. There is one
// beside the road at each landmark, with the bus between it and what one remembers.

#include "engine/physics/Layers.h"
#include "engine/scene/Component.h"
#include "game/cameras/SimCinematicShot.h"

#include <vector>

namespace cameras {

class SimCinematicAnchor : public engine::Component {
    COMPONENT(SimCinematicAnchor, Component)

public:
    static constexpr bool isOnePerObject = true;

    engine::Vector2 Range{15, 70};      // metres to the bus
    engine::Vector2 SpeedRange{4, 100}; // m/s of the bus
    float Arc = 180.0f;                 // degrees around its forward axis in which the bus must be; 0 is any
    bool RequireApproaching = true;
    bool RequireLineOfSight = true;
    float FieldOfView = 0.0f; // degrees; 0 takes the view's own
    float MinDuration = 4.0f; // seconds
    float MaxDuration = 7.0f;
    float Weight = 1.0f;
    float Cooldown = 45.0f; // seconds until it may come again

    FIELDS(Range, SpeedRange, Arc, RequireApproaching, RequireLineOfSight, FieldOfView, MinDuration, MaxDuration,
           Weight, Cooldown)

    static const std::vector<engine::Ref<SimCinematicAnchor>>& GetActive() { return active; }
    static void StandAtLandmarks(); // on all tiles that are built from now on

    SimCinematicShot GetShot() const;
    void MarkUsed();
    // `aimHeight`: metres above the subject's origin that must be seen.
    bool IsUsable(const engine::SceneObject& subject, float speed, engine::LayerMask occluders, float aimHeight) const;

private:
    void WhenEnabled() { active.emplace_back(this); }
    void WhenDisabled() { std::erase(active, this); }

    static inline std::vector<engine::Ref<SimCinematicAnchor>> active;
    double _availableAt = 0.0; // made at run time
};

} // namespace cameras
