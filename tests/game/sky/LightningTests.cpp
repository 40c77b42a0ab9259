// Lightning: its bolt, its light, and who hears of it.

#include "game/sky/SkyWeatherSystem.h"
#include "game/sky/lightning/BoltShape.h"

#include "engine/World.h"

#include <gtest/gtest.h>

#include <algorithm>

using namespace engine;

namespace sky {
namespace {

TEST(LightningTest, EachBoltIsInThePictureAndLeadsDown) {
    // The fixed seed gives the same bolts in every run. Both loops draw from this one generator,
    // so another draw in the first changes the bolts of the second.
    WeatherRandom random(3);
    for (int i = 0; i < 60; ++i) {
        const BoltShape shape = i % 3 == 0 ? BoltShape::MakeClassic(random) : BoltShape::MakeProcedural(random);
        EXPECT_LE(shape.branches.size(), 4u);
        for (const Vector2 end : {shape.from, shape.to}) {
            EXPECT_LT(std::fabs(end.x), 0.75f) << i;
            EXPECT_GT(end.y, -0.5f) << i; // it may go on behind the land
            EXPECT_LT(end.y, 0.5f) << i;
        }
        // The small allowance above zero lets a branch run almost level, but none may climb.
        for (const BoltShape::Branch& branch : shape.branches) {
            EXPECT_LT(branch.way.y, 0.06f) << "a branch leads up";
        }
    }
    std::vector<std::byte> picture;
    for (int i = 0; i < 30; ++i) {
        picture = PaintBolt(i % 2 == 0 ? BoltShape::MakeClassic(random) : BoltShape::MakeProcedural(random));
        for (std::size_t row = 0; row < boltHeight; ++row) {
            const std::size_t first = row * boltWidth;
            // Looks at the third pixel from either side in each row: the light must have faded
            // there, or the edge of the picture would show as a straight cut.
            ASSERT_LT(std::max(picture[first + 2], picture[first + boltWidth - 3]), std::byte(60))
                << i << " is cut off";
        }
    }
    // Counts in the last picture only, the procedural bolt of i = 29. It must be neither nearly
    // empty nor flooded with light.
    const auto bright = std::ranges::count_if(picture, [](std::byte light) { return light > std::byte(200); });
    EXPECT_GT(bright, 40);
    EXPECT_LT(bright, 20000);
}

TEST(LightningTest, AStrikeFlickersOverTheLandAndIsTold) {
    SkyWeatherSystem& sky = AddSky(SceneObject::Create("Sky"));
    LightningDriver& lightning = sky.effects.lightning;
    int told = 0;
    const Token token = SkyWeatherEvents::Lightning.Add([&told](Vector3 place, float intensity) {
        // Counts a strike only if it lies 150 to 1200 away and comes with the intensity that was
        // asked for.
        told += place.Length() >= 150 && place.Length() <= 1200 && intensity == 0.5f;
    });
    lightning.Strike(0.5f);
    EXPECT_EQ(told, 1);
    // Each call moves the time on, so the order below matters: bright at 0.05 seconds, dark at
    // 0.10, bright again at 0.15, and over at 0.65.
    const auto getLight = [&sky](float seconds) {
        sky.Tick(seconds);
        return SceneLighting::Get().strikeLight;
    };
    EXPECT_NEAR(getLight(0.05f), 0.5f * lightning.lightFlashIntensity, 0.01f);
    EXPECT_LT(getLight(0.05f), 0.1f);
    EXPECT_GT(getLight(0.05f), 0.4f) << "it doesn't flicker";
    getLight(0.25f);
    EXPECT_EQ(getLight(0.25f), 0.0f);
    // At rest the exposure is 1 and not 0.
    EXPECT_EQ(SceneLighting::Get().strikeExposure, 1.0f);
    lightning.isEnabled = false;
    lightning.Strike(1);
    EXPECT_EQ(told, 1);
    // The listener holds a reference to the local "told", so it must be gone before the test
    // returns.
    SkyWeatherEvents::Lightning.Remove(token);
    World::Clear();
}

} // namespace
} // namespace sky
