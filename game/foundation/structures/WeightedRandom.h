#pragma once
// WeightedRandom: draws from a list by chances in proportion to weights. What weighs less than nothing weighs nothing.

#include "engine/core/Fields.h"
#include "engine/core/Random.h"

#include <algorithm>
#include <vector>

namespace foundation {

template <class T>
struct WeightedItem {
    T item{};
    float weight = 0.0f;

    RECORD(WeightedItem, item, weight)
};

class WeightedRandom {
public:
    // The first one when nothing weighs something. Throws std::out_of_range when the list is empty.
    template <class T>
    static T GetWeightedRandom(const std::vector<WeightedItem<T>>& items) {
        WeightedItem<T> picked = items.at(0);
        TryPick(items, [](const WeightedItem<T>& item) { return item.weight; }, picked);
        return picked.item;
    }

    // False when there is nothing that weighs something. `weightOf` gives the weight of an item.
    template <class T, class WeightOf>
    static bool TryPick(const std::vector<T>& items, WeightOf&& weightOf, T& picked) {
        float total = 0.0f;
        for (const T& item : items) {
            total += std::max(0.0f, static_cast<float>(weightOf(item)));
        }
        if (!(total > 0.0f)) {
            return false;
        }
        const float drawn = engine::Random::Shared().Range(0.0f, total);
        float passed = 0.0f;
        for (const T& item : items) {
            const auto weight = static_cast<float>(weightOf(item));
            if (weight <= 0.0f) {
                continue;
            }
            picked = item;
            passed += weight;
            if (passed >= drawn) {
                break;
            }
        }
        return true;
    }
};

} // namespace foundation
