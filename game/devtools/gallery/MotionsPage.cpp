/*
 * Shows the interface's motions in a grid of named tiles, with a strip from the home screen above
 * it. AddTile returns the picture in a tile; motions that run by themselves go straight onto it.
 * For those that begin with a tap, the button goes on the tile around the picture and calls a
 * small component such as Convoy, CoinFlight or Alarm, which starts the motion. The coin flight
 * also reaches out of the page, to the cash counter in the top bar.
 */
#include "engine/ui/Mask.h"
#include "game/devtools/gallery/GalleryPages.h"
#include "game/menus/home/HomeDecorations.h"
#include "game/ui/motions/ButtonMotions.h"
#include "game/ui/motions/EyeCatchers.h"
#include "game/ui/motions/Motions.h"
#include "game/ui/motions/Transitions.h"
#include "game/ui/sounds/SoundManager.h"
#include "game/ui/widgets/ItemsFly.h"
#include "game/ui/widgets/LayoutHelpers.h"
#include "game/ui/widgets/WidgetLooks.h"

using namespace engine;
using namespace ui;
using menus::HomeScreenShowroomAnimation;
using menus::TruckMarkerAnim;

namespace devtools {

namespace {

constexpr float pictureSize = 96.0f;

// A place in the grid with a name below. Returns what moves in it.
Image& AddTile(SceneObject& grid, std::string name, Icon icon, Color color) {
    // The panel takes its name from a copy; the label may move the string only after that.
    Image& tile = AddPanel(grid, name, PanelKind::Inset);
    Label& label = AddText(tile.GetObject(), std::move(name), TextKind::Small, colors::softInk);
    CenterText(label);
    label.GetComponent<RectTransform>()->SetAnchors({0, 0}, {1, 0}).SetOffsets({8, 12}, {-8, 48});
    Image& picture = AddIcon(tile.GetObject(), icon, pictureSize, color);
    // Raised by 18 from the middle to make room for the label, which takes the strip from 12 to 48
    // above the lower edge.
    picture.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {0, 18}, {pictureSize, pictureSize});
    return picture;
}

// Makes the whole tile the button, so the area to tap is larger than the picture and keeps its
// size when the picture moves. Expects a picture from AddTile, whose parent is the tile.
Button& MakeButton(const Image& picture) {
    SceneObject& tile = *picture.GetObject().GetParent();
    return tile.AddComponent<Button>();
}

void AddEndlessMotions(SceneObject& grid) {
    AddTile(grid, "Stretch", Icon::People, colors::leaf).GetObject().AddComponent<ScaleYAnimation>();
    SineMovement& bobbing = AddTile(grid, "Bob", Icon::Pin, colors::berry).GetObject().AddComponent<SineMovement>();
    bobbing.amplitude = 14.0f;
    bobbing.frequency = 4.0f;
    SineScale& breathing = AddTile(grid, "Breathe", Icon::Star, colors::sun).GetObject().AddComponent<SineScale>();
    breathing.minScale = 0.8f;
    breathing.maxScale = 1.2f;
    UIScaleAnimation& glow =
        AddTile(grid, "Glow", Icon::Lamp, colors::ink).GetObject().AddComponent<UIScaleAnimation>();
    glow.startColor = colors::softInk;
    glow.endColor = colors::sun;
    AddTile(grid, "Load", Icon::Refresh, colors::sky).GetObject().AddComponent<ImageRotation>();
    AddTile(grid, "Wiggle", Icon::Gift, Color::White()).GetObject().AddComponent<WiggleAnimation>();

    Image& target = AddTile(grid, "Tap here", Icon::Job, colors::ink);
    Image& ring = target.GetObject().GetParent()->AddChild("Pulse").AddComponent<Image>();
    // Puts the ring behind the picture, which was there before it. It shares the picture's centre
    // at 18 above the middle, and a radius of 45 on a side of 90 makes it round.
    ring.GetObject().SetAsFirstSibling();
    ring.takesPointers = false;
    ring.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {0, 18}, {90, 90});
    ring.box.radius = 45.0f;
    ring.SetColor(colors::sky);
    ring.GetObject().AddComponent<RadialPulseAnimation>().scaleTo = 2.0f;

