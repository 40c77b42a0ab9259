#include "game/ui/ride/SpeedSign.h"

#include "game/ui/ride/RideParts.h"

using namespace engine;

namespace ui {

COMPONENT_CODE(SpeedSign)

void SpeedSign::SetLimit(int limit) {
    _limit = limit;
    number->SetText(std::to_string(limit));
    GetObject().SetActive(limit > 0);
}

SpeedSign& AddSpeedSign(SceneObject& parent, int limit, float size) {
    const auto addDisc = [size](SceneObject& under, const char* name, BoxStyle box) -> Image& {
        Image& disc = under.AddChild(name).AddComponent<Image>();
        disc.takesPointers = false;
        disc.box = box;
        disc.box.radius = size / 2;
        disc.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {}, {size, size});
        return disc;
    };
    SceneObject& object =
        addDisc(parent, "Speed Limit", {.shadowSize = size * 0.12f, .shadowOffset = {0, -size * 0.04f}}).GetObject();
    addDisc(object, "Edge", {.ring = size * 0.14f}).SetColor(colors::berry);
    Label& label = AddLine(object, "", size * 0.42f, colors::ink, true, HorizontalAlignment::Center);
    label.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {}, {size, size});
    SpeedSign& sign = object.AddComponent<SpeedSign>();
    sign.number = &label;
    sign.SetLimit(limit);
    return sign;
}

} // namespace ui
