/*
 * Drives sliders, toggles, input fields, dropdowns, tweens and scroll views on the canvas of the
 * Screen fixture, through injected touches, keys, text and wheel turns. Input takes effect as the
 * world steps, so the tests step it, or let a helper do so, before they look at the outcome.
 * Listeners collect what the controls raise, and the lists are compared whole, which also catches
 * events that should not have come. Positions are in screen units with y growing upwards, and a
 * patch is given by its centre and size.
 */
#include "engine/ui/Controls.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiTweens.h"
#include "tests/engine/ui/Screen.h"

namespace engine {

TEST_F(Screen, SlidersFollowTheFinger) {
    // The track reaches from x = 400 to 600, so a touch at 450 gives 50 / 200 = 0.25 and one at
    // 452 gives 0.26. Beyond the right end the value stops at 1, and lifting the finger there
    // raises nothing more.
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
    // The slider is at 1 already, and setting the same value is no change. The silent call does
    // change the value and moves the fill, but tells no listener.
    slider.SetValue(1.0f);
    slider.SetValueSilently(0.5f);
    EXPECT_THAT(values, testing::IsEmpty());
    EXPECT_EQ(slider.fill->GetSize(), Vector2(100, 40));
    // Limiting the slider to whole numbers turns 0.5 into 0, and that change is raised. Then 7.3
    // becomes 7, and the NaN becomes 0, the lower end, instead of spreading into the layout.
    slider.SetRange(0, 10, true); // 0.5 is no whole number
    slider.SetValue(7.3f);
    slider.SetValue(0.0f / std::abs(0.0f)); // a share of nothing
    EXPECT_THAT(values, testing::ElementsAre(0.0f, 7.0f, 0.0f));
}

TEST_F(Screen, TogglesRaiseOnlyChanges) {
    SceneObject& patch = AddPatch(*canvas, "Shadows", {500, 500}, {100, 100});
    Toggle& toggle = patch.AddComponent<Toggle>();
    toggle.mark = &AddPatch(patch, "Mark", {500, 500}, {50, 50}).AddComponent<Image>();
    std::vector<bool> changes;
    toggle.OnChanged.Add([&](bool on) { changes.push_back(on); });
    Tap({500, 500});
    // The tap has switched it on already, so this raises nothing. The silent switch below raises
    // nothing either, yet hides the mark, and the next tap therefore raises true again.
    toggle.SetOn(true);
    EXPECT_TRUE(toggle.mark->IsEnabled());
    toggle.SetOnSilently(false);
    EXPECT_FALSE(toggle.mark->IsEnabled());
    Tap({500, 500});
    Tap({500, 500});
    EXPECT_THAT(changes, testing::ElementsAre(true, true, false));
}

TEST_F(Screen, InputFieldsTakeWhatIsTyped) {
    SceneObject& patch = AddPatch(*canvas, "Name", {500, 500}, {400, 60});
    InputField& field = patch.AddComponent<InputField>();
    field.characterLimit = 5;
    field.label = &patch.AddChild("Text").AddComponent<Label>();
    std::vector<std::string> changes;
    std::vector<std::string> ends;
    field.OnChanged.Add([&](const std::string& text) { changes.push_back(text); });
    field.OnEndEdit.Add([&](const std::string& text) { ends.push_back(text); });
    // Text is only injected here; the field takes it during the step. All that comes in one step
    // makes a single change.
    const auto type = [](std::string_view text) {
        Input::InjectText(text);
        World::Step();
    };

    field.SetTextSilently("Bus");
    type("unheard");
    Tap({500, 500});
    // The line break becomes a space, and the text now has five characters, the limit. It counts
    // characters, not bytes: é takes two bytes in UTF-8. The next text first takes two away, then
    // adds two, and "too long" finds no room and raises nothing.
    type("é\n");
    type("\b\bर!"); // a whole sign goes at a time
    type("too long");
    EXPECT_THAT(changes, testing::ElementsAre("Busé ", "Busर!"));
    EXPECT_TRUE(field.IsEditing());
    Tap({900, 900});
    EXPECT_FALSE(field.IsEditing());
    EXPECT_EQ(field.label->GetText(), "Busर!");

    Tap({500, 500});
    // Both keys arrive in the same step, and Backspace must still count before Enter ends the
    // editing: the text that is reported lacks its last sign.
    Input::InjectKey(Key::Backspace, true);
    Input::InjectKey(Key::Enter, true);
    World::Step();
    EXPECT_THAT(ends, testing::ElementsAre("Busर!", "Busर"));

    Tap({500, 500});
    // Four backspaces empty "Busर". The cursor is put into the label's text while editing and is
    // gone from it once editing ends.
    type("\b\b\b\bבס");
    EXPECT_EQ(field.label->GetText(), "בס׀") << "a cursor that is read with the letters, and so stands on their left";
    field.EndEditing();
    EXPECT_EQ(field.label->GetText(), "בס");

    // The key is let go in a step of its own, so that the next press counts as a new one.
    const auto press = [](Key key) {
        Input::InjectKey(key, true);
        World::Step();
        Input::InjectKey(key, false);
        World::Step();
    };
    // Home puts the cursor before "us", B makes it "Bus", and Right moves the cursor behind the u,
    // which Backspace then removes.
    field.SetTextSilently("us");
    field.BeginEditing();
    press(Key::Home);
    type("B");
    press(Key::Right);
    press(Key::Backspace);
    EXPECT_EQ(field.GetText(), "Bs") << "what stands before the cursor goes";
    press(Key::End);
    type("!");
    EXPECT_EQ(field.GetText(), "Bs!");
    field.EndEditing();
    Tap({500, 500});
    Tap({500, 500});
    type("A");
    EXPECT_EQ(field.GetText(), "A") << "two taps mark all";

    InputField& other = AddPatch(*canvas, "Short name", {500, 300}, {400, 60}).AddComponent<InputField>();
    field.BeginEditing();
    // Starting on one field ends the editing of the other. Were both to listen, the joined text
    // would be "ABB".
    other.BeginEditing();
    type("B");
    EXPECT_EQ(field.GetText() + other.GetText(), "AB") << "one is written at a time";
}

TEST_F(Screen, DropdownsOfferTheirOptions) {
    SceneObject& patch = AddPatch(*canvas, "State", {500, 300}, {200, 50});
    Dropdown& dropdown = patch.AddComponent<Dropdown>();
    dropdown.label = &patch.AddChild("Text").AddComponent<Label>();
    std::vector<int> changes;
    dropdown.OnChanged.Add([&](int value) { changes.push_back(value); });
    // Without options the value can't change, so nothing is raised: the list of changes further
    // down holds only the later choice.
    dropdown.SetValue(1); // nothing to choose from
    Tap({500, 300});
    EXPECT_FALSE(dropdown.IsOpen());

    dropdown.SetOptions({"All", "Kerala", "Goa"});
    EXPECT_EQ(dropdown.label->GetText(), "All");
    Tap({500, 300});
    EXPECT_TRUE(dropdown.IsOpen());
    // The control ends at y = 275, so this is 75 below its lower edge.
    Tap({500, 200}); // the list hangs below: this is the second row
    EXPECT_FALSE(dropdown.IsOpen());
    EXPECT_EQ(dropdown.label->GetText(), "Kerala");
    Tap({500, 300});
    // Closes the list without choosing, so the changes still hold only the one from Kerala.
    Tap({1500, 200}); // beside the list
    EXPECT_FALSE(dropdown.IsOpen());
    EXPECT_THAT(changes, testing::ElementsAre(1));

    // More than there is room for: opens to where there is more, and scrolls to the chosen one.
    std::vector<std::string> many;
    for (int i = 0; i < 100; ++i) {
        many.push_back(std::to_string(i));
    }
    dropdown.SetOptions(many);
    dropdown.SetValueSilently(99);
    // The control is low on the screen, so the long list opens upwards. It is scrolled to the last
    // option, 99, which then lies right above the control, where the finger may still be.
    Tap({500, 300});
    Tap({500, 340}); // right above the control, too soon to mean the list
    EXPECT_TRUE(dropdown.IsOpen());
    // Once the list has been open for a while, the same tap counts as a choice and closes it.
    World::StepFor(0.5);
    Tap({500, 340});
    EXPECT_EQ(dropdown.GetValue(), 99);
    EXPECT_FALSE(dropdown.IsOpen());
}

TEST_F(Screen, TweensOfInterfaceObjects) {
    SceneObject& patch = AddPatch(*canvas, "Panel", {960, 540}, {200, 100});
    RectTransform& rect = *patch.GetComponent<RectTransform>();
    CanvasGroup& group = patch.AddComponent<CanvasGroup>();
    // The two moves run at once on the same position, so each may write only its own axis, or one
    // would undo the other.
    AnchoredMoveXTo(rect, 100, 0.5f);
    AnchoredMoveYTo(rect, -50, 0.5f);
    FadeTo(group, 0, 0.5f);
    World::StepFor(0.2);
    EXPECT_GT(rect.GetAnchoredPosition().x, 10);
    EXPECT_LT(group.alpha, 0.9f);
    World::StepFor(0.5);
    // After 0.7 of the 0.5 seconds the values are compared exactly: a tween ends on its target,
    // not near it.
    EXPECT_EQ(rect.GetAnchoredPosition(), Vector2(100, -50));
    EXPECT_EQ(group.alpha, 0);
    FadeTo(group, 1, 0.5f);
    patch.Destroy();
    World::StepFor(1.0); // ends with its target
    EXPECT_EQ(Tweens::GetCount(), 0);
}

// The view reaches from y = 400 to 600 and hides 1000 - 200 = 800 of the content. The content's y
// runs from 0 at the top of the list to 800 at its bottom, while the normalized position runs the
// other way: 1 - y / 800.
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
    // 0.25 leaves three quarters of the 800 above the view, so y is 600. The content is as wide as
    // the view, so the 0.7 has nothing to move and reads back as 0.
    view->SetNormalizedPosition({0.7f, 0.25f});
    EXPECT_EQ(content->GetAnchoredPosition(), Vector2(0, 600));
    EXPECT_EQ(view->GetNormalizedPosition(), Vector2(0, 0.25f)) << "nothing is hidden sideways";
    World::Step();
    World::Step();
    // One move raises one event, and steps in which nothing moves add none.
    EXPECT_EQ(raised, 1);

