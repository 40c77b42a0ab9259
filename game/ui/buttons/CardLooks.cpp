#include "game/ui/buttons/CardLooks.h"

#include "engine/ui/Canvas.h"
#include "game/ui/MoreShade.h"
#include "game/ui/sounds/ButtonSoundManager.h"
#include "game/ui/widgets/ScrollViewExtension.h"

using namespace engine;

namespace ui {

COMPONENT_CODE(CardFocus)

void CardFocus::Show(Ref<CardButton> card) {
    constexpr float speed = 3.5f; // a third of a second
    StopAllRoutines();
    if (GetObject().IsActive()) {
        StartRoutine(ScrollViewExtension::FocusOnItemCoroutine(view, card->GetComponent<RectTransform>(), speed));
    }
}

namespace {

// Makes a selectable button of what can be seen already.
CardButton& MakeCard(Image& face, ButtonSoundType sound) {
    SceneObject& object = face.GetObject();
    Button& button = object.AddComponent<Button>();
    button.pressedColor = {0.92f, 0.92f, 0.92f, 1.0f};
    ButtonOnClickSound& click = object.AddComponent<ButtonOnClickSound>();
    click.soundType = sound;
    button.OnClicked.AddAuthored(&click, &ButtonOnClickSound::OnClick);
    object.AddComponent<ButtonArray>().SetBtns({&button});
    CardButton& card = object.AddComponent<CardButton>();
    card._image = &face;
    return card;
}

Image& AddRing(SceneObject& card, float distance, float width, float radius) {
    Image& ring = card.AddChild("Selected").AddComponent<Image>();
    ring.takesPointers = false;
    ring.GetComponent<RectTransform>()->Stretch(-distance, -distance, -distance, -distance);
    ring.box = {.radius = radius + distance, .ring = width};
    ring.SetColor(colors::sun);
    return ring;
}

Button& AddArrow(SceneObject& row, bool pointsLeft, Ref<CanvasGroup>& group) {
    Button& arrow = AddIconButton(row, Icon::Forward, ButtonKind::Quiet, 72.0f);
    arrow.GetObject().GetChild(0).SetLocalEulerAngles({0, 0, pointsLeft ? 180.0f : 0.0f});
    group = &arrow.GetObject().AddComponent<CanvasGroup>();
    return arrow;
}

} // namespace

CardButton& AddCardButton(SceneObject& parent, Vector2 size) {
    Image& face = AddPanel(parent, "Card", PanelKind::Card);
    SceneObject& object = face.GetObject();
    face.GetComponent<RectTransform>()->SetSize(size);
    LayoutElement& element = object.AddComponent<LayoutElement>();
    element.smallestSize = size;
    element.preferredSize = size;
    LinearLayout& column = AddColumn(object, 6.0f);
    column.alignment = ChildAlignment::UpperCenter;
    column.padding = {16.0f, 16.0f, 16.0f, 16.0f};
    column.GetComponent<RectTransform>()->Stretch();
    CardButton& card = MakeCard(face, ButtonSoundType::Click);

    Image& ring = AddRing(object, 0.0f, 6.0f, face.box.radius);
    card._markerGO = &ring.GetObject();
    Image& check = ring.GetObject().AddChild("Check").AddComponent<Image>();
    check.takesPointers = false;
    check.GetComponent<RectTransform>()->Place({1, 1}, {-10, -10}, {44, 44});
    check.box = {.top = Shade(colors::sun, 1.2f), .bottom = colors::sun, .radius = 22.0f};
    AddIcon(check.GetObject(), Icon::Check, 30.0f, colors::ink);
    return card;
}

SceneObject& GetCardContent(const CardButton& card) { return card.GetObject().GetChild(0); }

CardButtonsSelector& AddTabs(SceneObject& parent, const std::vector<Tab>& tabs) {
    constexpr float height = 72.0f;
    Image& rail = AddPanel(parent, "Tabs", PanelKind::Glass);
    rail.box.radius = height / 2 + 8.0f;
    LinearLayout& row = rail.GetObject().AddComponent<LinearLayout>();
    row.isVertical = false;
    row.spacing = 4.0f;
    row.padding = {8.0f, 8.0f, 8.0f, 8.0f};
    CardButtonsSelector& selector = rail.GetObject().AddComponent<CardButtonsSelector>();
    for (const Tab& tab : tabs) {
        Image& face = rail.GetObject().AddChild(tab.name).AddComponent<Image>();
        SceneObject& object = face.GetObject();
        face.box.radius = height / 2;
        LinearLayout& content = object.AddComponent<LinearLayout>();
        content.isVertical = false;
        content.spacing = smallGap;
        content.alignment = ChildAlignment::MiddleCenter;
        content.padding = {18.0f, 0.0f, 18.0f, 0.0f};
        LayoutElement& element = object.AddComponent<LayoutElement>();
        element.smallestSize.y = height;
        element.preferredSize.y = height;

        Image& icon = AddIcon(object, tab.icon, 44.0f);
        Label& name = AddText(object, tab.name, TextKind::Title, colors::ink);
        CardButton& card = MakeCard(face, ButtonSoundType::SwitchTab);
        card._markerGO = &name.GetObject();
        const auto addColors = [&card](Image& image, Color selected, Color normal) {
            CardButtonColorChanger& changer = card.GetObject().AddComponent<CardButtonColorChanger>();
            changer.imageColorToChange = &image;
            changer.selectedColor = selected;
            changer.unSelectedColor = normal;
        };
        addColors(face, colors::sun, colors::sun.WithAlpha(0.0f));
        addColors(icon, colors::ink, colors::softSnow);
        selector._cardButtons.emplace_back(&card);
    }
    selector.Initialize();
    return selector;
}

CardButtonsSelector& AddCarousel(SceneObject& parent, Vector2 cardSize) {
    constexpr float margin = 26.0f; // for the shadows of the cards
    LinearLayout& row = AddRow(parent, smallGap);
    row.GetObject().SetName("Carousel");
    row.GetObject().SetActive(false); // until it knows its sample
    CardButtonsSelector& selector = row.GetObject().AddComponent<CardButtonsSelector>();
    selector._previousButton = &AddArrow(row.GetObject(), true, selector._previousButtonCanvas);

    SceneObject& view = row.GetObject().AddChild("View");
    view.AddComponent<Graphic>();
    view.AddComponent<Mask>();
    LayoutElement& room = view.AddComponent<LayoutElement>();
    room.smallestSize = {cardSize.x, cardSize.y + 2 * margin};
    room.preferredSize = room.smallestSize;
    room.flexibleSize.x = 1.0f;
    LinearLayout& cards = AddRow(view, gap);
    cards.padding = {smallGap, margin, smallGap, margin};
    SizeFitter& fitter = cards.GetObject().AddComponent<SizeFitter>();
    fitter.fitsWidth = true;
    ScrollView& scroll = view.AddComponent<ScrollView>();
    scroll.isHorizontal = true;
    scroll.isVertical = false;
    RectTransform& content = *cards.GetComponent<RectTransform>();
    content.SetPivot({0.0f, 0.5f}).SetAnchors({0, 0.5f}, {0, 0.5f});
    content.SetAnchoredPosition({0, 0});
    scroll.content = &content;
    AddMoreShade(view, content, true);

    selector._nextButton = &AddArrow(row.GetObject(), false, selector._nextButtonCanvas);
    selector.cardContainer = &cards.GetObject();
    selector._sampleCardButton = &AddCardButton(cards.GetObject(), cardSize);
    CardFocus& focus = row.GetObject().AddComponent<CardFocus>();
    focus.view = &scroll;
    selector.OnCardButtonSelected.AddAuthored(&focus, &CardFocus::Show);
    row.GetObject().SetActive(true);
    return selector;
}

CardButtonsSelector& AddColorPicker(SceneObject& parent, const std::vector<Color>& choice, float size) {
    LinearLayout& row = AddRow(parent, 20.0f);
    row.padding = {8.0f, 8.0f, 8.0f, 8.0f};
    CardButtonsSelector& selector = row.GetObject().AddComponent<CardButtonsSelector>();
    for (const Color color : choice) {
        Image& face = row.GetObject().AddChild("Color").AddComponent<Image>();
        face.GetComponent<RectTransform>()->SetSize({size, size});
        face.box = {.top = Color::White(),
                    .bottom = Shade(Color::White(), 0.86f),
                    .radius = size / 2,
                    .shadowSize = 8.0f,
                    .shadowOffset = {0, -4}};
        face.SetColor(color);
        CardButton& card = MakeCard(face, ButtonSoundType::Click);
        card._markerGO = &AddRing(face.GetObject(), 8.0f, 5.0f, size / 2).GetObject();
        selector._cardButtons.emplace_back(&card);
    }
    selector.Initialize();
    return selector;
}

} // namespace ui
