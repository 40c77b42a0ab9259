#include "game/ui/MoreShade.h"

#include "engine/scene/SceneObject.h"
#include "game/ui/Theme.h"

using namespace engine;

namespace ui {

COMPONENT_CODE(MoreShade)

static constexpr float depth = 64.0f; // and as far must the content reach for the whole shadow

static void Show(Image& edge, float hidden) {
    edge.SetColor(Color::White().WithAlpha(Clamp(hidden / depth, 0.0f, 1.0f)));
}

void MoreShade::EachLateFrame() {
    const Rect view = GetComponent<RectTransform>()->GetRect();
    const Vector3 place = content->GetObject().GetLocalPosition();
    Rect items = content->GetRect();
    items.min += Vector2{place.x, place.y};
    items.max += Vector2{place.x, place.y};
    if (isSideways) {
        ShowSides(view, items);
        return;
    }
    Show(*above, items.max.y - view.max.y);
    Show(*below, view.min.y - items.min.y);
}

void MoreShade::ShowSides(Rect view, Rect items) {
    for (const Ref<Image>& edge : {above, below}) {
        edge->GetComponent<RectTransform>()->SetSizeDelta({view.max.y - view.min.y, depth}); // it lies on its side
    }
    Show(*above, view.min.x - items.min.x);
    Show(*below, items.max.x - view.max.x);
}

void MoreShade::SetGround(Color atTop, Color atBottom) {
    above->box = {.top = atTop, .bottom = atTop.WithAlpha(0.0f)};
    below->box = {.top = atBottom.WithAlpha(0.0f), .bottom = atBottom};
}

// At the end 0 or 1 of the way from the bottom to the top, or from the right to the left.
static Image& AddEdge(SceneObject& view, const char* name, float end, bool isSideways) {
    Image& image = view.AddChild(name).AddComponent<Image>();
    image.takesPointers = false;
    RectTransform& rect = *image.GetComponent<RectTransform>();
    rect.SetPivot({0.5f, end});
    if (isSideways) {
        rect.SetAnchors({1 - end, 0.5f}, {1 - end, 0.5f});
        image.GetObject().SetLocalRotation(Quaternion::Euler(0, 0, 90));
    } else {
        rect.SetAnchors({0, end}, {1, end});
    }
    rect.SetSizeDelta({0, depth});
    rect.SetAnchoredPosition({});
    image.SetColor(Color::White().WithAlpha(0.0f));
    return image;
}

MoreShade& AddMoreShade(SceneObject& view, RectTransform& content, bool isSideways) {
    MoreShade& shade = view.AddComponent<MoreShade>();
    shade.content = &content;
    shade.isSideways = isSideways;
    shade.above = &AddEdge(view, "More above", 1.0f, isSideways);
    shade.below = &AddEdge(view, "More below", 0.0f, isSideways);
    const Color middle = Lerp(colors::paper, colors::shadedPaper, 0.5f);
    isSideways ? shade.SetGround(middle, middle) : shade.SetGround(colors::paper, colors::shadedPaper);
    return shade;
}

} // namespace ui
