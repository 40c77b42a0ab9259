#pragma once
// GPUAClipLibrary: motion that was captured once and is played on many bodies, by the names of their bones.

#include "game/people/crowd/GPUAnimationData.h"

#include <span>

namespace people {

struct GPUAClipLibraryClip {
    std::string name;
    int startFrame = 0;
    int frameCount = 0;
    float clipLength = 0.0f; // seconds
    bool loop = false;
    float forwardSpeed = 0.0f; // metres a second

    RECORD(GPUAClipLibraryClip, name, startFrame, frameCount, clipLength, loop, forwardSpeed)
};

class GPUAClipLibrary : public engine::DataAsset {
    DATA_ASSET(GPUAClipLibrary, DataAsset)

public:
    static constexpr int MotionFormatFloat32 = 1;
    static constexpr int MotionFormatQuat16 = 2;

    std::string sourceRig;              // where it was captured, for people to read
    std::vector<std::string> boneNames; // without prefix; bones that a body lacks stay at rest
    std::string rootBoneName;           // whose way up and down is kept
    int bakeFPS = 0;
    int totalFrameCount = 0;
    std::vector<GPUAClipLibraryClip> clips;
    engine::Vector3 rootRestPosition;

    // One turn for each frame and bone, at frame * bones + bone, as x, y, z, w: each a float, or 16 bits for -1..1.
    int motionFormat = 0;
    std::vector<std::uint8_t> packedRotations;
    std::vector<std::uint8_t> packedRootPositions; // three floats a frame
    // How older libraries have them; read when nothing is packed.
    std::vector<engine::Quaternion> localRotations;
    std::vector<engine::Vector3> rootPositions;

    FIELDS(sourceRig, boneNames, rootBoneName, bakeFPS, totalFrameCount, clips, rootRestPosition, motionFormat,
           packedRotations, packedRootPositions, localRotations, rootPositions)

    int GetBoneCount() const { return static_cast<int>(boneNames.size()); }
    int GetBytesPerComponent() const { return motionFormat == MotionFormatQuat16 ? 2 : 4; }
    bool HasRootPositions() const { return !packedRootPositions.empty() || !rootPositions.empty(); }
    std::int64_t GetMotionBytes() const;
    // Whether there are clips, and turns for every frame and bone.
    bool IsUsable() const;

    void SetMotion(std::span<const engine::Quaternion> rotations, std::span<const engine::Vector3> roots);

    // No turn, and no way, for what lies outside the data.
    engine::Quaternion GetLocalRotation(int frame, int bone) const;
    engine::Vector3 GetRootPosition(int frame) const;

private:
    mutable std::vector<engine::Quaternion> _decodedRotations;
    mutable std::vector<engine::Vector3> _decodedRoots;
};

// Turns that several bakes share.
class GPUACanonicalSkeleton : public engine::DataAsset {
    DATA_ASSET(GPUACanonicalSkeleton, DataAsset)

public:
    std::vector<std::string> boneNames;
    int bakeFPS = 0;
    int totalFrameCount = 0;
    std::vector<ClipInfo> clips;
    std::shared_ptr<engine::Texture> rotTexture;
    std::string referenceCharacter;
    std::vector<std::string> sourceCharacters;

    FIELDS(boneNames, bakeFPS, totalFrameCount, clips, rotTexture, referenceCharacter, sourceCharacters)

    // -1 when there is none of this name.
    int IndexOf(std::string_view boneName) const;
};

} // namespace people
