/*
 * Runs a list of cards of which one can be selected by tap, by index or with the next and previous
 * buttons. The cards either come from the editor, through Initialize, or are made from a sample by
 * BuildCards; both ways connect each card's buttons to OnCardSelected. A selection takes the mark
 * off the other cards, stores the card and its index and then raises OnCardButtonSelected. Changes
 * to the list also decide whether the navigation buttons are shown.
 */
#include "game/ui/buttons/CardButtonsSelector.h"

#include "engine/core/Log.h"
#include "engine/ui/Canvas.h"
#include "game/foundation/helpers/CanvasGroups.h"
#include "game/foundation/helpers/ExtensionMethods.h"

#include <algorithm>

using namespace engine;
using foundation::ExtensionMethods;

namespace ui {

COMPONENT_CODE(CardButtonsSelector)

// --- Setting up ---

void CardButtonsSelector::WhenCreated() {
    MakePool();
    // Listed cards do without a sample, so only the lack of both is an error.
    if (!_cardButtonPool && _cardButtons.empty()) {
        Log::Error("Sample Card Button is not assigned in the editor (" + Describe() + ")");
    }
}

void CardButtonsSelector::WhenDestroyed() { OnCardButtonSelected = {}; }

void CardButtonsSelector::MakePool() {
    // Makes the pool once at most. BuildCards calls this too, so it also works before WhenCreated
    // has run.
    if (!_cardButtonPool && _sampleCardButton) {
        SceneObject* parent = cardContainer ? cardContainer.Get() : _sampleCardButton->GetObject().GetParent();
        _cardButtonPool = std::make_unique<CardPool>(*_sampleCardButton, *parent);
    }
}

void CardButtonsSelector::Initialize() {
    SelectedCard = {};
    if (_cardButtons.empty()) {
        Log::Error("Card Buttons are not setup in the editor (" + Describe() + ")");
        return;
    }
    for (const Ref<CardButton>& card : Cards(_cardButtons)) {
        Connect(*card);
    }
    ConnectNavigation();
}

void CardButtonsSelector::BuildCards(int count, const std::function<void(CardButton&, int)>& OnCardCreated) {
    MakePool();
    // The old cards go back to the pool before new ones are taken from it.
    ClearCardsIfAny();
    if (!_cardButtonPool) {
        Log::Error("There is no sample to make cards from (" + Describe() + ")");
        return;
    }
    for (int i = 0; i < count; ++i) {
        CardButton& card = _cardButtonPool->GetSampleCard();
        card.GetObject().SetSiblingIndex(i);
        Connect(card);
        // The callback sees a card that is connected and unselected but not yet in the list, so
        // selecting it from there by index would not find it.
        OnCardCreated(card, i);
        _cardButtons.emplace_back(&card);
    }
    RefreshNavigationCanvases();
    ConnectNavigation();
}

void CardButtonsSelector::Connect(CardButton& card) {
    ButtonArray& buttons = *card.GetBtnArray();
    // Dropping the old listeners first keeps a card that is connected again from answering one tap
    // twice. Others who want to listen to its buttons must add themselves after this, as the
    // callback of BuildCards can.
    buttons.RemoveAllListeners();
    buttons.AddListener(this, [this, tapped = Ref<CardButton>(&card)] { OnCardSelected(tapped); });
    card.SetSelected(false);
}

void CardButtonsSelector::ConnectNavigation() {
    if (_nextButton) {
        // Cleared for the same reason: after a second BuildCards one tap must still move one step.
        _nextButton->OnClicked.Clear();
        _nextButton->OnClicked.Add(this, &CardButtonsSelector::NextButtonListener);
    }
    if (_previousButton) {
        _previousButton->OnClicked.Clear();
        _previousButton->OnClicked.Add(this, &CardButtonsSelector::PreviousButtonListener);
    }
}

void CardButtonsSelector::RefreshNavigationCanvases() {
    // With a single card there is nowhere to go, so the buttons appear from the second card on.
    const bool isNeeded = _cardButtons.size() > 1;
    foundation::SetCanvasGroupStatus(_nextButtonCanvas, isNeeded);
    foundation::SetCanvasGroupStatus(_previousButtonCanvas, isNeeded);
}

// --- Selecting ---

int CardButtonsSelector::IndexOf(const Ref<CardButton>& card) const {
    const auto found = std::ranges::find(_cardButtons, card);
    return found == _cardButtons.end() ? -1 : static_cast<int>(found - _cardButtons.begin());
}

void CardButtonsSelector::DeselectCards() {
    for (const Ref<CardButton>& card : Cards(_cardButtons)) {
        if (card && card->IsSelected()) {
            card->SetSelected(false);
        }
    }
}

void CardButtonsSelector::OnCardSelected(Ref<CardButton> card) {
    // With IsSelectable set, a tap on the selected card is ignored. Otherwise it goes on, and the
    // event is raised for the same card again.
    if (IsSelectable && card->IsSelected()) {
        return;
    }
    DeselectCards();
    card->SetSelected(true);
    if (!IsSelectable && SelectedCard) {
        SelectedCard->SetSelected(false); // which may be the same card: a second tap takes the mark away
    }
    SelectedCard = card;
    _currentTruckIndex = IndexOf(card);
    OnCardButtonSelected.Raise(card);
}

void CardButtonsSelector::OnCardSelected(int index) {
    // A wrong index is ignored without a word; Select is the way that complains. Unlike a tap, a
    // valid index leaves its card marked whatever IsSelectable says.
    if (index < 0 || index >= static_cast<int>(_cardButtons.size())) {
        return;
    }
    DeselectCards();
    if (SelectedCard) {
        SelectedCard->SetSelected(false);
    }
    SelectedCard = _cardButtons[static_cast<std::size_t>(index)];
    SelectedCard->SetSelected(true);
    _currentTruckIndex = index;
    OnCardButtonSelected.Raise(SelectedCard);
}

void CardButtonsSelector::SetCardAsSelected(Ref<CardButton> card, bool invokeEvent) {
    if (!card) {
        Log::Error("[CardButtonsSelector/SetCardAsSelected]: Card to set as selected is null!");
        return;
    }
    const int index = IndexOf(card);
    // A card of the list takes the same way as a tap, event included. invokeEvent counts only for
    // a card outside the list, which is announced but not kept as SelectedCard.
    if (index >= 0) {
        _currentTruckIndex = index;
        OnCardSelected(card);
        return;
    }
    SelectedCard = {};
    if (invokeEvent) {
        OnCardButtonSelected.Raise(card);
    }
}

void CardButtonsSelector::Select(int index, const char* complaint) {
    // In an empty list the first and middle index are 0 and the last is -1, so all three end in
    // the complaint.
    if (index < 0 || index >= static_cast<int>(_cardButtons.size())) {
        Log::Error(complaint);
        return;
    }
    SetCardAsSelected(_cardButtons[static_cast<std::size_t>(index)], true);
}

void CardButtonsSelector::SetCardAsSelected(int index) {
    Select(index, "[CardButtonsSelector/SetCardAsSelected]: Invalid index to set as selected!");
}

void CardButtonsSelector::SetFirstCardAsSelected() {
    Select(0, "[CardButtonsSelector/SetFirstCardAsSelected]: No Cards to set as selected!");
}

void CardButtonsSelector::SetMiddleCardAsSelected() {
    // Of 5 cards this takes index 2, and of 4 also index 2, the later of the two in the middle.
    Select(static_cast<int>(_cardButtons.size()) / 2,
           "[CardButtonsSelector/SetMiddleCardAsSelected]: No Cards to set as selected!");
}

void CardButtonsSelector::SetLastCardAsSelected() {
    Select(static_cast<int>(_cardButtons.size()) - 1,
           "[CardButtonsSelector/SetLastCardAsSelected]: No Cards to set as selected!");
}

void CardButtonsSelector::NextButtonListener() {
    // Without a selection, next begins at the first card and previous at the last.
    if (!SelectedCard) {
        return Select(0, "No Card selected to move to next");
    }
    OnCardSelected(ExtensionMethods::NextIndex(_currentTruckIndex, static_cast<int>(_cardButtons.size())));
}

void CardButtonsSelector::PreviousButtonListener() {
    if (!SelectedCard) {
        return Select(static_cast<int>(_cardButtons.size()) - 1, "No Card selected to move to previous");
    }
    // The helper steps forward, so 2 is taken off to end one back: from index 3 it gets 1 and
    // gives 2.
    OnCardSelected(ExtensionMethods::NextIndex(_currentTruckIndex - 2, static_cast<int>(_cardButtons.size())));
}

// --- Changing the list ---

void CardButtonsSelector::AddCard(Ref<CardButton> cardButton, int index) {
    const int count = static_cast<int>(_cardButtons.size());
    // A negative or too large index means the end: with 3 cards, -1 and 7 both become 3.
    const int place = index < 0 || index > count ? count : index;
    cardButton->GetObject().SetSiblingIndex(place);
    Connect(*cardButton);
    InsertCard(cardButton, place);
}

void CardButtonsSelector::InsertCard(Ref<CardButton> cardButton, int index) {
    // The index must lie between 0 and the size, as AddCard sees to. The card is not connected
    // here.
    _cardButtons.insert(_cardButtons.begin() + index, cardButton);
    RefreshNavigationCanvases();
}

void CardButtonsSelector::RemoveCard(Ref<CardButton> cardButton) {
    // Takes the card off the list only; its object and its listeners stay as they are.
    std::erase(_cardButtons, cardButton);
    RefreshNavigationCanvases();
}

void CardButtonsSelector::ClearCardsIfAny() {
    // The marks come off while the list still names the cards, before the pool takes them back.
    for (const Ref<CardButton>& card : Cards(_cardButtons)) {
        if (card) {
            card->SetSelected(false);
        }
    }
    if (_cardButtonPool) {
        _cardButtonPool->RestoreCards();
    }
    _cardButtons.clear();
    SelectedCard = {};
}

void CardButtonsSelector::ResetCardSelection() {
    // The cards stay in the list. Each raises its own event, but the selector raises none.
    SelectedCard = {};
    for (const Ref<CardButton>& card : Cards(_cardButtons)) {
        card->SetSelected(false);
    }
}

} // namespace ui
