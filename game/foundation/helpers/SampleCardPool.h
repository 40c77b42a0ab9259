#pragma once
// SampleCardPool: the cards of a list, made from a sample that stays hidden.
//
//   cities.RestoreCards();
//   for (const City& city : found) {
//       cities.GetCard().Show(city);
//   }

#include "engine/scene/SceneObject.h"

#include <utility>
#include <vector>

namespace foundation {

template <class T>
class SampleCardPool {
public:
    SampleCardPool(T& sampleCard, engine::SceneObject& sampleCardParent)
        : _sampleCardParent(&sampleCardParent), _sampleCard(&sampleCard) {
        sampleCard.GetObject().SetActive(false);
    }

    // The last card of the list, shown.
    T& GetCard() {
        engine::Ref<T> card;
        if (_sampleCards.empty()) {
            card = &engine::Instantiate(*_sampleCard, _sampleCardParent.Get());
        } else {
            card = _sampleCards.front();
            _sampleCards.erase(_sampleCards.begin());
        }
        card->GetObject().SetActive(true);
        card->GetObject().SetParent(_sampleCardParent.Get(), false);
        card->GetObject().SetAsLastSibling();
        _activeCards.push_back(card);
        return *card;
    }

    // Hides all.
    void RestoreCards() {
        for (const engine::Ref<T>& card : std::exchange(_activeCards, {})) {
            if (card) {
                card->GetObject().SetActive(false);
                _sampleCards.push_back(card);
            }
        }
    }

    engine::Ref<engine::SceneObject> _sampleCardParent;
    std::vector<engine::Ref<T>> _activeCards;

private:
    engine::Ref<T> _sampleCard;
    std::vector<engine::Ref<T>> _sampleCards; // those that are free
};

} // namespace foundation
