/*
 * Lays out the frame the gallery pages share: a row that fills the page below the top bar, and
 * windows in it whose widths follow their shares. A page calls AddGalleryWindows once and passes
 * the result to AddGalleryWindow for each window.
 */
#include "game/devtools/gallery/GalleryWindows.h"

#include "game/ui/Theme.h"

using namespace engine;
using namespace ui;

namespace devtools {

SceneObject& AddGalleryWindows(SceneObject& screen, float bottom) {
    LinearLayout& row = AddRow(screen);
    // The top bar ends 120 below the edge, so 140 leaves a gap of 20 under it.
    row.GetComponent<RectTransform>()->Stretch(galleryMargin, bottom, galleryMargin, 140.0f);
    row.expandsHeight = true;
    return row.GetObject();
}

SceneObject& AddGalleryWindow(SceneObject& windows, std::string heading, float share) {
    Image& window = AddPanel(windows, heading, PanelKind::Window);
    LayoutElement& element = window.GetObject().AddComponent<LayoutElement>();
    // With no width of its own, a window's content cannot push its neighbours aside, and the share
    // alone decides: 1.5 beside 1 gives 60 and 40 percent of the free width.
    element.smallestSize.x = 0.0f;
    element.preferredSize.x = 0.0f;
    element.flexibleSize.x = share;
    LinearLayout& column = window.GetObject().AddComponent<LinearLayout>();
    column.expandsWidth = true;
    column.spacing = 16.0f;
    column.padding = {36.0f, 32.0f, 36.0f, 26.0f};
    // Moved only here, since the panel above still needed the heading for its name.
    AddHeading(window.GetObject(), std::move(heading));
    return window.GetObject();
}

} // namespace devtools
