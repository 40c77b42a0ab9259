// Pages for trying parts of the game: whatever happens on them, the player's files stay as they were.

#include "game/devtools/testground/TestGround.h"

#include "engine/core/Console.h"
#include "engine/core/StoredSettings.h"
#include "game/career/player/PlayerData.h"
#include "tests/game/menus/MenuTest.h"

#include <filesystem>
#include <map>

namespace devtools {
namespace {

using namespace engine;
using career::PlayerData;

// What is in them, by their paths, but for the copy and the log, which goes on.
std::map<std::string, std::size_t> HashFiles(const std::filesystem::path& folder) {
    std::map<std::string, std::size_t> files;
    for (auto entry = std::filesystem::recursive_directory_iterator(folder); entry != end(entry); ++entry) {
        if (entry->path().filename() == "Test Ground") {
            entry.disable_recursion_pending();
        } else if (entry->is_regular_file() && entry->path().filename() != "log.txt") {
            files[entry->path().lexically_relative(folder)] =
                std::hash<std::string>()(Files::Read(entry->path()).value());
        }
    }
    return files;
}

class TestGroundTest : public menus::MenuTest {
protected:
    TestGroundTest() : _own(Files::GetDataFolder()) {}
    ~TestGroundTest() override {
        World::Clear();
        Files::SetDataFolder(_own);
    }

    // Without a chance to save or to put anything right.
    void KillAndStartAgain() {
        World::Clear();
        Files::SetDataFolder(_own);
        foundation::saving::SaveTextFile::Reset();
        StoredSettings::Reload();
    }

    static void Open(const std::string& page) {
        const Task<> opening = TestGround::Open(page);
        for (int i = 0; i < 60 && !opening.IsDone(); ++i) {
            World::StepFor(0.5);
        }
        ASSERT_TRUE(opening.IsDone());
        opening.GetResult();
        World::StepFor(0.5);
    }

    const std::filesystem::path _own;
};

TEST_F(TestGroundTest, LeavesThePlayersFilesAsTheyWereAlsoWhenTheGameIsKilled) {
    PlayerData::Instance()->cash = 4321;
    PlayerData::Save();
    StoredSettings::SetInt("music", 3); // is written as he leaves his own game
    std::map<std::string, std::size_t> before;
    for (int visit = 0; visit < 2; ++visit) {
        Open("notifications");
        before = visit == 0 ? HashFiles(_own) : before;
        EXPECT_TRUE(player::Sees("Hello message 1"));
        EXPECT_EQ(PlayerData::Instance()->cash, 4321) << "it begins with what the player has";
        EXPECT_EQ(StoredSettings::GetInt("music"), 3);
        PlayerData::Instance()->cash = 9'999'999;
        PlayerData::Save();
        StoredSettings::SetInt("music", 7);
        StoredSettings::Save();
    }
    EXPECT_GT(before.size(), 3U);
    EXPECT_EQ(HashFiles(_own), before);
    KillAndStartAgain();
    EXPECT_EQ(PlayerData::Instance()->cash, 4321);
    EXPECT_EQ(StoredSettings::GetInt("music"), 3);
}

} // namespace
} // namespace devtools
