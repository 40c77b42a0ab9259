#pragma once
// WorldLabel: a text that stands in the world: signs, displays, names. It is lit like the board it stands on.
//
// It can be read by whoever looks along the object's forward axis. Where it has no box, it begins, has its middle or
// ends at the object, as its alignment says; a box lies around the object in the same way.

#include "engine/maths/Color.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Component.h"
#include "engine/text/TextLayout.h"

#include <string>

namespace engine {

class WorldLabel : public Component {
    COMPONENT(WorldLabel, Component)

public:
    using RequiredComponents = ComponentList<MeshRenderer>;

    const std::string& GetText() const { return _text; }
    void SetText(std::string text);
    const TextStyle& GetStyle() const { return _style; }
    void SetStyle(const TextStyle& style); // with sizes in metres
    Color GetColor() const { return _color; }
    void SetColor(Color color);
    Vector2 GetBox() const { return _box; } // metres; 0 is without limit
    void SetBox(Vector2 box);

    // 0 is paint, 1 shines by itself at night, as a display does.
    void SetGlow(float glow);
    // Its own, to be changed: _ClipRect shows only a part of the world (min x, min y, max x, max y).
    Material& GetMaterial();

    Vector2 GetPreferredSize() const;

    // Also done before each picture.
    static void BuildChanged();

    FIELDS(_text, _style, _color, _box)

private:
    void WhenEnabled();
    void WhenDisabled();
    void Build();

    std::string _text;
    TextStyle _style{.size = 0.3f};
    Color _color = Color::White();
    Vector2 _box;
    std::shared_ptr<Material> _material;
    bool _isChanged = true;
};

} // namespace engine
