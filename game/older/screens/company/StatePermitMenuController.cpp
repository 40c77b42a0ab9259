/*
 * Builds and runs a screen that sells state permits: a carousel of state cards above a row of
 * details for the card in front. Build creates the objects, OnInit connects the events, and each
 * opening makes the cards anew. Selecting a card runs SetDisplayDetails, which stores the state in
 * _infoData; the buy button then buys for _infoData. After a purchase the details, the card and
 * the count are brought up to date, and then OnStatePermitBought is raised.
 */
#include "game/older/screens/company/StatePermitMenuController.h"

#include "engine/core/Format.h"
#include "game/career/permits/StatePermitData.h"
#include "game/company/CompanyDeals.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/older/screens/company/OlderMapPage.h"
#include "game/ui/buttons/CardLooks.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenFrame.h"

#include <algorithm>

using namespace engine;
using namespace ui;
using career::StateInfoData;
using career::StatePermitData;
using career::StateSO;
using company::CompanyDeals;

namespace older {

COMPONENT_CODE(StatePermitCard)
COMPONENT_CODE(StatePermitMenuController)

static constexpr Vector2 cardSize = {320.0f, 390.0f};
static constexpr float focusDelay = 0.5f; // seconds until the card that was asked for comes to the front

// --- How it looks ---

static void BuildCard(SceneObject& content) {
    // The component goes on the card itself, the parent of its content, because the background
    // image is found there. This is the carousel's sampler card; CreateCards asks for one card per
    // state.
    StatePermitCard& card = content.GetParent()->AddComponent<StatePermitCard>();
    card._cardBG = content.GetParent()->GetComponent<Image>();
    card.StateIcon = &AddIcon(content, Icon::Map, 180.0f, colors::sky);
    card.StateName = &AddText(content, "", TextKind::Title);
    LinearLayout& status = AddRow(content, smallGap);
    card.ActivationStatusIcon = &AddIcon(status.GetObject(), Icon::Check, 34.0f, colors::leaf);
    card.ActivationStatusText = &AddText(status.GetObject(), "", TextKind::Small, colors::leaf);
}

static void BuildDetails(SceneObject& content, StatePermitMenuController& menu) {
    LinearLayout& row = AddRow(content, largeGap);
    row.alignment = ChildAlignment::MiddleLeft;
    SceneObject& details = row.GetObject();
    menu.StateIcon = &AddIcon(details, Icon::Map, 150.0f, colors::sky);
    LinearLayout& texts = AddColumn(details, smallGap);
    // A set width for the texts, whatever their length.
    texts.GetObject().AddComponent<LayoutElement>().preferredSize.x = 760.0f;
    menu.StateName = &AddText(texts.GetObject(), "", TextKind::Heading);
    menu.StateDescription = &AddText(texts.GetObject(), "", TextKind::Body, colors::softInk);
    AddSpace(details);
    Image& stamp = AddIcon(details, Icon::Check, 120.0f, colors::leaf);
    menu.PermitLogo = stamp.GetComponent<RectTransform>();
    LinearLayout& price = AddRow(details, smallGap);
    // The row is kept as a whole, so that SetDisplayDetails can hide the cash icon and the amount
    // together.
    menu.StatePriceObj = &price.GetObject();
    AddIcon(price.GetObject(), Icon::Cash, 54.0f);
    menu.StatePermitPrice = &AddText(price.GetObject(), "", TextKind::Number);
    menu.BuyButton = &AddButton(details, "Buy permit", ButtonKind::Primary);
}

void StatePermitMenuController::Build(SceneObject& root) {
    StatePermitMenuController& menu = root.AddComponent<StatePermitMenuController>();
    const ScreenFrame frame = AddScreenFrame(menu, "State permits");
    menu.bought = &AddText(frame.content, "", TextKind::Body, colors::softInk);
    menu.stateSOs = &StateSO::Get();
    menu._regionSO = &world::RegionSO::Get();
    menu.selector = &AddCarousel(frame.content, cardSize);
    BuildCard(GetCardContent(*menu.selector->GetSamplerCard()));
    AddSpace(frame.content);
    BuildDetails(frame.content, menu);
}

// --- What it does ---

void StatePermitMenuController::OnInit() {
    CanvasScreen::OnInit();
    selector->OnCardButtonSelected.Add(this, &StatePermitMenuController::SetDisplayDetails);
    BuyButton->OnClicked.Add(this, &StatePermitMenuController::OnBuyButtonClicked);
}

void StatePermitMenuController::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    // Comes before the cards and the count, as both read which permits are bought.
    StatePermitData::CreatePermitSaveData(*stateSOs);
    if (const auto state = GetScreenController()->TryGetCustomScreenData<world::StateID>(screenId)) {
        // Has to happen before CreateCards, which uses the wished state up. A state sent along
        // with the screen replaces one set earlier through SetSelectedCard.
        SetSelectedCard(*state);
    }
    CreateCards();
    bought->SetText(GetInfoText() + " permits");
}

std::string StatePermitMenuController::GetInfoText() const {
    return Format("{0}/{1}", StatePermitData::GetBoughtCount(),
                  static_cast<int>(StatePermitData::Instance()->statePermitVerifierDatas.size()));
}

int StatePermitMenuController::GetPrice(const StateInfoData& state) const {
    const int cities =
        _regionSO ? static_cast<int>(_regionSO->GetCitiesOfTheStates(static_cast<int>(state.stateID)).size()) : 0;
    const auto price = static_cast<float>(CompanyDeals::GetPermitPrice(state.stateID).buyingValue);
    const auto owned = static_cast<float>(StatePermitData::GetBoughtCount());
    // The base price, plus a tenth of it for each city and each permit already bought. With 5
    // cities, a base of 1000 and 2 permits: 0.5 * 1000 * 2 + 1000 = 2000. The first permit, or a
    // state without cities, costs just the base price. Dividing by 10.0f keeps the fraction that
    // whole numbers would lose.
    return RoundToInt(static_cast<float>(cities) / 10.0f * price * owned + price);
}

