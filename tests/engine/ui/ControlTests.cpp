#include "engine/ui/EventSystem.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "tests/engine/ui/Screen.h"

namespace engine {

TEST_F(Screen, SlidersFollowTheFinger) {
    SceneObject& track = AddPatch(*canvas, "Volume", {500, 500}, {200, 40});
    Slider& slider = track.AddComponent<Slider>();
    slider.fill = &track.AddChild("Fill").AddComponent<RectTransform>().Stretch();
    std::vector<float> values;
    slider.OnChanged.Add([&](float value) { values.push_back(value); });

    Touch(0, TouchPhase::Began, {450, 500});
    Touch(0, TouchPhase::Moved, {452, 900}); // from the first pixel on, and however far off
    Touch(0, TouchPhase::Moved, {2000, 900});
    Touch(0, TouchPhase::Ended, {2000, 900});
    EXPECT_THAT(values, testing::ElementsAre(testing::FloatNear(0.25f, 1e-5f), testing::FloatNear(0.26f, 1e-5f), 1.0f));
    EXPECT_EQ(slider.fill->GetSize(), Vector2(200, 40));

    values.clear();
    slider.SetValue(1.0f);
    slider.SetValueSilently(0.5f);
    EXPECT_THAT(values, testing::IsEmpty());
    EXPECT_EQ(slider.fill->GetSize(), Vector2(100, 40));
    slider.SetRange(0, 10, true); // 0.5 is no whole number
    slider.SetValue(7.3f);
    slider.SetValue(0.0f / std::abs(0.0f)); // a share of nothing
    EXPECT_THAT(values, testing::ElementsAre(0.0f, 7.0f, 0.0f));
}

class ScrollTests : public Screen {
protected:
    // A view of 300 x 200 on a list that is 1000 high and hangs from its top edge.
    ScrollTests() {
        SceneObject& patch = AddPatch(*canvas, "View", {500, 500}, {300, 200});
        content = &patch.AddChild("Content").AddComponent<RectTransform>().Place({0.5f, 1}, {}, {300, 1000});
        view = &patch.AddComponent<ScrollView>();
        view->content = content;
    }

    ScrollView* view;
    RectTransform* content;
};

TEST_F(ScrollTests, PositionsAreSharesOfWhatIsHidden) {
    int raised = 0;
    view->OnScrolled.Add([&](Vector2) { ++raised; });
    World::Step();
    EXPECT_EQ(view->GetNormalizedPosition(), Vector2(0, 1));
    view->SetNormalizedPosition({0.7f, 0.25f});
    EXPECT_EQ(content->GetAnchoredPosition(), Vector2(0, 600));
    EXPECT_EQ(view->GetNormalizedPosition(), Vector2(0, 0.25f)) << "nothing is hidden sideways";
    World::Step();
    World::Step();
    EXPECT_EQ(raised, 1);

    content->SetSizeDelta({300, 100}); // all fits: back to the edge that it hangs from
    World::StepFor(1.0);
    EXPECT_NEAR(content->GetAnchoredPosition().y, 0, 0.01f);
}

TEST_F(ScrollTests, ItGlidesOnAndStopsAtItsEnds) {
    Touch(0, TouchPhase::Began, {500, 450});
    for (int i = 1; i <= 5; ++i) {
        Touch(0, TouchPhase::Moved, {500, 450.0f + 10.0f * static_cast<float>(i)});
    }
    EXPECT_NEAR(content->GetAnchoredPosition().y, 50, 0.01f) << "it keeps to the finger";
    Touch(0, TouchPhase::Ended, {500, 500});
    World::StepFor(0.5);
    const float glided = content->GetAnchoredPosition().y;
    EXPECT_GT(glided, 80);
    Touch(0, TouchPhase::Began, {500, 450});
    const float stopped = content->GetAnchoredPosition().y;
    World::StepFor(0.2);
    EXPECT_EQ(content->GetAnchoredPosition().y, stopped) << "a finger stops it";
    Touch(0, TouchPhase::Ended, {500, 450});

    view->SetNormalizedPosition({0, 1});
    Touch(0, TouchPhase::Began, {500, 590});
    Touch(0, TouchPhase::Moved, {500, 490});
    EXPECT_LT(content->GetAnchoredPosition().y, -20);
    EXPECT_GT(content->GetAnchoredPosition().y, -100) << "beyond its end it gives way less than the finger goes";
    Touch(0, TouchPhase::Ended, {500, 490});
    World::StepFor(1.0);
    EXPECT_NEAR(content->GetAnchoredPosition().y, 0, 0.01f);
}

TEST_F(ScrollTests, BarAndViewFollowEachOther) {
    SceneObject& track = AddPatch(*canvas, "Bar", {700, 500}, {20, 200});
    Scrollbar& bar = track.AddComponent<Scrollbar>();
    bar.handle = &track.AddChild("Handle").AddComponent<RectTransform>().Stretch();
    view->SetEnabled(false);
    view->verticalBar = &bar;
    view->SetEnabled(true);
    World::Step();
    EXPECT_EQ(bar.GetValue(), 1.0f);
    EXPECT_NEAR(bar.handle->GetSize().y, 40, 0.01f);
    EXPECT_NEAR(bar.handle->GetWorldCorners()[1].y, 600, 0.01f);

    Touch(0, TouchPhase::Began, {700, 590}); // on the handle, which doesn't jump
    EXPECT_EQ(bar.GetValue(), 1.0f);
    Touch(0, TouchPhase::Moved, {700, 510});
    Touch(0, TouchPhase::Ended, {700, 510});
    EXPECT_NEAR(view->GetNormalizedPosition().y, 0.5f, 0.001f);

    Input::InjectMouseMove({500, 500});
    Input::InjectWheel(-1);
    World::Step();
    World::Step();
    EXPECT_NEAR(content->GetAnchoredPosition().y, 460, 0.1f);
    EXPECT_NEAR(bar.GetValue(), 1 - 460.0f / 800.0f, 0.001f);
}

} // namespace engine
