#include "engine/core/Event.h"

#include "engine/core/TakeWhere.h"

#include <algorithm>
#include <vector>

namespace engine::detail {

// Copied before it is changed while anyone else holds it, so that a raise in progress sees its own list.
struct ListenerBlock {
    int users = 1;
    bool hasGoneOwner = false;
    Token lastToken = 0;
    std::vector<Listener> listeners;

    ListenerBlock() = default;

    ListenerBlock(const ListenerBlock& other)
        : hasGoneOwner(other.hasGoneOwner), lastToken(other.lastToken), listeners(other.listeners) {
        for (Listener& listener : listeners) {
            if (listener.closure) {
                ++listener.closure->users;
            }
        }
    }

    ListenerBlock& operator=(const ListenerBlock&) = delete;

    ~ListenerBlock() {
        for (Listener& listener : listeners) {
            ReleaseClosure(listener);
        }
    }

    static void ReleaseClosure(const Listener& listener) {
        if (listener.closure && --listener.closure->users == 0) {
            listener.closure->destroy(listener.closure);
        }
    }

    template <class Condition>
    std::size_t EraseWhere(Condition condition) {
        const std::vector<Listener> gone = TakeWhere(listeners, condition);
        std::for_each(gone.begin(), gone.end(), &ListenerBlock::ReleaseClosure);
        return gone.size();
    }
};

static void Release(ListenerBlock* block) {
    if (block && --block->users == 0) {
        delete block;
    }
}

ListenerList::ListenerList(const ListenerList& other) noexcept : _block(other._block) {
    if (_block) {
        ++_block->users;
    }
}

ListenerList& ListenerList::operator=(ListenerList other) noexcept {
    std::swap(_block, other._block);
    return *this;
}

ListenerList::~ListenerList() { Release(_block); }

ListenerBlock* ListenerList::MakeOwn() {
    if (!_block) {
        _block = new ListenerBlock;
    } else if (_block->users > 1) {
        auto* copy = new ListenerBlock(*_block);
        --_block->users;
        _block = copy;
    }
    return _block;
}

Token ListenerList::AddListener(const Listener& listener) {
    // When it is full, too: an event that is never raised would keep the listeners of all that has gone.
    if (_block && (_block->hasGoneOwner || _block->listeners.size() == _block->listeners.capacity())) {
        Prune();
    }
    ListenerBlock* block = MakeOwn();
    block->listeners.push_back(listener);
    Listener& added = block->listeners.back();
    if (added.closure) {
        ++added.closure->users;
        added.token = ++block->lastToken;
    }
    return added.token;
}

bool ListenerList::RemoveMethod(ObjectId owner, AnyMethod method) {
    if (!_block) {
        return false;
    }
    for (std::size_t i = _block->listeners.size(); i-- > 0;) {
        const Listener& listener = _block->listeners[i];
        if (listener.owner == owner && !listener.closure && listener.method == method) {
            ListenerBlock* block = MakeOwn();
            block->listeners.erase(block->listeners.begin() + static_cast<std::ptrdiff_t>(i));
            return true;
        }
    }
    return false;
}

bool ListenerList::Remove(Token token) {
    if (!_block || token == 0) {
        return false;
    }
    return MakeOwn()->EraseWhere([token](const Listener& listener) { return listener.token == token; }) > 0;
}

void ListenerList::Clear() {
    if (_block) {
        MakeOwn()->EraseWhere([](const Listener& listener) { return !listener.authored; });
    }
}

std::size_t ListenerList::Prune() {
    if (!_block) {
        return 0;
    }
    ListenerBlock* block = MakeOwn();
    block->hasGoneOwner = false;
    return block->EraseWhere([](const Listener& listener) { return !IsAlive(listener.owner); });
}

std::size_t ListenerList::GetCount() const noexcept { return _block ? _block->listeners.size() : 0; }

bool ListenerList::operator==(const ListenerList& other) const noexcept {
    if (_block == other._block || GetCount() != other.GetCount() || GetCount() == 0) {
        return GetCount() == other.GetCount();
    }
    return std::ranges::equal(_block->listeners, other._block->listeners, [](const Listener& a, const Listener& b) {
        return a.owner == b.owner && a.method == b.method && a.closure == b.closure;
    });
}

void ListenerList::CopyAuthored(const ListenerList& original, const std::function<Object*(ObjectId)>& counterpartOf) {
    if (!original._block) {
        return;
    }
    for (const Listener& listener : original._block->listeners) {
        if (!listener.authored || !IsAlive(listener.owner)) {
            continue;
        }
        Listener copy = listener;
        if (Object* counterpart = counterpartOf(listener.owner)) {
            copy.target = counterpart;
            copy.owner = counterpart->GetId();
        }
        AddListener(copy);
    }
}

ListenerList::Snapshot::Snapshot(ListenerBlock* block) noexcept : _block(block) { ++_block->users; }

ListenerList::Snapshot::~Snapshot() { Release(_block); }

const Listener* ListenerList::Snapshot::begin() const noexcept { return _block->listeners.data(); }

const Listener* ListenerList::Snapshot::end() const noexcept {
    return _block->listeners.data() + _block->listeners.size();
}

void ListenerList::Snapshot::ReportGoneOwner() noexcept { _block->hasGoneOwner = true; }

ObjectId GetAlwaysAliveId() noexcept {
    static Object* const nobody = new Object; // never destroyed: events may be raised until the process ends
    return nobody->GetId();
}

} // namespace engine::detail
