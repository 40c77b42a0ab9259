#include "game/gameflow/menu/Greetings.h"

#include "engine/core/Guarded.h"

#include <algorithm>
#include <set>
#include <string_view>
#include <vector>

namespace gameflow {

static std::vector<Greeting> greetings; // by their order
static std::set<std::string_view> opened;
static bool wasReminded = false;

void Greetings::Remove(std::string_view name) {
    std::erase_if(greetings, [name](const Greeting& each) { return each.name == name; });
}

void Greetings::RemoveAll() { greetings.clear(); }

void Greetings::Add(const Greeting& greeting) {
    Remove(greeting.name);
    greetings.insert(std::ranges::upper_bound(greetings, greeting.order, {}, &Greeting::order), greeting);
}

void Greetings::BeginVisit() {
    opened.clear();
    wasReminded = false;
}

bool Greetings::OpenNext() {
    for (const Greeting& greeting : greetings) {
        if (opened.contains(greeting.name) || (greeting.isReminder && wasReminded)) {
            continue;
        }
        bool isDue = false;
        engine::Guarded(greeting.name, [&] { isDue = greeting.isDue(); });
        if (!isDue) {
            continue;
        }
        opened.insert(greeting.name);
        wasReminded |= greeting.isReminder;
        engine::Guarded(greeting.name, greeting.open);
        return true;
    }
    return false;
}

} // namespace gameflow
