/*
 * Holds the one generator behind the list shuffles, seeded at first use.
 */
#include "game/foundation/helpers/CollectionExtension.h"

#include <random>

namespace foundation {

engine::Random& CollectionExtension::GetRandom() {
    static engine::Random random(std::random_device{}());
    return random;
}

} // namespace foundation
