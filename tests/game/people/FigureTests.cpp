/*
 * Checks the figures of people by numbers, without drawing them: how their motions pose the bones,
 * what their meshes measure at three levels of detail, and how the motions are laid out as tables
 * for the graphics card. MakePose puts a motion at a given second into a Poser, while a plan goes
 * through BuildFigure and comes out as a list of meshes, whose vertices tell through GetStuff what
 * they belong to. The tests share no fixture and can run in any order. Several go through all
 * values of an enum, so a new motion, figure or hairstyle is checked as soon as it is added.
 */
#include "engine/maths/Maths.h"
#include "game/people/figures/DriverFigure.h"
#include "game/people/figures/FigureBuilder.h"
#include "game/people/figures/FigureTable.h"
#include "game/people/figures/Gait.h"
#include "game/people/figures/MotionBaker.h"
#include "game/people/figures/Motions.h"
#include "game/people/figures/Sculptor.h"
#include "game/ui/painting/Portraits.h"

#include <gtest/gtest.h>

#include <algorithm>

using namespace engine;
using namespace people;

namespace {

// Where the ball of the left foot is, when the body moves on at the speed of its gait.
float GetBallPlace(const people::Body& body, Motion motion, const Gait& gait, float phase) {
    const MotionInfo& info = GetInfo(motion);
    // Rounded, so that the frames divide the length evenly and the last one falls exactly on its
    // end.
    const float frames = std::round(info.length * static_cast<float>(info.framesPerSecond));
    const auto getBall = [&](float frame) { // as it is drawn: between two baked frames
        Poser pose(body);
        MakePose(pose, motion, info.length * frame / frames);
        // The ball is a fixed point below and before the foot bone, turned along with it. Its
        // depth grows with the legs of the body, its reach forward doesn't.
        return (pose.place[Bone::FootL] + pose.turn[Bone::FootL] * Vector3{0, -0.085f * body.legs, 0.08f}).z;
    };
    const float frame = std::floor(phase * frames);
    // With 24 frames, phase 0.3 is frame 7.2: a fifth of the way from frame 7 to frame 8. The pose
    // itself walks on the spot, so the share of the stride that the body has covered is added; for
    // a foot that stands, the two cancel out.
    return std::lerp(getBall(frame), getBall(frame + 1), phase * frames - frame) + gait.GetStride(body) * phase;
}

TEST(FigureTest, FeetThatStandDontSlideUnderAnyBody) {
    for (const auto& [motion, gait] : {std::pair{Motion::Walk, walking}, std::pair{Motion::Run, running}}) {
        for (BodyKind kind : EnumValues<BodyKind>()) {
            float least = infinity, most = -infinity;
            for (int i = 0; i <= 60; ++i) { // while it lies flat
                // Samples run from 0.18 to 0.53 of the stance. Before and after that the foot may
                // roll, and its ball needn't keep its place.
                const float phase = gait.stance * (0.18f + 0.35f * static_cast<float>(i) / 60);
                const float place = GetBallPlace(GetBody(kind), motion, gait, phase);
                least = std::min(least, place);
                most = std::max(most, place);
            }
            // The spread between the foremost and the hindmost place is the slide: under 3
            // millimetres for each body and gait.
            EXPECT_LT(most - least, 0.003f) << ToText(kind) << ", " << ToText(motion);
        }
    }
}

TEST(FigureTest, LoopsEndWhereTheyBegin) {
    for (Motion motion : EnumValues<Motion>()) {
        if (!GetInfo(motion).isLoop) {
            continue;
        }
        Poser first(GetBody(BodyKind::Man)), last = first;
        MakePose(first, motion, 0);
        // The pose at the full length is the one at which a loop jumps back to 0, so a difference
        // here would be seen as a twitch at each round.
        MakePose(last, motion, GetInfo(motion).length);
        for (int bone = 0; bone < Bone::count; ++bone) {
            EXPECT_LT(Distance(first.place[bone], last.place[bone]), 0.002f) << ToText(motion) << ", bone " << bone;
        }
    }
}

TEST(FigureTest, LevelsOfDetailKeepToTheirBudget) {
    // One upper limit for each level, the nearest first. A quarter of it is the lower limit, so
    // the nearest has between 475 and 1900 triangles; a figure that lost its parts fails as well
    // as one that is too heavy.
    constexpr std::size_t most[] = {1900, 400, 130};
    for (Figure figure : EnumValues<Figure>()) {
        const auto levels = BuildFigure(GetPlan(figure));
        for (std::size_t i = 0; i < levels.size(); ++i) {
            EXPECT_GT(levels[i].GetTriangleCount(), most[i] / 4) << ToText(figure) << ", level " << i;
            EXPECT_LT(levels[i].GetTriangleCount(), most[i]) << ToText(figure) << ", level " << i;
        }
        // Clothes and bones come to the same height in all levels.
        EXPECT_NEAR(levels[0].GetBounds().GetMax().y, levels[2].GetBounds().GetMax().y, 0.06f) << ToText(figure);
        // Soles stand at height 0. Bodies with a stick are left out of this.
        if (!GetBody(GetPlan(figure).body).hasStick) {
            EXPECT_NEAR(levels[0].GetBounds().GetMin().y, 0, 0.01f) << ToText(figure);
        }
    }
}

TEST(FigureTest, BakedTablesFitTheTexture) {
    GPUAnimationData data;
    const people::Body& body = GetBody(BodyKind::Woman);
    const int end = LayOutClips(data, body, 100);
    // The clips start at frame 100 and LayOutClips returns the frame after the last, so the
    // difference is the number of frames baked. Each takes 12 values for each bone.
    EXPECT_EQ(BakeTexels(body).size(), static_cast<std::size_t>(end - 100) * Bone::count * 12);
    EXPECT_GE(data.FindClipIndex("Walk/RightHandNoMove"), 0);
    EXPECT_NEAR(data.GetClipSpeed("Walk"), walking.GetSpeed(body), 1e-6f);
    // An unknown name gives speed 0 and no error.
    EXPECT_EQ(data.GetClipSpeed("Fly"), 0);
    for (std::size_t i = 0; i < data.clips.size(); ++i) {
        // Clip index and motion have to agree through GetMotion, or a figure would play one motion
        // for the length of another.
        EXPECT_EQ(GetInfo(GetMotion(static_cast<int>(i))).length, data.clips[i].clipLength) << data.clips[i].name;
    }
    const ClipInfo& phoning = data.clips[static_cast<std::size_t>(data.FindClipIndex("Phone/RightHandNoMove"))];
    EXPECT_EQ(phoning.startFrame, 100) << "who holds a bag only stands";
    // A clip of 30 frames that starts at 100 is followed by one at 131. The extra frame lets the
    // last one blend into the first without reading from the next clip.
    for (std::size_t i = 1; i < engine::memberCount<Motion>; ++i) { // each with its first frame once more
        EXPECT_EQ(data.clips[i].startFrame, data.clips[i - 1].startFrame + data.clips[i - 1].frameCount + 1);
    }
}

// Cloth hangs between two legs: in a long stride whatever of them lies behind it would come through.
TEST(FigureTest, LegsBeginWhereAKurtaEnds) {
    for (const Figure figure : {Figure::KurtaMan, Figure::Teacher}) {
        for (const MeshData& level : BuildFigure(GetPlan(figure))) {
            // Each level is measured on its own: the hem is the lowest vertex of the top, the leg
            // ends at the highest vertex of the bottom. With a hem at 0.5 the legs must end above
            // 0.5 and below 0.6.
            float hem = engine::infinity, leg = 0;
            for (const Vertex& vertex : level.vertices) {
                const Stuff stuff = GetStuff(vertex);
                hem = stuff == Stuff::Top ? std::min(hem, vertex.position.y) : hem;
                leg = stuff == Stuff::Bottom ? std::max(leg, vertex.position.y) : leg;
            }
            EXPECT_GT(leg, hem) << ToText(figure) << " shows a gap";
            EXPECT_LT(leg, hem + 0.1f) << ToText(figure);
        }
    }
}

TEST(FigureTest, TheDriverWearsWhatHisPortraitShows) {
    for (const bool hasGlasses : {false, true}) {
        for (const ui::Hairstyle hair : EnumValues<ui::Hairstyle>()) {
            const bool hasHat = hair == ui::Hairstyle::Turban || hair == ui::Hairstyle::Cap;
            const MeshData driver = BuildFigure(
                PlanDriver({.hair = hair, .beard = ui::BeardStyle::Full, .hasGlasses = hasGlasses}))[Detail::near];
            const auto wears = [&](Stuff stuff) {
                return std::ranges::any_of(driver.vertices, [&](const Vertex& v) { return GetStuff(v) == stuff; });
            };
            // Glasses are found by the same stuff that sticks have, so without glasses no vertex
            // of the driver may carry it.
            EXPECT_EQ(wears(Stuff::Stick), hasGlasses) << ToText(hair);
            EXPECT_EQ(wears(Stuff::Headwear), hasHat) << ToText(hair);
            EXPECT_LT(driver.GetTriangleCount(), 1900u) << ToText(hair);
        }
    }
}

} // namespace
