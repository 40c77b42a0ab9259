// Screens are opened, closed, gone back to, loaded and unloaded.

#include "engine/World.h"
#include "engine/animation/Tween.h"
#include "engine/assets/Resources.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/CanvasScreenCustomData.h"
#include "game/ui/screens/ScreenTable.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace engine;
using namespace ui;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr ScreenName home{"Home"};
constexpr ScreenName first{"First"};
constexpr ScreenName second{"Second"};
constexpr ScreenName frame{"Frame"}; // the parent of the next one
constexpr ScreenName inFrame{"InFrame"};
constexpr ScreenName broken{"Broken"};

void BuildPlain(SceneObject& root) { root.AddComponent<CanvasScreen>(); }

void BuildNone(SceneObject&) {}

class Screens : public testing::Test {
protected:
    Screens() {
        RegisterScreens({.name = "Test",
                         .defaultScreen = home,
                         .popUp = broken,
                         .screens = {{home, &BuildPlain},
                                     {first, &BuildPlain},
                                     {second, &BuildPlain},
                                     {frame, &BuildPlain},
                                     {inFrame, &BuildPlain, 300.0f, {frame}},
                                     {broken, &BuildNone}}});
        controller = GetScreenController("Test");
        AddPlaces();
        const auto note = [this](const char* what) {
            return [this, what](Ref<CanvasScreenIdSO> screenId) {
                events.push_back(std::string(what) + (screenId ? screenId->GetName() : "none"));
            };
        };
        controller->OnScreenOpened.Add(note("opened "));
        controller->OnScreenClosed.Add(note("closed "));
        controller->OnActiveScreenChanged.Add(note("active "));
        controller->OnScreenLoadFailed.Add(note("failed "));
    }

    ~Screens() override {
        Time::SetScale(1.0f);
        World::Clear();
    }

    void AddPlaces() {
        canvas = &SceneObject::Create("Canvas");
        canvas->AddComponent<Canvas>();
        AddScreenHolders(*canvas, "Test");
    }

    static void Settle() { World::StepFor(0.6); }

    void Load(std::initializer_list<ScreenName> screens) {
        for (const ScreenName screen : screens) {
            controller->PreloadScreenAsync(screen);
        }
        Settle();
        events.clear();
    }

    // The result of a request, once everything has come to rest.
    static bool Finish(const Task<bool>& task) {
        Settle();
        return task.IsDone() && task.GetResult();
    }

    std::vector<std::string> GetOpenNames() const {
        std::vector<std::string> names;
        for (const Ref<CanvasScreenIdSO>& screenId : controller->GetOpenScreens()) {
            names.push_back(screenId->GetName());
        }
        return names;
    }

    std::vector<std::string> TakeEvents() { return std::exchange(events, {}); }

    Ref<CanvasScreenControllerSO> controller;
    Ref<SceneObject> canvas;
    std::vector<std::string> events;
    LogRecorder log;
};

} // namespace

// --- Opening, closing and the way back ---

TEST_F(Screens, CloseAndGiveTheFocusBack) {
    Load({home, first, second});
    controller->UpdateScreen(home);
    controller->OpenScreen(first);
    Settle();
    controller->UpdateScreen(second, ScreenParameter::OpenExclusive());
    Settle();
    EXPECT_THAT(GetOpenNames(), ElementsAre("Second"));
    TakeEvents();

    EXPECT_TRUE(Finish(controller->GoBack()));
    EXPECT_THAT(TakeEvents(), ElementsAre("opened First", "active First", "closed Second"));
    EXPECT_THAT(GetOpenNames(), ElementsAre("First"));
    EXPECT_EQ(controller->GetPreviousScreen(), second.GetId());

    EXPECT_TRUE(Finish(controller->GoBack(5))) << "it ends at the default screen";
    EXPECT_THAT(GetOpenNames(), ElementsAre("Home"));
    EXPECT_EQ(controller->GetHistoryCount(), 1);
    EXPECT_FALSE(Finish(controller->GoBack(0)));
}

