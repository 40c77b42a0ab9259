#include "game/career/currencies/ICurrencyResolver.h"

#include "engine/core/Guarded.h"

namespace career {

bool ICurrencyResolver::IsRefused(const ItemBuyValueData& price, const ResourceArg& arg, const SaleNotes& notes) {
    ItemBuyValueData missing;
    if (CanBuy({price}, missing)) {
        return false;
    }
    Sale::OnTried.Raise({price, arg, notes, missing.buyingValue});
    if (notes.explain) {
        notes.explain();
    } else if (!notes.purpose.empty()) {
        InsufficientCash(price.buyingValue, notes.purpose);
    } else {
        Items ignored;
        ResolveDeficitCommodities({price}, ignored);
    }
    return true;
}

void ICurrencyResolver::TellSold(const Sale& sale) {
    engine::Guarded("a listener to sales", [&sale] { Sale::OnTried.Raise(sale); });
}

} // namespace career
