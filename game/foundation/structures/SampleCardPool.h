#pragma once
// SampleCardPool: the cards of a list on a screen, copied from a sample that is hidden itself. Screens that rebuild
// their list give all cards back and take as many as they need.

#include "game/foundation/structures/CopyPool.h"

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
        T& card = _sampleCards.Take(*_sampleCard, _sampleCardParent.Get());
        card.GetObject().SetParent(_sampleCardParent.Get(), false);
        card.GetObject().SetAsLastSibling();
        card.GetObject().SetActive(true);
        _activeCards.emplace_back(&card);
        return card;
    }

    // Those taken since they were last given back, in their order.
    const std::vector<Card>& GetActiveCards() const { return _activeCards; }

    void RestoreCards() {
        for (const Card& card : std::exchange(_activeCards, {})) {
            if (card) {
                card->GetObject().SetActive(false);
                _sampleCards.GiveBack(*card);
            }
        }
    }

private:
    Card _sampleCard;
    engine::Ref<engine::SceneObject> _sampleCardParent;
    CopyPool<T> _sampleCards;
    std::vector<Card> _activeCards;
};

} // namespace foundation
