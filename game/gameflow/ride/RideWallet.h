#pragma once
// RideWallet: the player's money during a ride. Whoever sells something on the road takes it from here.

#include "game/career/currencies/CurrencyHelper.h"

namespace gameflow {

class RideWallet : public career::CurrencyResolver {
public:
    static RideWallet& Get();

    void InOneWrite(const std::function<void()>& purchase) override;
    // `actionLabel` says what the money was for: "repair". Without one it was an item.
    void InsufficientCash(int cashRequired, const std::string& actionLabel) override;
};

} // namespace gameflow
