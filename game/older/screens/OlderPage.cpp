/*
 * Builds the frame that the pages share and fills it from what a page describes. Each event, be it
 * opening, a tab, a list, a card or the action, first updates the choice, then calls the page's
 * own hook, and then Refresh, which asks Describe for a whole new view and writes it into the
 * controls. The frame is built once with blank names and texts. _shown remembers what the cards
 * display, so that Refresh touches only those that differ.
 */
#include "game/older/screens/OlderPage.h"

#include "engine/scene/Scene.h"
#include "game/career/currencies/CurrencyHelper.h"
#include "game/career/currencies/PriceText.h"
#include "game/foundation/helpers/Placing.h"
#include "game/menus/garage/BusStudio.h"
#include "game/menus/yard/YardCamera.h"
#include "game/ui/buttons/CardLooks.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/ScreenFrame.h"
#include "game/ui/widgets/WidgetLooks.h"

#include <algorithm>

using namespace engine;
using namespace ui;
using menus::AddYardFrame;
using menus::BusPhoto;
using menus::BusStudio;
using menus::ShowBusInFrame;
using menus::YardCamera;
using menus::YardFrame;

namespace older {

COMPONENT_CODE(OlderPageCard)
COMPONENT_CODE(OlderPage)

// --- A card ---

void OlderPageCard::Build(CardButton& sample) {
    OlderPageCard& card = sample.GetObject().AddComponent<OlderPageCard>();
    SceneObject& content = GetCardContent(sample);
    content.GetComponent<LinearLayout>()->padding = {8, 8, 8, 12};
    content.GetComponent<LinearLayout>()->spacing = 2.0f;
    card.picture = &content.AddChild("Picture").AddComponent<Image>();
    card.picture->takesPointers = false;
    card.picture->box.radius = 20.0f;
    // The card's width less the padding of 8 on either side: 236 - 16 = 220.
    FixSize(*card.picture, {size.x - 16.0f, 127.0f});
    card.icon = &AddIcon(card.picture->GetObject(), Icon::Bus, 88.0f);
    card.icon->keepsAspect = true;
    card.icon->GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {}, {200.0f, 96.0f});
    card.title = &FillRow(AddLine(content, " ", 27.0f, colors::ink));
    CenterText(*card.title);
    card.note = &FillRow(AddLine(content, " ", 25.0f, colors::softInk));
    CenterText(*card.note);
    Image& mark = sample.GetObject().AddChild("Mark").AddComponent<Image>();
    mark.takesPointers = false;
    mark.box = {.top = colors::leaf, .bottom = Shade(colors::leaf, 0.9f), .radius = 20.0f};
    mark.GetComponent<RectTransform>()->Place({0, 1}, {14, -14}, {40, 40});
    AddIcon(mark.GetObject(), Icon::Plus, 26.0f).GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {}, {26, 26});
    card.mark = &mark.GetObject();
}

void OlderPageCard::Show(const OlderCard& card) {
    const auto showIcon = [this](Ref<Sprite> sprite, Color color) {
        icon->SetSprite(sprite);
        icon->SetColor(color);
    };
    // Set each time, even to an empty font, since a card shows other content later and would else
    // keep the last one's font.
    TextStyle style = title->GetStyle();
    style.font = card.font;
    title->SetStyle(style);
    title->SetText(card.title);
    note->SetText(card.note.empty() ? " " : card.note);
    mark->SetActive(card.isMarked);
    // Only an Icon or a Sprite needs the icon; a photo or a colour fills the picture itself.
    icon->GetObject().SetActive(!std::holds_alternative<BusPhoto>(card.picture) &&
                                !std::holds_alternative<Color>(card.picture));
    if (const BusPhoto* photo = std::get_if<BusPhoto>(&card.picture)) {
        picture->SetColor(Color::White());
        return BusStudio::Get().Photograph(*picture, *photo);
    }
    // Reached by all but photos. The card may have shown a bus before, so the studio has to let go
    // of this picture before something else is drawn on it.
    BusStudio::Get().Forget(*picture);
    picture->SetColor(colors::shadedPaper);
    if (const Color* color = std::get_if<Color>(&card.picture)) {
        picture->SetColor(*color);
    } else if (const Icon* one = std::get_if<Icon>(&card.picture)) {
        // Goes by the order of the enum: icons up to Gift are drawn untinted, later ones in sky. A
        // new icon's place in the enum therefore decides its colour.
        const bool hasOwnColors = *one <= Icon::Gift;
        showIcon(GetIcon(*one), hasOwnColors ? Color::White() : colors::sky);
    } else {
        const Ref<Sprite> sprite = std::get<Ref<Sprite>>(card.picture);
        // Without a sprite, or with one that has no texture, it is tinted like a plain icon.
        showIcon(sprite, sprite && sprite->texture ? Color::White() : colors::sky);
    }
}

