#pragma once
// TickManager: calls the tick groups. One for the whole process, from before the first scene until the end.

#include "engine/scene/Component.h"
#include "game/foundation/time/TickGroup.h"

#include <string_view>
#include <vector>

namespace foundation {

class TickManager : public engine::Component {
    COMPONENT(TickManager, Component)

public:
    static constexpr bool isOnePerObject = true;

    // At start-up. Groups may be made before: they are announced when the manager starts.
    static void Init();

    static void Add(TickGroup& tickGroup);
    static void Remove(TickGroup& tickGroup);

    // By name, without the blanks around it; the first that matches, or none.
    static engine::Ref<TickGroup> Find(std::string_view name);
    static bool Contains(std::string_view name) { return static_cast<bool>(Find(name)); }
    static bool Contains(const TickGroup& tickGroup) { return IndexOf(tickGroup) >= 0; }
    static int IndexOf(const TickGroup& tickGroup); // -1 when absent

    static inline engine::Event<TickGroup&> OnTickGroupAdded;
    static inline engine::Event<TickGroup&> OnTickGroupRemoved;

private:
    struct Entry {
        engine::Ref<TickGroup> group;
        float time = 0.0f; // seconds since it was called
    };

    void WhenCreated();
    void WhenStarted();
    void EachFrame();
    void WhenDestroyed();

    // Whether the group's interval is over, and its time starts anew.
    static bool Advance(Entry& entry);

    static inline std::vector<Entry> GroupsAndTimers;                  // in the order in which they were added
    static inline std::vector<engine::Ref<TickGroup>> AddedTickGroups; // before there was a manager
    static inline engine::Ref<TickManager> _instance;
};

} // namespace foundation
