#pragma once
// CardButtonsSelector: a carousel or a row of tabs, of whose cards at most one is selected.
//
//   selector.Initialize<JobCard>(jobs.size(), [&](JobCard& card, int i) { card.Show(jobs[i]); });
//   selector.OnCardButtonSelected.Add(this, &JobBoard::ShowDetails);
//   selector.SetFirstCardAsSelected();
//
// Its cards are copies of a sample, which are kept and used again, or those that the scene was built with. A tap on a
// card selects it; the buttons for the next and the previous one go round, and begin at an end while none is selected.

#include "game/foundation/structures/SampleCardPool.h"
#include "game/ui/buttons/CardButton.h"

#include <functional>
#include <memory>

namespace engine {
class CanvasGroup;
}

namespace ui {

class CardButtonsSelector : public engine::Component {
    COMPONENT(CardButtonsSelector, Component)

public:
    template <class T>
    using Ref = engine::Ref<T>;
    using Cards = std::vector<Ref<CardButton>>;

    // --- Setting up ---

    // With the cards in the list, as the scene was built.
    void Initialize();

    // With this many copies of the sample. Each gets a T, if it has none, and is given to the function to be filled.
    template <class T>
    void Initialize(int count, const std::function<void(T&, int)>& OnCardCreated = {}) {
        BuildCards(count, [&OnCardCreated](CardButton& card, int index) {
            T& component = card.GetObject().template GetOrAddComponent<T>();
            if (OnCardCreated) {
                OnCardCreated(component, index);
            }
        });
    }

    // --- Selecting; each raises the event ---

    // As a tap does.
    void OnCardSelected(Ref<CardButton> card);
    void OnCardSelected(int index); // ignores places beyond the list
    void SetCardAsSelected(int index);
    // A card that isn't in the list leaves none selected, and is reported only with `invokeEvent`.
    void SetCardAsSelected(Ref<CardButton> card, bool invokeEvent);
    void SetFirstCardAsSelected();
    void SetMiddleCardAsSelected();
    void SetLastCardAsSelected();
    void NextButtonListener();
    void PreviousButtonListener();
    engine::Event<Ref<CardButton>> OnCardButtonSelected;

    // --- Changing the list ---

    void AddCard(Ref<CardButton> cardButton, int index);    // beyond the list is at its end
    void InsertCard(Ref<CardButton> cardButton, int index); // one that is connected already
    void RemoveCard(Ref<CardButton> cardButton);
    void ClearCardsIfAny();
    void ResetCardSelection(); // silently

    Ref<CardButton> GetSamplerCard() const { return _sampleCardButton; }
    const Cards& GetCardButtons() const { return _cardButtons; }
    Ref<CardButton> GetSelectedCard() const { return SelectedCard; }

    Ref<engine::SceneObject> cardContainer; // where copies go; without it, beside the sample
    Ref<CardButton> _sampleCardButton;
    Cards _cardButtons;
    Ref<engine::Button> _nextButton; // these may be none
    Ref<engine::Button> _previousButton;
    Ref<engine::CanvasGroup> _nextButtonCanvas; // shown while there is more than one card
    Ref<engine::CanvasGroup> _previousButtonCanvas;
    bool IsSelectable = true; // a tap on the selected card does nothing; off, it takes the mark away

    FIELDS(OnCardButtonSelected, cardContainer, _sampleCardButton, _cardButtons, _nextButton, _previousButton,
           _nextButtonCanvas, _previousButtonCanvas, IsSelectable)

private:
    using CardPool = foundation::SampleCardPool<CardButton>;

    void WhenCreated();
    void WhenDestroyed();

    void BuildCards(int count, const std::function<void(CardButton&, int)>& OnCardCreated);
    void MakePool();
    void Connect(CardButton& card);
    void ConnectNavigation();
    void RefreshNavigationCanvases();
    void DeselectCards();
    void Select(int index, const char* complaint);
    int IndexOf(const Ref<CardButton>& card) const; // -1 when it isn't in the list

    Ref<CardButton> SelectedCard;
    int _currentTruckIndex = 0; // of the selected card
    std::unique_ptr<CardPool> _cardButtonPool;
};

} // namespace ui
