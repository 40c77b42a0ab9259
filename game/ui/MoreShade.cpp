#include "game/ui/MoreShade.h"

#include "engine/scene/SceneObject.h"
#include "game/ui/Theme.h"

using namespace engine;

namespace ui {

COMPONENT_CODE(MoreShade)

static constexpr float height = 64.0f; // and as far must the content reach for the whole shadow

void MoreShade::EachLateFrame() {
    const Rect view = GetComponent<RectTransform>()->GetRect();
    const Rect rows = content->GetRect();
    const float y = content->GetObject().GetLocalPosition().y;
    const auto show = [](Image& edge, float hidden) {
        edge.SetColor(Color::White().WithAlpha(Clamp(hidden / height, 0.0f, 1.0f)));
    };
    show(*above, y + rows.max.y - view.max.y);
    show(*below, view.min.y - y - rows.min.y);
}

void MoreShade::SetGround(Color atTop, Color atBottom) {
    above->box = {.top = atTop, .bottom = atTop.WithAlpha(0.0f)};
    below->box = {.top = atBottom.WithAlpha(0.0f), .bottom = atBottom};
}

static Image& AddEdge(SceneObject& view, const char* name, float edge) {
    Image& image = view.AddChild(name).AddComponent<Image>();
    image.takesPointers = false;
    RectTransform& rect = *image.GetComponent<RectTransform>();
    rect.SetPivot({0.5f, edge}).SetAnchors({0, edge}, {1, edge});
    rect.SetSizeDelta({0, height});
    rect.SetAnchoredPosition({});
    image.SetColor(Color::White().WithAlpha(0.0f));
    return image;
}

MoreShade& AddMoreShade(SceneObject& view, RectTransform& content) {
    MoreShade& shade = view.AddComponent<MoreShade>();
    shade.content = &content;
    shade.above = &AddEdge(view, "More above", 1.0f);
    shade.below = &AddEdge(view, "More below", 0.0f);
    shade.SetGround(colors::paper, colors::shadedPaper);
    return shade;
}

} // namespace ui
