/*
 * Builds the gallery scene and the console command that turns its pages. BuildGallery creates
 * every page at once from one table, makes the tabs from the same table and lets the selected tab
 * switch the pages on and off. Tab and page find each other by name alone, and the command clicks
 * the tab's button, so it takes the same path as a tap.
 */
#include "game/devtools/gallery/Gallery.h"

#include "engine/core/Console.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "game/devtools/gallery/GalleryPages.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/ui/buttons/CardLooks.h"
#include "game/ui/widgets/UpdateNumbersTextOverTime.h"

#include <stdexcept>

using namespace engine;
using namespace ui;

namespace devtools {

namespace {

struct Page {
    Tab tab;
    void (*build)(SceneObject& page);
};

// The tabs stand in this order. Names must differ, because a page is picked by comparing names,
// and they are also what the console command takes.
const std::vector<Page> pages = {
    {{Icon::Home, "Theme"}, &BuildThemePage},      {{Icon::Bus, "Showroom"}, &BuildShowroomPage},
    {{Icon::Chart, "Figures"}, &BuildFiguresPage}, {{Icon::Ticket, "Ride"}, &BuildRidePage},
    {{Icon::Play, "Motions"}, &BuildMotionsPage},  {{Icon::Store, "Offers"}, &BuildOffersPage},
    {{Icon::Menu, "Lists"}, &BuildListsPage},      {{Icon::Map, "Yard"}, &BuildYardPage},
};

SceneObject& AddTopBar(SceneObject& screen) {
    LinearLayout& bar = AddRow(screen, gap);
    RectTransform& rect = *bar.GetComponent<RectTransform>();
    rect.SetPivot({0.5f, 1}).SetAnchors({0, 1}, {1, 1});
    // The anchors span the full width, so -96 leaves a margin of 48 on either side. The bar hangs
    // 32 below the top edge and is 88 high, which puts its lower edge at 120.
    rect.SetSizeDelta({-2 * galleryMargin, 88});
    rect.SetAnchoredPosition({0, -32});
    // Other code finds the bar by this name: OpenPage through "Bar/Tabs/", the coin flight on the
    // motions page through "Bar/Cash".
    bar.GetObject().SetName("Bar");
    return bar.GetObject();
}

// Counts up by a step with each tap on its plus.
void AddBalance(SceneObject& bar, Icon icon, int amount, int step) {
    const Counter counter = AddCounter(bar, icon, foundation::CashFormatUtility::ToCashFormat(amount), true);
    auto& number = counter.amount.GetObject().AddComponent<UpdateNumbersTextOverTime>();
    // The handler keeps the running amount in its own copy, hence mutable. It moves on at once and
    // not when the half second is over: after 125400 to 130400, a quick second tap counts from
    // 130400.
    counter.add->OnClicked.Add(&number, [&number, amount, step]() mutable {
        number.Begin(amount, amount + step, 0.5f);
        amount += step;
    });
}

void BuildGallery(Scene& scene) {
    SceneObject& screen = scene.AddObject("Gallery");
    screen.AddComponent<Canvas>();
    AddBackdrop(screen);

    std::vector<Tab> tabs;
    std::vector<SceneObject*> places;
    for (const Page& page : pages) {
        SceneObject& place = screen.AddChild(page.tab.name + " page");
        place.AddComponent<RectTransform>().Stretch();
        page.build(place);
        tabs.push_back(page.tab);
        places.push_back(&place);
    }

    SceneObject& bar = AddTopBar(screen);
    CardButtonsSelector& selector = AddTabs(bar, tabs);
    AddSpace(bar);
    AddBalance(bar, Icon::Cash, 125400, 5000);
    AddBalance(bar, Icon::Gem, 320, 10);
    // The list is captured by value because the local vector is gone when a tab is tapped. The
    // comparison needs the tab's object to bear the name from the table, and the suffix has to
    // match the one given to the pages above.
    selector.OnCardButtonSelected.Add(&selector, [places](const Ref<CardButton>& tab) {
        for (SceneObject* place : places) {
            place->SetActive(place->GetName() == tab->GetObject().GetName() + " page");
        }
    });
    // Has to follow the handler: a selection made earlier could not reach it, and until it runs no
    // page has been switched off.
    selector.SetFirstCardAsSelected();
}

} // namespace

SceneObject& AddSetting(SceneObject& window, std::string name) {
    LinearLayout& row = AddRow(window, gap);
    row.GetObject().AddComponent<LayoutElement>().preferredSize.y = 76.0f;
    AddText(row.GetObject(), std::move(name));
    AddSpace(row.GetObject());
    return row.GetObject();
}

static std::string OpenPage(const std::vector<std::string>& arguments) {
    const SceneObject* gallery = Scenes::FindObject("Gallery");
    // The argument is read only if there is one. No gallery, no argument and an unknown name all
    // leave a null tab and end in the exception below; further arguments are ignored.
    const SceneObject* tab = gallery && !arguments.empty() ? gallery->FindChild("Bar/Tabs/" + arguments[0]) : nullptr;
    if (tab) {
        tab->GetComponent<Button>()->Click();
        return "";
    }
    throw std::invalid_argument("needs the name of a page, and the scene \"gallery\".");
}

void RegisterGallery() {
    // The scene is called "gallery", while OpenPage looks for the object "Gallery" that
    // BuildGallery puts into it.
    Scenes::Register({.buildIndex = 91, .name = "gallery", .build = BuildGallery});
    Console::Add("gallery.page", "NAME: shows a page of the gallery, as \"gallery.page Showroom\"", &OpenPage);
}

} // namespace devtools
