#pragma once
// ObjectPool: keeps objects that come and go in numbers, so that each is made only once.
//
//   ObjectPool<FlyingCoin> pool(sample);           // a component that is an IPoolItem
//   FlyingCoin& coin = pool.GetItem(&screen);
//   pool.RestoreItem(&coin);
//
// The pool grows when none is free and never shrinks. What is free waits on an object that outlives scenes; a pool that
// ends takes it along and leaves those in use to whoever has them.

#include "engine/scene/Scene.h"
#include "game/foundation/helpers/CollectionExtension.h"

#include <algorithm>
#include <functional>
#include <vector>

namespace foundation {

class IPoolItem {
public:
    virtual void InitializePoolItem() = 0; // when it is taken
    virtual void Restore() = 0;            // when it is given back

protected:
    ~IPoolItem() = default;
};

// What all pools stand below.
engine::SceneObject& GetPoolRoot();

template <class T>
class ObjectPool {
public:
    using Item = engine::Ref<T>;

    explicit ObjectPool(T& sampleItem) : _sampleItem(&sampleItem) {
        sampleItem.Restore();
        _poolContainer = &GetPoolRoot().AddChild(sampleItem.GetObject().GetName() + " [Pool]");
    }

    ~ObjectPool() { Dispose(); }
    ObjectPool(const ObjectPool&) = delete;
    ObjectPool& operator=(const ObjectPool&) = delete;

    T& GetItem() {
        CollectionExtension::RemoveNull(_avaiableItems);
        Item item;
        if (_avaiableItems.empty()) {
            item = &engine::Instantiate(*_sampleItem, _poolContainer.Get());
        } else {
            item = _avaiableItems.front();
            _avaiableItems.erase(_avaiableItems.begin());
        }
        _activeItems.push_back(item);
        item->InitializePoolItem();
        return *item;
    }

    // Below `parent`, in the place that it has there by itself.
    T& GetItem(engine::SceneObject* parent) {
        T& item = GetItem();
        item.GetObject().SetParent(parent, false);
        return item;
    }

    void RestoreItem(Item item) {
        if (item && std::erase(_activeItems, item) > 0) {
            TakeBack(item);
        }
    }

    void RestoreItems() {
        CollectionExtension::RemoveNull(_activeItems);
        for (const Item& item : std::exchange(_activeItems, {})) {
            TakeBack(item);
        }
    }

    // Those in use, in the order in which they were taken.
    const std::vector<Item>& GetActiveItems() const { return _activeItems; }

    // The first in use that matches; none when there is none.
    Item TryGetItem(const std::function<bool(const T&)>& predicate) const {
        const auto found =
            std::ranges::find_if(_activeItems, [&](const Item& item) { return item && predicate(*item); });
        return found != _activeItems.end() ? *found : Item();
    }

    std::vector<Item> TryGetItems(const std::function<bool(const T&)>& predicate) const {
        std::vector<Item> found;
        std::ranges::copy_if(_activeItems, std::back_inserter(found),
                             [&](const Item& item) { return item && predicate(*item); });
        return found;
    }

    void Dispose() {
        if (_poolContainer) {
            _poolContainer->Destroy();
        }
        _avaiableItems.clear();
    }

private:
    void TakeBack(const Item& item) {
        item->Restore();
        _avaiableItems.push_back(item);
        item->GetObject().SetParent(_poolContainer.Get(), false);
    }

    Item _sampleItem;
    std::vector<Item> _avaiableItems; // the first is taken next
    std::vector<Item> _activeItems;
    engine::Ref<engine::SceneObject> _poolContainer;
};

} // namespace foundation
