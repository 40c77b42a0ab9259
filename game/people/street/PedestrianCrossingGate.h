#pragma once
// PedestrianCrossingGate: lets a pedestrian wait at the kerb while vehicles drive. A pedestrian who has begun to cross
// goes on, whatever the signal says then.

#include "engine/scene/Component.h"
#include "game/foundation/updates/IManagedUpdatable.h"

#include <vector>

namespace people {

class UtilityPedestrian;

class PedestrianCrossingGate : public engine::Component, public foundation::IManagedUpdatable {
    COMPONENT(PedestrianCrossingGate, Component)

public:
    static constexpr bool isOnePerObject = true;

    float _kerbDistance = 2.0f; // metres to the kerb at which he stops; more than that at which he has reached it
    FIELDS(_kerbDistance)

    bool IsWaiting() const { return _waiting; }

private:
    // The crossing that he is on.
    struct Commit {
        int ControlId = 0; // 0 is none
        int Index = 0;     // of its first waypoint in the path
        int PathHead = 0;  // the path's first waypoint
    };

    void WhenCreated();
    void WhenEnabled();
    void WhenDisabled();
    int GetUpdateOrder() const override { return 20; }
    void ManagedUpdate(float deltaTime) override;

    void Release();
    bool MustWait(const std::vector<int>& path, int index);
    bool IsAtKerb(int waypoint) const;
    bool IsStillAtKerb(const std::vector<int>& path, int index) const;
    bool HasLeftCrossing(const std::vector<int>& path, int index) const;

    engine::Ref<UtilityPedestrian> _ped;
    Commit _commit;
    bool _waiting = false;
};

} // namespace people
