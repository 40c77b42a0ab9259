/*
 * Describes pictures that are cut from a texture or stacked from shapes, and finds them for texts
 * by name or by place. Shapes go into the glyph atlas once, in the constructor; the sprite keeps
 * their numbers there and their colours.
 */
#include "engine/ui/Sprite.h"

#include "engine/text/GlyphAtlas.h"

#include <algorithm>

namespace engine {

DATA_ASSET_CODE(SpriteSet)

Sprite::Sprite(std::string name, std::shared_ptr<Texture> texture, Rect area)
    : name(std::move(name)), texture(std::move(texture)), area(area) {}

Sprite::Sprite(std::string name, std::vector<SpriteShape> shapes) : name(std::move(name)), area{{0, 0}, {1, 1}} {
    _isPlain = std::ranges::all_of(
        shapes, [](const SpriteShape& shape) { return shape.top == Color::White() && shape.bottom == Color::White(); });
    for (SpriteShape& shape : shapes) {
        _layers.push_back({GlyphAtlas::AddShape(std::move(shape.formula)), shape.top, shape.bottom});
    }
}

Vector2 Sprite::GetSize() const {
    if (!texture) {
        return {100.0f, 100.0f};
    }
    const Vector2 pixels{static_cast<float>(texture->GetWidth()), static_cast<float>(texture->GetHeight())};
    // A texture 256 pixels wide, of which the area takes half, is 64 units wide at 2 pixels per
    // unit.
    return pixels * area.GetSize() / pixelsPerUnit;
}

Ref<Sprite> SpriteSet::Find(const TextPicture& picture) const {
    if (picture.name.empty()) {
        // A negative index becomes a huge number here, so it fails the bound below and gives null.
        const auto place = static_cast<std::size_t>(picture.index);
        return place < sprites.size() ? sprites[place] : nullptr;
    }
    const auto found = std::ranges::find_if(
        sprites, [&](const Ref<Sprite>& sprite) { return sprite && sprite->name == picture.name; });
    return found == sprites.end() ? nullptr : *found;
}

} // namespace engine