TEST_F(Screens, OpenOverOthersWithoutTheFocus) {
    Load({home, first});
    controller->UpdateScreen(home);
    Settle();
    TakeEvents();
    EXPECT_TRUE(Finish(controller->UpdateScreen(first, ScreenParameter::OpenAdditive())));
    EXPECT_THAT(GetOpenNames(), ElementsAre("Home", "First"));
    EXPECT_TRUE(Finish(controller->UpdateScreen(first, ScreenParameter::CloseAdditive())));
    EXPECT_THAT(TakeEvents(), ElementsAre("opened First", "closed First"));
    EXPECT_EQ(controller->GetActiveScreen(), home.GetId());
    EXPECT_EQ(controller->GetPreviousScreen(), nullptr);
    EXPECT_EQ(controller->GetHistoryCount(), 1);
}

TEST_F(Screens, AreEnteredInTheHistoryEachTimeTheyGetTheFocus) {
    Load({home, first});
    controller->OpenScreen(first);
    Settle();
    TakeEvents();
    EXPECT_FALSE(Finish(controller->OpenScreen(first)));
    EXPECT_THAT(TakeEvents(), ElementsAre("active First"));
    EXPECT_EQ(controller->GetHistoryCount(), 2);

    for (int i = 0; i < 30; ++i) {
        controller->OpenScreen(first);
    }
    EXPECT_EQ(controller->GetHistoryCount(), controller->maxHistorySize);
    controller->OpenScreenExclusive(home);
    EXPECT_EQ(controller->GetHistoryCount(), 1);
}

// As from a shop to his garage, and back to the shop.
TEST_F(Screens, LeadStraightHomeWhicheverWayHeCame) {
    Load({home, first, second, inFrame});
    controller->UpdateScreen(home);
    Settle();
    for (const ScreenName screen : {first, second, first, second, first, inFrame}) {
        controller->UpdateScreen(screen, ScreenParameter::OpenExclusive());
        Settle();
    }
    EXPECT_EQ(controller->GetHistoryCount(), 3);
    EXPECT_TRUE(Finish(controller->GoBack()));
    EXPECT_TRUE(Finish(controller->GoBack()));
    EXPECT_THAT(GetOpenNames(), ElementsAre("Home"));
    for (const ScreenName screen : {first, second, home}) {
        controller->UpdateScreen(screen, ScreenParameter::OpenExclusive());
        Settle();
    }
    EXPECT_EQ(controller->GetHistoryCount(), 1);
}

TEST_F(Screens, Toggle) {
    Load({home, first});
    controller->UpdateScreen(home);
    Settle();
    EXPECT_TRUE(Finish(controller->ToggleScreen(first)));
    EXPECT_EQ(controller->GetActiveScreen(), first.GetId());
    EXPECT_TRUE(Finish(controller->ToggleScreen(first)));
    EXPECT_EQ(controller->GetActiveScreen(), home.GetId());
    EXPECT_THAT(GetOpenNames(), ElementsAre("Home"));
}

// Whatever closes everything must leave the player before the default screen, also when that was open before.
TEST_F(Screens, LeaveTheDefaultScreenWhenAllAreClosed) {
    Load({home, first, inFrame, frame});
    for (const bool closesAll : {true, false}) {
        controller->OpenScreenExclusive(home);
        Settle();
        controller->OpenScreen(first);
        controller->OpenScreen(inFrame);
        Settle();
        EXPECT_THAT(GetOpenNames(), ElementsAre("Home", "First", "InFrame", "Frame"));
        EXPECT_TRUE(Finish(closesAll ? controller->CloseAllScreens() : controller->GoBackToDefault()));
        EXPECT_THAT(GetOpenNames(), ElementsAre("Home"));
        EXPECT_EQ(controller->GetScreen(home)->GetCanvasGroup().alpha, 1.0f);
        EXPECT_TRUE(controller->IsAtDefaultScreen());
    }
}

// As the settings of a ride's pause. A new scene gives each table's default screen the focus, open or not.
TEST_F(Screens, CloseAPopUpByItsWayOutAlsoWhereItIsTheDefaultScreen) {
    Load({first});
    controller->SetDefaultScreen(first);
    controller->SetPopUp(first);
    controller->ClearHistory();
    for (int i = 0; i < 2; ++i) {
        EXPECT_TRUE(Finish(controller->UpdateScreen(first, ScreenParameter::OpenAdditive())));
        controller->GetScreen(first)->Leave();
        Settle();
        EXPECT_THAT(GetOpenNames(), IsEmpty());
    }
}

