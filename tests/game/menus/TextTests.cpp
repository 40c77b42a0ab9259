// All texts of all screens can be read, also with a long name in another script, and on screens of other shapes.

#include "engine/device/Window.h"
#include "game/career/player/PlayerData.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/menus/MenuScreens.h"
#include "game/ui/console/TextFaults.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenNames.h"
#include "game/ui/screens/ScreenTable.h"
#include "tests/game/menus/MenuTest.h"

#include <gmock/gmock.h>

namespace menus {
namespace {

using namespace player;
using namespace ui;

class TextTest : public MenuTest {
protected:
    ~TextTest() override { engine::Window::SetSize(1280, 720); }
};

TEST_F(TextTest, CanBeReadOnEachScreenOfAnyShapeWithAnyName) {
    const ScreenName shown[] = {screens::home,         screens::jobs,     screens::showroom,   screens::garage,
                                screens::company,      screens::branding, screens::store,      screens::dailyReward,
                                screens::headquarters, screens::cities,   screens::milestones, screens::masterLevel,
                                screens::skillTree,    screens::drivers,  screens::customMode, screens::luckySpin,
                                screens::statistics,   screens::settings, screens::liveEvent};
    const auto player = career::PlayerData::Instance();
    player->gameLevel = 12;
    player->cash = 123'456'789;
    std::string bus;
    garage::GarageSaveData::CreateTruckSaveData(
        garage::GarageInfo::Get().truckInfo->GetBusSO("Capela")->GenerateBaseTruck(), bus);
    for (const auto& [width, height] : {std::pair(1920, 1080), {1600, 720}, {1024, 768}}) {
        engine::Window::SetSize(width, height);
        for (const char* name : {"Maharashtra Mountain Bus", "ஸ்ரீ வெங்கடேஸ்வரா டிராவல்ஸ்"}) {
            player->companyName = name;
            garage::GarageSaveData::SetTruckName(bus, name);
            for (const ScreenName& screen : shown) {
                GetScreenController(menuScreens)->UpdateScreen(screen, ScreenParameter::OpenExclusive());
                Wait(2.0);
                EXPECT_THAT(FindTextFaults(), testing::IsEmpty())
                    << screen.text << " of " << width << " x " << height << " with " << name;
            }
        }
    }
}

} // namespace
} // namespace menus
