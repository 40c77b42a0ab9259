#pragma once
// TickGroupAsset: a tick group that several scenes share, set up in a file.

#include "engine/assets/DataAsset.h"
#include "game/foundation/time/TickGroup.h"

#include <memory>

namespace foundation {

class TickGroupAsset : public engine::DataAsset {
    DATA_ASSET(TickGroupAsset, DataAsset)

public:
    float interval = 0.1f; // seconds
    bool enabled = true;
    bool realTime = false;

    FIELDS(interval, enabled, realTime)

    TickGroup& GetTickGroup();

    template <class Owner, class Class>
    void Add(Owner* owner, void (Class::*method)()) {
        GetTickGroup().Add(owner, method);
    }

    template <class Owner, class Class>
    void Remove(Owner* owner, void (Class::*method)()) {
        GetTickGroup().Remove(owner, method);
    }

    // Change the asset and the group that ticks.
    void SetInterval(float seconds); // not below 0
    void SetEnabled(bool isEnabled);
    void SetRealTime(bool isRealTime);

private:
    void WhenLoaded() override { GetTickGroup(); }
    GroupParams GetGroupParams() const { return {GetName(), interval, enabled, realTime}; }

    std::unique_ptr<TickGroup> _tickGroup;
};

} // namespace foundation
