/*
 * Finds the look of a sticker by a plain search through one list, loaded as an asset.
 */
#include "game/garage/customization/StickersHolder.h"

#include "engine/assets/Resources.h"

#include <algorithm>

namespace garage {

DATA_ASSET_CODE(StickersHolder)

const StickersHolder& StickersHolder::Get() { return *engine::Resources::Load<StickersHolder>("Garage/Stickers"); }

// The first match wins. The pointer leads into stickerTextures, so it holds only while that list
// stays unchanged.
const StickerTexture* StickersHolder::TryGetStickerTexture(const CustomizationOption& sticker) const {
    const auto texture = std::ranges::find(stickerTextures, sticker, &StickerTexture::sticker);
    return texture != stickerTextures.end() ? &*texture : nullptr;
}

} // namespace garage
