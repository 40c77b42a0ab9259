#include "game/people/figures/MotionBaker.h"

#include "game/people/figures/Gait.h"

#include <cmath>
#include <cstring>

namespace people {

using engine::Matrix4x4;
using engine::Vector3;

namespace {

struct Socket {
    HumanBone humanBone;
    int bone;
    Vector3 grip; // from the joint, as the bone rests
};

constexpr Socket sockets[] = {{HumanBone::Chest, Bone::Chest, {0, 0.20f, -0.12f}},
                              {HumanBone::RightUpperArm, Bone::ArmR, {0, 0.03f, 0}},
                              {HumanBone::LeftHand, Bone::HandL, {-0.012f, -0.085f, 0.012f}},
                              {HumanBone::RightHand, Bone::HandR, {0.012f, -0.085f, 0.012f}}};

// What nobody does with the hand that holds a bag: he stands instead.
constexpr Motion gestures[] = {Motion::StandBored, Motion::Phone, Motion::ReadPhone, Motion::Wave,
                               Motion::Talk,       Motion::Eat,   Motion::Pick,      Motion::Smoke};
constexpr const char* carrying = "/RightHandNoMove";

int GetFrameCount(Motion motion) {
    const MotionInfo& info = GetInfo(motion);
    return static_cast<int>(std::lround(info.length * static_cast<float>(info.framesPerSecond)));
}

float GetTime(Motion motion, int frame) {
    return GetInfo(motion).length * static_cast<float>(frame) / static_cast<float>(GetFrameCount(motion));
}

std::uint16_t ToHalf(float value) {
    const _Float16 half = static_cast<_Float16>(value);
    std::uint16_t bits;
    static_assert(sizeof bits == sizeof half);
    std::memcpy(&bits, &half, sizeof bits);
    return bits;
}

SocketKeyframe GetSocket(const Poser& poser, const Socket& socket) {
    const engine::Quaternion turn = poser.turn[socket.bone];
    return {poser.place[socket.bone] + turn * socket.grip, turn};
}

} // namespace

Motion GetMotion(int clip) {
    const bool isStanding = clip >= static_cast<int>(engine::memberCount<Motion>); // see `gestures`
    return isStanding ? Motion::Stand : static_cast<Motion>(clip);
}

int LayOutClips(GPUAnimationData& data, const Body& body, int firstFrame) {
    data.clips.clear();
    for (Motion motion : engine::EnumValues<Motion>()) {
        const MotionInfo& info = GetInfo(motion);
        // A variant of a clip for a layer of the animator.
        const bool isVariant = motion == Motion::WalkCarrying;
        data.clips.push_back({.name = isVariant ? std::string("Walk") + carrying : std::string(engine::ToText(motion)),
                              .startFrame = firstFrame,
                              .frameCount = GetFrameCount(motion),
                              .clipLength = info.length,
                              .loop = info.isLoop,
                              .forwardSpeed = info.gait ? info.gait->GetSpeed(body) : 0});
        firstFrame += GetFrameCount(motion) + 1;
    }
    for (const Motion gesture : gestures) {
        ClipInfo standing = data.clips[static_cast<std::size_t>(Motion::Stand)];
        standing.name = std::string(engine::ToText(gesture)) + carrying;
        data.clips.push_back(std::move(standing));
    }
    return firstFrame;
}

void AppendTexels(const Poser& poser, std::vector<std::uint16_t>& texels) {
    for (int bone = 0; bone < Bone::count; ++bone) {
        const Matrix4x4 turn = Matrix4x4::Trs({}, poser.turn[bone], Vector3::One());
        const Vector3 move = poser.place[bone] - poser.turn[bone] * poser.GetRest(bone);
        for (int row = 0; row < 3; ++row) {
            for (int column = 0; column < 3; ++column) {
                texels.push_back(ToHalf(turn.At(row, column)));
            }
            texels.push_back(ToHalf(move[row]));
        }
    }
}

std::vector<std::uint16_t> BakeTexels(const Body& body) {
    std::vector<std::uint16_t> texels;
    Poser poser(body);
    for (Motion motion : engine::EnumValues<Motion>()) {
        for (int frame = 0; frame <= GetFrameCount(motion); ++frame) {
            MakePose(poser, motion, GetTime(motion, frame));
            AppendTexels(poser, texels);
        }
    }
    return texels;
}

std::vector<BoneSocketData> BakeSockets(const Body& body) {
    std::vector<BoneSocketData> baked;
    for (const Socket& socket : sockets) {
        BoneSocketData& data = baked.emplace_back();
        data.boneName = engine::ToText(socket.humanBone);
        data.humanBone = socket.humanBone;
    }
    Poser poser(body);
    for (Motion motion : engine::EnumValues<Motion>()) {
        for (BoneSocketData& data : baked) {
            data.clipFrames.push_back({.clipIndex = static_cast<int>(motion), .frames = {}});
        }
        for (int frame = 0; frame < GetFrameCount(motion); ++frame) {
            MakePose(poser, motion, GetTime(motion, frame));
            for (std::size_t i = 0; i < baked.size(); ++i) {
                baked[i].clipFrames.back().frames.push_back(GetSocket(poser, sockets[i]));
            }
        }
    }
    for (BoneSocketData& data : baked) {
        for (std::size_t i = 0; i < std::size(gestures); ++i) {
            data.clipFrames.push_back(data.clipFrames[static_cast<std::size_t>(Motion::Stand)]);
            data.clipFrames.back().clipIndex = static_cast<int>(engine::memberCount<Motion> + i);
        }
    }
    return baked;
}

SocketKeyframe GetSocket(const Poser& poser, HumanBone bone) {
    for (const Socket& socket : sockets) {
        if (socket.humanBone == bone) {
            return GetSocket(poser, socket);
        }
    }
    return {};
}

} // namespace people
