/*
 * Plays through designing the company's look with taps, keys and touches, and checks where the
 * design arrives: in the saved livery, on the bus in the yard and in the gems it costs. Colours
 * come from a wheel or from swatches, and the paint of the loaded bus follows them before anything
 * is saved. What has been paid for is read after a restart, so it must have been stored. The short
 * company name is also checked by itself, without any menu.
 */
#include "game/career/player/PlayerData.h"
#include "game/garage/BusOutfit.h"
#include "game/garage/VehicleBuilder.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/menus/MenuScreens.h"
#include "game/menus/YardBus.h"
#include "game/menus/garage/BrandMenuController.h"
#include "game/menus/onboarding/CompanyNameSelectionMenu.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenTable.h"
#include "tests/game/menus/MenuTest.h"

using career::PlayerData;
using garage::GarageSaveData;

namespace menus {
namespace {

using namespace player;

// Opens the menu for a player who owns one bus. The bus is created first, since the designer's
// result is read from it and the yard shows it.
class BrandTest : public MenuTest {
protected:
    BrandTest() {
        engine::Ref<garage::VehicleSO> model;
        garage::GarageInfo::Get().truckInfo->TryGetTruckSO(garage::VehicleID::KARO_Deluxe, model);
        std::string uniqueID;
        GarageSaveData::CreateTruckSaveData(model->GenerateBaseTruck(), uniqueID);
        OpenMenu();
    }

    static void OpenDesigner() {
        Tap("My buses");
        Tap("Company look");
    }

    // From the middle of the wheel, in shares of its size.
    static engine::Vector2 GetPlace(engine::Vector2 share) {
        // Makes positions independent of the layout. On a wheel 200 wide, a share of 0.26 is 52
        // from the middle.
        const auto corners = GetPicker().GetComponent<engine::RectTransform>()->GetWorldCorners();
        const float size = corners[2].x - corners[0].x;
        return GetMiddle(GetPicker()) + share * size;
    }
    // Looks the wheel up anew each time, as a restart or a reopened page replaces it. The designer
    // has to be open, for the result is used without a check.
    static ui::ColorPicker& GetPicker() { return *engine::Scenes::FindFirst<ui::ColorPicker>(); }

