#pragma once
// What the update hub calls. Implemented by components and other engine objects, so that the hub knows when they are
// gone.

#include "engine/core/Enum.h"

namespace foundation {

// The pass in which an item runs: each frame, late in each frame, or at each physics step.
GAME_ENUM(UpdateMode, int, Update, LateUpdate, FixedUpdate)

class IManagedUpdatable {
public:
    // Asked when the item joins the hub.
    virtual UpdateMode GetUpdateMode() const { return UpdateMode::Update; }
    // Its place within the pass; lower runs earlier. Asked whenever the pass is sorted.
    virtual int GetUpdateOrder() const { return 0; }
    virtual void ManagedUpdate(float deltaTime) = 0;

protected:
    ~IManagedUpdatable() = default;
};

} // namespace foundation
