#pragma once
// SharedSeed: while it lives, the shared generator of random numbers gives those of its seed; then it goes on where it
// was. What is planned under it comes out the same whenever the same seed is given.

#include "engine/core/Random.h"

namespace engine {

class SharedSeed {
public:
    explicit SharedSeed(std::uint64_t seed) { Random::Shared().Seed(seed); }
    ~SharedSeed() { Random::Shared().SetState(_before); }
    SharedSeed(const SharedSeed&) = delete;
    SharedSeed& operator=(const SharedSeed&) = delete;

private:
    Random::State _before = Random::Shared().GetState();
};

} // namespace engine
