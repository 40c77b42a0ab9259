/*
 * Lays out a page of riding widgets with fixed sample values, in one window for jobs and one for
 * the road. BuildRidePage makes the holder, and AddTickets and AddInstruments each add their
 * window to it, so the order of the calls is the order of the windows. No references are kept and
 * no click handlers are attached here.
 */
#include "game/devtools/gallery/GalleryPages.h"
#include "game/ui/ride/RideKeys.h"
#include "game/ui/ride/RideParts.h"

using namespace engine;
using namespace ui;

namespace devtools {

namespace {

void AddTickets(SceneObject& windows) {
    SceneObject& window = AddGalleryWindow(windows, "Jobs", 1.7f);
    AddNamedTabs(window, {"Contracts", "Quick jobs", "Drivers"}, TabSize::Large);
    AddNamedTabs(window, {"All", "Economy", "Comfort", "Luxury"});
    // All three tickets share these facts and differ in state: the first is chosen and has
    // details, the second is plain, and the third gives a lock reason in place of pay.
    const std::vector<TicketFact> facts = {{Icon::Route, "342 km"}, {Icon::Clock, "6h 10m"}, {Icon::Sun, "7:30 AM"}};
    AddTicket(window,
              {.paint = colors::berry, .way = "Chennai – Salem", .facts = facts, .pay = "8,450", .details = "+240 XP"})
        .SetChosen(true);
    AddTicket(window, {.paint = colors::leaf, .way = "Kochi – Thiruvananthapuram", .facts = facts, .pay = "3,900"});
    AddTicket(window, {.paint = colors::sky, .way = "Jaipur – Udaipur", .facts = facts, .lockReason = "Level 9"});
}

void AddInstruments(SceneObject& windows) {
    SceneObject& window = AddGalleryWindow(windows, "On the road", 1.0f);
    RouteLine& planned = AddRouteLine(window, 440.0f, false);
    planned.hasBus = false;
    planned.SetStops({0.0f, 0.5f, 1.0f});
    LinearLayout& glass = AddGlass(window, "Glass", true, gap, {24, 20, 24, 20});
    RouteLine& way = AddRouteLine(glass.GetObject(), 440.0f);
    way.SetStops({0.0f, 0.5f, 1.0f});
    // Stops and share use the same scale from 0 to 1: at 0.34 the bus has left the stop at 0 and
    // is still short of the one at 0.5.
    way.SetShare(0.34f);
    LinearLayout& row = AddRow(glass.GetObject());
    AddSpeedSign(row.GetObject(), 60, 96.0f);
    LinearLayout& bars = AddColumn(row.GetObject(), smallGap);
    // The shares are spread out to show a high, a middling and a low condition side by side.
    for (const auto& [icon, share] :
         {std::pair(Icon::Fuel, 0.85f), std::pair(Icon::Wrench, 0.42f), std::pair(Icon::Temperature, 0.14f)}) {
        AddCondition(bars.GetObject(), icon, share, 220.0f);
    }
    AddStars(glass.GetObject(), 3.6f, 64.0f, colors::snow.WithAlpha(0.3f));
    AddSpace(window);
    LinearLayout& level = AddRow(window, 16.0f);
    AddLine(level.GetObject(), "Level 7", 30.0f, colors::ink);
    AddPreviewBar(level.GetObject(), 0.5f, 0.75f, colors::sky, 22.0f);
    AddMenuKey(AddButton(window, "Take job", ButtonKind::Primary, Icon::Ticket), MenuKey::Yes);
    AddEdgeKeyCap(AddIconButton(window, Icon::Door, ButtonKind::Dark).GetObject(), RideKey::Doors);
}

} // namespace

void BuildRidePage(SceneObject& page) {
    SceneObject& windows = AddGalleryWindows(page, galleryMargin);
    AddTickets(windows);
    AddInstruments(windows);
}

} // namespace devtools
