#pragma once
// PredicateEventSO: a data asset through which code asks whoever is responsible a question, and gets yes or no and a
// value.

#include "engine/assets/DataAsset.h"

namespace foundation {

template <class TKey, class TValue>
class IPredicateEventListener {
public:
    virtual bool TryGet(const TKey& key, TValue& value) = 0;

protected:
    ~IPredicateEventListener() = default;
};

template <class TKey, class TValue>
class PredicateEventSO : public engine::DataAsset {
public:
    using IListener = IPredicateEventListener<TKey, TValue>;

    // The first one answers, until it leaves or another one overrides it.
    void RegisterListener(engine::Ref<IListener> listener, bool isOverride = false) {
        if (!_listener || isOverride) {
            _listener = listener;
        }
    }

    void UnregisterListener(engine::Ref<IListener> listener) {
        if (_listener == listener) {
            _listener = nullptr;
        }
    }

    // False when nobody answers.
    bool RaiseEvent(const TKey& key, TValue& value) const { return _listener && _listener->TryGet(key, value); }

private:
    engine::Ref<IListener> _listener;
};

} // namespace foundation
