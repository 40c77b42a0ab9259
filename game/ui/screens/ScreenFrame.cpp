/*
 * Builds the common frame of a screen: a shade, a bar with a back button and title, and a window
 * whose column takes the content. AddScreenFrame makes them in that order and returns the bar and
 * the window for the caller to fill. FitToContent can then be called on that frame to size the
 * window by its content, with FitsScreen shrinking it where there is too little height.
 */
#include "game/ui/screens/ScreenFrame.h"

#include "game/ui/ride/ButtonKey.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"

#include <algorithm>

using namespace engine;

namespace ui {

namespace {

// Used for the bar, for the space kept above the window and for the room in FitsScreen, so that
// the three agree.
constexpr float barHeight = 96.0f;

SceneObject& AddWindow(CanvasScreen& screen, float width) {
    Image& window = AddPanel(screen.GetObject(), "Window", PanelKind::Window);
    window.GetObject().SetTag("AnimateRect");
    RectTransform& rect = *window.GetComponent<RectTransform>();
    // A width above 0 gives a centred window: 800 puts its sides 400 left and right of the middle.
    // Otherwise it fills the parent up to the margins. Both stay below the bar.
    if (width > 0.0f) {
        rect.SetAnchors({0.5f, 0}, {0.5f, 1});
        rect.SetOffsets({-width / 2, screenMargin}, {width / 2, -barHeight - screenMargin});
    } else {
        rect.Stretch(screenMargin, screenMargin, screenMargin, barHeight + screenMargin);
    }
    LinearLayout& column = window.GetObject().AddComponent<LinearLayout>();
    column.expandsWidth = true;
    column.spacing = smallGap;
    column.padding = {36.0f, 30.0f, 36.0f, 30.0f};
    return window.GetObject();
}

} // namespace

// Wide screens are low: the whole window shrinks there, so that its last row can be reached.
class FitsScreen : public Component {
    COMPONENT(FitsScreen, Component)

private:
    void EachLateFrame() {
        const float room =
            GetObject().GetParent()->GetComponent<RectTransform>()->GetSize().y - barHeight - 2 * screenMargin;
        const float height = GetComponent<RectTransform>()->GetSize().y;
        // With 600 of room, a window 800 high gets 0.75 and one 400 high stays at 1, as it is
        // never enlarged. A height of 0 also gives 1, which avoids a division by zero.
        const float scale = height > 0.0f ? std::min(1.0f, room / height) : 1.0f;
        // Written only when it changes, and not while the room is 0 or less, which would flatten
        // or flip the window.
        if (const Vector3 size{scale, scale, 1.0f}; room > 0.0f && GetObject().GetLocalScale() != size) {
            GetObject().SetLocalScale(size);
        }
    }
};

COMPONENT_CODE(FitsScreen)

void FitToContent(const ScreenFrame& frame) {
    RectTransform& window = *frame.content.GetComponent<RectTransform>();
    // Hangs the window from the top middle, just below the bar. Its size is read before Place
    // changes the rectangle.
    window.Place({0.5f, 1}, {0, -barHeight - screenMargin}, window.GetSize());
    frame.content.AddComponent<SizeFitter>();
    frame.content.AddComponent<FitsScreen>();
}

// Grey while there is no way back.
class BackButton : public Component {
    COMPONENT(BackButton, Component)

private:
    void EachFrame() {
        // The button must lie below a CanvasScreen that has a controller.
        const CanvasScreen& screen = *GetComponentInParents<CanvasScreen>(true);
        const CanvasScreenControllerSO& controller = *screen.GetScreenController();
        // What lies over the active screen is only closed.
        GetComponent<Button>()->SetInteractable(controller.GetActiveScreen() != screen.screenId ||
                                                controller.CanGoBack());
    }
};

COMPONENT_CODE(BackButton)

SceneObject& AddBar(CanvasScreen& screen) {
    LinearLayout& bar = AddRow(screen.GetObject());
    bar.GetObject().SetName("Bar");
    RectTransform& rect = *bar.GetComponent<RectTransform>();
    rect.SetPivot({0.5f, 1}).SetAnchors({0, 1}, {1, 1});
    // The anchors span the parent's width, so this leaves one margin free at each side.
    rect.SetSizeDelta({-2 * screenMargin, barHeight});
    rect.SetAnchoredPosition({0, -38}); // in line with the balances beside it
    Button& back = AddIconButton(bar.GetObject(), Icon::Back, ButtonKind::Dark);
    back.OnClicked.AddAuthored(&screen, &CanvasScreen::Leave);
    back.GetObject().AddComponent<BackButton>();
    AnswerKeys(back, Key::None); // BackButtonInputHandler hears Escape; no focus begins here
    return bar.GetObject();
}

ScreenFrame AddScreenFrame(CanvasScreen& screen, std::string title, float width) {
    Image& shade = screen.GetObject().AddChild("Shade").AddComponent<Image>();
    shade.GetComponent<RectTransform>()->Stretch();
    shade.box = {.top = colors::night.WithAlpha(0.9f), .bottom = colors::night.WithAlpha(0.6f)};
    SceneObject& bar = AddBar(screen);
    AddText(bar, std::move(title), TextKind::Heading, colors::snow);
    AddSpace(bar);
    return {bar, AddWindow(screen, width)};
}

// An edge of 1 puts the row 32 below the top, 0 puts it 40 above the bottom. The edge is both
// pivot and anchor, so the distance is measured between the row's own edge and the root's.
SceneObject& AddEdgeRow(SceneObject& root, float edge, float height) {
    LinearLayout& row = AddRow(root);
    RectTransform& rect = *row.GetComponent<RectTransform>();
    rect.SetPivot({0.5f, edge}).SetAnchors({0, edge}, {1, edge});
    rect.SetSizeDelta({-2 * screenMargin, height});
    rect.SetAnchoredPosition({0, edge > 0.5f ? -32.0f : 40.0f});
    return row.GetObject();
}

} // namespace ui
