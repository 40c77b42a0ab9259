// The demo as a player goes through it.

#include "engine/core/Time.h"
#include "engine/device/Window.h"
#include "engine/ui/Selectable.h"
#include "game/devtools/demo/DemoScreens.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenTable.h"
#include "tests/game/ui/Player.h"

using namespace player;
using namespace ui;
using namespace devtools;

namespace {

class Demo : public testing::Test {
protected:
    Demo() {
        Window::SetSize(1280, 720);
        Scenes::Load("demo");
        Wait();
        controller = GetScreenController("Demo");
    }

    ~Demo() override {
        Time::SetScale(1.0f);
        World::Clear();
    }

    Ref<CanvasScreenControllerSO> controller;
};

} // namespace

TEST_F(Demo, LeadsFromHomeToTheJobsAndBack) {
    EXPECT_TRUE(Sees("Marigold Travels"));
    Tap("Jobs");
    EXPECT_TRUE(Sees("Kochi – Thiruvananthapuram"));
    EXPECT_FALSE(Sees("Marigold Travels"));
    PressBack();
    EXPECT_TRUE(Sees("Marigold Travels"));
    EXPECT_FALSE(Sees("Kochi – Thiruvananthapuram"));
    PressBack(); // there is nothing behind the first screen
    EXPECT_TRUE(Sees("Marigold Travels"));

    Tap("Jobs");
    Tap("Take");
    EXPECT_TRUE(Sees("To Madurai?"));
    Tap("Take the job");
    EXPECT_TRUE(Sees("Chennai – Madurai"));
    EXPECT_TRUE(Sees("Leaves at 10:45 with 38 passengers"));
    EXPECT_TRUE(controller->IsAtDefaultScreen());
}

TEST_F(Demo, ShowsPopUpsOverItsScreens) {
    Tap("Buy a bus");
    EXPECT_TRUE(Sees("Insufficient Cash"));
    EXPECT_TRUE(Sees("Marigold Travels"));
    Tap("Jobs"); // lies behind it
    EXPECT_FALSE(Sees("Kochi – Thiruvananthapuram"));
    SceneObject& popUp = controller->GetScreen(screens::popUp)->GetObject();
    const Ref<SceneObject> touched = EventSystem::RaycastAll(GetMiddle(*Find("1,25,400"))).front().object;
    EXPECT_EQ(&touched->GetRoot(), &popUp.GetRoot()) << "and so does the top bar";
    Tap("OK");
    EXPECT_FALSE(Sees("Insufficient Cash"));
    EXPECT_TRUE(controller->IsAtDefaultScreen());
    EXPECT_EQ(controller->GetHistoryCount(), 1);
    Tap("Jobs");
    EXPECT_TRUE(Sees("Kochi – Thiruvananthapuram"));
}

TEST_F(Demo, ShowsPopUpsWhileTheWorldIsHeld) {
    Tap("Features");
    controller->PreloadScreenAsync(screens::popUp);
    Wait();
    Time::SetScale(0.0f);
    const double now = Time::GetNow();
    Tap("Show");
    EXPECT_TRUE(Sees("Hire a driver?"));
    PressBack();
    EXPECT_FALSE(Sees("Hire a driver?"));
    EXPECT_TRUE(Sees("Features"));
    EXPECT_EQ(Time::GetNow(), now);

    const Ref<Label> pause = Find("A pop-up while the world is held");
    pause->GetObject().GetParent()->GetParent()->GetComponentInChildren<Button>()->Click();
    Wait();
    EXPECT_TRUE(Sees("Game paused"));
    PressBack();
    EXPECT_EQ(Time::GetScale(), 1.0f) << "the key does what the cross does";
}

// Whatever the shape of the screen, what can be tapped lies on it.
TEST_F(Demo, FitsEveryScreen) {
    for (const ScreenName screen : {screens::home, screens::jobs, screens::settings, screens::demoFeatures}) {
        controller->UpdateScreen(screen, ScreenParameter::OpenExclusive());
        Wait();
        for (const Vector2 size : {Vector2{1280, 720}, Vector2{2400, 1080}, Vector2{1024, 768}}) {
            Window::SetSize(static_cast<int>(size.x), static_cast<int>(size.y));
            Wait();
            for (const auto& control :
                 controller->GetScreen(screen)->GetObject().GetComponentsInChildren<Selectable>()) {
                const auto corners = control->GetComponent<RectTransform>()->GetWorldCorners();
                EXPECT_GE(corners[0].x, 0.0f) << control->Describe() << " at " << size.x;
                EXPECT_LE(corners[2].x, size.x) << control->Describe() << " at " << size.x;
            }
        }
    }
}
