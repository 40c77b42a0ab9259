#pragma once
// MotionBaker: turns the motions of all bodies into one texture of poses and the tables that find them in it.
//
// A row is a pose: three texels a bone, the rows of the matrix from the bone's rest to its place. Behind the last frame
// of a clip stands its first one again, as the texture blends rows by itself.

#include "game/people/crowd/GPUAnimationData.h"
#include "game/people/figures/Motions.h"

#include <span>

namespace people {

// Fills in the clips, from this frame of the whole range on, and returns the frame behind them.
int LayOutClips(GPUAnimationData& data, const Body& body, int firstFrame);
// What a clip shows: some are others again, under a name of their own.
Motion GetMotion(int clip);

// All clips of a body, in the same order. On any thread.
std::vector<std::uint16_t> BakeTexels(const Body& body);
std::vector<BoneSocketData> BakeSockets(const Body& body);

void AppendTexels(const Poser& poser, std::vector<std::uint16_t>& texels);
// Where a bone that carries things is in a pose.
SocketKeyframe GetSocket(const Poser& poser, HumanBone bone);

} // namespace people
