/*
 * Builds the interface round a bus or the map: a carousel at the bottom, a paper at the right
 * edge, a dark gradient and an area for turning the bus. AddYardFrame puts these together and
 * hands back the cards and the paper for the screen to fill. The part of the picture left free is
 * worked out from the screen's size as shares and passed to YardCamera or to the map. PaperRoom
 * shrinks the paper on low screens.
 */
#include "game/menus/yard/YardFrame.h"

#include "game/cameras/menu/PreviewCameraInputOverride.h"
#include "game/country/MapMenu.h"
#include "game/menus/yard/YardCamera.h"
#include "game/ui/MoreShade.h"
#include "game/ui/buttons/CardLooks.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/ScreenFrame.h"

#include <algorithm>

using namespace engine;
using namespace ui;

namespace menus {

COMPONENT_CODE(PaperRoom)

static constexpr float paperWidth = 550.0f;
static constexpr float top = 160.0f; // for the bar

// The strip spans the width up to the paper. It ends 76 above the card's height, so cards up to
// 224 high stay below the 300 that GetFreeRoom keeps clear.
static CardButtonsSelector& AddCards(SceneObject& root, Vector2 cardSize) {
    constexpr float bottom = 24.0f;
    SceneObject& place = root.AddChild("Cards");
    place.AddComponent<RectTransform>()
        .SetPivot({0, 0})
        .SetAnchors({0, 0}, {1, 0})
        .SetOffsets({screenMargin - 12.0f, bottom}, {-screenMargin - paperWidth - 24.0f, bottom + cardSize.y + 52.0f});
    place.AddComponent<LinearLayout>().expandsWidth = true;
    CardButtonsSelector& cards = AddCarousel(place, cardSize);
    const Color none = colors::night.WithAlpha(0.0f); // the yard lies behind, and the arrows say that there is more
    place.GetComponentInChildren<MoreShade>(true)->SetGround(none, none);
    return cards;
}

// It covers the whole screen, so that places on it count as always, from the lower right corner.
void PaperRoom::EachLateFrame() {
    // Measured on the parent, because the room's own size is what changes here.
    const Vector2 screen = GetObject().GetParent()->GetComponent<RectTransform>()->GetSize();
    const float scale = std::min(1.0f, screen.y / lowest);
    // A screen without height gives a scale of 0, which would be divided by below.
    if (scale > 0.0f && scale != GetObject().GetLocalScale().x) {
        GetObject().SetLocalScale({scale, scale, 1});
        // Makes up for the shrinking: at 1920 by 810 the scale is 0.75 and the room grows by 640
        // by 270 to 2560 by 1080, which is drawn as 1920 by 810 again.
        GetComponent<RectTransform>()->SetSizeDelta(screen * (1.0f / scale - 1.0f));
    }
}

SceneObject& AddYardPaper(SceneObject& root) {
    SceneObject& room = root.AddChild("Room");
    // Scaling goes about the pivot, so the lower right corner stays put, and the paper with it.
    room.AddComponent<RectTransform>().SetPivot({1, 0}).SetAnchors({0, 0}, {1, 1}).SetOffsets({0, 0}, {0, 0});
    room.AddComponent<PaperRoom>();
    Image& paper = AddPanel(room, "Details", PanelKind::Window);
    paper.GetObject().SetTag("AnimateRect");
    paper.GetComponent<RectTransform>()
        ->SetAnchors({1, 0}, {1, 1})
        .SetOffsets({-screenMargin - paperWidth, screenMargin}, {-screenMargin, -top});
    LinearLayout& column = paper.GetObject().AddComponent<LinearLayout>();
    column.expandsWidth = true;
    column.spacing = 12.0f;
    column.padding = {36, 34, 36, 36};
    return paper.GetObject();
}

country::MapMenu& OpenMapBesidePaper(const CanvasScreen& screen) {
    const Vector2 size = screen.GetComponent<RectTransform>()->GetSize();
    country::MapMenu& map = *country::MapMenu::GetInstance();
    // Shares of the screen from its bottom left: at 1920 by 1080 the map begins at about 0.047 and
    // 0.065 and ends at a height of 0.843. The room is set before the map opens.
    map.SetRoom({{90.0f / size.x, 70.0f / size.y},
                 {1.0f - (paperWidth + screenMargin + 50.0f) / size.x, 1.0f - (top + 10.0f) / size.y}});
    map.Open();
    return map;
}

Label& AddYardTitle(SceneObject& bar, std::string title) {
    return AddLine(AddGlass(bar, "Title", false, 0, {30, 8, 34, 8}).GetObject(), std::move(title), 42, colors::snow);
}

void AddNightfall(SceneObject& root, float height, float strength) {
    Image& shade = root.AddChild("Shade").AddComponent<Image>();
    // Otherwise it would catch the finger that is meant to turn the bus.
    shade.takesPointers = false;
    shade.GetComponent<RectTransform>()->SetAnchors({0, 0}, {1, 0}).SetOffsets({0, 0}, {0, height});
    shade.box = {.top = colors::night.WithAlpha(0.0f), .bottom = colors::night.WithAlpha(strength)};
}

// The bus is turned by a finger wherever nothing else is.
static void AddPreviewArea(SceneObject& root) {
    SceneObject& area = root.AddChild("Preview");
    area.AddComponent<RectTransform>().Stretch(0, 0, screenMargin + paperWidth, top);
    area.AddComponent<cameras::PreviewCameraInputOverride>();
}

YardFrame AddYardFrame(CanvasScreen& screen, Vector2 cardSize) {
    SceneObject& root = screen.GetObject();
    // Goes in first, so that the cards and the paper come after it and lie over it.
    AddPreviewArea(root);
    AddNightfall(root, 420, 0.75f);
    CardButtonsSelector& cards = AddCards(root, cardSize);
    return {cards, AddYardPaper(root)};
}

Rect GetFreeRoom(const CanvasScreen& screen) {
    const Vector2 size = screen.GetComponent<RectTransform>()->GetSize();
    // At 1920 by 1080 this is 0.01 to 0.655 across and 0.278 to 0.861 up. The 662 includes the
    // paper's width as a plain number, so it has to follow when paperWidth changes.
    return {{0.01f, 300.0f / size.y}, {1.0f - 662.0f / size.x, 1.0f - 150.0f / size.y}};
}

void ShowBusInFrame(const CanvasScreen& screen) { YardCamera::ShowBusIn(GetFreeRoom(screen)); }

} // namespace menus