TEST_F(Screens, HaveParentsBehindThem) {
    Load({home, frame, inFrame});
    controller->UpdateScreen(home);
    Settle();
    TakeEvents();
    Time::SetScale(0.0f); // the pause between the two goes on
    EXPECT_TRUE(Finish(controller->UpdateScreen(inFrame, ScreenParameter::OpenExclusive())));
    EXPECT_THAT(GetOpenNames(), ElementsAre("Frame", "InFrame"));
    EXPECT_THAT(TakeEvents(), ElementsAre("closed Home", "active InFrame", "opened InFrame"));
    EXPECT_TRUE(Finish(controller->GoBack()));
    EXPECT_THAT(GetOpenNames(), ElementsAre("Home"));
}

TEST_F(Screens, CloseTheirOwnMenusFirst) {
    Load({home, first});
    controller->UpdateScreen(home);
    controller->OpenScreen(first);
    Settle();
    controller->GetScreen(first)->SetCurrentSubMenuDepth(2);
    for (const int depth : {1, 0}) {
        EXPECT_TRUE(Finish(controller->GoBack()));
        EXPECT_EQ(controller->GetScreen(first)->GetCurrentSubMenuDepth(), depth);
        EXPECT_EQ(controller->GetActiveScreen(), first.GetId());
    }
    controller->GoBack();
    Settle();
    EXPECT_EQ(controller->GetActiveScreen(), home.GetId());
}

TEST_F(Screens, ThatFailLeadHome) {
    Load({home, first});
    controller->OnScreenOpened.Add([](Ref<CanvasScreenIdSO> screenId) {
        if (screenId == first.GetId()) {
            throw std::runtime_error("no bus");
        }
    });
    EXPECT_FALSE(Finish(controller->OpenScreen(first)));
    EXPECT_TRUE(log.Contains("[CanvasScreenControllerSO] Test: UpdateScreen(First) threw"));
    EXPECT_THAT(GetOpenNames(), ElementsAre("Home"));
    EXPECT_FALSE(Finish(controller->UpdateScreen({})));
    EXPECT_TRUE(log.Contains("Cannot update screen: screenId is null"));
}

// A request that waits for a moment while its scene ends must not build an old screen in the next one.
TEST_F(Screens, StayBehindWhenTheSceneChanges) {
    Scenes::Register({.buildIndex = 72, .name = "elsewhere", .build = [](Scene&) {}});
    const std::function<void()> requests[] = {
        [this] { controller->CloseAllScreens(); }, [this] { controller->GoBackToDefault(); },
        [this] { controller->UpdateScreen(inFrame); }, [this] { controller->ToggleScreen(inFrame); },
        [this] { controller->GoBack(); }};
    for (const auto& request : requests) {
        AddPlaces();
        Load({home, first, frame, inFrame});
        controller->UpdateScreen(inFrame, ScreenParameter::OpenExclusive());
        Settle();
        controller->UpdateScreen(first, ScreenParameter::OpenExclusive());
        Settle();
        request();
        Scenes::Load("elsewhere");
        Settle();
        EXPECT_THAT(controller->GetLoadedScreens(), IsEmpty());
        EXPECT_FALSE(log.Contains("threw"));
    }

    AddPlaces();
    Load({first});
    controller->OnScreenOpened.Add([](Ref<CanvasScreenIdSO>) { throw std::runtime_error("no bus"); });
    controller->OpenScreen(first);
    Scenes::Load("elsewhere");
    Settle();
    EXPECT_TRUE(log.Contains("threw"));
    EXPECT_THAT(controller->GetLoadedScreens(), IsEmpty()) << "nor does the way home";
}

// The history is the controller's, which outlives scenes; the screens in it don't.
TEST_F(Screens, AreForgottenWithTheirScene) {
    const auto build = [this](Scene& scene) { // with a screen of its own
        auto& placed = scene.AddObject("Placed").AddComponent<CanvasScreen>();
        placed.screenId = second;
        placed.SetScreenController(controller);
    };
    Scenes::Register({.buildIndex = 71, .name = "next", .build = build});
    Load({home, first});
    controller->UpdateScreen(home);
    controller->OpenScreen(first);
    Settle();
    Scenes::Load("next");
    Settle();
    EXPECT_EQ(controller->GetHistoryCount(), 0);
    EXPECT_EQ(controller->GetActiveScreen(), nullptr);
    EXPECT_THAT(controller->GetLoadedScreens(), ElementsAre(second.GetId()));
    AddPlaces();
    controller->GoBack();
    Settle();
    EXPECT_THAT(GetOpenNames(), ElementsAre("Home"));
}

