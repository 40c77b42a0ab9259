#pragma once
// Sprite: what an image shows: a part of a texture, or flat shapes that stay sharp in every size.
// SpriteSet: the sprites that stand inside of texts, as in "<sprite name=cash> 500".

#include "engine/assets/DataAsset.h"
#include "engine/maths/Color.h"
#include "engine/render/Texture.h"
#include "engine/text/DistanceField.h"
#include "engine/text/TextTags.h"
#include "engine/ui/RectTransform.h"

#include <memory>
#include <string>
#include <vector>

namespace engine {

// One shape of a drawn sprite; the next one lies over it.
struct SpriteShape {
    DistanceFormula formula;
    Color top = Color::White(); // white shapes take the colour of their image
    Color bottom = top;
};

class Sprite final : public Object {
public:
    explicit Sprite(std::string name, std::shared_ptr<Texture> texture, Rect area = {{0, 0}, {1, 1}});
    Sprite(std::string name, std::vector<SpriteShape> shapes);

    std::string name;
    std::shared_ptr<Texture> texture; // null when it is made of shapes
    Rect area;                        // 0..1 of the texture
    // Pixels of the picture that stay unstretched when it is drawn sliced: left, bottom, right, top.
    Vector4 border;
    float pixelsPerUnit = 1.0f;

    Vector2 GetSize() const; // in units
    std::string_view GetDisplayName() const override { return name; }

    struct Layer {
        int shape; // in the glyph atlas
        Color top;
        Color bottom;
    };

    const std::vector<Layer>& GetLayers() const { return _layers; }
    // White shapes only: inside of a text it takes the text's colour.
    bool IsPlain() const { return _isPlain; }

private:
    std::vector<Layer> _layers;
    bool _isPlain = false;
};

class SpriteSet : public DataAsset {
    DATA_ASSET(SpriteSet, DataAsset)

public:
    std::vector<Ref<Sprite>> sprites;
    FIELDS(sprites)

    // None when there is no such sprite.
    Ref<Sprite> Find(const TextPicture& picture) const;

    static inline Ref<SpriteSet> common; // of all texts
};

} // namespace engine
