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

// What each machine has paid, thing by thing. More receipts never mean that less comes back.
std::map<std::string, std::map<std::string, Price>> Read(const std::vector<std::string>& receipts) {
    std::map<std::string, std::map<std::string, Price>> things;
    for (const std::string& receipt : receipts) {
        std::istringstream text(receipt);
        Price price;
        std::string buyer;
        std::string thing;
        if (text >> price.first >> price.second >> buyer && std::getline(text >> std::ws, thing) &&
            price.first < currencies.size() && price.second >= 0) {
            Price& known = things[thing][buyer];
            known = std::max(known, price);
        }
    }
    return things;
}

CloudSlotMemory& GetPlayer() { return CloudMemory::Instance()->Get(CloudSlot::player); }

} // namespace

void CloudReceipts::Keep(const career::Sale& sale) {
    const auto currency = std::ranges::find(currencies, sale.price.itemBuyValue) - currencies.begin();
    if (sale.notes.once.empty() || currency == std::ssize(currencies) || !CloudMemory::IsKept()) {
        return;
    }
    CloudSlotMemory& player = GetPlayer();
    if (player.shares.empty()) {
        return; // what was spent before he signed in isn't taken from what his other machines have
    }
    for (const auto& [thing, price] : sale.notes.once) {
        player.gone.push_back(engine::Format("{0} {1} {2} {3}", currency, price, GetInstallation(), thing));
    }
    CloudMemory::Save();
}

bool CloudReceipts::Refund(CloudSlotMemory& player) {
    std::array<std::int64_t, currencies.size()> sums{};
    CloudShare refunds{.installation = "refunds"};
    for (const auto& [thing, prices] : Read(player.gone)) {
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
