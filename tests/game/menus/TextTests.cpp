// All texts of all screens can be read, also with a long name in another script, and on screens of other shapes.

#include "engine/device/Window.h"
#include "game/career/player/PlayerData.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/jobs/records/JobOrder.h"
#include "game/jobs/records/JobSaveData.h"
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

// The window is shared by all tests of the process, so its size is put back when a test ends, even
// after a failed check. Otherwise the next test would begin at 1024 x 768, the last shape of both
// loops.
class TextTest : public MenuTest {
protected:
    ~TextTest() override { engine::Window::SetSize(1280, 720); }
};

// Opens 19 screens in three shapes with two names, which makes 114 looks. A new screen is covered
// once it stands in this list.
TEST_F(TextTest, CanBeReadOnEachScreenOfAnyShapeWithAnyName) {
    const ScreenName shown[] = {screens::home,         screens::jobs,     screens::showroom,   screens::garage,
                                screens::company,      screens::branding, screens::store,      screens::dailyReward,
                                screens::headquarters, screens::cities,   screens::milestones, screens::masterLevel,
                                screens::skillTree,    screens::drivers,  screens::customMode, screens::luckySpin,
                                screens::statistics,   screens::settings, screens::liveEvent};
    const auto player = career::PlayerData::Instance();
    player->gameLevel = 12;
    // Nine digits, so that the places that show the cash have a long number to fit in.
    player->cash = 123'456'789;
    std::string bus;
    // Fills in the id of the new bus, by which it is renamed in the loop below.
    garage::GarageSaveData::CreateTruckSaveData(
        garage::GarageInfo::Get().truckInfo->GetBusSO("Capela")->GenerateBaseTruck(), bus);
    Press(Key::LeftShift); // buttons show their keys
    // The shapes are 16:9, 20:9 and 4:3. The first entry is spelt out as a pair, because the type
    // of the list is taken from it and the bare braces after it have none.
    for (const auto& [width, height] : {std::pair(1920, 1080), {1600, 720}, {1024, 768}}) {
        engine::Window::SetSize(width, height);
        // Company and bus both take the name before any screen opens, so that each screen is
        // opened with it. The second name is in Tamil script, which needs other glyphs than the
        // first.
        for (const char* name : {"Maharashtra Mountain Bus", "ஸ்ரீ வெங்கடேஸ்வரா டிராவல்ஸ்"}) {
            player->companyName = name;
            garage::GarageSaveData::SetTruckName(bus, name);
            for (const ScreenName& screen : shown) {
                GetScreenController(menuScreens)->UpdateScreen(screen, ScreenParameter::OpenExclusive());
                // Gives the screen time to come in before its texts are looked at.
                Wait(2.0);
                // An expectation rather than an assertion: one bad screen does not hide the
                // others, and the message says which screen, size and name it was.
                EXPECT_THAT(FindTextFaults(), testing::IsEmpty())
                    << screen.text << " of " << width << " x " << height << " with " << name;
            }
        }
    }
}

// A contract between the cities with the longest names, from the board to the last question, and the first steps.
TEST_F(TextTest, CanBeReadOnTheWayToARideAndFromTheFirstStepOn) {
    const auto player = career::PlayerData::Instance();
    player->playerName = "Venkataraman Subramanian";
    player->companyName = "Maharashtra Mountain Bus";
    std::string bus;
    garage::GarageSaveData::CreateTruckSaveData(
        garage::GarageInfo::Get().truckInfo->GetBusSO("Capela")->GenerateBaseTruck(), bus);
    // Changes the jobs on both boards themselves, through references, so that the tabs show the
    // long city names. It has to come before the order below, which takes its job from the first
    // board.
    for (auto* board : {&jobs::JobSaveData::Instance()->jobLevelDatas, &jobs::JobSaveData::Instance()->quickJobsData}) {
        for (jobs::JobLevelData& job : *board) {
            job.sourceID = world::TerrainID::Tiruchirappalli;
            job.destinationID = world::TerrainID::Balichandrapur;
        }
    }
    jobs::JobOrder order{.job = jobs::JobSaveData::Instance()->jobLevelDatas.front(), .busID = bus};
    // Allows just the type of the bus that was made above, so that the job and the bus of the
    // order belong together.
    order.job.vehicleType = {garage::GarageInfo::Get().truckInfo->GetBusSO("Capela")->truckType};
    CanvasScreenControllerSO& screens = *GetScreenController(menuScreens);
    // The data has to be of the kind that the screen expects: a tab for the job board, an order
    // for the ticket and the confirmation, a bus id for the customization. The player's name is
    // asked for twice, with and without data, as two cases of one screen.
    const std::pair<ScreenName, ScreenParameter> shown[] = {
        {screens::jobs, ScreenParameter::OpenExclusive().SetData(NewJobMenu::contractsTab)},
        {screens::jobs, ScreenParameter::OpenExclusive().SetData(NewJobMenu::quickJobsTab)},
        {screens::jobs, ScreenParameter::OpenExclusive().SetData(NewJobMenu::driversTab)},
        {screens::ticket, ScreenParameter::OpenExclusive().SetData(order)},
        {screens::jobConfirmation, ScreenParameter::OpenExclusive().SetData(order)},
        {screens::customization, ScreenParameter::OpenExclusive().SetData(bus)},
        {screens::playerName, ScreenParameter::OpenExclusive().SetData(true)},
        {screens::playerName, ScreenParameter::OpenExclusive()},
        {screens::companyName, ScreenParameter::OpenExclusive().SetData(true)},
        {screens::map, ScreenParameter::OpenExclusive().SetData(true)},
        {screens::firstBus, ScreenParameter::OpenExclusive()},
    };
    Press(Key::LeftShift);
    // Here 1280 x 720 has the same 16:9 as the first size with two thirds of its width, so it
    // tests smaller room rather than another shape. Eleven entries in three sizes make 33 looks.
    for (const auto& [width, height] : {std::pair(1920, 1080), {1280, 720}, {1024, 768}}) {
        engine::Window::SetSize(width, height);
        for (const auto& [screen, parameter] : shown) {
            screens.UpdateScreen(screen, parameter);
            Wait(2.0);
            EXPECT_THAT(FindTextFaults(), testing::IsEmpty()) << screen.text << " of " << width << " x " << height;
        }
    }
}

} // namespace
} // namespace menus
