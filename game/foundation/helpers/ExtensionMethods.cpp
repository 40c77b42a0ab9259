/*
 * Draws a place from a list of weights by adding them up until the sum reaches a random share of
 * the total.
 */
#include "game/foundation/helpers/ExtensionMethods.h"

#include "engine/maths/Maths.h"

#include <numeric>
#include <stdexcept>

namespace foundation {

std::size_t ExtensionMethods::GetRandomElementWithProbability(std::span<const float> weights) {
    if (weights.empty()) {
        throw std::invalid_argument("Enumerable count must be greater than zero");
    }
    const float target = engine::Random::Shared().Value() * std::accumulate(weights.begin(), weights.end(), 0.0f);
    float total = 0.0f;
    for (std::size_t i = 0; i < weights.size(); ++i) {
        // With weights 1 and 3, a target of 2 passes the sum 1 and stops at 4, which is place 1.
        total += weights[i];
        if (target < total || engine::Approximately(target, total)) {
            return i;
        }
    }
    return weights.size() - 1;
}

} // namespace foundation
