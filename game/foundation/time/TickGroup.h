#pragma once
// TickGroup: functions that are called at an interval instead of every frame.
//
//   TickGroup _tick{{.name = "Prices", .interval = 0.5f}};       // ticks from now on, until it is destroyed
//   _tick.Add(this, &ShowRoom::UpdatePrices);
//
// A group is called at most once a frame; time beyond the interval is dropped. While it has no callbacks its time
// stands still.

#include "engine/core/Event.h"

#include <string>
#include <vector>

namespace foundation {

struct GroupParams {
    std::string name = "TickGroup";
    float interval = 0.1f; // seconds; 0 and below is every frame
    bool enabled = true;
    bool realTime = false; // goes on while the game is held

    // Intervals count as equal within 0.1 ms.
    bool operator==(const GroupParams& other) const;
    std::string ToString() const;
};

class TickGroup final : public engine::Object {
public:
    std::string Name;
    float Interval;
    bool Enabled;
    bool RealTime;

    explicit TickGroup(const GroupParams& parameters = {});
    ~TickGroup() override { Dispose(); }

    // A method of an object, once each.
    template <class Owner, class Class>
    void Add(Owner* owner, void (Class::*method)()) {
        engine::Event<> callback;
        callback.Add(owner, method);
        Add(std::move(callback));
    }

    template <class Owner, class Class>
    void Remove(Owner* owner, void (Class::*method)()) {
        engine::Event<> callback;
        callback.Add(owner, method);
        std::erase(_callbacks, callback);
    }

    void Clear() { _callbacks.clear(); }
    std::size_t GetCount() const { return _callbacks.size(); }

    // Calls them now, the last one first, unless the group is disabled.
    void Invoke();

    // Leaves the manager and forgets the callbacks.
    void Dispose();

private:
    void Add(engine::Event<> callback);

    std::vector<engine::Event<>> _callbacks; // one listener each
};

} // namespace foundation
