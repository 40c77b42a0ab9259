#pragma once
// StickersHolder: what each sticker of the catalogues looks like: a livery for the whole bus, or a fabric for its
// seats.

#include "engine/assets/DataAsset.h"
#include "game/garage/VehicleBuild.h"
#include "game/world/builders/BusAssembly.h"

#include <optional>

namespace garage {

struct StickerTexture {
    CustomizationOption sticker;
    std::optional<world::BusLivery> livery;
    std::optional<world::SeatFabric> fabric;
    RECORD(StickerTexture, sticker, livery, fabric)
};

class StickersHolder : public engine::DataAsset {
    DATA_ASSET(StickersHolder, DataAsset)

public:
    std::vector<StickerTexture> stickerTextures;
    FIELDS(stickerTextures)

    static const StickersHolder& Get();

    // Null for what looks as the model comes.
    const StickerTexture* TryGetStickerTexture(const CustomizationOption& sticker) const;
};

} // namespace garage
