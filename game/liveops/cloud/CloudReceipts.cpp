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

// Purchases and sold buses are counted apart, as older versions of the game know only the first.
using Counts = std::array<std::int32_t, 2>;

struct Receipt {
    Price price = {};
    std::string buyer = {};
    std::string thing = {};
    std::int32_t number = 0; // among those of its buyer: they stay in their order wherever they go
};

std::size_t GetKind(const Price& price) { return price.second < 0 ? 1 : 0; } // its place among counts

std::string Write(const Price& price, const std::string& buyer, const std::string& thing) {
    return engine::Format("{0} {1} {2} {3}", price.first, price.second, buyer, thing);
}

bool TryRead(const std::string& line, Receipt& receipt) {
    std::istringstream text(line);
    return text >> receipt.price.first >> receipt.price.second >> receipt.buyer &&
           std::getline(text >> std::ws, receipt.thing) && receipt.price.first < currencies.size();
}

struct Receipts {
    std::map<std::string, std::vector<Receipt>> things;
    std::map<std::string, Counts> counts; // by buyer
};

Receipts Read(const std::vector<std::string>& lines) {
    Receipts receipts;
    for (const std::string& line : lines) {
        if (Receipt receipt; TryRead(line, receipt)) {
            receipt.number = ++receipts.counts[receipt.buyer][GetKind(receipt.price)];
            receipts.things[receipt.thing].push_back(std::move(receipt));
        }
    }
    return receipts;
}

// What each machine has paid for a thing. More receipts never mean that less comes back.
std::map<std::string, Price> GetPrices(const std::vector<Receipt>& receipts) {
    std::map<std::string, Price> prices;
    for (const Receipt& receipt : receipts) {
        Price& known = prices.try_emplace(receipt.buyer, receipt.price).first->second;
        known = std::max(known, receipt.price);
    }
    return prices;
}

CloudSlotMemory& GetPlayer() { return CloudMemory::Instance()->Get(CloudSlot::player); }

std::int32_t ToShare(std::int64_t sum) {
    constexpr std::int64_t most = std::numeric_limits<std::int32_t>::max();
    return static_cast<std::int32_t>(std::clamp(sum, -most, most));
}

// How many of this installation's receipts a copy has heard of.
Counts GetCounts(const CloudShare& share) {
    Counts counts{};
    std::copy_n(share.values.begin(), std::min(share.values.size(), counts.size()), counts.begin());
    return counts;
}

// Whether a copy knows of receipts that are still on their way.
bool IsAhead(const CloudShares& heard, Receipts& receipts, std::size_t kind) {
    return std::ranges::any_of(heard, [&](const CloudShare& share) {
        return GetCounts(share)[kind] > receipts.counts[share.installation][kind];
    });
}

} // namespace

static void KeepAll(ItemBuyValue value, const std::map<std::string, std::int32_t>& prices) {
    const auto currency = static_cast<std::size_t>(std::ranges::find(currencies, value) - currencies.begin());
    if (prices.empty() || currency == currencies.size() || !CloudMemory::IsKept()) {
        return;
    }
    CloudSlotMemory& player = GetPlayer();
    if (player.shares.empty()) {
        return; // what was spent before he signed in isn't taken from what his other machines have
    }
    for (const auto& [thing, price] : prices) {
        player.gone.push_back(Write({currency, price}, GetInstallation(), thing));
    }
    CloudMemory::Save();
}

void CloudReceipts::Keep(const career::Sale& sale) { KeepAll(sale.price.itemBuyValue, sale.notes.once); }

void CloudReceipts::KeepOfSoldBus(const std::string& id, const std::vector<career::ItemBuyValueData>& price) {
    for (const career::ItemBuyValueData& part : price) {
        KeepAll(part.itemBuyValue,
                {{engine::Format("sold {0} {1}", engine::ToText(part.itemBuyValue), id), -part.buyingValue}});
    }
}

std::vector<std::int32_t> CloudReceipts::Count() {
    const Counts counts = Read(GetPlayer().gone).counts[GetInstallation()];
    return {counts.begin(), counts.end()};
}

