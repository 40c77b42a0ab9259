#pragma once
// DetourOffers: where the driver will be asked whether he wants to go, in this order.

#include "game/gameflow/score/RideSoFar.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace gameflow {

class DetourOffers {
public:
    // Once, however often he needs it.
    void Add(DetourType detour) {
        if (!Has(detour)) {
            _offers.push_back(detour);
        }
    }
    void Drop(DetourType detour) { std::erase(_offers, detour); }
    void Clear() { _offers.clear(); }
    bool Has(DetourType detour) const { return std::ranges::count(_offers, detour) > 0; }
    bool IsEmpty() const { return _offers.empty(); }

    DetourType TakeFirst() {
        const DetourType first = _offers.front();
        _offers.erase(_offers.begin());
        return first;
    }

    const std::vector<DetourType>& GetAll() const { return _offers; }
    void SetAll(std::vector<DetourType> offers) { _offers = std::move(offers); }

private:
    std::vector<DetourType> _offers;
};

} // namespace gameflow