// --- Data ---

TEST_F(Screens, TakeWhatIsHandedToThem) {
    Load({first});
    controller->OpenScreen(first, Appear::None, 0.25f, "by bus");
    EXPECT_EQ(controller->TryGetCustomScreenData<int>(first), std::nullopt);
    EXPECT_EQ(controller->TryGetCustomScreenData<std::string>(first, false), "by bus");
    EXPECT_EQ(controller->TryGetCustomScreenData<std::string>(first), "by bus");
    EXPECT_FALSE(controller->HasCustomScreenData(first));

    controller->GoBack(); // isn't handed over once more on the way back
    Settle();
    EXPECT_FALSE(controller->HasCustomScreenData(first));

    controller->SetCustomScreenData(first, controller);
    EXPECT_EQ(controller->TryGetCustomScreenData<Ref<ResourceID>>(first), std::nullopt);
    EXPECT_EQ(controller->TryGetCustomScreenData<Ref<DataAsset>>(first), controller);
}

TEST_F(Screens, GetDataFromTexts) {
    const auto read = [](CustomDataType type, const char* text) {
        const auto parameter = WithCustomData(ScreenParameter::OpenAndFocus(), type, text, {});
        return parameter ? parameter->data : ScreenData();
    };
    EXPECT_EQ(read(CustomDataType::Int, "12").As<std::int32_t>(), 12);
    EXPECT_EQ(read(CustomDataType::Float, "0.5").As<float>(), 0.5f);
    EXPECT_EQ(read(CustomDataType::Bool, "True").As<bool>(), true);
    EXPECT_EQ(read(CustomDataType::String, "12").As<std::string>(), "12");
    for (const auto& [type, text] : {std::pair(CustomDataType::Int, "twelve"), std::pair(CustomDataType::Int, "12 km"),
                                     std::pair(CustomDataType::Bool, "1"), std::pair(CustomDataType::Float, "")}) {
        EXPECT_FALSE(WithCustomData(ScreenParameter::OpenAndFocus(), type, text, {})) << text;
    }
}

// --- Loading and unloading ---

TEST_F(Screens, AreLoadedByTheFirstRequest) {
    const Task<bool> request = controller->OpenScreen(home);
    EXPECT_TRUE(request.IsDone() && !request.GetResult());
    EXPECT_TRUE(controller->IsScreenLoading(home));
    EXPECT_FALSE(controller->OpenScreen(home).GetResult()) << "is dropped";
    const Task<bool> patient = controller->UpdateScreenAsync(home);
    Settle();
    EXPECT_TRUE(patient.IsDone());
    EXPECT_THAT(GetOpenNames(), ElementsAre("Home"));
    EXPECT_EQ(controller->GetScreen(home)->GetObject().GetParent(), canvas->FindChild("Home"));
    EXPECT_GE(controller->GetScreenLoadTime(home), 0.0f);
    EXPECT_EQ(controller->GetHistoryCount(), 2);
}

TEST_F(Screens, ThatCantBeLoadedLeaveNothingBehind) {
    controller->OpenScreen(first);
    canvas->FindChild("First")->DestroyNow();
    controller->OpenScreen(broken);
    Settle();
    EXPECT_THAT(TakeEvents(), ElementsAre("failed First", "failed Broken"));
    EXPECT_FALSE(controller->IsAnyScreenLoading());
    EXPECT_THAT(controller->GetLoadedScreens(), IsEmpty());
    EXPECT_TRUE(log.Contains("Holder for First was destroyed during load; dropping it"));
    controller->OpenScreen(ScreenName{"Nowhere"});
    EXPECT_TRUE(log.Contains("No resource found for screen: Nowhere"));

    controller->OpenScreen(first); // the place is gone: at the top of the scene
    Settle();
    EXPECT_THAT(GetOpenNames(), ElementsAre("First"));
}

