/*
 * Builds a screen from a table of things to try out. A Feature gives a row its icon, its texts and
 * the function behind its "Show" button, which is called with the screen's controller. Build makes
 * the frame and an empty list and keeps the list in rows; OnInit fills it from the table, so it
 * relies on Build having run.
 */
#include "engine/core/Time.h"
#include "game/devtools/demo/DemoMessages.h"
#include "game/devtools/demo/DemoRewards.h"
#include "game/devtools/demo/DemoScreens.h"
#include "game/ui/messages/Toast.h"
#include "game/ui/popups/PopUpData.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenFrame.h"

using namespace engine;
using namespace ui;

namespace devtools {

COMPONENT_CODE(DemoFeatures)

namespace {

// The empty braces stand in the place of the action for "Hire", so neither answer changes anything
// in the demo.
void ShowQuestion(CanvasScreenControllerSO& controller) {
    ShowPopUp(controller, PopUpData::YesAndNo("Hire a driver?", "Asha has driven buses for nine years and never late.",
                                              {}, "Hire", "Not now"));
}

void ShowPictureNotice(CanvasScreenControllerSO& controller) {
    ShowPopUp(controller, PopUpDataWithImage::Ok("All places taken", "Buy a place for your next bus in the store.",
                                                 "TruckSlot", {}, "OK"));
}

void ShowWhileHeld(CanvasScreenControllerSO& controller) {
    // The world is stopped before the pop-up is asked for. The pop-up can be left by its button or
    // by being closed, and goOn is given to both: with one of them missing, that way out would
    // leave the scale at 0. Running it twice does no harm, as it just sets 1 again.
    Time::SetScale(0.0f);
    const auto goOn = [] { Time::SetScale(1.0f); };
    ShowPopUp(
        controller,
        PopUpData::Ok("Game paused", "The world stands still until you go on.", goOn, "Go on").SetOnCloseAction(goOn));
}

// Needs no controller; the parameter is there to fit Feature::show.
void ShowOneToast(CanvasScreenControllerSO&) { ShowToast("The bus is washed"); }

struct Feature {
    Icon icon;
    std::string name;
    std::string details;
    // A plain function pointer: a free function fits, a lambda that captures something doesn't.
    void (*show)(CanvasScreenControllerSO& controller);
};

// One line a feature: what is added here can be tried out.
const std::vector<Feature> features = {
    {Icon::Help, "Question", "A pop-up with two buttons", &ShowQuestion},
    {Icon::Bus, "Notice with a picture", "A pop-up that leads somewhere", &ShowPictureNotice},
    {Icon::Pause, "Pause", "A pop-up while the world is held", &ShowWhileHeld},
    {Icon::People, "Objective", "A toast, and a card until it is done", &ShowNextObjective},
    {Icon::Door, "Toasts", "Two at a time, the others wait", &ShowToasts},
    {Icon::Wash, "Toast anywhere", "In one call, over any screen", &ShowOneToast},
    {Icon::Star, "Praise", "A banner with what the driver gets for it", &ShowPraise},
    {Icon::Fuel, "Warning", "The same in red", &ShowLowFuel},
    {Icon::Gift, "New city", "What it unlocks, and gifts to collect", &ShowNewCity},
    {Icon::Calendar, "Daily reward", "Gifts without a celebration", &ShowDailyReward},
    {Icon::Gem, "Spend gems", "They fly from the counter", &SpendGems},
    {Icon::Moon, "Fade", "Black for a moment, to hide a cut", &FadeToBlack},
};

} // namespace

void DemoFeatures::Build(SceneObject& root) {
    DemoFeatures& screen = root.AddComponent<DemoFeatures>();
    const ScreenFrame frame = AddScreenFrame(screen, "Features", 1100.0f);
    LinearLayout& list = AddList(frame.content, "List");
    // The flexible height goes to the parent of the list, not to the list itself, so that the
    // parent takes the height left in the frame.
    list.GetObject().GetParent()->AddComponent<LayoutElement>().flexibleSize.y = 1.0f;
    screen.rows = &list.GetObject();
}

void DemoFeatures::OnInit() {
    CanvasScreen::OnInit();
    for (const Feature& feature : features) {
        const ListRow row = AddListRow(*rows, feature.icon, feature.name, feature.details);
        // The reference to the feature stays good after the loop, because the table is constant
        // and lives as long as the program. The controller is looked up at the click.
        AddButton(row.end, "Show", ButtonKind::Info).OnClicked.Add(this, [this, &feature] {
            feature.show(*GetScreenController());
        });
    }
}

} // namespace devtools
