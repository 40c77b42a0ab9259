#pragma once
// TakeWhere: for lists whose items may use the list itself when they are destroyed.

#include <utility>
#include <vector>

namespace engine {

// Moves the items that fit out of the list. Destroyed with the result, they find the list whole.
template <class T, class Condition>
std::vector<T> TakeWhere(std::vector<T>& list, Condition condition) {
    std::vector<T> taken;
    auto kept = list.begin();
    for (T& item : list) {
        if (condition(std::as_const(item))) {
            taken.push_back(std::move(item));
            continue;
        }
        if (&*kept != &item) {
            *kept = std::move(item);
        }
        ++kept;
    }
    list.erase(kept, list.end());
    return taken;
}

} // namespace engine
