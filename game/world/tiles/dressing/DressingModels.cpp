#include "game/world/tiles/dressing/DressingModels.h"

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Workers.h"
#include "engine/maths/Maths.h"
#include "engine/maths/RandomPoints.h"
#include "game/world/builders/FarPlant.h"
#include "game/world/builders/FootpathProps.h"
#include "game/world/builders/GrassBuilder.h"
#include "game/world/builders/HouseBuilder.h"
#include "game/world/builders/StreetProps.h"
#include "game/world/builders/Surfaces.h"
#include "game/world/builders/TreeBuilder.h"
#include "game/world/builders/waysides/Waysides.h"
#include "game/world/tiles/TilePlan.h"
#include "game/world/tiles/dressing/WaysideModels.h"

#include <algorithm>
#include <array>
#include <map>
#include <set>

namespace world {

using engine::Color;
using engine::Quaternion;
using engine::Random;
using engine::Vector2;
using engine::Vector3;

namespace {

int CountFloors(HouseKind kind, int number) {
    switch (kind) {
    case HouseKind::ShopHouse:
        return 2 + number * 5 % 7 / 3;
    case HouseKind::Flats:
        return std::array{4, 5, 7}[static_cast<std::size_t>(number % 3)];
    case HouseKind::Villa:
        return 1 + number % 2;
    default:
        return 1;
    }
}

constexpr int plotWidths[] = {8, 10, 12, 14}; // metres

// So many for each width of a plot, the narrowest first.
ModelAssets MakeHouses(HouseKind kind, int each, HouseStyle style) {
    std::vector<HousePlan> plans;
    for (const int width : plotWidths) {
        for (int i = 0; i < each; ++i) {
            const int number = static_cast<int>(plans.size());
            plans.push_back({.kind = kind,
                             .width = static_cast<float>(width) - 0.5f,
                             .depth = kind == HouseKind::Cottage ? 6.0f : 9.2f,
                             .floors = CountFloors(kind, number),
                             .seed = static_cast<std::uint32_t>(number + 1),
                             .style = style});
        }
    }
    std::vector<Model> models(plans.size());
    engine::ParallelFor(plans.size(), 1, [&](std::size_t first, std::size_t end) {
        for (std::size_t i = first; i < end; ++i) {
            models[i] = BuildHouse(plans[i]);
        }
    });
    ModelAssets houses;
    for (Model& model : models) {
        houses.push_back(ModelAsset::Make(std::string(engine::ToText(kind)), std::move(model), GetTownMaterial(),
                                          {32, 85, 300, 1500}));
    }
    return houses;
}

struct TreeSort {
    TreeKind kind;
    float height;
    int count;
    bool isPainted = false;
};

ModelAssets Grow(std::initializer_list<TreeSort> sorts) {
    ModelAssets trees;
    for (const TreeSort& sort : sorts) {
        for (int i = 0; i < sort.count; ++i) {
            const float height = sort.height * (1 + 0.12f * static_cast<float>(i % 3 - 1));
            const DetailDistances distances =
                sort.height < 3 ? DetailDistances{16, 40, 150} : DetailDistances{20, 39, 900};
            Model tree = BuildTree({sort.kind, height, static_cast<std::uint32_t>(i + 1), sort.isPainted});
            ShowFromAfar(tree);
            trees.push_back(ModelAsset::Make(std::string(engine::ToText(sort.kind)), std::move(tree),
                                             GetFoliageMaterial(), distances));
            trees.back().dissolve = 0.12f;
        }
    }
    return trees;
}

// Several trees in one, for land that is only seen from afar.
ModelAssets PlantGroves(std::initializer_list<TreeKind> kinds) {
    constexpr int count = 4, treesEach = 7;
    constexpr std::size_t sortsEach = 2;
    constexpr float height = 8.5f;
    struct Sort {
        Model near;
        FarPlant far;
    };
    static std::map<TreeKind, std::vector<Sort>> nursery;
    std::vector<const Sort*> sorts;
    for (const TreeKind kind : kinds) {
        std::vector<Sort>& ofKind = nursery[kind];
        while (ofKind.size() < sortsEach) {
            const auto seed = static_cast<std::uint32_t>(ofKind.size() + 1);
            Sort sort{BuildTree({kind, height * (kind == TreeKind::Eucalyptus ? 1.4f : 1.0f), seed}), {}};
            sort.far = ShowFromAfar(sort.near);
            ofKind.push_back(std::move(sort));
        }
        sorts.push_back(&ofKind[0]);
        sorts.push_back(&ofKind[1]);
    }
    Random random(4);
    ModelAssets groves;
    for (int number = 0; number < count; ++number) {
        Model grove;
        grove.levels.resize(2);
        for (int i = 0; i < treesEach; ++i) {
            const Sort& sort = *sorts[static_cast<std::size_t>(random.Range(0, static_cast<int>(sorts.size())))];
            const float scale = random.Range(0.82f, 1.18f);
            const Vector2 around = engine::InsideUnitCircle(random) * 17;
            const Vector3 place{around.x, -0.4f, around.y};
            const int turn = random.Range(0, 8);
            const auto pose = engine::Matrix4x4::Trs(place, Quaternion::Euler(0, 45.0f * static_cast<float>(turn), 0),
                                                     Vector3::One() * scale);
            grove.levels[0].Append(sort.near.levels[1], pose);
            AddFarPlant(grove.levels[1], sort.far, place, scale, turn);
        }
        groves.push_back(ModelAsset::Make("Grove", std::move(grove), GetFoliageMaterial(), {34, 1700}));
        groves.back().dissolve = 0.12f;
        groves.back().castsShadow = false; // it would fall on woods
    }
    return groves;
}

// A patch of the verge, with the road on its left, where most of it grows and none is high.
ModelAssets SowGrass() {
    Random random(9);
    ModelAssets patches;
    for (int number = 0; number < 6; ++number) {
        std::vector<Tuft> tufts;
        for (int i = 0; i < 108; ++i) {
            const float away = std::pow(random.Value(), 1.35f) + random.Range(0.0f, 0.04f); // 0..1
            const float height = engine::Lerp(0.6f, 1.15f, std::min(1.0f, 3 * away));
            const Color tint =
                Lerp(Color::FromHex(0xE8F0C8), Color::FromHex(0xF0DC9C), random.Value() * random.Value());
            tufts.push_back({{(away - 0.5f) * vergePatch.x, -0.02f, random.Range(-0.52f, 0.52f) * vergePatch.y},
                             random.Range(0.8f, 1.2f) * height,
                             random.Chance(0.05f) ? Leaf::Weeds : Leaf::Grass,
                             tint,
                             0.5f});
        }
        Model model;
        model.levels = {BuildGrass(tufts), BuildGrass(tufts, 0.28f), BuildGrass(tufts, 0.12f)};
        patches.push_back(ModelAsset::Make("Grass", std::move(model), GetFoliageMaterial(), {30, 72, 0}));
        patches.back().dissolve = 0.2f;
    }
    return patches;
}

struct Crop {
    Leaf leaf = Leaf::Grass;
    std::uint32_t tint = 0xFFFFFF;
    float size = 1.0f;         // metres across a plant
    float height = 0.62f;      // against that
    std::uint32_t blossom = 0; // of every other plant; 0 has none
};

// A plot with rows that lead away from the road: so many metres along it, and away from it.
ModelAssets SowField(const Crop& crop, Vector2 plot = plotSize) {
    Random random(12);
    std::vector<Tuft> plants;
    const float spacing = 0.45f + 0.6f * crop.size, step = 0.62f * crop.size;
    for (float along = -0.5f * plot.x; along <= 0.5f * plot.x; along += spacing) {
        for (float away = -0.5f * plot.y; away <= 0.5f * plot.y; away += step) {
            const Vector3 place{away + 0.3f * step * random.Value(), -0.05f, along + 0.1f * spacing * random.Value()};
            const bool isInBlossom = crop.blossom != 0 && random.Chance(0.5f);
            plants.push_back({place + Vector3{0, isInBlossom ? 0.28f * crop.size : 0.0f, 0},
                              crop.size * random.Range(0.85f, 1.15f), isInBlossom ? Leaf::Blossom : crop.leaf,
                              Color::FromHex(isInBlossom ? crop.blossom : crop.tint) * random.Range(0.82f, 1.0f),
                              crop.height});
        }
    }
    Model model;
    model.levels = {BuildGrass(plants), BuildGrass(plants, 0.35f), BuildGrass(plants, 0.14f)};
    ModelAsset field = ModelAsset::Make("Field", std::move(model), GetFoliageMaterial(), {45, 110, 320});
    field.castsShadow = false;
    return {field};
}

} // namespace

DressingModels::DressingModels() {
    const auto addHouses = [this](const std::string& path, HouseKind kind, int each,
                                  HouseStyle style = HouseStyle::Painted) {
        _models[path] = MakeHouses(kind, each, style);
        for (int i = 0; i < each * static_cast<int>(std::size(plotWidths)); ++i) {
            _houseSizes[path].push_back({plotWidths[i / each], CountFloors(kind, i)});
        }
    };
    addHouses("Houses/ShopHouse", HouseKind::ShopHouse, 5);
    addHouses("Houses/Villa", HouseKind::Villa, 2);
    addHouses("Houses/Cottage", HouseKind::Cottage, 1);
    addHouses("Houses/Flats", HouseKind::Flats, 3);
    for (const HouseStyle style :
         {HouseStyle::Tiled, HouseStyle::Sandstone, HouseStyle::Brick, HouseStyle::Shuttered}) {
        const std::string name(engine::ToText(style));
        addHouses("Houses/ShopHouse/" + name, HouseKind::ShopHouse, 2, style);
        addHouses("Houses/Villa/" + name, HouseKind::Villa, 1, style);
    }
    for (const HouseStyle style : engine::EnumValues<HouseStyle>()) {
        _models["Temples/" + std::string(engine::ToText(style))].push_back(ModelAsset::Make(
            "Temple", BuildHouse({.kind = HouseKind::Temple, .width = 9.5f, .depth = 7, .style = style}),
            GetTownMaterial(), {40, 120, 1800}));
    }

    _models["Trees/Mango"] = Grow({{TreeKind::Mango, 8, 3}});
    _models["Trees/Rain"] = Grow({{TreeKind::Rain, 10, 2}});
    _models["Trees/Flame"] = Grow({{TreeKind::Flame, 7.5f, 1}});
    _models["Trees/Coconut"] = Grow({{TreeKind::Coconut, 9.5f, 3}});
    _models["Trees/Column"] = Grow({{TreeKind::Column, 10.5f, 3}});
    _models["Trees/Banana"] = Grow({{TreeKind::Banana, 3.2f, 2}});
    _models["Trees/Palmyra"] = Grow({{TreeKind::Palmyra, 10.5f, 3}});
    _models["Trees/Areca"] = Grow({{TreeKind::Areca, 10.5f, 3}});
    _models["Trees/Eucalyptus"] = Grow({{TreeKind::Eucalyptus, 14, 3}});
    _models["Avenue/Rain"] = Grow({{TreeKind::Rain, 9.5f, 2, true}});
    _models["Avenue/Mango"] = Grow({{TreeKind::Mango, 8.5f, 2, true}});
    _models["Avenue/Flame"] = Grow({{TreeKind::Flame, 8, 1, true}});
    _models["Street/Column"] = Grow({{TreeKind::Column, 7.5f, 1}});
    _models["Street/Mango"] = Grow({{TreeKind::Mango, 5.2f, 2, true}});
    _models["Bushes/Bush"] = Grow({{TreeKind::Bush, 1.3f, 2}});
    _models["Bushes/Bougainvillea"] = Grow({{TreeKind::Bougainvillea, 2, 3}});
    _models["Bushes/Banana"] = Grow({{TreeKind::Banana, 2.8f, 1}});
    _models["Median/Bougainvillea"] = Grow({{TreeKind::Bougainvillea, 1.25f, 3}});
    _models["Median/Bush"] = Grow({{TreeKind::Bush, 1.0f, 2}});
    _models["Trees/Conifer"] = Grow({{TreeKind::Conifer, 15, 2}});
    _models["Trees/Thorn"] = Grow({{TreeKind::Thorn, 5.4f, 2}});
    _models["Trees/Neem"] = Grow({{TreeKind::Neem, 9, 2}});
    _models["Trees/Poplar"] = Grow({{TreeKind::Poplar, 16, 1}});
    _models["Trees/Date"] = Grow({{TreeKind::Date, 6.0f, 2}});
    _models["Avenue/Neem"] = Grow({{TreeKind::Neem, 9, 1, true}});
    _models["Bushes/Thorn"] = Grow({{TreeKind::Thorn, 1.9f, 1}});
    _models["Median/Ashoka"] = Grow({{TreeKind::Column, 2.9f, 1}});
    using enum TreeKind;
    _models["Groves/Mixed"] = PlantGroves({Coconut, Mango, Mango, Rain});
    _models["Groves/Palms"] = PlantGroves({Coconut, Coconut, Areca, Mango});
    _models["Groves/Dry"] = PlantGroves({Palmyra, Palmyra, Mango});
    _models["Groves/Hills"] = PlantGroves({Eucalyptus, Eucalyptus, Eucalyptus, Rain});
    _models["Groves/Mangoes"] = PlantGroves({Mango, Mango, Rain});
    _models["Groves/Conifers"] = PlantGroves({Conifer});
    _models["Groves/Thorns"] = PlantGroves({Thorn, Thorn, Thorn, Mango});
    _models["Groves/Poplars"] = PlantGroves({Poplar, Poplar, Mango});
    FinishFarPlants();
    _models["Grass/Verge"] = SowGrass();
    _models["Fields/Rice"] = SowField({Leaf::Grass, 0xC8F088, 0.95f});
    _models["Fields/Grain"] = SowField({Leaf::Grass, 0xFFD48C, 1.3f});
    _models["Fields/Cane"] = SowField({Leaf::Grass, 0xC8E090, 1.9f, 1.35f});
    _models["Fields/Mustard"] = SowField({Leaf::Weeds, 0xE8F090, 1.3f, 0.62f, 0xFFD810});
    _models["Fields/Cotton"] = SowField({Leaf::Weeds, 0xC8D8A8, 1.2f, 0.55f, 0xFFFFFF});
    _models["Fields/Chilli"] = SowField({Leaf::Weeds, 0xA8D080, 1.1f, 0.55f, 0xD83020});
    _models["Fields/Wheat"] = SowField({Leaf::Grass, 0xFFCC70, 1.0f, 0.7f, 0xE0AC50});
    _models["Fields/Jute"] = SowField({Leaf::Grass, 0xA8D880, 1.7f, 1.6f});
    _models["Walls/Cane"] = SowField({Leaf::Grass, 0xC0DC80, 2.1f, 1.4f}, {wallPiece, 3.4f});
    _models["Fields/Tea"] = SowField({Leaf::Fine, 0xA8D080, 1.4f});

    _models.merge(MakeWaysideModels());

    const auto addProp = [this](const char* path, Model model) {
        _models[path].push_back(ModelAsset::Make(path + std::string_view(path).find('/') + 1, std::move(model),
                                                 GetTownMaterial(), {30, 75, 160}));
    };
    addProp("Props/Bench", BuildBench());
    addProp("Props/Bin", BuildBin());
    addProp("Props/PostBox", BuildPostBox());
    addProp("Props/ElectricBox", BuildElectricBox());
    addProp("Props/WaterPots", BuildWaterPots());
    for (std::uint32_t seed = 0; seed < 3; ++seed) {
        addProp("Props/Crates", BuildCrates(seed));
        addProp("Props/Coconuts", BuildCoconuts(seed));
        addProp("Props/FlowerTub", BuildFlowerTub(seed));
        addProp("Props/ShopStand", BuildShopStand(static_cast<int>(seed) * 4 + 2));
    }
}

const DressingModels& DressingModels::Get() {
    static const DressingModels models;
    return models;
}

std::vector<std::string> DressingModels::GetPaths() const {
    std::vector<std::string> paths;
    for (const auto& [path, models] : _models) {
        paths.push_back(path);
    }
    return paths;
}

const std::string& DressingModels::FindPath(std::string_view path, std::string_view folder) const {
    const auto known = _models.find(path);
    if (known != _models.end() && known->first.starts_with(folder)) {
        return known->first;
    }
    const auto first = _models.lower_bound(folder);
    const std::string& instead =
        first != _models.end() && first->first.starts_with(folder) ? first->first : _models.begin()->first;
    static std::set<std::string, std::less<>> missing;
    if (missing.emplace(path).second) {
        engine::Log::Warning("DressingModels.cpp makes no \"" + std::string(path) + "\"; \"" + instead +
                             "\" stands in for it");
    }
    return instead;
}

const ModelAssets& DressingModels::Find(std::string_view path) const {
    return _models.at(FindPath(path, path.substr(0, path.find('/') + 1)));
}

std::vector<const ModelAsset*> DressingModels::FindHouses(std::string_view path, int width, int leastFloors,
                                                          int mostFloors) const {
    const std::string& known = FindPath(path, "Houses/");
    const ModelAssets& all = _models.at(known);
    const std::vector<HouseSize>& sizes = _houseSizes.at(known);
    std::vector<const ModelAsset*> wide, fitting;
    for (std::size_t i = 0; i < all.size(); ++i) {
        if (sizes[i].width != width) {
            continue;
        }
        wide.push_back(&all[i]);
        if (sizes[i].floors >= leastFloors && sizes[i].floors <= mostFloors) {
            fitting.push_back(&all[i]);
        }
    }
    return fitting.empty() ? wide : fitting;
}

} // namespace world
