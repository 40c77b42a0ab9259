#pragma once
// PriorityQueue: gives back the smallest element first, or the largest. Equal ones come in no particular order, but
// always in the same one.

#include <stdexcept>
#include <utility>
#include <vector>

namespace foundation {

// T is compared with <.
template <class T>
class PriorityQueue {
public:
    bool IsDescending = false; // to be chosen while it is empty

    int GetCount() const { return static_cast<int>(_list.size()); }
    void Clear() { _list.clear(); }

    // In the order of the heap, which isn't that of the priorities.
    auto begin() const { return _list.begin(); }
    auto end() const { return _list.end(); }

    void Enqueue(T x) {
        std::size_t place = _list.size();
        _list.push_back(x);
        while (place > 0) {
            const std::size_t parent = (place - 1) / 2;
            if (!IsBefore(x, _list[parent])) {
                break;
            }
            _list[place] = std::move(_list[parent]);
            place = parent;
        }
        _list[place] = std::move(x);
    }

    // Both throw std::out_of_range when there is none.
    const T& Peek() const {
        if (_list.empty()) {
            throw std::out_of_range("Queue is empty.");
        }
        return _list.front();
    }

    T Dequeue() {
        T top = Peek();
        T moved = std::move(_list.back());
        _list.pop_back();
        if (!_list.empty()) {
            SiftDown(std::move(moved));
        }
        return top;
    }

private:
    bool IsBefore(const T& a, const T& b) const { return IsDescending ? b < a : a < b; }

    // From the root, which is free.
    void SiftDown(T moved) {
        std::size_t place = 0;
        for (;;) {
            std::size_t child = 2 * place + 1;
            if (child + 1 < _list.size() && IsBefore(_list[child + 1], _list[child])) {
                ++child;
            }
            if (child >= _list.size() || !IsBefore(_list[child], moved)) {
                break;
            }
            _list[place] = std::move(_list[child]);
            place = child;
        }
        _list[place] = std::move(moved);
    }

    std::vector<T> _list;
};

} // namespace foundation
