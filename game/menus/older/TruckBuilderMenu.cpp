#include "game/menus/older/TruckBuilderMenu.h"

#include "engine/core/Format.h"
#include "engine/scene/Scene.h"
#include "game/career/currencies/CurrencyHelper.h"
#include "game/career/player/PlayerData.h"
#include "game/career/rewards/CreditReward.h"
#include "game/foundation/helpers/Placing.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/garage/deals/BusDeals.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/menus/YardBus.h"
#include "game/menus/garage/NewGarageScreen.h"
#include "game/menus/showroom/ShowRoomTruckCard.h"
#include "game/menus/yard/YardCamera.h"
#include "game/menus/yard/YardFrame.h"
#include "game/ui/buttons/CardLooks.h"
#include "game/ui/messages/Toast.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenFrame.h"
#include "game/ui/widgets/WidgetLooks.h"

#include <algorithm>

using namespace engine;
using namespace ui;
using garage::BuilderItem;
using garage::BuilderStageID;
using garage::GarageSaveData;

namespace menus {

COMPONENT_CODE(BuilderItemCard)
COMPONENT_CODE(TruckBuilderMenu)

static constexpr const char* stageNames[] = {"Brand", "Chassis", "Engine", "Gearbox", "Cabin"};

static BuilderStageID GetStage(std::size_t place) { return static_cast<BuilderStageID>(place + 1); }

// --- How it looks ---

void BuilderItemCard::Build(CardButton& sample) {
    BuilderItemCard& card = sample.GetObject().AddComponent<BuilderItemCard>();
    SceneObject& content = GetCardContent(sample);
    content.GetComponent<LinearLayout>()->spacing = 2.0f;
    card.icon = &AddIcon(content, Icon::Bus, 96.0f);
    card.icon->keepsAspect = true;
    FixSize(*card.icon, {size.x - 32.0f, 100.0f});
    card.itemName = &FillRow(AddLine(content, " ", 27.0f, colors::ink));
    CenterText(*card.itemName);
    card.spec = &FillRow(AddLine(content, " ", 23.0f, colors::softInk, false));
    CenterText(*card.spec);
    card.priceText = &AddLine(content, " ", 25.0f, colors::softInk);
}

void BuilderItemCard::Show(const BuilderItem& item) {
    const bool isPicture = item.icon && item.icon->texture;
    icon->SetSprite(item.icon);
    icon->SetColor(isPicture ? Color::White() : colors::sky);
    itemName->SetText(item.name);
    spec->SetText(item.spec);
    const bool isLocked = career::PlayerData::Instance()->gameLevel < item.requiredLevel;
    priceText->SetText(isLocked                     ? Format("Level {0}", item.requiredLevel)
                       : item.price.buyingValue > 0 ? GetPriceText(item.price)
                                                    : " ");
}

void TruckBuilderMenu::Build(SceneObject& root) {
    TruckBuilderMenu& screen = root.AddComponent<TruckBuilderMenu>();
    const YardFrame frame = AddYardFrame(screen, BuilderItemCard::size);
    screen._cards = &frame.cards;
    BuilderItemCard::Build(*frame.cards.GetSamplerCard());
    screen._stages =
        &AddNamedTabs(AddBar(screen), std::vector<std::string>(std::begin(stageNames), std::end(stageNames)));
    AddHeading(frame.paper, "Your own bus");
    LinearLayout& chosen = AddColumn(frame.paper, 10.0f);
    chosen.expandsWidth = true;
    screen._chosen = &chosen.GetObject();
    AddSpace(frame.paper);
    screen._totalPrice = &AddLine(frame.paper, " ", 46.0f, colors::ink);
    screen._selectButton = &AddButton(frame.paper, "Next", ButtonKind::Primary);
    FixHeight(*screen._selectButton, 104.0f);
    AddMenuKey(*screen._selectButton, MenuKey::Yes);
}

// --- Opening and closing ---

void TruckBuilderMenu::OnInit() {
    CanvasScreen::OnInit();
    _stages->OnChosen.Add(this, &TruckBuilderMenu::GoTo);
    _cards->OnCardButtonSelected.Add(this, &TruckBuilderMenu::OnItemSelected);
    _selectButton->OnClicked.Add(this, &TruckBuilderMenu::Next);
}

void TruckBuilderMenu::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    _builder = {};
    ShowBusInFrame(*this);
    UpdateUI();
}

