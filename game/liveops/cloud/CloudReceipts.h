#pragma once
// CloudReceipts: what was paid for things that the player can have only once. Two machines that hadn't heard of each
// other may both have bought one: then the cheapest purchase stays, and what the others have cost comes back. That
// money is a share of its own among those of his machines (see CloudShares.h), and follows from the receipts alone: so
// it is the same wherever it is worked out, and counts once, however often that happens.
//
// A bus that was sold on two machines is paid once in the same way: what he got for it is a price below 0. What that
// takes is another share, as older versions of the game work out the first one without it.
//
// The receipts travel in the header of the player's copy, as what is gone. Older versions of the game carry them along,
// but keep none. So copies of the other records say how many receipts of each machine they have heard of: if a machine
// with such a version has a thing without having heard of its purchase, it has bought it, too, and gets a receipt here.
// Once it has taken over what was bought here, only drivers still say who has hired them. Its garage always says which
// buses it has sold: for one that was sold here, too, it gets a receipt over the same price, so that its own stays.

#include "game/liveops/cloud/CloudShares.h"

#include <string>
#include <vector>

namespace career {
struct ItemBuyValueData;
struct Sale;
} // namespace career

namespace liveops {

struct CloudSlotMemory;

class CloudReceipts {
public:
    static void Keep(const career::Sale& sale); // in the write of the purchase
    static void KeepOfSoldBus(const std::string& id, const std::vector<career::ItemBuyValueData>& price);
    static std::vector<std::int32_t> Count(); // of this machine's: purchases, sold buses
    // Those of which nobody has heard go with this machine when it gets another name.
    static void TakeAlong(const std::string& formerName);
    // `bought` is what a copy has that can be had only once, `heard` what it knows of.
    static void KeepForOlderVersions(const std::vector<std::string>& bought, const CloudShares& heard);
    // `sold` are buses that a machine with such a version has sold. Unless it `isPaid`, as that may have been before it
    // was in the cloud, its receipt is over nothing.
    static void KeepForOlderSellers(const std::vector<std::string>& sold, const CloudShares& heard, bool isPaid);
    static bool Refund(CloudSlotMemory& player); // whether that changes his money

    // "Bought on two machines: <cash> 25,000 came back." Empty when he has read it.
    static std::string GetNews();
    static void ForgetNews();
};

} // namespace liveops