// --- The frame ---

void OlderPage::BuildFrame() {
    const YardFrame frame = AddYardFrame(*this, OlderPageCard::size);
    _cards = &frame.cards;
    OlderPageCard::Build(*frame.cards.GetSamplerCard());
    _menuMovement = &GetObject().AddComponent<MenuMovement>();
    // Takes the part's present place as its open one, so the part must be laid out before this
    // call. The paper, for instance, waits 700 to the right of its home, and the cards 400 below
    // theirs.
    const auto comeFrom = [this](SceneObject& part, Vector2 away) {
        const Ref<RectTransform> rect = part.GetComponent<RectTransform>();
        const Vector2 home = rect->GetAnchoredPosition();
        _menuMovement->menuElements.push_back(
            {.canvasTransform = rect, .anchorPosopen = home, .anchorPosClose = home + away});
    };
    comeFrom(frame.paper, {700.0f, 0.0f});
    comeFrom(*frame.cards.GetObject().GetParent(), {0.0f, -400.0f});
    // Six here and eight in the lists below are the most that a view can name; ShowTabs puts the
    // real names in later.
    _tabs = &AddNamedTabs(AddBar(*this), std::vector<std::string>(6, " "));
    LinearLayout& second = AddRow(GetObject());
    second.GetComponent<RectTransform>()->Place({0, 1}, {48.0f, -146.0f}, {1200.0f, 76.0f});
    _lists = &AddNamedTabs(second.GetObject(), std::vector<std::string>(8, " "));

    _heading = &AddHeading(frame.paper, " ");
    LinearLayout& controls = AddColumn(frame.paper, 12.0f);
    controls.expandsWidth = true;
    _controls = &controls.GetObject();
    LinearLayout& facts = AddColumn(frame.paper, 9.0f);
    facts.expandsWidth = true;
    _facts = &facts.GetObject();
    _text = &AddText(frame.paper, " ", TextKind::Small, colors::softInk);
    AddSpace(frame.paper);
    _sum = &AddLine(frame.paper, " ", 46.0f, colors::ink);
    _action = &AddButton(frame.paper, " ", ButtonKind::Primary);
    FixHeight(*_action, 104.0f);
    AddMenuKey(*_action, MenuKey::Yes);
    // Last, when all the controls above exist, so a page may reach them while it adds its own.
    AddControls(*_controls);
}

void OlderPage::OnInit() {
    CanvasScreen::OnInit();
    _tabs->OnChosen.Add(this, [this](int /*tab*/) {
        // Silently, as ListChosen follows anyway; a raised choice would run OnTab and Refresh
        // twice.
        _lists->ChooseSilently(0);
        ListChosen(0);
    });
    _lists->OnChosen.Add(this, &OlderPage::ListChosen);
    _cards->OnCardButtonSelected.Add(this, &OlderPage::CardChosen);
    _action->OnClicked.Add(this, &OlderPage::ActionPressed);
}

void OlderPage::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    _tabs->ChooseSilently(0);
    _lists->ChooseSilently(0);
    _card = -1;
    // With nothing remembered, ShowCards builds its cards anew and draws each of them, instead of
    // trusting what an earlier visit left.
    _shown.clear();
    ShowBehind();
    // After the choices are reset and before Refresh, so that a page can choose another tab, list
    // or card here and have it shown at once.
    Begin();
    Refresh();
    _menuMovement->Open();
}

void OlderPage::OnCloseStart() {
    CanvasScreen::OnCloseStart();
    _menuMovement->Close();
    YardCamera::ShowYardWithOwnBus();
}