TEST_F(Screens, AreUnloadedWhenNobodyNeedsThem) {
    controller->UpdateScreen(home);
    Load({first, second, frame});
    controller->UpdateScreen(frame, ScreenParameter::OpenAdditive());
    controller->OpenScreen(second);
    Settle();
    controller->SetCustomScreenData(first, 5);
    const auto wait = [](double seconds) {
        World::Step(seconds); // on the real clock, by which they are idle
        for (int i = 0; i < 320; ++i) {
            World::Step(0.1); // on the game's, by which they are looked for
        }
    };
    wait(200);
    EXPECT_TRUE(controller->IsScreenLoaded(first));
    wait(100);
    EXPECT_FALSE(controller->IsScreenLoaded(first));
    EXPECT_FALSE(controller->HasCustomScreenData(first));
    EXPECT_TRUE(controller->IsScreenLoaded(second)) << "is in the history";
    EXPECT_TRUE(controller->IsScreenLoaded(frame)) << "is open";
    EXPECT_FALSE(controller->UnloadScreen(frame));
    EXPECT_EQ(canvas->FindChild("First")->GetChildCount(), 0);
    EXPECT_TRUE(Finish(controller->PreloadScreenAsync(first)));
}

TEST_F(Screens, ThatWereUnloadedComeBackWhenThePlayerGoesBack) {
    Load({home, first, second});
    controller->OpenScreen(home);
    Settle();
    controller->UpdateScreen(first, ScreenParameter::OpenExclusive());
    Settle();
    controller->UpdateScreen(second, ScreenParameter::OpenExclusive());
    Settle();
    EXPECT_TRUE(controller->UnloadScreen(first));
    EXPECT_TRUE(Finish(controller->GoBack()));
    EXPECT_THAT(GetOpenNames(), ElementsAre("First"));
    EXPECT_EQ(controller->GetActiveScreen(), first.GetId());

    controller->GetScreen(first)->ForceClose();
    EXPECT_TRUE(controller->UnloadScreen(first)); // the one that has the focus
    EXPECT_TRUE(Finish(controller->GoBack()));
    EXPECT_THAT(GetOpenNames(), ElementsAre("Home"));
}

// Two fingers ask for two screens in one frame; and each order may be taken back before it is carried out.
TEST_F(Screens, OfTwoOrdersInOneFrameTheLaterOneCounts) {
    Load({home, first, second});
    controller->OpenScreen(home);
    Settle();
    controller->UpdateScreen(first, ScreenParameter::OpenExclusive());
    EXPECT_FALSE(controller->GetScreen(home)->GetCanvasGroup().interactable) << "takes no more taps";
    controller->UpdateScreen(second, ScreenParameter::OpenExclusive());
    Settle();
    EXPECT_THAT(GetOpenNames(), ElementsAre("Second"));

    const Ref<CanvasScreen> screen = controller->GetScreen(second);
    screen->CloseCanvas();
    screen->OpenCanvas();
    Settle();
    EXPECT_TRUE(screen->IsOpen());
    EXPECT_TRUE(screen->GetCanvasGroup().interactable);
    EXPECT_EQ(screen->GetCanvasGroup().alpha, 1.0f);
    screen->ForceClose();
    screen->OpenCanvas();
    screen->CloseCanvas();
    Settle();
    EXPECT_TRUE(screen->IsClose());
    EXPECT_EQ(screen->GetCanvasGroup().alpha, 0.0f);
}

TEST_F(Screens, HaveOnePlace) {
    SceneObject& other = SceneObject::Create("Other");
    CanvasScreenHolder& holder = other.AddComponent<CanvasScreenHolder>();
    controller->RegisterScreenHolder(first, &holder);
    controller->UnregisterScreenHolder(first, &holder); // isn't the one that is registered
    controller->PreloadScreenAsync(first);
    Settle();
    EXPECT_EQ(controller->GetScreen(first)->GetObject().GetParent(), canvas->FindChild("First"));
    controller->RegisterScreenHolder(second, &holder, true);
    controller->PreloadScreenAsync(second);
    Settle();
    EXPECT_EQ(controller->GetScreen(second)->GetObject().GetParent(), &other);
}

TEST_F(Screens, AreCheckedAtStartUp) {
    RegisterScreens({.name = "Wrong",
                     .defaultScreen = home,
                     .popUp = first,
                     .screens = {{first, &BuildPlain}, {first, &BuildPlain}, {inFrame, &BuildPlain, 300.0f, {frame}}}});
    EXPECT_TRUE(log.Contains("the default screen \"Home\" has 0 rows"));
    EXPECT_TRUE(log.Contains("the screen \"First\" has 2 rows"));
    EXPECT_TRUE(log.Contains("the parent of InFrame, \"Frame\" has 0 rows"));

    auto& other = CreateAsset<CanvasScreenControllerSO>("Other");
    other.screenResources = {controller->screenResources.front(), {}, &CreateAsset<CanvasScreenResourceIdSO>("None")};
    other.maxHistorySize = 0;
    EXPECT_THAT(other.ValidateConfiguration(),
                ElementsAre("Screen resource at index 1 is null", "Screen resource at index 2 has null screenId",
                            "No default screen configured", "Maximum history size must be greater than 0"));
}

