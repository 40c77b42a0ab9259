/*
 * Adds up the time of each group once a frame and invokes those whose interval is over. The list
 * of groups is static, so groups can sign up before there is a manager; they also wait in a second
 * list until it starts and announces them. The first component becomes the instance, and a second
 * one destroys itself.
 */
#include "game/foundation/time/TickManager.h"

#include "engine/core/Text.h"
#include "engine/core/Time.h"
#include "game/foundation/PersistentService.h"

#include <algorithm>

namespace foundation {

using namespace engine;

COMPONENT_CODE(TickManager)

void TickManager::Init() {
    if (!_instance) {
        MakePersistentService<TickManager>("TickManager");
    }
}

void TickManager::WhenCreated() {
    if (_instance) {
        Destroy();
    } else {
        _instance = this;
    }
}

void TickManager::WhenStarted() {
    for (const Ref<TickGroup>& group : std::exchange(AddedTickGroups, {})) {
        if (group) {
            OnTickGroupAdded.Raise(*group);
        }
    }
}

void TickManager::WhenDestroyed() {
    // A second manager that goes away must leave the groups alone, hence the test for the
    // instance.
    while (_instance.Get() == this && !GroupsAndTimers.empty()) {
        Remove(*GroupsAndTimers.front().group);
    }
}

void TickManager::Add(TickGroup& tickGroup) {
    if (Contains(tickGroup)) {
        return;
    }
    GroupsAndTimers.push_back({&tickGroup});
    if (_instance) {
        OnTickGroupAdded.Raise(tickGroup);
    } else {
        AddedTickGroups.emplace_back(&tickGroup);
    }
}

void TickManager::Remove(TickGroup& tickGroup) {
    if (const int index = IndexOf(tickGroup); index >= 0) {
        GroupsAndTimers.erase(GroupsAndTimers.begin() + index);
        OnTickGroupRemoved.Raise(tickGroup);
    }
}

Ref<TickGroup> TickManager::Find(std::string_view name) {
    for (const Entry& entry : GroupsAndTimers) {
        if (Trim(entry.group->Name) == Trim(name)) {
            return entry.group;
        }
    }
    return {};
}

int TickManager::IndexOf(const TickGroup& tickGroup) {
    const auto found =
        std::ranges::find(GroupsAndTimers, tickGroup.GetId(), [](const Entry& entry) { return entry.group.GetId(); });
    return found == GroupsAndTimers.end() ? -1 : static_cast<int>(found - GroupsAndTimers.begin());
}

void TickManager::EachFrame() {
    // By index, because a group added by a callback may move the whole vector.
    for (std::size_t i = 0; i < GroupsAndTimers.size(); ++i) { // callbacks may add and end groups
        if (GroupsAndTimers[i].group->GetCount() > 0 && Advance(GroupsAndTimers[i])) {
            GroupsAndTimers[i].group->Invoke();
        }
    }
}

bool TickManager::Advance(Entry& entry) {
    if (entry.group->Interval <= 0.0f) {
        return true;
    }
    // With an interval of 0.1 and frames of 0.04 s the time goes 0.04, 0.08, 0.12: the third frame
    // calls the group, and the next round begins at 0.
    entry.time += Time::GetUnscaledDelta() * (entry.group->RealTime ? 1.0f : Time::GetScale());
    if (entry.time < entry.group->Interval) {
        return false;
    }
    entry.time = 0.0f;
    return true;
}

} // namespace foundation
