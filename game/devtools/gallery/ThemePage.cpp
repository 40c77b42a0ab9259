/*
 * Fills a page with sample panels, texts, lists, controls and driving buttons to show how they
 * look together. BuildThemePage adds three windows to one holder and then lays a strip along the
 * bottom of the page itself. The content is fixed except for the seats in AddJob, where a button
 * changes a text and a bar; that count lives inside the button's handler.
 */
#include "engine/core/Format.h"
#include "game/devtools/gallery/GalleryPages.h"

#include <algorithm>

using namespace engine;
using namespace ui;

namespace devtools {

namespace {

constexpr int seats = 40;

// Returns the label so that a caller can rewrite the text later, as AddJob does with the seats
// sold.
Label& AddFact(SceneObject& parent, Icon icon, std::string text, Color color) {
    LinearLayout& row = AddRow(parent, smallGap);
    AddIcon(row.GetObject(), icon, 44.0f, color);
    return AddText(row.GetObject(), std::move(text));
}

// Stars on something that is let into the paper.
void AddRating(SceneObject& window) {
    Image& inset = AddPanel(window, "Rating", PanelKind::Inset);
    inset.GetComponent<RectTransform>()->SetSize({400, 80});
    // The window arranges its children by their layout values, so the height of 80 is given here
    // as well as on the rectangle.
    inset.GetObject().AddComponent<LayoutElement>().preferredSize.y = 80.0f;
    LinearLayout& row = inset.GetObject().AddComponent<LinearLayout>();
    row.isVertical = false;
    row.alignment = ChildAlignment::MiddleLeft;
    row.padding = {24, 0, 24, 0};
    AddText(inset.GetObject(), "Your last ride", TextKind::Small, colors::softInk);
    AddSpace(inset.GetObject());
    for (int star = 0; star < 5; ++star) {
        // Stars 0 to 3 are lit and star 4 takes the track colour, which makes four out of five.
        AddIcon(inset.GetObject(), Icon::Star, 46.0f, star < 4 ? colors::sun : colors::track);
    }
}

// Texts with tags and pictures, a bar, and a button that changes them.
void AddJob(SceneObject& windows) {
    SceneObject& window = AddGalleryWindow(windows, "Chennai – Salem", 1.0f);
    AddFact(window, Icon::Route, "<b>342 km</b> with 3 stops", colors::sky);
    AddFact(window, Icon::Clock, "Leaves in <b><color=#F04E58>12 min</color></b>", colors::berry);
    Label& soldText = AddFact(window, Icon::People, {}, colors::leaf);
    Image& soldBar = AddProgressBar(window, colors::leaf);
    // The captured names are themselves references, so the lambda reaches the label and the bar
    // directly and can be used after AddJob returns, as long as those widgets exist.
    const auto showSold = [&soldText, &soldBar](int sold) {
        soldText.SetText(Format("<b>{0}</b> of {1} seats sold", sold, seats));
        // 26 of 40 seats fill the bar to 0.65. Without the cast the whole-number division would
        // give 0 until the last seat is sold.
        soldBar.SetFillAmount(static_cast<float>(sold) / seats);
    };
    showSold(26);

    AddRating(window);
    AddSpace(window);
    AddText(window, "You earn <sprite name=Cash> <b>8,450</b> and <sprite name=Gem> <b>5</b>");
    LinearLayout& buttons = AddRow(window, smallGap);
    Button& sell = AddButton(buttons.GetObject(), "Sell a seat", ButtonKind::Primary, Icon::Ticket);
    // The handler has its own count, which must start at the same 26 shown above. It is mutable so
    // that the count lasts from click to click; after 14 clicks it reaches 40 and stays there.
    sell.OnClicked.Add(&soldBar, [showSold, sold = 26]() mutable { showSold(sold = std::min(sold + 1, seats)); });
    AddIconButton(buttons.GetObject(), Icon::Info);
}

// Rows in four scripts that scroll.
void AddDepartures(SceneObject& windows) {
    SceneObject& window = AddGalleryWindow(windows, "Departures", 1.3f);
    LinearLayout& list = AddList(window, "Rows");
    LayoutElement& room = list.GetObject().GetParent()->AddComponent<LayoutElement>();
    // The parent of the rows asks for no height of its own and takes what the window has left.
    // With the height of all its rows it would grow instead of scrolling.
    room.preferredSize = {0, 0};
    room.flexibleSize.y = 1;

    SceneObject& rows = list.GetObject();
    const ListRow local = AddListRow(rows, Icon::Bus, "Chennai Central", "10:45 · Platform 4", colors::berry);
    AddBadge(local.end, "Now", colors::leaf);
    AddListRow(rows, Icon::Bus, "केंद्रीय बस अड्डा", "11:10 · श्रीनगर से", colors::sky);
    AddListRow(rows, Icon::Bus, "திருச்சிராப்பள்ளி", "11:25 · கோயம்புத்தூர் வழி", colors::leaf);
    AddListRow(rows, Icon::Bus, "విజయవాడ", "12:00 · శ్రీకాకుళం నుండి", colors::sun);
    AddListRow(rows, Icon::Lock, "Night express", "From level 9", colors::softInk);
}

void AddSettings(SceneObject& windows) {
    SceneObject& window = AddGalleryWindow(windows, "Settings", 1.0f);
    // Takes any component, so sliders, dropdowns and input fields can share it. The height is read
    // back and kept: a control of 200 by 60 set to 300 becomes 300 by 60.
    const auto setWidth = [](Component& control, float width) {
        RectTransform& rect = *control.GetComponent<RectTransform>();
        rect.SetSize({width, rect.GetSize().y});
    };
    setWidth(AddSlider(AddSetting(window, "Music"), 0.0f, 1.0f, 0.7f), 300.0f);
    AddToggle(AddSetting(window, "Vibration"), true);
    setWidth(AddDropdown(AddSetting(window, "Language"), {"English", "हिन्दी", "தமிழ்", "తెలుగు"}), 260.0f);
    setWidth(AddInputField(AddSetting(window, "Driver"), "Your name"), 300.0f);
    AddSpace(window);
    LinearLayout& buttons = AddRow(window, smallGap);
    AddButton(buttons.GetObject(), "Save", ButtonKind::Good, Icon::Check);
    AddButton(buttons.GetObject(), "Reset", ButtonKind::Danger);
}

// What lies over the road while driving.
void AddRoadStrip(SceneObject& screen) {
    LinearLayout& strip = AddRow(screen);
    RectTransform& rect = *strip.GetComponent<RectTransform>();
    // Anchored to both bottom corners, the strip follows the width of the page, and the negative
    // size takes a margin off each side. With a margin of 40, a page 1920 wide would give a strip
    // of 1840.
    rect.SetPivot({0.5f, 0}).SetAnchors({0, 0}, {1, 0});
    rect.SetSizeDelta({-2 * galleryMargin, 152});
    rect.SetAnchoredPosition({0, 18});

    Image& next = AddPanel(strip.GetObject(), "Next stop", PanelKind::Glass);
    LinearLayout& column = next.GetObject().AddComponent<LinearLayout>();
    column.padding = {32, 14, 32, 14};
    AddText(next.GetObject(), "Next stop <b><color=#FFB422>850 m</color></b>", TextKind::Small, colors::softSnow);
    AddText(next.GetObject(), "केंद्रीय बस अड्डा → திருச்சி", TextKind::Title, colors::snow);

    // This space and the one after the buttons share the free width, which keeps the panel and the
    // gauge at the two ends.
    AddSpace(strip.GetObject());
    LinearLayout& buttons = AddRow(strip.GetObject(), smallGap);
    for (const Icon icon : {Icon::Horn, Icon::Lamp, Icon::Wiper, Icon::Door, Icon::Brake, Icon::Camera}) {
        AddIconButton(buttons.GetObject(), icon, ButtonKind::Dark, 96.0f);
    }
    AddSpace(strip.GetObject());
    const Gauge speed = AddGauge(strip.GetObject(), "km/h");
    // Number and ring are set separately and have to agree: 54 goes with 0.54, as on a ring that
    // is full at 100.
    speed.number.SetText("54");
    speed.ring.SetFillAmount(0.54f);
}

} // namespace

void BuildThemePage(SceneObject& page) {
    // Leaves room for the road strip, which begins 18 above the bottom edge and is 152 high: it
    // ends at 170, so 18 remain between it and the windows.
    SceneObject& windows = AddGalleryWindows(page, 188.0f);
    AddJob(windows);
    AddDepartures(windows);
    AddSettings(windows);
    AddRoadStrip(page);
}

} // namespace devtools
