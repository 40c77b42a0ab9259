#pragma once
// ManagedUpdateHub: updates the components that register with it, in a defined order, from one engine callback a pass.
//
//   void GPSController::WhenEnabled() { ManagedUpdateHub::Register(this); }
//   void GPSController::WhenDisabled() { ManagedUpdateHub::Unregister(this); }
//
// Joining and leaving take effect at the start of the next frame pass: until then an item that left is still called,
// and one that joined is not. What an item throws is logged, and the pass goes on. Items of the same order run in the
// order in which they registered.

#include "engine/scene/Component.h"
#include "game/foundation/updates/IManagedUpdatable.h"

#include <typeinfo>
#include <vector>

namespace engine {
class ProfilerMarker;
}

namespace foundation {

class ManagedUpdateHub : public engine::Component {
    COMPONENT(ManagedUpdateHub, Component)

public:
    // After the ride controller, before all components of the default order.
    static constexpr int executionOrder = -500;

    // Made on first use. None while the application quits and there is no hub.
    static engine::Ref<ManagedUpdateHub> GetInstance();

    static void Register(engine::Ref<IManagedUpdatable> item);
    static void Unregister(engine::Ref<IManagedUpdatable> item);

    // What the profiler shows for items of this type: "Managed.GPSController".
    static engine::ProfilerMarker& TypeMarker(const std::type_info& type);

private:
    struct Pass {
        std::vector<engine::Ref<IManagedUpdatable>> items;
        bool isSorted = true;
    };

    struct PendingOp {
        engine::Ref<IManagedUpdatable> Item;
        bool Add;
    };

    void EachFrame();
    void EachLateFrame();
    void EachPhysicsStep();

    void Sync();
    void Add(const engine::Ref<IManagedUpdatable>& item);
    void Remove(const engine::Ref<IManagedUpdatable>& item);
    Pass& Bucket(UpdateMode mode);
    static void Sort(Pass& pass);
    static void Tick(const Pass& pass, float deltaTime);

    Pass _update;
    Pass _late;
    Pass _fixed;
    std::vector<PendingOp> _pendingOps;

    static inline engine::Ref<ManagedUpdateHub> _instance;
};

} // namespace foundation
