// The land at the horizon, and clouds that vary.

#include "game/sky/SkyWeatherSystem.h"
#include "game/sky/clouds/CloudVarietyModule.h"
#include "game/sky/clouds/CloudVolume.h"
#include "game/sky/clouds/ContrailModule.h"
#include "game/sky/land/HorizonLandGenerator.h"
#include "game/sky/land/HorizonLandPlan.h"
#include "game/sky/land/LandNoise.h"

#include "engine/World.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <set>

using namespace engine;

namespace sky {
namespace {

TEST(HorizonLandTest, EachSeedHasALandOfItsOwnThatGoesRoundWithoutASeam) {
    // The picture depends on the seed alone: the same seed gives the same bytes, another seed
    // gives others. A pixel has four bytes, row after row.
    const std::vector<std::byte> land = HorizonLandGenerator::Paint(7);
    EXPECT_EQ(land, HorizonLandGenerator::Paint(7));
    EXPECT_NE(land, HorizonLandGenerator::Paint(8));
    int ground = 0, steps = 0;
    for (std::size_t x = 0; x < landWidth; ++x) {
        // Counts the pixels of row 0 whose third byte is full; the whole row must be ground,
        // without a gap.
        ground += land[x * 4 + 2] == std::byte(255);
    }
    EXPECT_EQ(ground, landWidth);
    for (std::size_t y = 0; y < landHeight; ++y) { // far ridges are smooth
        const std::size_t row = y * landWidth * 4;
        // The first and the last column meet where the picture goes round. Their first bytes are
        // compared row by row, and a few rows may differ, as the edge of a ridge can lie a little
        // higher on one side.
        steps += std::abs(static_cast<int>(land[row]) - static_cast<int>(land[row + (landWidth - 1) * 4])) > 0;
    }
    EXPECT_LE(steps, 4);
}

TEST(HorizonLandTest, PlainsHaveVillagesAndPowerLinesAndHillsAreHigh) {
    std::set<int> regions;
    // Indexed by plan.region, so the regions must stay within 0 to 2.
    float highest[3] = {};
    for (int seed = 0; seed < 60; ++seed) {
        const HorizonLandPlan plan(seed);
        regions.insert(plan.region);
        const auto count = [&plan](auto matches) { return std::ranges::count_if(plan.prims, matches); };
        const auto houses = count([](const Prim& p) { return p.manMade && p.type == PrimType::Rect && p.layer == 2; });
        // The radius is compared exactly, so this finds wires only as long as the plan gives them
        // the very same 0.3f.
        const auto wires = count([](const Prim& p) { return p.manMade && p.type == PrimType::Capsule && p.r == 0.3f; });
        if (plan.region == 0) {
            EXPECT_GT(houses, 10) << seed;
            // 36 wires at three for each gap mean at least 12 gaps between pylons.
            EXPECT_GE(wires, 36) << seed; // three between two pylons
        }
        for (const Hill& hill : plan.hills) {
            highest[plan.region] = std::max(highest[plan.region], hill.height);
        }
    }
    // All three regions must turn up among the 60 seeds. Without this, a region that is never
    // drawn would keep a highest hill of 0 and pass the check for low plains.
    EXPECT_EQ(regions.size(), 3u);
    EXPECT_LT(highest[0], 40.0f);
    EXPECT_GT(highest[2], 70.0f);
}

TEST(CloudVarietyTest, CloudsMoveOnlyWhileNoneOfThemShows) {
    SkyWeatherSystem& sky = AddSky(SceneObject::Create("Sky"));
    auto& clear = CreateAsset<WeatherType>("Clear");
    clear.cloudLayers = {.cirrus = 1};
    auto& rippled = CreateAsset<WeatherType>("Rippled");
    rippled.cloudLayers = {.cirrocumulus = 1};
    sky.weather.SetWeatherInstant(&clear);
    sky.SnapToCurrentWeather();
    const float seed = sky.sky.LayerSeed;
    EXPECT_EQ(sky.sky.LayerVariety.cirrus, 1.0f);
    sky.weather.SetWeatherInstant(&rippled);
    bool hasMoved = false;
    for (int i = 0; i < 400; ++i) {
        // The layers are looked at before and after the step, because they may run empty and the
        // next ones begin within the same 0.1 seconds. Only the first move of the seed within
        // these 40 seconds is checked.
        const bool isEmpty = sky.sky.LayerVariety.IsEmpty();
        World::Step(0.1);
        if (!hasMoved && sky.sky.LayerSeed != seed) {
            hasMoved = true;
            EXPECT_TRUE(isEmpty || sky.sky.LayerVariety.IsEmpty());
        }
    }
    EXPECT_TRUE(hasMoved);
    EXPECT_EQ(sky.sky.LayerVariety.cirrocumulus, 1.0f);
    // The sky was given pointers to both weathers, so the World goes first and the assets after
    // it.
    World::Clear();
    DestroyAsset(clear);
    DestroyAsset(rippled);
}

TEST(CloudVolumeTest, RepeatsOnAllSidesWithoutASeam) {
    const CloudVolume* const volume = CloudVolume::Find();
    ASSERT_TRUE(volume);
    for (const auto& texture : {volume->shape, volume->light}) {
        const Picture layer = texture->Read(4);
        // The width serves for rows and columns alike, so the layers must be square.
        const int size = layer.width;
        // How much the cells of a column, or a row, differ from the next one.
        const auto step = [&](int from, int to, bool isRow) {
            float sum = 0.0f;
            for (int i = 0; i < size; ++i) {
                const Color a = isRow ? layer.GetPixel(i, from) : layer.GetPixel(from, i);
                const Color b = isRow ? layer.GetPixel(i, to) : layer.GetPixel(to, i);
                sum += std::fabs(a.r - b.r) + std::fabs(a.g - b.g);
            }
            return sum;
        };
        for (const bool isRow : {false, true}) {
            float largest = 0.0f;
            for (int i = 1; i < size; ++i) {
                // The strongest change between two neighbours inside the picture is the measure
                // for the seam.
                largest = std::max(largest, step(i - 1, i, isRow));
            }
            // An empty picture would have no seam either, and the next check would pass without
            // proving anything.
            EXPECT_GT(largest, 0.0f) << "there are clouds";
            // From the last line back to the first the picture may change no more than it does
            // somewhere inside.
            EXPECT_LE(step(size - 1, 0, isRow), largest);
        }
    }
}

TEST(ContrailTest, FadeWhenTheWeatherHasNoneAnyMore) {
    SkyWeatherSystem& sky = AddSky(SceneObject::Create("Sky"));
    auto& trails = *sky.GetModule<ContrailModule>();
    auto& busy = CreateAsset<WeatherType>("Busy");
    busy.contrails = 1;
    auto& none = CreateAsset<WeatherType>("None");
    sky.weather.SetWeatherInstant(&busy);
    trails.SpawnNow(true);
    EXPECT_EQ(trails.GetActiveCount(), 1);
    EXPECT_FALSE(trails.SpawnNow(true)) << "there is one aircraft at a time";
    // A minute doesn't end the trail as long as the weather has contrails, so its end further down
    // comes from the change of weather.
    World::StepFor(60);
    EXPECT_EQ(trails.GetActiveCount(), 1);
    sky.weather.SetWeatherInstant(&none);
    // The trail is still counted 18 seconds after the change and is gone after 21, so it fades
    // instead of vanishing at once.
    World::StepFor(18);
    EXPECT_EQ(trails.GetActiveCount(), 1);
    World::StepFor(3);
    EXPECT_EQ(trails.GetActiveCount(), 0);
    World::Clear();
    DestroyAsset(busy);
    DestroyAsset(none);
}

} // namespace
} // namespace sky
