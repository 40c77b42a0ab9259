#pragma once
// What was bought for a bus: options of its look, amenities, sounds and paint. None of it is ever sold without the bus.

namespace garage {

struct GarageSaveItem;

// What was bought for `other`, a copy of this bus, is bought for this one, too, and the newest paint is on it. What
// else it wears stays.
void AddPurchases(GarageSaveItem& bus, const GarageSaveItem& other);

} // namespace garage