    SceneObject& faded = AddTile(grid, "Fade", Icon::Moon, colors::lightNight).GetObject();
    FadeImage& fade = faded.AddComponent<FadeImage>();
    // The CanvasGroup sits on the picture's own object, so the tile and its label keep their full
    // strength.
    fade._fadeImage = &faded.AddComponent<CanvasGroup>();
    fade._fadeStrenth = 0.15f;
    fade._1 = 0.4f;
}

// --- Those that begin with a tap ---

// Buses that come and go one after the other.
class Convoy : public Component {
    COMPONENT(Convoy, Component)

public:
    TweenBase::Elements elements;
    FIELDS(elements)

    void Move() {
        // Taps during a motion are dropped before the flag changes. If it changed anyway, it would
        // no longer tell where the buses are, and the next tap would move them the wrong way.
        if (!TweenBase::isTweening(elements)) {
            _isHere = !_isHere;
            TweenBase::groupTransition(elements, _isHere ? transitionType::moveIn : transitionType::moveOut);
        }
    }

private:
    // True at first because AddConvoy puts the buses in view, so the first tap sends them away.
    bool _isHere = true;
};

// Coins that fly to the cash in the top bar.
class CoinFlight : public Component {
    COMPONENT(CoinFlight, Component)

public:
    Ref<ItemsFlyManager> manager;
    FIELDS(manager)

    void Begin() {
        // Looked up at the tap and not while building, because BuildGallery adds the top bar after
        // the pages. The counter's first child must be the image the coins fly to.
        const SceneObject* counter = GetObject().GetRoot().FindChild("Bar/Cash");
        manager->_itemsFlyTargets = {{ItemFlyIconType::Cash, counter->GetChild(0).GetComponent<Image>()}};
        manager->PlayFlyAnimation(ItemFlyIconType::Cash, {}, Color::White(), 10);
    }

private:
    void WhenStarted() {
        // Tied to the first coin, so that a flight of ten makes one sound and not ten.
        manager->OnFirstItemReached.Add(this, [](ItemFlyIconType) {
            SoundManager::Play(SoundType::CashCollect, static_cast<bool>(SoundManager::GetInstance()));
        });
    }
};

COMPONENT_CODE(Convoy)
COMPONENT_CODE(CoinFlight)

void AddConvoy(SceneObject& grid) {
    Image& first = AddTile(grid, "Slide (tap)", Icon::Bus, colors::berry);
    SceneObject& tile = *first.GetObject().GetParent();
    Convoy& convoy = tile.AddComponent<Convoy>();
    tile.AddComponent<Button>().OnClicked.AddAuthored(&convoy, &Convoy::Move);
    // Counts -1, 0, 1 and gives both position and delay: the buses stand at -62, 0 and 62 and wait
    // 0, 0.12 and 0.24. The first round uses the picture that AddTile has already made, the others
    // add their own.
    int place = -1;
    for (const Color color : {colors::berry, colors::sun, colors::sky}) {
        Image& bus = place < 0 ? first : AddIcon(tile, Icon::Bus, pictureSize, color);
        bus.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {static_cast<float>(place) * 62.0f, 18}, {60, 60});
        UIElement& element = bus.GetObject().AddComponent<UIElement>();
        element.delay = 0.12f * static_cast<float>(place + 1);
        element.outDistance = 90.0f;
        // Move checks and moves exactly what is listed here, in this order.
        convoy.elements.emplace_back(&element);
        ++place;
    }
}

