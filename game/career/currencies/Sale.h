#pragma once
// Sale: what is said of a purchase besides its price, and how all purchases are heard of, wherever they are made:
//
//   Sale::OnTried.Add(this, [](const Sale& sale) { ... });

#include "engine/core/Event.h"
#include "game/career/currencies/ItemBuyValue.h"
#include "game/career/currencies/ResourceArg.h"
#include "game/career/milestones/TaskType.h"

#include <functional>
#include <map>
#include <optional>

namespace career {

struct SaleNotes {
    std::string context = {};          // where he couldn't pay: "slot_purchase". Without one nobody reports that
    std::optional<TaskType> task = {}; // of the player's career that this counts for
    int taskAmount = 1;
    std::string purpose = {};           // "repair": what he needs more cash to do
    std::function<void()> explain = {}; // what he lacks, instead of the usual words
    // What of it he can have only once, with its part of the price. Whoever buys that on two machines that haven't
    // heard of each other gets one of them paid back. What can be bought again, as paint, has another name each time.
    std::map<std::string, std::int32_t> once = {};
};

struct Sale {
    ItemBuyValueData price;
    ResourceArg arg;
    SaleNotes notes;
    int missing = 0; // of the currency; without, it was sold

    static inline engine::Event<const Sale&> OnTried;
};

} // namespace career