void CloudReceipts::TakeAlong(const std::string& formerName) {
    Counts heard{};
    for (CloudSlotMemory& slot : CloudMemory::Instance()->slots) {
        const CloudShare* former = slot.name != CloudSlot::player ? FindShare(slot.shares, formerName) : nullptr;
        heard = former ? std::max(heard, GetCounts(*former)) : heard;
    }
    for (std::string& line : GetPlayer().gone) {
        Receipt receipt;
        if (TryRead(line, receipt) && receipt.buyer == formerName && --heard[GetKind(receipt.price)] < 0) {
            line = Write(receipt.price, GetInstallation(), receipt.thing);
        }
    }
    CloudMemory::Save();
}

void CloudReceipts::KeepForOlderVersions(const std::vector<std::string>& bought, const CloudShares& heard) {
    CloudSlotMemory& player = GetPlayer();
    Receipts receipts = Read(player.gone);
    if (IsAhead(heard, receipts, 0)) {
        return;
    }
    const auto isHeard = [&heard](const Receipt& receipt) {
        const auto buyer = std::ranges::find(heard, receipt.buyer, &CloudShare::installation);
        return receipt.buyer == olderVersions || (buyer != heard.end() && receipt.number <= GetCounts(*buyer)[0]);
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

void CloudReceipts::KeepForOlderSellers(const std::vector<std::string>& sold, const CloudShares& heard, bool isPaid) {
    CloudSlotMemory& player = GetPlayer();
    Receipts receipts = Read(player.gone);
    if (IsAhead(heard, receipts, 1)) {
        return;
    }
    for (const auto& [thing, all] : receipts.things) {
        const Receipt& own = all.front();
        const bool isOnlyHere = all.size() == 1 && GetKind(own.price) == 1 && own.buyer == GetInstallation();
        if (isOnlyHere && std::ranges::any_of(sold, [&](const auto& bus) { return thing.ends_with(" " + bus); })) {
            player.gone.push_back(Write({own.price.first, isPaid ? own.price.second : 0}, olderVersions, thing));
        }
    }
}

// Whatever the copies say of it. False when that is known.
static bool Correct(CloudShares& all, CloudShare share) {
    const CloudShare* known = FindShare(all, share.installation);
    const bool isNew = known ? known->values != share.values : share.count > 0;
    if (known || isNew) {
        SetShare(all, std::move(share));
    }
    return isNew;
}

// What comes back of purchases, and what goes again of sold buses.
static std::array<CloudShare, 2> WorkOutShares(const std::vector<std::string>& receipts) {
    std::array<CloudShare, 2> shares{CloudShare{.installation = "refunds"}, CloudShare{.installation = "resales"}};
    for (CloudShare& share : shares) {
        share.values.resize(currencies.size());
    }
    for (const auto& [thing, all] : Read(receipts).things) {
        const std::map<std::string, Price> prices = GetPrices(all);
        const auto cheapest = std::ranges::min_element(prices, {}, [](const auto& each) { return each.second; });
        CloudShare& share = shares[GetKind(cheapest->second)];
        for (auto each = prices.begin(); each != prices.end(); ++each) {
            if (each != cheapest) {
                std::int32_t& sum = share.values[each->second.first];
                sum = ToShare(std::int64_t{sum} + each->second.second);
                ++share.count;
            }
        }
    }
    return shares;
}

bool CloudReceipts::Refund(CloudSlotMemory& player) {
    const auto [refunds, resales] = WorkOutShares(player.gone);
    const CloudShare* known = FindShare(player.shares, refunds.installation);
    player.refunded.resize(currencies.size());
    for (std::size_t i = 0; i < currencies.size(); ++i) {
        const std::int64_t before = known && i < known->values.size() ? known->values[i] : 0;
        player.refunded[i] += std::max<std::int64_t>(refunds.values[i] - before, 0);
    }
    const bool isRefunded = Correct(player.shares, refunds);
    return Correct(player.shares, resales) || isRefunded;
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
