// What the skies of many rides tell.

#include "game/weather/EnvironmentWeatherData.h"
#include "game/weather/RideWeatherStory.h"

#include "engine/assets/Resources.h"
#include "game/sky/PlainSky.h"

#include <gtest/gtest.h>

#include <algorithm>

using namespace engine;

namespace weather {
namespace {

// Tells the weather of many seeded rides and checks how often it rains, when dark skies end and
// how slowly they clear. Tell builds a ride, lets the shared planner plan it, has the story rework
// that plan and applies the cutoff for dark weather last; the tests then read the steps of the
// finished timeline. The planner is a function static, so its rules and profile are loaded for it
// once and serve every seed. The last test stands apart and checks how the weather table maps
// presets to game weather and icons.
const sky::WeatherPlanner& GetPlanner() {
    static const sky::WeatherPlanner planner(Resources::Load<sky::WeatherRuleSet>("Sky/Rules"),
                                             Resources::Load<sky::WeatherPlanProfile>("Sky/Plan"));
    return planner;
}

sky::WeatherTimeline Tell(std::uint32_t seed, WeatherType start, float hour, int tiles) {
    sky::RideInput ride{.seed = seed,
                        .startWeather = EnvironmentWeatherData::Get().GetPreset(start),
                        .startHour = hour,
                        .dayLengthMinutes = 39,
                        .tiles = {}};
    // All tiles are alike, so only their number tells one ride's route from another's.
    ride.tiles.assign(static_cast<std::size_t>(tiles), {0, 1024, false});
    const RideWeatherStory story(Resources::Load<sky::WeatherRuleSet>("Sky/Rules"), {});
    sky::WeatherTimeline timeline = story.Tell(ride, GetPlanner().Plan(ride));
    // This comes after the story, so that the cutoff also covers dark steps which the story itself
    // has put in.
    KeepDarkWeatherBeforeCutoff(ride, timeline);
    return timeline;
}

bool Rains(const sky::WeatherTimeline& story) {
    return std::ranges::any_of(story.steps, [](const sky::WeatherStep& step) { return step.weather->rain > 0; });
}

TEST(RideWeatherStoryTest, ItRainsOnSomeMorningsAndNoAfternoonIsDark) {
    constexpr int rides = 1000;
    int wet = 0, cleared = 0;
    for (std::uint32_t seed = 1; seed <= rides; ++seed) {
        const sky::WeatherTimeline story = Tell(seed, WeatherType::Cloudy, 6, 5);
        wet += Rains(story);
        // Counts rides that rain at some step but have a last step without rain.
        cleared += Rains(story) && story.steps.back().weather->rain == 0;
        for (const sky::WeatherStep& step : Tell(seed, WeatherType::LightRain, 11, 8).steps) {
            EXPECT_FALSE(step.predictedHour > 14.5f && EnvironmentWeatherData::Get().IsDark(step.weather))
                << seed << " at " << step.predictedHour;
        }
    }
    // Of 1000 rides, more than 250 and fewer than 550 must be wet; if 400 are, at least 134 must
    // clear up.
    EXPECT_GT(wet, rides * 25 / 100);
    EXPECT_LT(wet, rides * 55 / 100);
    EXPECT_GT(cleared, wet / 3);
    EXPECT_EQ(Tell(9, WeatherType::Cloudy, 6, 5).Describe(), Tell(9, WeatherType::Cloudy, 6, 5).Describe());
}

TEST(RideWeatherStoryTest, ADarkSkyClearsUpWithoutAJump) {
    constexpr float shortest = 20.0f; // seconds
    const EnvironmentWeatherData& table = EnvironmentWeatherData::Get();
    int cleared = 0;
    for (std::uint32_t seed = 1; seed <= 200; ++seed) {
        const sky::WeatherTimeline story = Tell(seed, WeatherType::LightRain, 7, 8);
        // Starts at 1 because each step is compared with the one before it.
        for (std::size_t i = 1; i < story.steps.size(); ++i) {
            if (table.IsDark(story.steps[i - 1].weather) && !table.IsDark(story.steps[i].weather)) {
                EXPECT_GT(story.steps[i].transitionSeconds, shortest) << story.Describe();
                ++cleared;
            }
        }
    }
    // Without a single change from dark to bright the check in the loop would never have run.
    EXPECT_GT(cleared, 0);
}

TEST(RideWeatherStoryTest, ADarkSkyClearsUpSoonAfterTwo) {
    const sky::WeatherTimeline story = Tell(1, WeatherType::Cloudy4, 13, 5);
    const auto last = std::ranges::find(story.steps, "Clear", [](const auto& step) { return step.weather->GetName(); });
    ASSERT_NE(last, story.steps.end());
    // 14.25 is a quarter past two, before the limit of 14.5 that the first test sets for dark
    // steps.
    EXPECT_NEAR(last->predictedHour, 14.25f, 0.01f);
    // A ride that begins after the cutoff has no time left to clear up, so its start weather
    // itself is replaced.
    EXPECT_EQ(Tell(1, WeatherType::Cloudy4, 15, 5).GetStartWeather()->GetName(), "Clear");
}

TEST(EnvironmentWeatherDataTest, TellsTheWeatherThatIsSeen) {
    const EnvironmentWeatherData& table = EnvironmentWeatherData::Get();
    EXPECT_EQ(table.ToGameWeather(table.GetPreset(WeatherType::Storm)), WeatherType::Storm);
    EnvironmentWeatherData damaged;
    // Only this second table is damaged; the shared one must still give the storm icon below.
    damaged.environmentDatas = table.environmentDatas;
    for (EnvironmentData& row : damaged.environmentDatas) {
        if (row.weatherType == WeatherType::Storm) {
            row.environmentWeatherPreset = &sky::GetPlainWeather(); // its file is lost
        }
    }
    // The answer comes from the preset that is shown, not from the row's weatherType, which still
    // says Storm.
    EXPECT_EQ(damaged.ToGameWeather(damaged.GetPreset(WeatherType::Storm)), WeatherType::Clear);
    EXPECT_EQ(table.GetIcon(WeatherType::Storm, true), ui::Icon::Storm);
    EXPECT_EQ(damaged.GetIcon(WeatherType::Storm, false), ui::Icon::Sun) << "a card promises a storm that doesn't come";
    EXPECT_EQ(damaged.GetIcon(WeatherType::Storm, true), ui::Icon::Moon);
}

} // namespace
} // namespace weather
