#pragma once
// GPUAnimationData: the clips of one kind of body, baked into a texture that the crowd's shader reads.
//
// All clips stand one after the other in one range of frames, one row of the texture each. A place in it is given as a
// share of the whole range, 0..1.

#include "engine/assets/DataAsset.h"
#include "engine/core/Enum.h"
#include "engine/maths/Quaternion.h"
#include "engine/maths/Shapes.h"
#include "engine/render/Mesh.h"
#include "engine/render/Texture.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace people {

class GPUACanonicalSkeleton;
struct Body;

// The bones that things can be carried by.
GAME_ENUM(HumanBone, int, Hips = 0, Chest = 8, Head = 10, RightUpperArm = 14, LeftHand = 17, RightHand = 18, None = 55)

// What crowds do, for those who don't care about clips' names.
GAME_ENUM(CrowdAnimation, int, Idle, BoredIdle, LookingAround, Talking)

struct ClipInfo {
    std::string name;
    int startFrame = 0; // in the whole range
    int frameCount = 0;
    float clipLength = 1.0f; // seconds
    bool loop = true;
    float forwardSpeed = 0.0f; // metres a second at which its feet stand still on the ground
    int sharedStartFrame = 0;
    int sourceKey = 0;

    // What times are divided by.
    float GetSafeLength() const { return clipLength > 0.001f ? clipLength : 0.001f; }

    RECORD(ClipInfo, name, startFrame, frameCount, clipLength, loop, forwardSpeed, sharedStartFrame, sourceKey)
};

// Where a bone is, seen from the character.
struct SocketKeyframe {
    engine::Vector3 localPosition;
    engine::Quaternion localRotation;

    RECORD(SocketKeyframe, localPosition, localRotation)
};

struct SocketClipFrames {
    int clipIndex = 0;
    std::vector<SocketKeyframe> frames; // evenly over the clip's length

    RECORD(SocketClipFrames, clipIndex, frames)
};

struct BoneSocketData {
    std::string boneName; // as baked, perhaps with a prefix before a colon
    HumanBone humanBone = HumanBone::None;
    std::vector<SocketKeyframe> legacyFrames; // of older bakes: one for each frame of the whole range
    std::vector<SocketClipFrames> clipFrames;

    RECORD(BoneSocketData, boneName, humanBone, legacyFrames, clipFrames)
};

class GPUAnimationData : public engine::DataAsset {
    DATA_ASSET(GPUAnimationData, DataAsset)

public:
    static constexpr int MaxShaderBones = 64;

    std::shared_ptr<engine::Texture> boneTexture;
    int boneCount = 0;
    int totalFrameCount = 0; // of the whole range
    int bakeFPS = 0;
    engine::Vector3 transScale = engine::Vector3::One(); // of the stored places
    engine::Vector3 transBias;

    // A bake of poses only, which takes the rest pose from a texture of its own.
    bool poseOnly = false;
    std::vector<engine::Vector4> bindRotations;
    std::vector<engine::Vector4> bindPositions;
    std::vector<engine::Vector4> boneAlign;
    std::shared_ptr<engine::Texture> bindTexture;
    engine::Vector3 bindScale;
    engine::Vector3 bindBias;
    float bakedRigScale = 1.0f;
    engine::Bounds boneOriginBounds;
    std::vector<std::string> boneNames;

    // A bake whose rotations are shared with others and stand in a texture of their own.
    std::vector<std::uint8_t> rotSignature;
    int rotSignatureFrames = 0;
    std::vector<int> rotSignatureRows;
    int rotSignatureStride = 0;
    engine::Ref<GPUACanonicalSkeleton> sharedRotations;
    std::vector<int> boneToShared;
    std::shared_ptr<engine::Texture> rotTexture;
    int rotBoneCount = 0;
    bool splitTextures = false;

    std::vector<ClipInfo> clips;
    std::vector<int> enumToClipIndex; // by CrowdAnimation
    std::shared_ptr<engine::Mesh> lodMesh0;
    std::shared_ptr<engine::Mesh> lodMesh1;
    std::vector<BoneSocketData> sockets;

    FIELDS(boneTexture, boneCount, totalFrameCount, bakeFPS, transScale, transBias, poseOnly, bindRotations,
           bindPositions, boneAlign, bindTexture, bindScale, bindBias, bakedRigScale, boneOriginBounds, boneNames,
           rotSignature, rotSignatureFrames, rotSignatureRows, rotSignatureStride, sharedRotations, boneToShared,
           rotTexture, rotBoneCount, splitTextures, clips, enumToClipIndex, lodMesh0, lodMesh1, sockets)

    // Whose motions these are, in the order of Motion. Fades are then posed anew, which keeps limbs whole; null for
    // clips that are known from the texture only.
    const Body* body = nullptr;

    // The first clip with exactly this name, or -1.
    int FindClipIndex(std::string_view clipName) const;
    // 0 where the bake has none for it.
    int GetClipIndex(CrowdAnimation animation) const;
    // Metres a second; 0 for a clip that isn't there.
    float GetClipSpeed(std::string_view clipName) const { return GetClipSpeed(FindClipIndex(clipName)); }
    float GetClipSpeed(int clip) const;
};

} // namespace people