void TruckBuilderMenu::OnCloseStart() {
    CanvasScreen::OnCloseStart();
    YardCamera::ShowYard();
    if (const Ref<YardBus> yard = Scenes::FindFirst<YardBus>()) {
        yard->Show();
    }
}

// --- Step by step ---

void TruckBuilderMenu::UpdateUI() {
    const int place = static_cast<int>(_builder.GetStage()) - 1;
    _stages->ChooseSilently(place); // none when only the name is missing
    _items = _builder.GetItems();
    _cards->Initialize<BuilderItemCard>(static_cast<int>(_items.size()), [this](BuilderItemCard& card, int i) {
        card.Show(_items[static_cast<std::size_t>(i)]);
    });
    const BuilderItem* selected = _builder.GetSelected(_builder.GetStage());
    if (!_items.empty()) {
        const auto item = selected ? std::ranges::find(_items, *selected) : _items.begin();
        _cards->OnCardSelected(item != _items.end() ? static_cast<int>(item - _items.begin()) : 0);
    }
    UpdateTruckInfo();
}

void TruckBuilderMenu::UpdateTruckInfo() {
    foundation::DestroyAllChild(*_chosen);
    for (std::size_t i = 0; i < std::size(stageNames); ++i) {
        const BuilderItem* item = _builder.GetSelected(GetStage(i));
        SceneObject& row = AddRow(*_chosen, 12.0f).GetObject();
        FillRow(AddLine(row, stageNames[i], 26.0f, colors::softInk, false));
        AddLine(row, item ? item->name : "-", 26.0f, colors::ink, true, HorizontalAlignment::Right);
    }
    const career::ItemBuyValueData total = _builder.GetTotalPrice();
    _totalPrice->SetText(GetPriceText(total));
    _totalPrice->SetColor(career::CurrencyHelper::CanBuy({total}) ? colors::ink : colors::berry);
    _selectButton->GetComponentInChildren<Label>(true)->SetText(_builder.IsComplete() ? "Buy" : "Next");
}

void TruckBuilderMenu::GoTo(int stage) {
    if (!_builder.GoTo(GetStage(static_cast<std::size_t>(stage)))) {
        ShowToast("Choose the parts before it first");
    }
    UpdateUI();
}

void TruckBuilderMenu::OnItemSelected(Ref<CardButton> card) {
    const auto& cards = _cards->GetCardButtons();
    const auto place = static_cast<std::size_t>(std::ranges::find(cards, card) - cards.begin());
    if (place >= _items.size()) {
        return;
    }
    _builder.Select(_items[place]);
    if (const Ref<YardBus> yard = Scenes::FindFirst<YardBus>()) {
        yard->Show(_builder.GetBuild());
    }
    UpdateTruckInfo();
}

void TruckBuilderMenu::Next() {
    if (!_look.IsOver()) {
        return;
    }
    _look.Begin();
    if (_builder.IsComplete()) {
        return Buy();
    }
    if (const std::optional<int> level = _builder.Confirm()) {
        return ShowToast(Format("Reach Master Level {0} to unlock this.", *level));
    }
    UpdateUI();
}

void TruckBuilderMenu::Buy() {
    if (!GarageSaveData::CanBuy()) {
        return ShowToast("Your garage is full of buses, unlock more slots.");
    }
    std::vector<RewardData> cards =
        garage::BusDeals::Buy(*_builder.GetModel(), _builder.GetBuild(), _builder.GetTotalPrice(),
                              *gameflow::MainMenuController::GetInstance(), {});
    if (cards.empty()) {
        return;
    }
    career::ShowReward(*GetScreenController(), std::move(cards));
    StartRoutine(BringNewBus(this));
}

} // namespace menus
