#pragma once
// AssetList: the list of bundles that a server offers, each with an address of its own, as an XML document:
//
//   <ArrayOfAssetItem>
//     <AssetItem><Link>http://...</Link><Version>2</Version><ChangeLog>New
//     seats</ChangeLog><Label>Tarva407</Label></AssetItem>
//   </ArrayOfAssetItem>

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace devtools {

struct AssetType {
    std::string link = {};
    std::int32_t version = 0;
    std::string changes = {};
    std::string label = {}; // of the bundle's main thing, and of its file in the cache
    bool operator==(const AssetType&) const = default;
};

std::string Serialize(const std::vector<AssetType>& list);
// Throws std::invalid_argument with one sentence. Knows the five usual entities and numbers, and no others.
std::vector<AssetType> Deserialize(std::string_view xml);

} // namespace devtools
