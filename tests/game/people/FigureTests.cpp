#include "engine/maths/Maths.h"
#include "game/people/figures/FigureBuilder.h"
#include "game/people/figures/FigureTable.h"
#include "game/people/figures/Gait.h"
#include "game/people/figures/MotionBaker.h"
#include "game/people/figures/Motions.h"
#include "game/people/figures/Sculptor.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <vector>

using namespace engine;
using namespace people;

namespace {

// Where the ball of the left foot is, when the body moves on at the speed of its gait.
float GetBallPlace(const Body& body, Motion motion, const Gait& gait, float phase) {
    const MotionInfo& info = GetInfo(motion);
    const float frames = std::round(info.length * static_cast<float>(info.framesPerSecond));
    const auto getBall = [&](float frame) { // as it is drawn: between two baked frames
        Poser pose(body);
        MakePose(pose, motion, info.length * frame / frames);
        return (pose.place[Bone::FootL] + pose.turn[Bone::FootL] * Vector3{0, -0.085f * body.legs, 0.08f}).z;
    };
    const float frame = std::floor(phase * frames);
    return std::lerp(getBall(frame), getBall(frame + 1), phase * frames - frame) + gait.GetStride(body) * phase;
}

TEST(FigureTest, FeetThatStandDontSlideUnderAnyBody) {
    for (const auto& [motion, gait] : {std::pair{Motion::Walk, walking}, std::pair{Motion::Run, running}}) {
        for (BodyKind kind : EnumValues<BodyKind>()) {
            float least = infinity, most = -infinity;
            for (int i = 0; i <= 60; ++i) { // while it lies flat
                const float phase = gait.stance * (0.18f + 0.35f * static_cast<float>(i) / 60);
                const float place = GetBallPlace(GetBody(kind), motion, gait, phase);
                least = std::min(least, place);
                most = std::max(most, place);
            }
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
        MakePose(last, motion, GetInfo(motion).length);
        for (int bone = 0; bone < Bone::count; ++bone) {
            EXPECT_LT(Distance(first.place[bone], last.place[bone]), 0.002f) << ToText(motion) << ", bone " << bone;
        }
    }
}

TEST(FigureTest, LevelsOfDetailKeepToTheirBudget) {
    constexpr std::size_t most[] = {1900, 400, 130};
    for (Figure figure : EnumValues<Figure>()) {
        const auto levels = BuildFigure(GetPlan(figure));
        for (std::size_t i = 0; i < levels.size(); ++i) {
            EXPECT_GT(levels[i].GetTriangleCount(), most[i] / 4) << ToText(figure) << ", level " << i;
            EXPECT_LT(levels[i].GetTriangleCount(), most[i]) << ToText(figure) << ", level " << i;
        }
        // Clothes and bones come to the same height in all levels.
        EXPECT_NEAR(levels[0].GetBounds().GetMax().y, levels[2].GetBounds().GetMax().y, 0.06f) << ToText(figure);
        if (!GetBody(GetPlan(figure).body).hasStick) {
            EXPECT_NEAR(levels[0].GetBounds().GetMin().y, 0, 0.01f) << ToText(figure);
        }
    }
}

TEST(FigureTest, BakedTablesFitTheTexture) {
    GPUAnimationData data;
    const Body& body = GetBody(BodyKind::Woman);
    const int end = LayOutClips(data, body, 100);
    EXPECT_EQ(BakeTexels(body).size(), static_cast<std::size_t>(end - 100) * Bone::count * 12);
    EXPECT_GE(data.FindClipIndex("Walk/RightHandNoMove"), 0);
    EXPECT_NEAR(data.GetClipSpeed("Walk"), walking.GetSpeed(body), 1e-6f);
    EXPECT_EQ(data.GetClipSpeed("Fly"), 0);
    for (std::size_t i = 0; i < data.clips.size(); ++i) {
        EXPECT_EQ(GetInfo(GetMotion(static_cast<int>(i))).length, data.clips[i].clipLength) << data.clips[i].name;
    }
    const ClipInfo& phoning = data.clips[static_cast<std::size_t>(data.FindClipIndex("Phone/RightHandNoMove"))];
    EXPECT_EQ(phoning.startFrame, 100) << "who holds a bag only stands";
    for (std::size_t i = 1; i < engine::EnumValues<Motion>().size(); ++i) { // each with its first frame once more
        EXPECT_EQ(data.clips[i].startFrame, data.clips[i - 1].startFrame + data.clips[i - 1].frameCount + 1);
    }
}

// As the shader moves it.
Vector3 Skin(const Vertex& vertex, const Poser& pose) {
    const auto follow = [&](float color) {
        const int bone = static_cast<int>(color * 255 + 0.5f);
        return pose.place[bone] + pose.turn[bone] * (vertex.position - pose.GetRest(bone));
    };
    return Lerp(follow(vertex.color.r), follow(vertex.color.g), vertex.color.b);
}

using Triangle = std::array<Vector3, 3>;

std::vector<Triangle> FindCloth(const MeshData& mesh, Stuff stuff, const Poser& pose) {
    std::vector<Triangle> cloth;
    const auto& corners = mesh.submeshes[0];
    for (std::size_t i = 0; i + 2 < corners.size(); i += 3) {
        if (GetStuff(mesh.vertices[corners[i]]) == stuff) {
            cloth.push_back({Skin(mesh.vertices[corners[i]], pose), Skin(mesh.vertices[corners[i + 1]], pose),
                             Skin(mesh.vertices[corners[i + 2]], pose)});
        }
    }
    return cloth;
}

bool IsHit(const Triangle& triangle, Vector3 from, Vector3 way) {
    const Vector3 a = triangle[0] - from, b = triangle[1] - from, c = triangle[2] - from;
    const float u = Dot(way, Cross(b, c)), v = Dot(way, Cross(c, a)), w = Dot(way, Cross(a, b));
    const bool isAcross = (u >= 0 && v >= 0 && w >= 0) || (u <= 0 && v <= 0 && w <= 0);
    const Vector3 normal = Cross(b - a, c - a);
    return isAcross && Dot(a, normal) * Dot(way, normal) >= 0; // not behind it
}

// Seen from outside, cloth lies before the thighs. Next to the hem they may touch it.
TEST(FigureTest, TrousersStayBelowTheKurtaOfWhoWalks) {
    constexpr float hem = 0.60f; // metres, of a tall man's
    constexpr int frames = 16;
    for (const Figure figure : {Figure::KurtaMan, Figure::Teacher}) {
        const Body& body = GetBody(GetPlan(figure).body);
        const MeshData mesh = BuildFigure(GetPlan(figure)).front();
        int bare = 0, all = 0;
        for (int frame = 0; frame < frames; ++frame) {
            Poser pose(body);
            MakePose(pose, Motion::Walk, GetInfo(Motion::Walk).length * static_cast<float>(frame) / frames);
            const std::vector<Triangle> kurta = FindCloth(mesh, Stuff::Top, pose);
            for (const Triangle& part : FindCloth(mesh, Stuff::Bottom, pose)) {
                const Vector3 normal = Cross(part[1] - part[0], part[2] - part[0]);
                const Vector3 out = Vector3{normal.x, 0, normal.z}.Normalized();
                for (float share = 0.125f; share < 1; share += 0.125f) {
                    const Vector3 point = Lerp(part[0], part[1], share);
                    if (point.y > hem * body.legs) {
                        ++all;
                        bare += std::ranges::none_of(kurta, [&](const Triangle& t) { return IsHit(t, point, out); });
                    }
                }
            }
        }
        EXPECT_GT(all, 1000);
        EXPECT_LT(static_cast<float>(bare), 0.01f * static_cast<float>(all)) << ToText(figure);
    }
}

} // namespace