void AddCoinFlight(SceneObject& grid) {
    Image& picture = AddTile(grid, "Fly (tap)", Icon::Cash, Color::White());
    SceneObject& tile = *picture.GetObject().GetParent();
    SceneObject& sample = tile.AddChild("Flight");
    RectTransform& area = sample.AddComponent<RectTransform>();
    // One area serves as both container and spread, in the same place as the picture of the tile.
    area.Place({0.5f, 0.5f}, {0, 18}, {130, 90});
    ItemsFlyingAnimation& flight = sample.AddComponent<ItemsFlyingAnimation>();
    flight.container = &area;
    flight.spred = &area;
    flight.itemIcon = &AddIcon(sample, Icon::Cash, 56.0f);
    // The sample stays switched off on the tile; a tap reaches it through the manager, which is
    // given its ItemsFlyingAnimation below.
    sample.SetActive(false);
    ItemsFlyManager& manager = tile.AddComponent<ItemsFlyManager>();
    manager._itemsFlyingAnimation = &flight;
    CoinFlight& coins = tile.AddComponent<CoinFlight>();
    coins.manager = &manager;
    tile.AddComponent<Button>().OnClicked.AddAuthored(&coins, &CoinFlight::Begin);
}

// Links the tile's button to a motion that sits on the picture. Ring searches downwards from the
// tile, so the ButtonScaleAnimation has to be on the tile or below it.
class Alarm : public Component {
    COMPONENT(Alarm, Component)

public:
    void Ring() { GetComponentInChildren<ButtonScaleAnimation>()->StartPulseAnimation(); }
};

COMPONENT_CODE(Alarm)

void AddButtonMotions(SceneObject& grid) {
    // MakeButton returns the tile's button, so here the motion is added to the tile and not to the
    // picture, unlike the alarm below.
    MakeButton(AddTile(grid, "Press (tap)", Icon::Check, colors::leaf))
        .GetObject()
        .AddComponent<ButtonInUotAnimation>();
    Image& office = AddTile(grid, "Alarm (tap)", Icon::Company, colors::sky);
    office.GetObject().AddComponent<ButtonScaleAnimation>().maxScale = 1.25f;
    Button& button = MakeButton(office);
    button.OnClicked.AddAuthored(&button.GetObject().AddComponent<Alarm>(), &Alarm::Ring);
}

// --- What the home screen has ---

void AddMarker(SceneObject& grid) {
    TruckMarkerAnim::Add(AddTile(grid, "Marker", Icon::Bus, colors::sky).GetObject(), 30.0f);
}

void AddShowroomStrip(SceneObject& window) {
    SceneObject& strip = AddPanel(window, "Showroom strip", PanelKind::Inset).GetObject();
    strip.AddComponent<LayoutElement>().preferredSize.y = 84.0f;
    // Cuts off what moves past the ends of the strip.
    strip.AddComponent<Mask>();
    HomeScreenShowroomAnimation::Add(strip);
}

} // namespace

void BuildMotionsPage(SceneObject& page) {
    SceneObject& window = AddGalleryWindow(AddGalleryWindows(page, galleryMargin), "Motions", 1.0f);
    AddShowroomStrip(window);
    GridLayout& grid = window.AddChild("Grid").AddComponent<GridLayout>();
    grid.spacing = {gap, gap};
    ResponsiveGridLayout& cells = grid.GetObject().AddComponent<ResponsiveGridLayout>();
    // The calls below add 13 tiles, which fill two rows of seven but for one place. A fifteenth
    // tile would start a third row and need more height.
    cells.columnCount = 7;
    cells.aspectRatio = 1.25f;
    cells.minCellSize = {120, 120};
    cells.maxCellSize = {400, 272};
    AddEndlessMotions(grid.GetObject());
    AddButtonMotions(grid.GetObject());
    AddConvoy(grid.GetObject());
    AddCoinFlight(grid.GetObject());
    AddMarker(grid.GetObject());
}

} // namespace devtools