// --- How they come and go ---

namespace {

class Transitions : public testing::Test {
protected:
    Transitions() {
        SceneObject& canvas = SceneObject::Create("Canvas");
        canvas.AddComponent<Canvas>();
        SceneObject& object = canvas.AddChild("Screen");
        SceneObject& window = object.AddChild("Window");
        window.SetTag("AnimateRect");
        rect = &window.AddComponent<RectTransform>();
        rect->Place({0.5f, 0.5f}, {30, 40}, {600, 800});
        screen = &object.AddComponent<CanvasScreen>();
        screen->ForceClose();
        screen->GetScreenOpend().Add([this] { ++opened; });
        screen->GetScreenClosed().Add([this] { ++closed; });
    }

    ~Transitions() override { World::Clear(); }

    Ref<RectTransform> rect;
    Ref<CanvasScreen> screen;
    int opened = 0;
    int closed = 0;
};

} // namespace

TEST_F(Transitions, FadesTellWhenTheyStartAndEnd) {
    std::vector<std::string> told;
    screen->onOpenStart.Add([&](float seconds) { told.push_back(seconds == 0.1f ? "start" : "?"); });
    screen->onOpenComplete.Add([&] { told.emplace_back("complete"); });
    screen->OpenCanvas(0.1f).OnComplete([&] { told.emplace_back("this time"); });
    EXPECT_FALSE(screen->IsOpen());
    World::Step();
    EXPECT_TRUE(screen->IsOpen());
    EXPECT_TRUE(screen->GetCanvasGroup().interactable);
    EXPECT_LT(screen->GetCanvasGroup().alpha, 1.0f);
    World::StepFor(0.2);
    EXPECT_EQ(screen->GetCanvasGroup().alpha, 1.0f);
    EXPECT_THAT(told, ElementsAre("start", "this time", "complete"));

    screen->CloseCanvas(0.1f).OnComplete([&] { told.emplace_back("never"); });
    World::Step();
    screen->OpenCanvas(0.1f);
    World::StepFor(0.3);
    EXPECT_THAT(told, testing::Not(testing::Contains("never")));
    EXPECT_TRUE(screen->IsOpen());
}

TEST_F(Transitions, ComeFromEverySide) {
    for (const auto& [appear, start] :
         {std::pair(Appear::Bottom, Vector2{30, -800}), std::pair(Appear::Top, Vector2{30, 800}),
          std::pair(Appear::Left, Vector2{-600, 40}), std::pair(Appear::Right, Vector2{600, 40})}) {
        screen->ForceClose();
        opened = 0;
        screen->OpenCanvas(appear, 0.25f);
        EXPECT_EQ(screen->GetCanvasGroup().alpha, 1.0f);
        EXPECT_NEAR((rect->GetAnchoredPosition() - start).Length(), 0, 0.01f) << ToText(appear);
        World::StepFor(0.3);
        EXPECT_NEAR((rect->GetAnchoredPosition() - Vector2{30, 40}).Length(), 0, 0.01f) << ToText(appear);
        EXPECT_EQ(opened, 2) << "at once, and when the movement starts";
    }
    screen->CloseCanvas(Appear::Left, 0.25f);
    closed = 0;
    World::StepFor(0.3);
    EXPECT_EQ(closed, 2);
    EXPECT_FALSE(screen->GetCanvasGroup().interactable);
    EXPECT_NEAR(rect->GetAnchoredPosition().x, -600, 0.01f);
    screen->OpenCanvas(Appear::None);
    World::StepFor(0.3);
    EXPECT_NEAR(rect->GetAnchoredPosition().x, 30, 0.01f) << "fades in where it belongs";
}

// The menu ends all tweens when it is left, but not those of the loading screen over it.
TEST_F(Transitions, OfWhatOutlivesScenesGoOn) {
    screen->outlivesScenes = true;
    screen->OpenCanvas(0.1f);
    Tweens::KillAll();
    World::StepFor(0.2);
    EXPECT_EQ(screen->GetCanvasGroup().alpha, 1.0f);
}
