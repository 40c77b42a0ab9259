#include "game/facilities/stops/Lettering.h"

using namespace engine;

namespace facilities {

WorldLabel& AddLettering(SceneObject& parent, Vector3 place, float size, std::string text, Color color) {
    SceneObject& object = parent.AddChild("Lettering");
    object.SetLocalPosition(place);
    auto& label = object.AddComponent<WorldLabel>();
    label.SetStyle({.weight = FontStyle::Bold,
                    .size = size,
                    .horizontal = HorizontalAlignment::Center,
                    .vertical = VerticalAlignment::Middle});
    label.SetColor(color);
    label.SetText(std::move(text));
    return label;
}

} // namespace facilities
