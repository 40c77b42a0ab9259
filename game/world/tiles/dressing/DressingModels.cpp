#include "game/world/tiles/dressing/DressingModels.h"

#include "engine/core/FrameBudget.h"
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
#include <chrono>
#include <future>
#include <set>
#include <span>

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

// --- Trees ---

// One that many places share, with its pictures from afar.
struct Tree {
    TreePlan plan;
    Model model = {};
    FarPlant far = {};
};

struct TreeSort {
    const char* path;
    TreeKind kind;
    float height; // metres
    int count;
    bool isPainted = false;
};

constexpr TreeSort treeSorts[] = {
    {"Trees/Mango", TreeKind::Mango, 8, 3},
    {"Trees/Rain", TreeKind::Rain, 10, 2},
    {"Trees/Flame", TreeKind::Flame, 7.5f, 1},
    {"Trees/Coconut", TreeKind::Coconut, 9.5f, 3},
    {"Trees/Column", TreeKind::Column, 10.5f, 3},
    {"Trees/Banana", TreeKind::Banana, 3.2f, 2},
    {"Trees/Palmyra", TreeKind::Palmyra, 10.5f, 3},
    {"Trees/Areca", TreeKind::Areca, 10.5f, 3},
    {"Trees/Eucalyptus", TreeKind::Eucalyptus, 14, 3},
    {"Avenue/Rain", TreeKind::Rain, 9.5f, 2, true},
    {"Avenue/Mango", TreeKind::Mango, 8.5f, 2, true},
    {"Avenue/Flame", TreeKind::Flame, 8, 1, true},
    {"Street/Column", TreeKind::Column, 7.5f, 1},
    {"Street/Mango", TreeKind::Mango, 5.2f, 2, true},
    {"Bushes/Bush", TreeKind::Bush, 1.3f, 2},
    {"Bushes/Bougainvillea", TreeKind::Bougainvillea, 2, 3},
    {"Bushes/Banana", TreeKind::Banana, 2.8f, 1},
    {"Median/Bougainvillea", TreeKind::Bougainvillea, 1.25f, 3},
    {"Median/Bush", TreeKind::Bush, 1.0f, 2},
    {"Trees/Conifer", TreeKind::Conifer, 15, 2},
    {"Trees/Thorn", TreeKind::Thorn, 5.4f, 2},
    {"Trees/Neem", TreeKind::Neem, 9, 2},
    {"Trees/Poplar", TreeKind::Poplar, 16, 1},
    {"Trees/Date", TreeKind::Date, 6.0f, 2},
    {"Avenue/Neem", TreeKind::Neem, 9, 1, true},
    {"Bushes/Thorn", TreeKind::Thorn, 1.9f, 1},
    {"Median/Ashoka", TreeKind::Column, 2.9f, 1},
};

// Several trees in one, for land that is only seen from afar. A kind that stands there twice grows twice as often.
struct GroveSort {
    const char* path;
    std::vector<TreeKind> kinds;
};

const GroveSort groveSorts[] = {
    {"Groves/Mixed", {TreeKind::Coconut, TreeKind::Mango, TreeKind::Mango, TreeKind::Rain}},
    {"Groves/Palms", {TreeKind::Coconut, TreeKind::Coconut, TreeKind::Areca, TreeKind::Mango}},
    {"Groves/Dry", {TreeKind::Palmyra, TreeKind::Palmyra, TreeKind::Mango}},
    {"Groves/Hills", {TreeKind::Eucalyptus, TreeKind::Eucalyptus, TreeKind::Eucalyptus, TreeKind::Rain}},
    {"Groves/Mangoes", {TreeKind::Mango, TreeKind::Mango, TreeKind::Rain}},
    {"Groves/Conifers", {TreeKind::Conifer}},
    {"Groves/Thorns", {TreeKind::Thorn, TreeKind::Thorn, TreeKind::Thorn, TreeKind::Mango}},
    {"Groves/Poplars", {TreeKind::Poplar, TreeKind::Poplar, TreeKind::Mango}},
};

