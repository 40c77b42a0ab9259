/*
 * Packs captured motion into bytes and gives it back by frame and bone. SetMotion writes rotations
 * as four 16-bit numbers and root positions as plain floats; the getters unpack everything on
 * first use into caches and read from there, or from the unpacked lists when nothing is packed.
 * SetMotion also empties the caches, so packed bytes that are changed in another way after a read
 * don't show. As the const getters fill the caches, the first read must be over before several
 * threads read at once.
 */
#include "game/people/crowd/GPUAClipLibrary.h"

#include "engine/maths/Maths.h"

#include <algorithm>
#include <cstring>

namespace people {

using engine::Quaternion;
using engine::Vector3;

DATA_ASSET_CODE(GPUAClipLibrary)
DATA_ASSET_CODE(GPUACanonicalSkeleton)

namespace {

constexpr float shortest = 0.000001f; // what is shorter says nothing

// Rotations shorter than the limit have no usable direction, and dividing by a length of zero
// would spoil all four components.
Quaternion NormalizeOrIdentity(Quaternion q) {
    const float length = std::sqrt(q.x * q.x + q.y * q.y + q.z * q.z + q.w * q.w);
    return length < shortest ? Quaternion::Identity()
                             : Quaternion{q.x / length, q.y / length, q.z / length, q.w / length};
}

// Spreads -1..1 over 0..65535, low byte first; values outside are clamped. 0.5 becomes 0.75 *
// 65535, rounded to 49151, stored as FF BF, and Read16 makes about 0.49999 of it.
void Append16(std::vector<std::uint8_t>& bytes, float value) {
    const auto bits =
        static_cast<unsigned>(std::clamp(engine::RoundToInt((static_cast<double>(value) + 1) * 0.5 * 65535), 0, 65535));
    bytes.push_back(static_cast<std::uint8_t>(bits & 0xFF));
    bytes.push_back(static_cast<std::uint8_t>(bits >> 8));
}

float Read16(const std::uint8_t* bytes) { return static_cast<float>(bytes[0] | bytes[1] << 8) / 65535.0f * 2 - 1; }

float ReadFloat(const std::uint8_t* bytes) {
    // Copied rather than cast, as the bytes needn't be aligned for a float. The byte order is the
    // machine's own, as in SetMotion.
    float value;
    std::memcpy(&value, bytes, sizeof value);
    return value;
}

} // namespace

std::int64_t GPUAClipLibrary::GetMotionBytes() const {
    return static_cast<std::int64_t>(packedRotations.size()) + static_cast<std::int64_t>(packedRootPositions.size());
}

bool GPUAClipLibrary::IsUsable() const {
    if (boneNames.empty() || totalFrameCount <= 0 || clips.empty()) {
        return false;
    }
    // 30 bones and 100 frames need 3000 turns: 24000 bytes at 16 bits or 48000 as floats. Root
    // positions aren't asked for, since GetRootPosition has an answer without them.
    const std::size_t turns = boneNames.size() * static_cast<std::size_t>(totalFrameCount);
    return packedRotations.size() >= turns * 4 * static_cast<std::size_t>(GetBytesPerComponent()) ||
           localRotations.size() >= turns;
}

// Rotations must come frame by frame, with all bones of a frame together. Names, frame count and
// clips are left alone, so the caller has to keep them in step. The spans mustn't view this
// library's own lists, which are emptied before the spans are read.
void GPUAClipLibrary::SetMotion(std::span<const Quaternion> rotations, std::span<const Vector3> roots) {
    localRotations.clear();
    rootPositions.clear();
    _decodedRotations.clear();
    _decodedRoots.clear();
    packedRotations.clear();
    packedRootPositions.clear();
    motionFormat = MotionFormatQuat16;
    for (const Quaternion& rotation : rotations) {
        const Quaternion q = NormalizeOrIdentity(rotation);
        for (float component : {q.x, q.y, q.z, q.w}) {
            Append16(packedRotations, component);
        }
    }
    for (const Vector3& root : roots) {
        for (int axis = 0; axis < 3; ++axis) {
            const float value = root[axis];
            std::uint8_t bytes[sizeof value];
            std::memcpy(bytes, &value, sizeof value);
            packedRootPositions.insert(packedRootPositions.end(), std::begin(bytes), std::end(bytes));
        }
    }
}

Quaternion GPUAClipLibrary::GetLocalRotation(int frame, int bone) const {
    if (_decodedRotations.empty() && !packedRotations.empty()) {
        const bool isShort = motionFormat == MotionFormatQuat16;
        const auto size = static_cast<std::size_t>(GetBytesPerComponent());
        // Stops before an incomplete rotation at the end. Every format but the 16-bit one is read
        // as floats.
        for (std::size_t at = 0; at + 4 * size <= packedRotations.size(); at += 4 * size) {
            float components[4];
            for (std::size_t i = 0; i < 4; ++i) {
                const std::uint8_t* bytes = &packedRotations[at + i * size];
                components[i] = isShort ? Read16(bytes) : ReadFloat(bytes);
            }
            const Quaternion q{components[0], components[1], components[2], components[3]};
            // Rounding to 16 bits leaves the length slightly off 1; floats are taken as they
            // stand.
            _decodedRotations.push_back(isShort ? NormalizeOrIdentity(q) : q);
        }
    }
    const std::vector<Quaternion>& rotations = packedRotations.empty() ? localRotations : _decodedRotations;
    const std::int64_t index = static_cast<std::int64_t>(frame) * GetBoneCount() + bone;
    // The bone needs a check of its own: with 30 bones, bone 30 of frame 2 would give index 90,
    // which is bone 0 of frame 3.
    const bool isThere = frame >= 0 && bone >= 0 && bone < GetBoneCount() && index < std::ssize(rotations);
    return isThere ? rotations[static_cast<std::size_t>(index)] : Quaternion::Identity();
}

Vector3 GPUAClipLibrary::GetRootPosition(int frame) const {
    if (_decodedRoots.empty()) {
        // Twelve bytes are one position, three floats of four bytes.
        for (std::size_t at = 0; at + 12 <= packedRootPositions.size(); at += 12) {
            const std::uint8_t* bytes = &packedRootPositions[at];
            _decodedRoots.push_back({ReadFloat(bytes), ReadFloat(bytes + 4), ReadFloat(bytes + 8)});
        }
    }
    const std::vector<Vector3>& roots = packedRootPositions.empty() ? rootPositions : _decodedRoots;
    return frame >= 0 && frame < std::ssize(roots) ? roots[static_cast<std::size_t>(frame)] : Vector3::Zero();
}

int GPUACanonicalSkeleton::IndexOf(std::string_view boneName) const {
    const auto found = std::ranges::find(boneNames, boneName);
    return found == boneNames.end() ? -1 : static_cast<int>(found - boneNames.begin());
}

} // namespace people
