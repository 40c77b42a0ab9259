#pragma once
// What was bought for a bus: options of its look, amenities and sounds. None of it is ever sold without the bus.

namespace garage {

struct GarageSaveItem;

// What was bought for `other` is bought for this bus, too. What it wears stays.
void AddPurchases(GarageSaveItem& bus, const GarageSaveItem& other);

} // namespace garage