// Those that stand alone, in the order of their table, and then two of each kind that grows in groves.
std::vector<Tree> PlanTrees() {
    std::vector<Tree> trees;
    for (const TreeSort& sort : treeSorts) {
        for (int i = 0; i < sort.count; ++i) {
            const float height = sort.height * (1 + 0.12f * static_cast<float>(i % 3 - 1));
            trees.push_back({{sort.kind, height, static_cast<std::uint32_t>(i + 1), sort.isPainted}});
        }
    }
    std::set<TreeKind> planned;
    for (const GroveSort& grove : groveSorts) {
        for (const TreeKind kind : grove.kinds) {
            const float height = 8.5f * (kind == TreeKind::Eucalyptus ? 1.4f : 1.0f);
            for (std::uint32_t seed = 1; seed <= 2 && !planned.contains(kind); ++seed) {
                trees.push_back({{kind, height, seed}});
            }
            planned.insert(kind);
        }
    }
    return trees;
}

// On all cores, as it takes long to paint them from afar.
std::vector<Tree> GrowTrees() {
    std::vector<Tree> trees = PlanTrees();
    engine::ParallelFor(trees.size(), 1, [&](std::size_t first, std::size_t end) {
        for (std::size_t i = first; i < end; ++i) {
            trees[i].model = BuildTree(trees[i].plan);
            trees[i].far = ShowFromAfar(trees[i].model, static_cast<int>(i));
        }
    });
    return trees;
}

ModelAssets Plant(const TreeSort& sort, std::span<Tree> trees) {
    ModelAssets planted;
    for (Tree& tree : trees) {
        const DetailDistances distances = sort.height < 3 ? DetailDistances{16, 40, 150} : DetailDistances{20, 39, 900};
        planted.push_back(ModelAsset::Make(std::string(engine::ToText(sort.kind)), std::move(tree.model),
                                           GetFoliageMaterial(), distances));
        planted.back().dissolve = 0.12f;
    }
    return planted;
}

ModelAssets PlantGroves(const GroveSort& sort, std::span<const Tree> nursery) {
    constexpr int count = 4, treesEach = 7;
    std::vector<const Tree*> trees;
    for (const TreeKind kind : sort.kinds) {
        for (const Tree& tree : nursery) {
            if (tree.plan.kind == kind) {
                trees.push_back(&tree);
            }
        }
    }
    Random random(4);
    ModelAssets groves;
    for (int number = 0; number < count; ++number) {
        Model grove;
        grove.levels.resize(2);
        for (int i = 0; i < treesEach; ++i) {
            const Tree& tree = *trees[static_cast<std::size_t>(random.Range(0, static_cast<int>(trees.size())))];
            const float scale = random.Range(0.82f, 1.18f);
            const Vector2 around = engine::InsideUnitCircle(random) * 17;
            const Vector3 place{around.x, -0.4f, around.y};
            const int turn = random.Range(0, 8);
            const auto pose = engine::Matrix4x4::Trs(place, Quaternion::Euler(0, 45.0f * static_cast<float>(turn), 0),
                                                     Vector3::One() * scale);
            grove.levels[0].Append(tree.model.levels[1], pose);
            AddFarPlant(grove.levels[1], tree.far, place, scale, turn);
        }
        groves.push_back(ModelAsset::Make("Grove", std::move(grove), GetFoliageMaterial(), {34, 1700}));
        groves.back().dissolve = 0.12f;
        groves.back().castsShadow = false; // it would fall on woods
    }
    return groves;
}

// --- Grass and fields ---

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

    std::vector<Tree> trees = GrowTrees();
    std::span<Tree> left = trees;
    for (const TreeSort& sort : treeSorts) {
        const auto count = static_cast<std::size_t>(sort.count);
        _models[sort.path] = Plant(sort, left.first(count));
        left = left.subspan(count);
    }
    for (const GroveSort& sort : groveSorts) {
        _models[sort.path] = PlantGroves(sort, left);
    }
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

static std::unique_ptr<const DressingModels> shared;                 // null while they are
static std::future<std::unique_ptr<const DressingModels>> beingMade; // by another thread

bool DressingModels::Prepare() {
    if (!shared && !beingMade.valid()) {
        GetTownMaterial(); // its boards have text, which only this thread can write
        GetFoliageMaterial();
        beingMade = engine::BeginInBackground([] { return std::unique_ptr<const DressingModels>(new DressingModels); });
    }
    // Without a player the frame waits for it, so that each run gives the same result.
    const auto patience = std::chrono::seconds(engine::FrameBudget::HasLimit() ? 0 : 3600);
    return shared || beingMade.wait_for(patience) == std::future_status::ready;
}

const DressingModels& DressingModels::Get() {
    if (!shared) {
        Prepare();
        shared = beingMade.get();
        ShowFarPlants();
    }
    return *shared;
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
