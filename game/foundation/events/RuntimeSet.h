#pragma once
// RuntimeSet: a data asset that holds the objects of one kind which are there now, so that others find them through the
// asset. Members add themselves and take themselves away; the set outlives scenes and does neither.
//
//   class PassengerContainer : public foundation::RuntimeSet<PassengerAgent> {
//       DATA_ASSET(PassengerContainer, RuntimeSet<PassengerAgent>)
//   };

#include "engine/assets/DataAsset.h"

#include <algorithm>
#include <vector>

namespace foundation {

template <class T>
class RuntimeSet : public engine::DataAsset {
public:
    const std::vector<engine::Ref<T>>& GetItems() const { return _items; }

    // False when it is a member already.
    virtual bool Add(engine::Ref<T> item) {
        if (FindItem(item) != _items.end()) {
            return false;
        }
        _items.push_back(item);
        return true;
    }

    // False when it was none.
    virtual bool Remove(engine::Ref<T> item) {
        const auto found = FindItem(item);
        if (found == _items.end()) {
            return false;
        }
        _items.erase(found);
        return true;
    }

    void Clear() { _items.clear(); }

protected:
    std::vector<engine::Ref<T>> _items;

private:
    // By id, so that a member can be taken away after it was destroyed.
    auto FindItem(const engine::Ref<T>& item) {
        return std::ranges::find(_items, item.GetId(), &engine::Ref<T>::GetId);
    }
};

} // namespace foundation
