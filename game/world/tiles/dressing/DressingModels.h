#pragma once
// DressingModels: the houses, plants and props that the tables World/Dressing and World/Landscapes name by path, in
// several variants each. Made once, by other threads, and shared by all tiles.
//
//   DressingModels::Prepare();                                        // as a loading screen opens
//   co_await engine::Until([] { return DressingModels::Prepare(); }); // before the first tile is built

#include "game/world/builders/ModelAsset.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace world {

using ModelAssets = std::vector<ModelAsset>;

class DressingModels {
public:
    // Begins to make them, and says whether they are there.
    static bool Prepare();
    // Waits until they are.
    static const DressingModels& Get();

    std::vector<std::string> GetPaths() const; // in alphabetical order

    // All variants of a thing, as "Trees/Mango". One that is missing is logged once; something else of the same folder
    // stands in for it.
    const ModelAssets& Find(std::string_view path) const;

    // The houses that fit on a plot of this width, in metres; with as many floors, if there are any.
    std::vector<const ModelAsset*> FindHouses(std::string_view path, int width, int leastFloors, int mostFloors) const;

private:
    DressingModels();
    const std::string& FindPath(std::string_view path, std::string_view folder) const;

    struct HouseSize {
        int width = 0; // metres
        int floors = 0;
    };

    std::map<std::string, ModelAssets, std::less<>> _models;
    std::map<std::string, std::vector<HouseSize>, std::less<>> _houseSizes; // in the order of the models
};

} // namespace world
