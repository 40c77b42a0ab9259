#pragma once
// ExtensionMethods: rings, and picking from lists with the generator that the game shares.

#include "engine/core/Random.h"

#include <span>
#include <vector>

namespace foundation {

class ExtensionMethods {
public:
    // The next place on a ring of `max` places, also from places below 0.
    static int NextIndex(int index, int max) { return max <= 0 ? 0 : ((index + 1) % max + max) % max; }

    // Throws std::out_of_range when the list is empty.
    template <class List>
    static auto& GetRandomElement(List& list) {
        return list.at(static_cast<std::size_t>(engine::Random::Shared().Range(0, static_cast<int>(list.size()))));
    }

    template <class T>
    static std::vector<T> Shuffled(std::vector<T> list) {
        engine::Random::Shared().Shuffle(list);
        return list;
    }

    // The place of one that is drawn by chances in proportion to the weights; new code uses WeightedRandom. Throws
    // std::invalid_argument when there are none.
    static std::size_t GetRandomElementWithProbability(std::span<const float> weights);
};

} // namespace foundation
