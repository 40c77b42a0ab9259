// The company's head office grows by levels, which wait for the player's own ones and for his money.

#include "game/company/HeadQuartersSaveData.h"
#include "game/world/yard/HeadOffice.h"
#include "tests/game/menus/MenuTest.h"

using namespace player;
using career::PlayerData;
using company::HeadQuartersSaveData;

namespace menus {
namespace {

class HeadOfficeTest : public MenuTest {};

} // namespace

TEST_F(HeadOfficeTest, GrowsLevelByLevel) {
    PlayerData::Instance()->gameLevel = 8;
    PlayerData::Instance()->cash = 250'000;
    PlayerData::Save();
    OpenMenu();
    Tap("My company");
    Tap("Statistics");
    EXPECT_TRUE(Sees("Kilometres driven")) << "the ways below the office lead somewhere";
    PressBack();
    Tap("Terminal");
    EXPECT_TRUE(Sees("Reach Master Level 10 to unlock this."));
    Tap("Close");
    Tap("Bus Depot");
    EXPECT_TRUE(Sees("Previous Upgrade Required"));
    Tap("Okay");
    EXPECT_EQ(HeadQuartersSaveData::Instance()->currentLevel, 1);

    const engine::Ref<world::HeadOffice> house = world::HeadOffice::Find();
    const float height = house->GetHeight();
    Tap("Upgrade");
    TapTwice("Enlarge", 2 / 60.0); // one level for 50,000, not the next one, too
    Wait();
    EXPECT_TRUE(Sees("Headquarters upgraded"));
    EXPECT_GT(house->GetHeight(), height);
    Restart();
    EXPECT_EQ(HeadQuartersSaveData::Instance()->currentLevel, 2);
    EXPECT_EQ(PlayerData::Instance()->cash, 200'000);

    PlayerData::Instance()->cash = 149'999;
    PlayerData::Save();
    OpenMenu();
    Tap("My company");
    Tap("Upgrade"); // for 150,000
    EXPECT_TRUE(Sees("Insufficient Cash"));
    EXPECT_EQ(HeadQuartersSaveData::Instance()->currentLevel, 2);
    EXPECT_EQ(PlayerData::Instance()->cash, 149'999);
}

} // namespace menus
