/*
 * Shows a showroom in which a window of details follows the bus chosen in a carousel, with a
 * picker to try other paints. AddBuses and AddDetails make the widgets and store references to
 * them in Showroom, which needs them all before it starts. After that the two selectors drive it:
 * a bus card leads to ShowBus and a colour card to Paint. Cards and models are matched by
 * position, so reordering one without the other breaks the page.
 */
#include "game/devtools/gallery/GalleryPages.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/ui/buttons/CardLooks.h"
#include "game/ui/motions/ButtonMotions.h"
#include "game/ui/widgets/WidgetLooks.h"

#include <array>

using namespace engine;
using namespace ui;

namespace devtools {

namespace {

// Being an IRequiredPlayerLevel lets a model be passed straight to the lock on its card.
struct Model : IRequiredPlayerLevel {
    std::string name;
    Color color;
    int price;
    int level;
    std::array<float, 3> figures; // speed, comfort, range; 0..1
    int engine;                   // of 6 levels

    // A struct with virtual methods is not an aggregate, so the brace lists in models need this
    // constructor.
    Model(std::string n, Color c, int p, int l, std::array<float, 3> f, int e)
        : name(std::move(n)), color(c), price(p), level(l), figures(f), engine(e) {}
    int GetRequiredLevel() const override { return level; }
};

const std::vector<Model> models = {
    {"Sparrow", colors::leaf, 45000, 1, {0.35f, 0.3f, 0.4f}, 1},
    {"Mynah", colors::sky, 82000, 1, {0.45f, 0.5f, 0.45f}, 2},
    {"Hornbill", colors::berry, 125000, 1, {0.6f, 0.55f, 0.7f}, 3},
    {"Kite", colors::sun, 168000, 1, {0.8f, 0.5f, 0.6f}, 4},
    {"Peacock", Color::FromHex(0x1FA7A0), 240000, 5, {0.7f, 0.95f, 0.75f}, 4},
    {"Heron", Color::FromHex(0x8A63D2), 310000, 9, {0.85f, 0.8f, 0.95f}, 5},
    {"Eagle", Color::FromHex(0x3C4A80), 420000, 14, {1.0f, 0.9f, 0.9f}, 6},
};

const std::vector<Color> paints = {colors::berry, colors::sun, colors::leaf, colors::sky, Color::FromHex(0x8A63D2),
                                   colors::ink};

// AddBuses calls Build on the sampler card alone, while Show is called for every card of the
// carousel and relies on tile, name, price and lock being set there.
class BusCard : public Component {
    COMPONENT(BusCard, Component)

public:
    Ref<Image> tile;
    Ref<Label> name;
    Ref<Label> price;
    Ref<PlayerLevelLockUI> lock;
    FIELDS(tile, name, price, lock)

    void Build() {
        SceneObject& content = GetCardContent(*GetComponent<CardButton>());
        tile = &content.AddChild("Tile").AddComponent<Image>();
        // The tile covers much of the card and would otherwise catch the taps and drags meant for
        // the card itself.
        tile->takesPointers = false;
        tile->GetComponent<RectTransform>()->SetSize({248.0f, 176.0f});
        // Shades of white leave the hue to SetColor in Show, so one tile serves every model.
        tile->box = {.top = Shade(Color::White(), 1.0f), .bottom = Shade(Color::White(), 0.82f), .radius = 20.0f};
        AddIcon(tile->GetObject(), Icon::Bus, 146.0f);
        name = &AddText(content, "Bus", TextKind::Title);
        price = &AddText(content, "0", TextKind::Body, colors::softInk);
        lock = &AddLevelLock(tile->GetObject());
    }

    void Show(const Model& model) {
        tile->SetColor(model.color);
        name->SetText(model.name);
        price->SetText("<sprite name=Cash> " + foundation::CashFormatUtility::ToCashFormat(model.price));
        lock->Initialize(model);
    }
};

class Showroom : public Component {
    COMPONENT(Showroom, Component)

public:
    Ref<CardButtonsSelector> buses;
    Ref<CardButtonsSelector> colors;
    Ref<Label> name;
    std::vector<Ref<AnimatedFillBar>> figures;
    Ref<LevelBarUI> engineLevel;
    Ref<Image> picture;
    Ref<Button> buy;
    FIELDS(buses, colors, name, figures, engineLevel, picture, buy)

private:
    void WhenStarted() {
        // The handlers are added before the cards are made and the first one is selected, so that
        // this first selection can already fill the details.
        buses->OnCardButtonSelected.Add(this, &Showroom::ShowBus);
        colors->OnCardButtonSelected.Add(this, &Showroom::Paint);
        buses->Initialize<BusCard>(static_cast<int>(models.size()),
                                   [](BusCard& card, int i) { card.Show(models[static_cast<std::size_t>(i)]); });
        // Counted from 0, so the page opens with the third model, Hornbill.
        buses->SetCardAsSelected(2);
    }

