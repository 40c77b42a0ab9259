/*
 * Looks up baked clips by name, by crowd animation or by index, with a fallback for what isn't
 * there.
 */
#include "game/people/crowd/GPUAnimationData.h"

#include "game/people/crowd/GPUAClipLibrary.h"

namespace people {

DATA_ASSET_CODE(GPUAnimationData)

int GPUAnimationData::FindClipIndex(std::string_view clipName) const {
    for (std::size_t i = 0; i < clips.size(); ++i) {
        if (clips[i].name == clipName) {
            return static_cast<int>(i);
        }
    }
    return -1;
}

int GPUAnimationData::GetClipIndex(CrowdAnimation animation) const {
    const auto place = static_cast<std::size_t>(animation);
    const int clip = place < enumToClipIndex.size() ? enumToClipIndex[place] : 0;
    // Without any clips the answer is still 0, so callers must know that there are clips before
    // they use it as an index.
    return clip >= 0 && clip < static_cast<int>(clips.size()) ? clip : 0;
}

float GPUAnimationData::GetClipSpeed(int clip) const {
    // Takes the -1 of FindClipIndex too, which the overload by name passes on unchecked.
    const bool isThere = clip >= 0 && clip < static_cast<int>(clips.size());
    return isThere ? clips[static_cast<std::size_t>(clip)].forwardSpeed : 0.0f;
}

} // namespace people