void StatePermitMenuController::CreateCards() {
    // A copy, as dropping and sorting states must not change the shared StateSO.
    std::vector<StateInfoData> states = stateSOs->states;
    std::erase_if(states, [](const StateInfoData& state) { return GetCitiesOf(state.stateID).empty(); });
    std::ranges::sort(states, {}, &StateInfoData::stateName);
    selector->Initialize<StatePermitCard>(static_cast<int>(states.size()), [&](StatePermitCard& card, int i) {
        // SetCardData reads the state from the card, so it must be stored there first.
        card.data = states[static_cast<std::size_t>(i)];
        SetCardData(card);
    });
    const auto& cards = selector->GetCardButtons();
    const auto wanted = std::ranges::find_if(cards, [this](const Ref<CardButton>& card) {
        return card->GetComponent<StatePermitCard>()->data.stateID == SelectState;
    });
    // Cleared once the search is done, so that the wish holds for one opening only.
    SelectState = world::StateID::Default;
    // The first card is in front at once; the wanted one, if it has a card, follows after
    // focusDelay.
    selector->SetFirstCardAsSelected();
    if (wanted != cards.end()) {
        StartRoutine(SelectLater(*wanted));
    }
}

// The card is taken by value because the routine goes on after CreateCards has returned.
Routine StatePermitMenuController::SelectLater(Ref<CardButton> card) {
    co_await RealSeconds(focusDelay);
    selector->OnCardSelected(card);
}

void StatePermitMenuController::SetCardData(StatePermitCard& card) const {
    const bool isBought = CompanyDeals::HasPermit(card.data.stateID);
    card.StateName->SetText(card.data.stateName);
    // A state without a logo keeps the map icon from BuildCard.
    if (card.data.stateLogo) {
        card.StateIcon->SetSprite(card.data.stateLogo);
    }
    card.ActivationStatusIcon->GetObject().SetActive(isBought);
    card.ActivationStatusText->SetText(isBought ? "Bought" : "");
}

void StatePermitMenuController::SetDisplayDetails(Ref<CardButton> card) {
    if (!card) {
        return;
    }
    // Kept for OnBuyButtonClicked, which buys for this state and not for whatever the card holds
    // by then.
    _infoData = card->GetComponent<StatePermitCard>()->data;
    const bool isBought = CompanyDeals::HasPermit(_infoData.stateID);
    StateName->SetText(_infoData.stateName);
    StateDescription->SetText(_infoData.stateDescription);
    // Taken from the card rather than from the state, so the map icon of a state without a logo
    // appears here too.
    StateIcon->SetSprite(card->GetComponent<StatePermitCard>()->StateIcon->GetSprite());
    StatePermitPrice->SetText(foundation::CashFormatUtility::ToCashFormat(GetPrice(_infoData)));
    const bool isOffered = CompanyDeals::IsPermitOffered(_infoData.stateID);
    BuyButton->GetObject().SetActive(!isBought);
    // A permit that isn't offered yet keeps its button in view, but it can't be pressed and names
    // the level instead. Only a bought permit hides the button.
    BuyButton->SetInteractable(isOffered);
    BuyButton->GetComponentInChildren<Label>(true)->SetText(
        isOffered ? "Buy permit" : Format("Opens at level {0}", _infoData.MasterLevel));
    StatePriceObj->SetActive(!isBought);
    PermitLogo->GetObject().SetActive(isBought);
    if (_stamping) {
        // A stamp still in motion must end before the scale is reset, or it would go on changing
        // the size. The reset then clears what it left, such as 1.2 from a quick change of cards.
        _stamping->Kill();
    }
    PermitLogo->GetObject().SetLocalScale({1, 1, 1});
    if (isBought) {
        _stamping = &Sequence::Create(this);
        // The stamp swells to 1.3 in 0.4 seconds and settles back to 1 in 0.2.
        _stamping->Append(ScaleTo(PermitLogo->GetObject(), {1.3f, 1.3f, 1.0f}, 0.4f).SetEase(Ease::OutQuad));
        _stamping->Append(ScaleTo(PermitLogo->GetObject(), {1, 1, 1}, 0.2f).SetEase(Ease::InQuad));
    }
}

void StatePermitMenuController::OnBuyButtonClicked() {
    const Ref<CardButton> selected = selector->GetSelectedCard();
    if (!selected) {
        return;
    }
    // A wallet given through Initialize goes first; otherwise the main menu's controller pays.
    career::ICurrencyResolver& wallet =
        _currencyResolver ? *_currencyResolver : *gameflow::MainMenuController::GetInstance();
    // The price is worked out again from the same state as the one on show. If the purchase fails,
    // the screen stays as it was and no event is raised.
    if (!CompanyDeals::TryBuyPermit(_infoData.stateID, {GetPrice(_infoData), _infoData.statePermitPrice.itemBuyValue},
                                    wallet, "permit_menu")) {
        return;
    }
    SetDisplayDetails(selected);
    // Only this card needs new data: the others show no price, and theirs is worked out when they
    // come to the front.
    SetCardData(*selected->GetComponent<StatePermitCard>());
    bought->SetText(GetInfoText() + " permits");
    // Raised last, so that listeners find the screen and its count already up to date.
    OnStatePermitBought.Raise();
}

} // namespace older
