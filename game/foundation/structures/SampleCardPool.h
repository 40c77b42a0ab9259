#pragma once
// SampleCardPool: the cards of a list on a screen, copied from a sample that is hidden itself. Screens that rebuild
// their list give all cards back and take as many as they need.

#include "engine/scene/SceneObject.h"

#include <vector>

namespace foundation {

template <class T>
class SampleCardPool {
    using Card = engine::Ref<T>;

public:
    SampleCardPool(T& sampleCard, engine::SceneObject& sampleCardParent)
        : _sampleCard(&sampleCard), _sampleCardParent(&sampleCardParent) {
        sampleCard.GetObject().SetActive(false);
    }

    // Shown, as the last one below the parent.
    T& GetSampleCard() {
        std::erase(_sampleCards, nullptr); // destroyed elsewhere
        Card card;
        if (_sampleCards.empty()) {
            card = &engine::Instantiate(*_sampleCard, _sampleCardParent.Get());
        } else {
            card = _sampleCards.front();
            _sampleCards.erase(_sampleCards.begin());
        }
        card->GetObject().SetParent(_sampleCardParent.Get(), false);
        card->GetObject().SetAsLastSibling();
        card->GetObject().SetActive(true);
        _activeCards.push_back(card);
        return *card;
    }

    // Those taken since they were last given back, in their order.
    const std::vector<Card>& GetActiveCards() const { return _activeCards; }

    void RestoreCards() {
        for (const Card& card : std::exchange(_activeCards, {})) {
            if (card) {
                card->GetObject().SetActive(false);
                _sampleCards.push_back(card);
            }
        }
    }

private:
    Card _sampleCard;
    engine::Ref<engine::SceneObject> _sampleCardParent;
    std::vector<Card> _sampleCards; // free ones
    std::vector<Card> _activeCards;
};

} // namespace foundation
