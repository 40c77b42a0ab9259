#include "engine/assets/Resources.h"
#include "engine/audio/AudioClip.h"
#include "engine/core/Files.h"
#include "game/foundation/events/ChannelListeners.h"
#include "game/people/voices/ReactionPack.h"
#include "game/people/voices/ScenarioTrigger.h"
#include "game/world/tiles/TileCatalogue.h"
#include "game/world/tiles/TileTemplates.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <set>
#include <string>

TEST(Content, EveryDataAssetCanBeRead) { EXPECT_EQ(engine::Resources::CheckContent(), 0); }

// Not among the sources that it was built from, which may be gone or newer by now.
TEST(Content, IsReadFromBesideACopiedGame) {
    const std::filesystem::path folder = engine::Files::GetDataFolder(), content = folder / "content";
    const std::string game = (folder / "busgame").string();
    std::filesystem::create_directories(content);
    std::filesystem::copy("busgame", game);
    const auto logsErrors = [&] {
        const std::string start = game + " --headless --seconds 0 --fail-on-error --data " + folder.string();
        return WEXITSTATUS(std::system((start + " >/dev/null 2>&1").c_str())) == 1;
    };
    EXPECT_TRUE(logsErrors()) << "it has found tables elsewhere";
    std::filesystem::remove(content);
    std::filesystem::create_directory_symlink(engine::Files::GetContentFolder(), content);
    EXPECT_FALSE(logsErrors());
}

TEST(Content, HasTheChannelsThatComponentsListenTo) {
    for (const foundation::ChannelRow& row : foundation::ChannelListeners::GetRows()) {
        EXPECT_TRUE(engine::Resources::LoadAny(row.channel)) << row.channel;
    }
}

TEST(Content, PassengersTalkAboutThePlacesThatTheyCanPassAndNoOthers) {
    std::set<std::string> passed, talkedAbout;
    for (const world::TileDescription& tile : world::GetTileCatalogue()) {
        for (const auto& trigger :
             world::TileTemplates::Prepare(tile.name).GetComponentsInChildren<people::ScenarioTrigger>(true)) {
            passed.insert(trigger->scenarioID);
        }
    }
    for (const people::Conversation& each :
         engine::Resources::Load<people::ReactionPack>("People/Passengers/Reactions")->highwayConversations) {
        if (each.category == people::ConversationCategory::ScenarioBased || !each.scenarioTriggerID.empty()) {
            talkedAbout.insert(each.scenarioTriggerID);
            EXPECT_TRUE(each.category == people::ConversationCategory::ScenarioBased)
                << each.conversationID << " would be told anywhere: it needs the category ScenarioBased";
        }
    }
    EXPECT_EQ(talkedAbout, passed) << "what conversations name, and the places that have a ScenarioTrigger";
}

// Also when it is played round and round: between its end and its beginning it jumps no further than within.
TEST(Content, NoSoundIsFaintDistortedOrClicks) {
    const std::vector<std::string> paths = engine::Resources::GetPaths("Sounds");
    EXPECT_GT(paths.size(), 30u);
    for (const std::string& path : paths) {
        const auto clip = engine::Resources::Load<engine::AudioClip>(path);
        const std::vector<float> samples = clip->ReadSamples();
        ASSERT_EQ(clip->GetChannels(), 1) << path;
        ASSERT_GT(samples.size(), 1000u) << path;
        float peak = 0.0f, step = 0.0f;
        double sum = 0.0;
        for (std::size_t i = 0; i < samples.size(); ++i) {
            peak = std::max(peak, std::abs(samples[i]));
            step = i > 0 ? std::max(step, std::abs(samples[i] - samples[i - 1])) : 0.0f;
            sum += samples[i];
        }
        EXPECT_GT(peak, 0.3f) << path;
        EXPECT_LT(peak, 0.95f) << path;
        EXPECT_LT(std::abs(sum / static_cast<double>(samples.size())), 0.01) << path << " isn't even about 0";
        EXPECT_LE(std::abs(samples.front() - samples.back()), step) << path << " clicks";
        EXPECT_LE(clip->GetLength(), 10.0f) << path;
    }
}
