#pragma once
// ObjectPool: copies of a template that are used again and again, for what comes and goes often. What is free waits
// below an object that outlives all scenes.
//
//   ObjectPool<FlyIcon> _icons{*iconTemplate};
//   FlyIcon& icon = _icons.GetItem(&panel);
//   _icons.RestoreItem(icon);

#include "engine/core/Guarded.h"
#include "game/foundation/structures/CopyPool.h"

namespace foundation {

// What the components of a pool do when they are taken out and put back.
class IPoolItem {
public:
    virtual void InitializePoolItem() = 0;
    virtual void Restore() = 0;

protected:
    ~IPoolItem() = default;
};

// Below which the pools keep what is free.
engine::SceneObject& GetPoolRoot();

template <class T>
class ObjectPool {
    using Item = engine::Ref<T>;

public:
    explicit ObjectPool(T& sampleItem) : _sampleItem(&sampleItem) {
        sampleItem.Restore();
        _poolContainer = &GetPoolRoot().AddChild(sampleItem.GetObject().GetName() + " [Pool]");
    }

    // What is in use stays with those who use it.
    ~ObjectPool() {
        if (_poolContainer) {
            _poolContainer->Destroy();
        }
    }

    ObjectPool(const ObjectPool&) = delete;
    ObjectPool& operator=(const ObjectPool&) = delete;

    // The one that has been free for longest, or a new one.
    T& GetItem() {
        T& item = _availableItems.Take(*_sampleItem, _poolContainer.Get());
        _activeItems.emplace_back(&item);
        item.InitializePoolItem();
        return item;
    }

    // Puts it below `parent`, where it keeps its local pose.
    T& GetItem(engine::SceneObject* parent) {
        T& item = GetItem();
        item.GetObject().SetParent(parent, false);
        return item;
    }

    void RestoreItem(T& item) {
        if (_availableItems.IsFree(item)) {
            return;
        }
        std::erase(_activeItems, Item(&item));
        item.Restore();
        Park(item);
    }

    // All that are in use. One that fails is logged; one may also destroy or give back others.
    void RestoreItems() {
        for (const Item& item : std::exchange(_activeItems, {})) {
            if (!item || _availableItems.IsFree(*item)) {
                continue;
            }
            engine::Guarded("giving back an item of a pool", [&item] { item->Restore(); });
            if (item) {
                Park(*item);
            }
        }
    }

    // The first in use for which `predicate` holds; none when there is none.
    template <class Predicate>
    Item TryGetItem(Predicate&& predicate) const {
        const auto found = std::ranges::find_if(_activeItems, predicate);
        return found == _activeItems.end() ? nullptr : *found;
    }

    // All in use for which it holds, in the order in which they were taken.
    template <class Predicate>
    std::vector<Item> TryGetItems(Predicate&& predicate) const {
        std::vector<Item> found;
        std::ranges::copy_if(_activeItems, std::back_inserter(found), predicate);
        return found;
    }

private:
    void Park(T& item) {
        item.GetObject().SetParent(_poolContainer.Get(), false);
        _availableItems.GiveBack(item);
    }

    Item _sampleItem;
    CopyPool<T> _availableItems;
    std::vector<Item> _activeItems;
    engine::Ref<engine::SceneObject> _poolContainer;
};

} // namespace foundation
