#include "game/people/figures/Gait.h"

#include "engine/maths/Maths.h"

#include <algorithm>
#include <cmath>

namespace people {

using engine::pi;
using engine::Quaternion;
using engine::SmoothStep;
using engine::Vector3;

namespace {

struct FootPlace {
    Vector3 ankle;
    float pitch;
};

// Of the left foot, while it stands: rolls over the heel, lies flat, and rolls over the ball.
FootPlace PlaceStandingFoot(const Gait& gait, float stride, float phase, float scale) {
    const Vector3 heel{0, -0.085f * scale, -0.055f * scale};
    const Vector3 ball{0, -0.085f * scale, 0.105f * scale};
    const float share = phase / gait.stance;
    const Vector3 flat{0, 0.085f * scale, stride * (gait.stance * 0.5f - phase)};
    float pitch = 0;
    Vector3 pivot = heel;
    if (share < 0.16f) {
        pitch = -gait.heel * (1 - share / 0.16f);
    } else if (share > 0.55f) {
        const float t = (share - 0.55f) / 0.45f;
        pitch = gait.toe * t * t * (1.6f - 0.6f * t);
        pivot = ball;
    }
    return {flat + pivot - Quaternion::Euler(pitch, 0, 0) * pivot, pitch};
}

FootPlace PlaceFoot(const Gait& gait, float stride, float phase, float scale) {
    if (phase < gait.stance) {
        return PlaceStandingFoot(gait, stride, phase, scale);
    }
    const float s = (phase - gait.stance) / (1 - gait.stance);
    const FootPlace from = PlaceStandingFoot(gait, stride, gait.stance, scale);
    const FootPlace to = PlaceStandingFoot(gait, stride, 0, scale);
    const float tangent = -stride * (1 - gait.stance); // it leaves and lands at the speed of the ground
    const float s2 = s * s, s3 = s2 * s;
    FootPlace foot;
    foot.ankle.z = from.ankle.z * (2 * s3 - 3 * s2 + 1) + tangent * 0.8f * (s3 - 2 * s2 + s) +
                   to.ankle.z * (3 * s2 - 2 * s3) + tangent * 0.5f * (s3 - s2);
    foot.ankle.y =
        from.ankle.y + (to.ankle.y - from.ankle.y) * s + gait.lift * scale * std::sin(pi * std::pow(s, 0.8f));
    foot.pitch = SmoothStep(from.pitch, to.pitch, s * 1.15f) + (gait.isRun ? 25.0f : 8.0f) * std::sin(pi * s) * (1 - s);
    return foot;
}

// As high as the legs that stand let the hips be.
float GetReach(const Poser& poser, const Gait& gait, float stride, float phase, float scale) {
    const float leg = poser.GetRest(Bone::ThighL).y - poser.GetRest(Bone::FootL).y;
    const float reach = leg * 0.994f;
    float height = engine::infinity;
    for (float shift : {0.0f, 0.5f}) {
        const float own = engine::Repeat(phase + shift, 1.0f);
        if (own <= gait.stance) {
            const FootPlace foot = PlaceStandingFoot(gait, stride, own, scale);
            const float rest = std::max(reach * reach - foot.ankle.z * foot.ankle.z, 0.01f);
            height = std::min(height, foot.ankle.y + std::sqrt(rest));
        }
    }
    return height;
}

// Runners keep their hips low; walkers rise over the leg that stands, smoothly, and sink when the next foot lands.
float GetHipHeight(const Poser& poser, const Gait& gait, float stride, float phase, float scale) {
    float least = engine::infinity;
    for (int i = 0; i < 32; ++i) {
        const float standing = gait.stance * static_cast<float>(i) / 31;
        least = std::min(least, GetReach(poser, gait, stride, standing, scale));
    }
    if (gait.isRun) {
        return least;
    }
    constexpr int half = 6;
    float sum = 0, weights = 0;
    for (int i = -half; i <= half; ++i) {
        const float weight = 1 + std::cos(pi * static_cast<float>(i) / (half + 1));
        sum += weight * GetReach(poser, gait, stride, phase + 0.02f * static_cast<float>(i), scale);
        weights += weight;
    }
    return std::lerp(least, sum / weights, gait.rise);
}

} // namespace

void PoseGait(Poser& poser, const Gait& gait, float phase, bool isCarrying) {
    const Body& body = poser.GetBody();
    const float scale = body.legs;
    const float stride = gait.GetStride(body);
    const float wave = std::cos(2 * pi * phase);
    const float bob = gait.isRun ? gait.bob * scale * std::cos(4 * pi * (phase - gait.stance * 0.5f - 0.25f)) : 0.0f;
    const float down =
        GetHipHeight(poser, gait, stride, phase, scale) - poser.GetRest(Bone::ThighL).y - gait.crouch * scale;
    const float sway = 0.016f * std::sin(2 * pi * (phase - 0.04f));
    poser.SetTrunk({-sway, down + bob, 0},
                   Quaternion::Euler(gait.lean * 0.5f, 6 * wave, 2.5f * std::sin(2 * pi * phase)),
                   Quaternion::Euler(gait.lean, -6 * wave, -1.0f * std::sin(2 * pi * phase)),
                   Quaternion::Euler(gait.lean * 0.3f + 1.0f * std::cos(4 * pi * phase), -1.5f * wave, 0));
    for (int side = 0; side < 2; ++side) {
        FootPlace foot = PlaceFoot(gait, stride, std::fmod(phase + (side ? 0.5f : 0.0f), 1.0f), scale);
        const float x = side ? 1.0f : -1.0f;
        foot.ankle.x = x * std::fabs(poser.GetRest(Bone::FootL).x) * 0.72f * body.feetApart;
        poser.PutFoot(side, foot.ankle, foot.pitch, 5);
        if (isCarrying && side == 1) {
            poser.SwingArm(side, 2, 7, 8);
            continue;
        }
        const float swing = x * wave * gait.swing;
        poser.SwingArm(side, swing + (gait.isRun ? 4.0f : 3.0f), gait.isRun ? 14.0f : 7.0f,
                       gait.elbow + (gait.isRun ? 0.0f : std::max(swing, 0.0f) * 0.8f),
                       {gait.isRun ? -0.12f : -0.25f, 0, 1});
    }
}

} // namespace people
