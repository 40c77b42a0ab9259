// The scene in which weather is tuned by hand: its windows change what one sees, and leave shared things as they were.

#include "game/weatherfx/lab/SkyLab.h"

#include "engine/World.h"
#include "engine/core/Random.h"
#include "engine/render/PostEffects.h"
#include "engine/render/SceneLighting.h"
#include "engine/scene/Scene.h"
#include "game/sky/SkyWeatherSystem.h"
#include "game/weather/WeatherGenerator.h"
#include "game/weatherfx/lab/KestroLightManager.h"
#include "game/weatherfx/lab/NightGlow.h"
#include "game/weatherfx/lab/PaneRain.h"
#include "game/weatherfx/lab/WeatherTesters.h"
#include "game/world/builders/Surfaces.h"
#include "tests/game/ui/Player.h"

#include <gtest/gtest.h>

using namespace engine;

namespace weatherfx {
namespace {

// Runs the weather lab as a user would and reads the results back from shader globals, scene
// lighting, post effects and material values. The fixture loads the scene, steps it once, raises
// the sky's quality and lets it run briefly, so that each test starts in a rainy lab. The tests
// then use its controllers, buttons, grading object and camera, and check that shared materials
// and effects get their plain values back. A last test without the fixture checks how a job's
// weather is generated for a route.
float GetGlobal(const char* name) { return engine::ShaderGlobals::Get().GetFloat(name); }

class SkyLabTest : public testing::Test {
protected:
    void SetUp() override {
        Scenes::Load("skylab");
        World::Step();
        // The system is reached through Active, so this has to follow the load and the first step.
        sky::SkyWeatherSystem::Active->quality.SetTier(2); // lower ones stay dry
        World::StepFor(0.6);
    }
    void TearDown() override { World::Clear(); }
};

TEST_F(SkyLabTest, ItsControlsChangeSkyGroundPanesAndLamps) {
    RainController& rain = *Scenes::FindFirst<RainController>();
    const sky::WeatherState& weather = sky::SkyWeatherSystem::Active->weather.GetState();
    EXPECT_FLOAT_EQ(weather.rain, 0.8f);
    World::StepFor(6);
    EXPECT_GT(SceneLighting::Get().wetness, 0.5f);
    for (const Ref<MobileWindshieldRain>& pane : Scenes::FindAll<MobileWindshieldRain>()) {
        EXPECT_GT(pane->GetSimulation().CountDrops(), 0) << pane->GetObject().GetPosition().x;
    }
    // The result tells whether particles appeared within the 30 s.
    EXPECT_TRUE(World::StepFor(30, [] { return Scenes::FindFirst<WheelSplash>()->CountParticles() > 0; }))
        << "the bus drives through no puddle";

    player::Tap("Mid"); // everybody follows the chosen quality
    World::StepFor(0.1);
    EXPECT_EQ(Scenes::FindFirst<MobileRainGraphicsTier>()->tier, LabTier::Mid);
    EXPECT_EQ(Scenes::FindFirst<NightGraphicsTier>()->tier, LabTier::Mid);
    // One tap has to reach separate parts: both tier components, the wheel splash and the ripples,
    // the last two of which go to zero at Mid.
    EXPECT_EQ(Scenes::FindFirst<WheelSplash>()->tierScale, 0.0f);
    EXPECT_EQ(GetGlobal("_RainRippleR"), 0.0f);

    rain.SetRain(0);
    rain.SetSnow(1);
    World::StepFor(0.5);
    EXPECT_TRUE(sky::SkyWeatherSystem::Active->effects.IsSnowing());
    EXPECT_GT(GetGlobal("_SnowAmount"), 0.9f);

    player::Tap("Heavy Rain");
    // No step lies between the tap and this check, so the button has to write the road material at
    // once.
    EXPECT_EQ(world::GetRoadMaterial()->values.GetFloat("_Wetness"), 1.0f);
    // The scene must be gone before the checks below; TearDown then clears an empty world again.
    World::Clear();
    // The value has to be removed, not set to 0, because the material is shared and outlives the
    // lab.
    EXPECT_FALSE(world::GetRoadMaterial()->values.Has("_Wetness")) << "a ride has the same material";
    EXPECT_FALSE(world::GetTownMaterial()->values.Has("_LitFraction"));
}

TEST_F(SkyLabTest, AGradedPictureFollowsTheHourAndGivesItsEffectsBack) {
    SceneObject& grading = *Scenes::FindFirst<SkyLab>()->GetObject().FindChild("Grading");
    grading.SetActive(true);
    KestroLightManager& manager = *grading.GetComponent<KestroLightManager>();
    const KestroVehicleLights& lamps = *manager.vehicleLights.front();
    // The lit hours run across midnight: lamps go on somewhere between 12 and 18.6 and off between
    // 6.4 and 6.6.
    for (const auto& [hour, areLit] : {std::pair(12.0f, false), {18.6f, true}, {6.4f, true}, {6.6f, false}}) {
        sky::SkyWeatherSystem::Active->time.SetTimeOfDay(hour);
        World::StepFor(0.3);
        EXPECT_EQ(lamps.IsOn(), areLit) << hour;
        EXPECT_NEAR(PostEffects::Get().bloom, manager.profile->bloomIntensity.Evaluate(hour), 0.01f);
        EXPECT_NEAR(PostEffects::Get().bloomThreshold, manager.profile->bloomThreshold.Evaluate(hour), 0.01f);
    }
    manager.driveBloom = false;
    World::StepFor(0.3);
    // Once the manager no longer drives bloom, both values return to their plain state instead of
    // keeping the last ones from the curves.
    EXPECT_EQ(PostEffects::Get().bloom, 0.0f);
    EXPECT_EQ(PostEffects::Get().bloomThreshold, PostEffects::plainThreshold);
    // A span whose start equals its end is empty, not a whole day.
    EXPECT_FALSE(KestroLightManager::IsWithin(7, 7, 7));
}

TEST_F(SkyLabTest, ViewsGoRoundAndSizesStayWholeSixteens) {
    MobileFollowCamera& camera = *Scenes::FindFirst<MobileFollowCamera>();
    camera.SetView(-1);
    // -1 wraps round to the last view, 1, and the next one after it is 0.
    EXPECT_EQ(camera.GetView(), 1);
    camera.NextView();
    EXPECT_EQ(camera.GetView(), 0);
    const auto small = MobileRainGraphicsTier::ScaleSnap({512, 256}, 0.45f);
    // 512 * 0.45 is 230.4, which becomes 14 * 16 = 224; 256 * 0.45 is 115.2, which becomes 7 * 16
    // = 112.
    EXPECT_EQ(small.x, 224);
    EXPECT_EQ(small.y, 112);
    // An infinite scale must end at one step of 16 and not at a huge size.
    EXPECT_EQ(MobileRainGraphicsTier::ScaleSnap({512, 256}, infinity).x, 16);
}

TEST(WeatherGeneratorTest, OneJobHasOneWeatherAndHighwaysTakeThatOfATownBesideThem) {
    auto& areas = CreateAsset<weather::AreaWeatherData>("Areas");
    // Storm isn't among the area's choices, so a Storm at the start of the timeline can come only
    // from the plan.
    areas.areas = {{{}, {{weather::WeatherType::Clear, 1}, {weather::WeatherType::LightRain, 1}}}};
    SceneObject& object = SceneObject::Create("Generator");
    auto& generator = object.AddComponent<weather::WeatherGenerator>();
    generator.weatherSelector = &object.AddComponent<weather::WeatherSelector>();
    std::vector<world::TerrainGenData> route(9);
    for (std::size_t i = 0; i < route.size(); ++i) {
        route[i].generatedTerrainID = std::to_string(i);
        // Even places are towns and odd ones highways, so with nine tiles each highway has a town
        // on both sides.
        route[i].terrainType = i % 2 == 0 ? world::TerrainType::CityLarge : world::TerrainType::Highway;
    }
    weather::RideEnvironmentPlan plan;
    plan.authored = true;
    plan.weatherSeed = 7;
    plan.startWeather = weather::WeatherType::Storm;
    Random::Shared().Seed(1);
    generator.Initialize(route, areas, &plan, false);
    const std::vector<weather::WeatherType> first = plan.weatherTimeline;
    Random other(1);
    // The shared generator was seeded with 1 and must still give the first bits of a fresh one, so
    // Initialize may leave no trace in it.
    EXPECT_EQ(Random::Shared().NextBits(), other.NextBits()) << "the game's own chances must go on as before";
    // The check above has moved the shared generator on, so an equal timeline shows that it
    // doesn't depend on that state; it also must replace the old entries and not add to them.
    generator.Initialize(route, areas, &plan, false);
    EXPECT_EQ(plan.weatherTimeline, first);
    ASSERT_EQ(first.size(), route.size());
    EXPECT_EQ(first[0], weather::WeatherType::Storm);
    // Visits the highways at 1, 3, 5 and 7; the condition keeps i + 1 inside the timeline.
    for (std::size_t i = 1; i + 1 < first.size(); i += 2) {
        EXPECT_TRUE(first[i] == first[i - 1] || first[i] == first[i + 1]) << i;
    }
    generator.Initialize(route, areas, &plan, true);
    // With the last argument true the start weather holds for the whole route, which leaves no
    // different weather to find next.
    EXPECT_EQ(plan.weatherTimeline, std::vector(route.size(), weather::WeatherType::Storm));
    EXPECT_FALSE(generator.TryGetNextDistinctWeather(0, weather::WeatherType::Storm));
    // The asset isn't a scene object, so it is destroyed by hand.
    DestroyAsset(areas);
}

} // namespace
} // namespace weatherfx