    // Reads the livery by way of the saved home screen bus, not from what the designer shows.
    static world::BusLivery GetLivery() { return garage::GetOutfit(*GarageSaveData::GetHomeScreenBus()).livery; }
};

} // namespace

TEST_F(BrandTest, TheFirstDesignIsFreeAndAnotherOneCostsGemsOrChangesNothing) {
    OpenDesigner();
    Tap("Sunrise");
    engine::Input::InjectTap(GetPlace({0.26f, 0.26f})); // the strongest shade of its hue
    Wait();
    const engine::Color body = GetPicker().GetColor();
    // In the corner of the square the colour has full strength, so its largest channel is close to
    // 1 whatever the hue.
    EXPECT_NEAR(std::max({body.r, body.g, body.b}), 1.0f, 0.02f);
    Tap("Marigold Travels");
    // Typed behind the name that is already there. The brackets look like markup and must be kept
    // as ordinary letters.
    engine::Input::InjectText(" <b>");
    Press(engine::Key::Enter);
    Tap("Paint my buses");
    EXPECT_TRUE(Sees("My buses")) << "the way back";

    Restart();
    EXPECT_EQ(GetLivery().name, "Marigold Travels <b>");
    // The first letters of the three words: Marigold, Travels and <b>.
    EXPECT_EQ(GetLivery().shortName, "MT<");
    EXPECT_EQ(GetLivery().pattern, world::BusPattern::Rays);
    EXPECT_EQ(GetLivery().body, body);
    EXPECT_EQ(GetLivery().skirt, world::BusLivery().skirt) << "he left the pattern's colours as they were";

    OpenMenu();
    OpenDesigner();
    Tap("Silk");
    Tap("Change");
    EXPECT_FALSE(Sees("Confirm")) << "he has no gems";
    EXPECT_EQ(GetLivery().pattern, world::BusPattern::Rays);
    // Leaves what the refused change has opened, so that the next tap reaches the button again.
    Press(engine::Key::Escape);
    PlayerData::UpdateGem(7);
    Tap("Change");
    Tap("Confirm");
    Restart();
    EXPECT_EQ(GetLivery().pattern, world::BusPattern::Ribbon);
    // Of the 7 gems 5 are spent, and only for the second design; the first was painted while he
    // had none.
    EXPECT_EQ(PlayerData::Instance()->gems, 2);
}

TEST_F(BrandTest, WhoIsDoneWithTheWheelOrAColourGoesOnToPainting) {
    OpenDesigner();
    const auto wheel = GetPicker().GetComponent<engine::Selectable>();
    const auto getFocus = [] { return ui::FocusArea::GetFocus(); };
    Press(engine::Key::Up);
    // Looks for the wheel with at most 8 steps to the right and then 4 down, and stops on reaching
    // it. The exact number of steps depends on the layout and doesn't matter here.
    for (int i = 0; i < 12 && getFocus() != wheel; ++i) {
        Press(i < 8 ? engine::Key::Right : engine::Key::Down);
    }
    ASSERT_EQ(getFocus(), wheel);
    const engine::Color chosen = GetPicker().GetColor();
    Press(engine::Key::R);
    EXPECT_NE(GetPicker().GetColor(), chosen);
    const engine::Color shade = GetPicker().GetColor();
    // On the wheel, Enter accepts the shade as it is and moves the focus on to the button for
    // painting.
    Press(engine::Key::Enter);
    EXPECT_EQ(GetPicker().GetColor(), shade);
    EXPECT_EQ(getFocus()->GetObject().GetComponentInChildren<engine::Label>()->GetText(), "Paint my buses")
        << "what is next";
    Press(engine::Key::Up);
    Press(engine::Key::Up); // onto the colours
    ASSERT_TRUE(getFocus()->GetComponent<ui::CardButton>());
    Press(engine::Key::Enter); // chooses it
    const engine::Color color = GetPicker().GetColor();
    EXPECT_NE(color, shade);
    // The first Enter on a swatch chooses it, the second moves on and must leave the colour alone.
    Press(engine::Key::Enter);
    EXPECT_EQ(GetPicker().GetColor(), color);
    EXPECT_EQ(getFocus()->GetObject().GetComponentInChildren<engine::Label>()->GetText(), "Paint my buses");
    Press(engine::Key::Up);
    Press(engine::Key::Up);
    const engine::Vector3 place = getFocus()->GetObject().GetPosition();
    // The focus stays at the same spot on the screen while the swatches under it change to another
    // set.
    Press(engine::Key::Tab); // to those of the pattern
    EXPECT_TRUE(getFocus()->GetComponent<ui::CardButton>());
    EXPECT_LT(Distance(getFocus()->GetObject().GetPosition(), place), 1.0f);
    // Goes far to the right, where the shorter set that follows has no card. The focus must still
    // land on one that exists.
    for (int i = 0; i < 7; ++i) {
        Press(engine::Key::Right);
    }
    Press(engine::Key::Tab); // to those of the name, which are fewer
    EXPECT_TRUE(getFocus()->GetComponent<ui::CardButton>());
}

TEST_F(BrandTest, AFingerOnTheWheelPaintsTheBusWhileItMoves) {
    OpenDesigner();
    // Asks the material of the bus itself, so the test sees what is drawn and not what the wheel
    // believes.
    const auto getPaint = [] {
        const world::Bus& bus = engine::Scenes::FindFirst<garage::VehicleBuilder>()->GetLoadedBus();
        return bus.materials[static_cast<std::size_t>(world::BusSlot::Paint)]->values.GetColor("_Color");
    };
    const engine::Color before = getPaint();
    // At 0.33 from the middle the tap is outside the square, which reaches past 0.26, and still
    // inside the ring, so it must change nothing.
    engine::Input::InjectTap(GetPlace({0.33f, 0.0f})); // between ring and square
    Wait();
    EXPECT_EQ(getPaint(), before);

    ui::ColorPicker& picker = GetPicker();
    // Setting the colour from code tells no listener, so the bus keeps its paint. It also gives
    // the drag a known start: hue 0 at full strength.
    picker.SetHSVValue(0.0f, 1.0f, 1.0f);
    EXPECT_EQ(getPaint(), before) << "silent";
    const auto touch = [](engine::Vector2 share, engine::TouchPhase phase) {
        engine::Input::InjectTouch(1, phase, GetPlace(share));
        engine::World::Step();
    };
    // A quarter of the way round the ring is a hue of 0.25.
    touch({0.0f, 0.45f}, engine::TouchPhase::Began);
    EXPECT_NEAR(picker.h, 0.25f, 0.01f);
    touch({0.0f, 0.0f}, engine::TouchPhase::Moved); // across the square it stays with the hue
    // This point lies within the square, but the drag began on the ring and so still turns the
    // hue: half way round gives 0.5, and the strength stays at 1.
    touch({-0.2f, 0.0f}, engine::TouchPhase::Moved);
    EXPECT_NEAR(picker.h, 0.5f, 0.01f);
    EXPECT_EQ(picker.s, 1.0f);
    // Compared before the finger is lifted, since the bus must follow during the drag.
    EXPECT_EQ(getPaint(), picker.GetColor());
    touch({-0.2f, 0.0f}, engine::TouchPhase::Ended);

    const auto& offers = BrandColorDataSo::Get().brandColors;
    const auto swatches = engine::Scenes::FindObject("Color")->GetParent()->GetComponent<ui::CardButtonsSelector>();
    // Goes back to swatch 2 at the end: one that was chosen before must be selectable again after
    // another.
    for (const std::size_t i : {2, 3, 2}) {
        engine::Input::InjectTap(GetMiddle(*swatches->GetCardButtons()[i]));
        Wait();
        EXPECT_EQ(getPaint(), offers[i]) << "swatch " << i;
        EXPECT_TRUE(swatches->GetCardButtons()[i]->IsSelected()) << "swatch " << i;
    }
}

// Saves through the page for the name alone, then looks at the bus already standing in the yard,
// with no restart in between.
TEST_F(BrandTest, ANewNameIsOnTheYardsBusAtOnce) {
    ui::GetScreenController(menuScreens)->UpdateScreen(ui::screens::companyName, ui::ScreenParameter::OpenExclusive());
    Wait();
    const auto screen = engine::Scenes::FindFirst<CompanyNameSelectionMenu>();
    screen->companyName->SetText("Kaveri Roadways");
    screen->companyShortName->SetText("KRT");
    Tap("Save");
    const auto bus = engine::Scenes::FindFirst<YardBus>()->GetComponent<garage::VehicleBuilder>();
    EXPECT_EQ(bus->GetOutfit().livery.name, "Kaveri Roadways");
    EXPECT_EQ(bus->GetOutfit().livery.shortName, "KRT");
}

// The short name takes the first letters of words and the capitals within them, and adds a T when
// there are fewer than three: GreenWay gives G, W and T. A single word without capitals gives its
// first three letters, or fewer if it is shorter. Double spaces count as one, a blank name stays
// empty instead of becoming a lone T, and Hindi letters are taken whole, not byte by byte.
TEST(BrandNameTest, HasAShortOneForFrontAndBack) {
    const std::pair<const char*, const char*> names[] = {{"ab", "AB"},
                                                         {"Sky", "ST"},
                                                         {"Metro", "MT"},
                                                         {"metro", "MET"},
                                                         {"GreenWay", "GWT"},
                                                         {"city link express", "CLE"},
                                                         {"Sharma  Travels", "STT"},
                                                         {"", ""},
                                                         {"   ", ""},
                                                         {"सूर्य यात्रा", "सयT"}};
    for (const auto& [full, brief] : names) {
        EXPECT_EQ(BrandMenuController::GetShortName(full), brief) << full;
    }
}

} // namespace menus
