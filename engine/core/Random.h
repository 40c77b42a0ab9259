#pragma once
// Random: a generator that gives the same numbers for the same seed, everywhere. The game shares one. Random points are
// in engine/maths/RandomPoints.h.

#include <cstdint>
#include <utility>
#include <vector>

namespace engine {

class Random {
public:
    explicit Random(std::uint64_t seed = 1) { Seed(seed); }

    // The one that the game shares. `--seed` and tests set its seed.
    static Random& Shared();

    void Seed(std::uint64_t seed);

    // The whole state, to be put back later.
    struct State {
        std::uint64_t words[2];
    };

    State GetState() const { return _state; }
    void SetState(State state) { _state = state; }
    std::uint32_t NextBits();
    // 0..1, both included.
    float Value();
    // From `low` up to but not including `high`; the limits may be in the wrong order; equal limits give `low`.
    int Range(int low, int high);
    // Both ends included.
    float Range(float low, float high);
    // True in `chance` of all cases; draws nothing for 0 or less and for 1 or more.
    bool Chance(float chance);

    template <class T>
    void Shuffle(std::vector<T>& list) {
        for (std::size_t i = list.size(); i > 1; --i) {
            std::swap(list[i - 1], list[static_cast<std::size_t>(Range(0, static_cast<int>(i)))]);
        }
    }

private:
    State _state{};
};

} // namespace engine
