/*
 * Turns a share of time into a share of the way. Evaluate settles both ends and Linear itself; for
 * the rest it finds the slow-start form of the kind and has EaseIn work it out. The other two
 * forms come from mirroring, so the order of the enum's members matters here.
 */
#include "engine/animation/Ease.h"

#include "engine/maths/Maths.h"

#include <cmath>

namespace engine {

namespace {

// Four parabolas that meet at height 1: at t = 1/d the first gives 7.5625 / 2.75² = 1, and the
// second dips from there to 0.75 and comes back to 1.
float BounceOut(float t) {
    constexpr float n = 7.5625f;
    constexpr float d = 2.75f;
    if (t < 1.0f / d) {
        return n * t * t;
    }
    if (t < 2.0f / d) {
        t -= 1.5f / d;
        return n * t * t + 0.75f;
    }
    if (t < 2.5f / d) {
        t -= 2.25f / d;
        return n * t * t + 0.9375f;
    }
    t -= 2.625f / d;
    return n * t * t + 0.984375f;
}

// The slow beginning of each kind; the other two forms are its mirror images.
float EaseIn(Ease inForm, float t) {
    constexpr float overshoot = 1.70158f;
    switch (inForm) {
    case Ease::InSine:
        return 1.0f - std::cos(t * pi / 2.0f);
    case Ease::InQuad:
        return t * t;
    case Ease::InCubic:
        return t * t * t;
    case Ease::InQuart:
        return t * t * t * t;
    case Ease::InQuint:
        return t * t * t * t * t;
    case Ease::InExpo:
        return t <= 0.0f ? 0.0f : std::exp2(10.0f * t - 10.0f);
    case Ease::InCirc:
        return 1.0f - std::sqrt(1.0f - t * t);
    case Ease::InBack:
        // Dips below 0 first: t = 0.5 gives 0.25 * (1.35 - 1.70), about -0.09.
        return t * t * ((overshoot + 1.0f) * t - overshoot);
    case Ease::InElastic:
        return -std::exp2(10.0f * t - 10.0f) * std::sin((t * 10.0f - 10.75f) * (2.0f * pi / 3.0f));
    case Ease::InBounce:
        return 1.0f - BounceOut(1.0f - t);
    default:
        return t;
    }
}

} // namespace

float Evaluate(Ease ease, float share) {
    if (share <= 0.0f || share >= 1.0f) {
        return share <= 0.0f ? 0.0f : 1.0f;
    }
    if (ease == Ease::Linear) {
        return share;
    }
    // After Linear the members come in threes: in, out, in and out.
    const int index = static_cast<int>(ease) - 1;
    // OutCubic is member 8, so index is 7: 7 / 3 * 3 + 1 = 7 is InCubic, and 7 % 3 = 1 picks the
    // out form.
    const auto inForm = static_cast<Ease>(index / 3 * 3 + 1);
    switch (index % 3) {
    case 0:
        return EaseIn(inForm, share);
    case 1:
        return 1.0f - EaseIn(inForm, 1.0f - share);
    default:
        return share < 0.5f ? EaseIn(inForm, share * 2.0f) / 2.0f : 1.0f - EaseIn(inForm, 2.0f - share * 2.0f) / 2.0f;
    }
}

} // namespace engine
