#include "game/liveops/cloud/CloudReceipts.h"

#include "engine/core/Format.h"
#include "engine/core/Text.h"
#include "game/career/currencies/PriceText.h"
#include "game/career/currencies/Sale.h"
#include "game/liveops/cloud/CloudMemory.h"
#include "game/liveops/cloud/CloudSlots.h"

#include <algorithm>
#include <array>
#include <limits>
#include <map>
#include <sstream>
#include <utility>

using career::ItemBuyValue;

namespace liveops {

namespace {

// In the order in which shares count them.
constexpr std::array currencies{ItemBuyValue::Cash, ItemBuyValue::Gems, ItemBuyValue::Key};

using Price = std::pair<std::size_t, std::int32_t>; // its currency, and how much of it

constexpr const char* olderVersions = "older"; // the buyer: they all count as one

struct Receipt {
    Price price = {};
    std::string buyer = {};
    std::int32_t number = 0; // among those of its buyer: they stay in their order wherever they go
};

std::string Write(const Price& price, const std::string& buyer, const std::string& thing) {
    return engine::Format("{0} {1} {2} {3}", price.first, price.second, buyer, thing);
}

struct Receipts {
    std::map<std::string, std::vector<Receipt>> things;
    std::map<std::string, std::int32_t> counts; // by buyer
};

Receipts Read(const std::vector<std::string>& lines) {
    Receipts receipts;
    for (const std::string& receipt : lines) {
        std::istringstream text(receipt);
        Receipt read;
        std::string thing;
        if (text >> read.price.first >> read.price.second >> read.buyer && std::getline(text >> std::ws, thing) &&
            read.price.first < currencies.size() && read.price.second >= 0) {
            read.number = ++receipts.counts[read.buyer];
            receipts.things[thing].push_back(std::move(read));
        }
    }
    return receipts;
}

// What each machine has paid for a thing. More receipts never mean that less comes back.
std::map<std::string, Price> GetPrices(const std::vector<Receipt>& receipts) {
    std::map<std::string, Price> prices;
    for (const Receipt& receipt : receipts) {
        Price& known = prices[receipt.buyer];
        known = std::max(known, receipt.price);
    }
    return prices;
}

CloudSlotMemory& GetPlayer() { return CloudMemory::Instance()->Get(CloudSlot::player); }

// How many of this installation's receipts a copy has heard of.
std::int32_t GetCount(const CloudShare& share) { return share.values.empty() ? 0 : share.values.front(); }

} // namespace

void CloudReceipts::Keep(const career::Sale& sale) {
    const auto currency =
        static_cast<std::size_t>(std::ranges::find(currencies, sale.price.itemBuyValue) - currencies.begin());
    if (sale.notes.once.empty() || currency == currencies.size() || !CloudMemory::IsKept()) {
        return;
    }
    CloudSlotMemory& player = GetPlayer();
    if (player.shares.empty()) {
        return; // what was spent before he signed in isn't taken from what his other machines have
    }
    for (const auto& [thing, price] : sale.notes.once) {
        player.gone.push_back(Write({currency, price}, GetInstallation(), thing));
    }
    CloudMemory::Save();
}

std::int32_t CloudReceipts::Count() { return Read(GetPlayer().gone).counts[GetInstallation()]; }

void CloudReceipts::TakeAlong(const std::string& formerName) {
    std::int32_t heard = 0;
    for (CloudSlotMemory& slot : CloudMemory::Instance()->slots) {
        const CloudShare* former = slot.name != CloudSlot::player ? FindShare(slot.shares, formerName) : nullptr;
        heard = std::max(heard, former ? GetCount(*former) : 0);
    }
    const std::string buyer = " " + formerName + " ";
    for (std::string& receipt : GetPlayer().gone) {
        const std::size_t place = receipt.find(buyer);
        if (place != std::string::npos && --heard < 0) {
            receipt.replace(place, buyer.size(), " " + GetInstallation() + " ");
        }
    }
}

void CloudReceipts::KeepForOlderVersions(const std::vector<std::string>& bought, const CloudShares& heard) {
    CloudSlotMemory& player = GetPlayer();
    Receipts receipts = Read(player.gone);
    const bool isAhead = std::ranges::any_of(
        heard, [&](const CloudShare& share) { return GetCount(share) > receipts.counts[share.installation]; });
    if (isAhead) {
        return; // the receipts are still on their way
    }
    const auto isHeard = [&heard](const Receipt& receipt) {
        const auto buyer = std::ranges::find(heard, receipt.buyer, &CloudShare::installation);
        return receipt.buyer == olderVersions || (buyer != heard.end() && receipt.number <= GetCount(*buyer));
    };
    std::map<std::string, std::ptrdiff_t> purchases;
    for (const std::string& name : bought) {
        ++purchases[name];
    }
    for (const auto& [name, count] : purchases) {
        const auto thing = receipts.things.find(name);
        if (thing != receipts.things.end() && std::ranges::count_if(thing->second, isHeard) < count) {
            const Receipt& dearest = std::ranges::max(thing->second, {}, &Receipt::price);
            player.gone.push_back(Write(dearest.price, olderVersions, name));
        }
    }
}

bool CloudReceipts::Refund(CloudSlotMemory& player) {
    std::array<std::int64_t, currencies.size()> sums{};
    CloudShare refunds{.installation = "refunds"};
    for (const auto& [thing, receipts] : Read(player.gone).things) {
        const std::map<std::string, Price> prices = GetPrices(receipts);
        const auto cheapest = std::ranges::min_element(prices, {}, [](const auto& each) { return each.second; });
        for (auto each = prices.begin(); each != prices.end(); ++each) {
            if (each != cheapest) {
                sums[each->second.first] += each->second.second;
                ++refunds.count;
            }
        }
    }
    const CloudShare* known = FindShare(player.shares, refunds.installation);
    if (!known && refunds.count == 0) {
        return false;
    }
    player.refunded.resize(sums.size());
    for (std::size_t i = 0; i < sums.size(); ++i) {
        const std::int64_t sum = std::min<std::int64_t>(sums[i], std::numeric_limits<std::int32_t>::max());
        const std::int64_t before = known && i < known->values.size() ? known->values[i] : 0;
        player.refunded[i] += std::max<std::int64_t>(sum - before, 0);
        refunds.values.push_back(static_cast<std::int32_t>(sum));
    }
    const bool isNew = !known || known->values != refunds.values;
    // Whatever the copies say of it.
    std::erase_if(player.shares, [&](const CloudShare& share) { return share.installation == refunds.installation; });
    player.shares.push_back(std::move(refunds));
    return isNew;
}

std::string CloudReceipts::GetNews() {
    if (!CloudMemory::IsKept()) {
        return "";
    }
    const std::vector<std::int64_t>& refunded = GetPlayer().refunded;
    std::vector<std::string> amounts;
    for (std::size_t i = 0; i < std::min(refunded.size(), currencies.size()); ++i) {
        if (refunded[i] > 0) {
            const std::int64_t amount = std::min<std::int64_t>(refunded[i], std::numeric_limits<std::int32_t>::max());
            amounts.push_back(career::GetPriceText({static_cast<std::int32_t>(amount), currencies[i]}));
        }
    }
    return amounts.empty() ? "" : "Bought on two machines: " + engine::Join(amounts, " and ") + " came back.";
}

void CloudReceipts::ForgetNews() {
    GetPlayer().refunded.clear();
    CloudMemory::Save();
}

} // namespace liveops