    void ShowBus(Ref<CardButton> card) {
        // The card's place among its siblings is the index into models. Any other object put in
        // front of the cards would shift every lookup.
        const Model& model = models[static_cast<std::size_t>(card->GetObject().GetSiblingIndex())];
        name->SetText(model.name);
        // The loop runs over the bars, so there must be no more of them than the three figures of
        // a model.
        for (std::size_t i = 0; i < figures.size(); ++i) {
            figures[i]->UpdateFillAmount(model.figures[i], 0.8f);
        }
        engineLevel->Initialize(6, model.engine);
        picture->SetColor(model.color);
        // The picture is back in the model's own colour, so a paint chosen for the bus before no
        // longer applies.
        colors->ResetCardSelection();
        // A bus can be bought only while the lock on its card is fully invisible. The lock was set
        // up by BusCard::Show, so the level rule is not repeated here; the price plays no part.
        buy->SetInteractable(card->GetComponent<BusCard>()->lock->_container->alpha == 0.0f);
    }

    // Only the picture changes. The model keeps its colour, which returns the next time its card
    // is chosen.
    void Paint(Ref<CardButton> card) { picture->SetColor(card->GetImg()->GetColor()); }
};

COMPONENT_CODE(BusCard)
COMPONENT_CODE(Showroom)

SceneObject& AddFigure(SceneObject& window, std::string name) {
    LinearLayout& column = AddColumn(window, 4.0f);
    column.expandsWidth = true;
    AddText(column.GetObject(), std::move(name), TextKind::Small, colors::softInk);
    return column.GetObject();
}

void AddBuses(SceneObject& windows, Showroom& showroom) {
    SceneObject& window = AddGalleryWindow(windows, "Showroom", 1.9f);
    AddText(window, "Drag the cards, tap one, or go round with the arrows.", TextKind::Body, colors::softInk);
    AddSpace(window);
    showroom.buses = &AddCarousel(window, {280.0f, 300.0f});
    showroom.buses->GetSamplerCard()->GetObject().AddComponent<BusCard>().Build();
    AddSpace(window);
    AddText(window, "Paint it", TextKind::Title);
    showroom.colors = &AddColorPicker(window, paints);
}

void AddDetails(SceneObject& windows, Showroom& showroom) {
    SceneObject& window = AddGalleryWindow(windows, "Bus", 1.0f);
    // Must come before any text is added: the only label so far is the window's title, so ShowBus
    // replaces the title "Bus" with the model's name.
    showroom.name = window.GetComponentInChildren<Label>(true);
    Image& picture = AddIcon(window, Icon::Bus, 150.0f, colors::berry);
    picture.keepsAspect = true;
    showroom.picture = &picture;
    // Same order as Model::figures, since ShowBus pairs bars and values by index: for Peacock, 0.7
    // goes to speed, 0.95 to comfort and 0.75 to range.
    showroom.figures = {&AddAnimatedBar(AddFigure(window, "Speed"), colors::sky),
                        &AddAnimatedBar(AddFigure(window, "Comfort"), colors::leaf),
                        &AddAnimatedBar(AddFigure(window, "Range"), colors::sun)};
    showroom.engineLevel = &AddLevelPips(AddFigure(window, "Engine"));
    AddSpace(window);
    Button& buy = AddButton(window, "Buy", ButtonKind::Primary, Icon::Bus);
    buy.GetObject().AddComponent<ButtonInUotAnimation>();
    showroom.buy = &buy;
}

} // namespace

void BuildShowroomPage(SceneObject& page) {
    SceneObject& windows = AddGalleryWindows(page, galleryMargin);
    Showroom& showroom = page.AddComponent<Showroom>();
    AddBuses(windows, showroom);
    AddDetails(windows, showroom);
}

} // namespace devtools