    content->SetSizeDelta({300, 100}); // all fits: back to the edge that it hangs from
    World::StepFor(1.0);
    EXPECT_NEAR(content->GetAnchoredPosition().y, 0, 0.01f);
}

TEST_F(ScrollTests, ItGlidesOnAndStopsAtItsEnds) {
    Touch(0, TouchPhase::Began, {500, 450});
    // Five moves of 10 take the content 50 up, with nothing held back at the start of the drag.
    // Their speed is what carries it on after the finger is lifted.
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

    // Back at the top, pulling down by 100 goes past the end. The content follows only part of the
    // way and returns to 0 once it is let go.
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
    // The view is switched off while it gets its bar, so that it takes the bar up when it is
    // switched on again.
    view->SetEnabled(false);
    view->verticalBar = &bar;
    view->SetEnabled(true);
    World::Step();
    EXPECT_EQ(bar.GetValue(), 1.0f);
    // The handle shows the visible share: 200 / 1000 of a track of 200 is 40. At value 1 it
    // touches the top of the track, y = 600.
    EXPECT_NEAR(bar.handle->GetSize().y, 40, 0.01f);
    EXPECT_NEAR(bar.handle->GetWorldCorners()[1].y, 600, 0.01f);

    Touch(0, TouchPhase::Began, {700, 590}); // on the handle, which doesn't jump
    EXPECT_EQ(bar.GetValue(), 1.0f);
    // The handle can travel 200 - 40 = 160, so 80 down is half of the way, and the view follows to
    // 0.5.
    Touch(0, TouchPhase::Moved, {700, 510});
    Touch(0, TouchPhase::Ended, {700, 510});
    EXPECT_NEAR(view->GetNormalizedPosition().y, 0.5f, 0.001f);

    // The mouse must be over the view for the wheel to reach it. The content was at 400, and one
    // notch down takes it 60 further, to 460. The bar follows to 1 - 460 / 800 = 0.425.
    Input::InjectMouseMove({500, 500});
    Input::InjectWheel(-1);
    World::Step();
    World::Step();
    EXPECT_NEAR(content->GetAnchoredPosition().y, 460, 0.1f);
    EXPECT_NEAR(bar.GetValue(), 1 - 460.0f / 800.0f, 0.001f);
}

} // namespace engine
