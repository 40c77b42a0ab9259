#pragma once
// ResourceArg: what the player's money was spent on or came from, for reports.
//
//   ResourceArg::ItemTypeAndID("Bus", "BusSell")      ResourceArg::ItemType("BrandCustomization")

#include <string>
#include <utility>

namespace career {

struct ResourceArg {
    std::string itemType;
    std::string itemID = {};

    static ResourceArg ItemType(std::string type) { return {std::move(type)}; }
    static ResourceArg ItemTypeAndID(std::string type, std::string id) { return {std::move(type), std::move(id)}; }
};

} // namespace career