void OlderPage::ShowBehind() { ShowBusInFrame(*this); }

// --- What the player does ---

void OlderPage::ListChosen(int /*list*/) {
    // The number belonged to the cards of the former list. It is dropped before OnTab, which may
    // choose a new one.
    _card = -1;
    OnTab();
    Refresh();
}

void OlderPage::CardChosen(Ref<CardButton> card) {
    // ShowCards selects cards by itself; taken for a player's choice, that would lead through
    // Refresh back into ShowCards.
    if (_isChoosingItself || !card) {
        return;
    }
    const auto& cards = _cards->GetCardButtons();
    _card = static_cast<int>(std::ranges::find(cards, card) - cards.begin());
    OnCard();
    Refresh();
}

void OlderPage::ActionPressed() {
    // A press counts only when the look that began with the last one is over, so a quick second
    // press doesn't act twice.
    if (!_look.IsOver()) {
        return;
    }
    _look.Begin();
    Act();
    if (GetScreenState() == ScreenState::Open) { // it may have led to another screen
        Refresh();
    }
}

// --- What it shows ---

static void ShowTabs(NamedTabs& tabs, const std::vector<std::string>& names) {
    tabs.GetObject().SetActive(!names.empty());
    const int chosen = tabs.GetChosen(); // still the same when they are there again
    tabs.SetNames(names);
    // Again silent, since a raised choice would end in Refresh, which is what calls this.
    tabs.ChooseSilently(chosen);
}

// Cards of which only the words have changed stay where they are.
void OlderPage::ShowCards(const std::vector<OlderCard>& cards) {
    _isChoosingItself = true;
    // Another number of cards means new ones, and clearing _shown has each of them drawn. From 5
    // cards to 3, all 3 are drawn; from 5 to 5 with one changed note, just that one is.
    if (cards.size() != _shown.size()) {
        _cards->Initialize<OlderPageCard>(static_cast<int>(cards.size()));
        _shown.clear();
    }
    for (std::size_t i = 0; i < cards.size(); ++i) {
        if (i >= _shown.size() || cards[i] != _shown[i]) {
            _cards->GetCardButtons()[i]->GetComponent<OlderPageCard>()->Show(cards[i]);
        }
    }
    _shown = cards;
    _cards->GetObject().SetActive(!cards.empty());
    // Keeps the choice across a refresh if such a card still exists: with card 4 chosen, 5 cards
    // keep it, while 4 cards end at index 3 and it becomes -1.
    _card = _card < static_cast<int>(cards.size()) ? _card : -1;
    if (_card >= 0) {
        _cards->SetCardAsSelected(_card);
    } else {
        _cards->ResetCardSelection();
    }
    _isChoosingItself = false;
}

void OlderPage::Refresh() {
    const OlderView view = Describe();
    ShowTabs(*_tabs, view.tabs);
    ShowTabs(*_lists, view.lists);
    ShowCards(view.cards);
    _heading->SetText(view.heading);
    // The rows aren't compared as the cards are, but made afresh at each refresh.
    foundation::DestroyAllChild(*_facts);
    for (const OlderFact& fact : view.facts) {
        SceneObject& row = AddRow(*_facts, 12.0f).GetObject();
        FillRow(AddLine(row, fact.name, 26.0f, colors::softInk, false));
        AddLine(row, fact.value, 26.0f, colors::ink, true, HorizontalAlignment::Right);
    }
    _text->GetObject().SetActive(!view.text.empty());
    _text->SetText(view.text);
    // A price wins over the sum when a view gives both; with neither, the line stays as a blank.
    _sum->SetText(view.price ? GetPriceText(*view.price) : view.sum.empty() ? " " : view.sum);
    // The colour only warns. Whether the button can be pressed is up to canAct, which the page
    // must set itself.
    _sum->SetColor(view.price && !career::CurrencyHelper::CanBuy({*view.price}) ? colors::berry : colors::ink);
    _action->GetObject().SetActive(!view.action.empty());
    _action->GetComponentInChildren<Label>(true)->SetText(view.action);
    _action->SetInteractable(view.canAct);
}

} // namespace older
