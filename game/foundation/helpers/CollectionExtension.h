#pragma once
// CollectionExtension: changes lists in place. It shuffles with a generator of its own, so that what is shuffled for
// the menu doesn't change the ride.

#include "engine/core/Random.h"

#include <algorithm>
#include <vector>

namespace foundation {

class CollectionExtension {
public:
    template <class T>
    static void Shuffle(std::vector<T>& list) {
        GetRandom().Shuffle(list);
    }

    // Takes away references to nothing, also those to what has been destroyed.
    template <class T>
    static void RemoveNull(std::vector<T>& list) {
        std::erase_if(list, [](const T& element) { return !element; });
        list.shrink_to_fit();
    }

    // What the other one has and this one lacks, at its end.
    template <class T>
    static void AddMissing(std::vector<T>& list, const std::vector<T>& other) {
        for (const T& element : other) {
            if (std::ranges::find(list, element) == list.end()) {
                list.push_back(element);
            }
        }
    }

    // Seeded differently in each run, unless a test seeds it.
    static engine::Random& GetRandom();
};

} // namespace foundation
