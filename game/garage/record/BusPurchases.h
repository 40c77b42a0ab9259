#pragma once
// What was bought for a bus: options of its look, amenities, sounds and paint. None of it is ever sold without the bus.

#include <string>
#include <string_view>
#include <vector>

namespace garage {

struct GarageCustomizationsParameter;
struct GarageSaveItem;

// Each is sold once: see career::SaleNotes.
std::string GetSaleName(const std::string& busID, std::string_view kind, std::string_view thing);
std::string GetSaleName(const GarageSaveItem& bus, const GarageCustomizationsParameter& option);
std::string GetNameOfNextPaint(const GarageSaveItem& bus);
// Of all that was bought for this copy of a bus. Of paint only one that an older version of the game has put on, in the
// place of the last one here.
std::vector<std::string> GetSaleNames(const GarageSaveItem& copy);

// What was bought for `other`, a copy of this bus, is bought for this one, too, and the newest paint is on it. What
// else it wears stays.
void AddPurchases(GarageSaveItem& bus, const GarageSaveItem& other);

} // namespace garage
