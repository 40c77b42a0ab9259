#include "engine/ui/GlyphTexture.h"

#include "engine/render/ShaderValues.h"
#include "engine/text/GlyphAtlas.h"

namespace engine {

void GlyphTexture::Update() {
    static const std::shared_ptr<Texture> texture = [] {
        TextureSettings settings;
        settings.format = TextureFormat::R8;
        settings.isSrgb = false;
        settings.hasMips = false;
        settings.wrap = TextureWrap::Clamp;
        std::shared_ptr<Texture> made = Texture::Create(GlyphAtlas::size, GlyphAtlas::size, settings);
        made->UploadRaw(std::as_bytes(GlyphAtlas::GetPixels()));
        ShaderGlobals::Get().SetTexture("_GlyphAtlas", made);
        return made;
    }();
    const GlyphAtlas::Rows changed = GlyphAtlas::TakeChangedRows();
    if (changed.first < changed.end) {
        const auto rows =
            GlyphAtlas::GetPixels().subspan(static_cast<std::size_t>(changed.first) * GlyphAtlas::size,
                                            static_cast<std::size_t>(changed.end - changed.first) * GlyphAtlas::size);
        texture->UploadRaw(std::as_bytes(rows), 0, changed.first);
        texture->GetHandle(); // or they would wait until it is read
    }
}

} // namespace engine
