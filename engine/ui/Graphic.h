#pragma once
// What can be seen on a canvas: pictures and texts.

#include "engine/maths/Color.h"
#include "engine/render/Material.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/RectTransform.h"

#include <memory>
#include <string>

namespace engine {

// A part of a texture. Borders, in pixels of the picture, stay unstretched when it is drawn sliced.
class Sprite final : public Object {
public:
    static std::shared_ptr<Sprite> Create(std::shared_ptr<Texture> texture, std::string name);

    std::string name;
    std::shared_ptr<Texture> texture;
    Rect area{{0, 0}, {1, 1}}; // 0..1 of the texture
    Vector4 border;            // left, bottom, right, top
    float pixelsPerUnit = 1.0f;

    Vector2 GetSize() const;
};

class Graphic : public Component {
    COMPONENT(Graphic, Component)
    friend class CanvasRenderer;

public:
    using RequiredComponents = ComponentList<RectTransform>;

    Color GetColor() const { return _color; }
    void SetColor(Color color);
    // What the control that it belongs to colours it with, as while that is pressed.
    Color GetTint() const { return _tint; }
    void SetTint(Color tint);
    // Whether it stops pointers from what lies behind.
    bool takesPointers = true;
    std::shared_ptr<Material> material; // null draws plainly

    // Its colour with its tint and the alpha of all groups above.
    Color GetShownColor() const;
    void NoticeChanged() { ++_version; }

    FIELDS(_color, takesPointers, material)

protected:
    Color _color = Color::White();
    Color _tint = Color::White();
    std::uint32_t _version = 1;
};

GAME_ENUM(ImageKind, int, Simple, Sliced, Tiled, Filled)
GAME_ENUM(FillMethod, int, Horizontal, Vertical, Radial)

class Image : public Graphic {
    COMPONENT(Image, Graphic)

public:
    const std::shared_ptr<Sprite>& GetSprite() const { return _sprite; }
    void SetSprite(std::shared_ptr<Sprite> sprite);
    ImageKind kind = ImageKind::Simple;
    FillMethod fillMethod = FillMethod::Horizontal;
    bool keepsAspect = false;

    float GetFillAmount() const { return _fillAmount; } // 0..1

    void SetFillAmount(float amount);

    FIELDS(_sprite, kind, fillMethod, keepsAspect, _fillAmount)

private:
    std::shared_ptr<Sprite> _sprite; // null is a plain rectangle
    float _fillAmount = 1.0f;
};

class Label : public Graphic {
    COMPONENT(Label, Graphic)

public:
    const std::string& GetText() const { return _text; }
    void SetText(std::string text);
    const TextStyle& GetStyle() const { return _style; }
    void SetStyle(const TextStyle& style);
    Vector4 margin; // left, bottom, right, top

    // How many characters show; -1 for all.
    int GetVisibleCharacters() const { return _visibleCharacters; }
    void SetVisibleCharacters(int count);

    // As laid out in the rectangle it has now.
    const TextLayout& GetLayout() const;
    Vector2 GetPreferredSize(float width = 0.0f) const;

private:
    std::string _text;
    TextStyle _style;
    int _visibleCharacters = -1;
    mutable TextLayout _layout;
    mutable std::uint32_t _layoutVersion = 0;
};

// Text that stands in the world: signs, displays, names.
class WorldLabel : public Component {
    COMPONENT(WorldLabel, Component)

public:
    std::string text;
    TextStyle style; // sizes in metres
    Vector2 box;     // metres; 0 is without limit

    Vector2 GetPreferredSize() const;

private:
    void WhenEnabled();
    void WhenDisabled();
};

} // namespace engine
