/*
 * Checks which object a touch reaches and which events it gets there. The tests place patches on a
 * canvas, send touches in pixels and then read click counters or the letters that two recorder
 * components write down. Presses, drags and clicks run through the EventSystem, whose RaycastAll()
 * and IsOverInterface() are also asked directly where only the hit matters. Groups, masks, canvas
 * order and world cameras are changed between touches to see who gets the next one.
 */
#include "engine/render/Camera.h"
#include "engine/ui/Button.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Mask.h"
#include "tests/engine/ui/Screen.h"

namespace engine {

namespace {

// Writes down which events it got, as "d" for down, "u" for up and so on.
class Recorder : public Component {
    // The order of the letters is what the tests compare: "educl" is entered, down, up, clicked,
    // left.
    COMPONENT(Recorder, Component)

public:
    std::string events;
    // When set, a click is marked as used, which keeps it from components further on in the same
    // object.
    bool usesClicks = false;

private:
    void WhenPointerDown(PointerEvent&) { events += 'd'; }
    void WhenPointerUp(PointerEvent&) { events += 'u'; }
    void WhenPointerEntered(PointerEvent&) { events += 'e'; }
    void WhenPointerLeft(PointerEvent&) { events += 'l'; }
    void WhenPointerClicked(PointerEvent& event) {
        events += 'c';
        // Written only on clicks, so the other events pass on as they came.
        event.isUsed = usesClicks;
    }
};

// Kept apart from Recorder because an object that listens to drags can take over a press. Here "e"
// stands for the end of a drag, not for entering.
class DragRecorder : public Component {
    COMPONENT(DragRecorder, Component)

public:
    std::string events;

private:
    void WhenDragStarted(PointerEvent&) { events += 's'; }
    void WhenDragged(PointerEvent&) { events += 'm'; }
    void WhenDragEnded(PointerEvent&) { events += 'e'; }
};

COMPONENT_CODE(Recorder)
COMPONENT_CODE(DragRecorder)

} // namespace

TEST_F(Screen, ButtonsAreTapped) {
    SceneObject& patch = AddPatch(*canvas, "Horn", {500, 500}, {200, 100});
    Button& horn = patch.AddComponent<Button>();
    int clicks = 0;
    horn.OnClicked.Add([&] { ++clicks; });

    // The patch spans 400 to 600 across and 450 to 550 upwards, so 590, 540 is just inside its
    // corner and 610 is beside it.
    Tap({590, 540});
    EXPECT_EQ(clicks, 1);
    Tap({610, 540});
    EXPECT_EQ(clicks, 1) << "beside it";

    Touch(0, TouchPhase::Began, {500, 500});
    EXPECT_TRUE(horn.IsPressed());
    EXPECT_EQ(patch.GetComponent<Graphic>()->GetTint(), horn.pressedColor);
    // 60 pixels of sliding don't spoil the click, as nothing here listens to drags.
    Touch(0, TouchPhase::Moved, {560, 500});
    Touch(0, TouchPhase::Ended, {560, 500});
    EXPECT_EQ(clicks, 2) << "a thumb that slides about on it still clicks";
    Touch(0, TouchPhase::Began, {500, 500});
    // No move comes before this: the place where the finger is lifted decides.
    Touch(0, TouchPhase::Ended, {900, 500});
    EXPECT_EQ(clicks, 2) << "lifted elsewhere";

    horn.SetInteractable(false);
    Tap({500, 500});
    // A button that is switched off refuses clicks from code as well.
    horn.Click();
    EXPECT_EQ(clicks, 2);
}

TEST_F(Screen, ASecondTapIsNotForWhatTheFirstHasBroughtThere) {
    std::string clicks;
    const auto add = [&](const char* name, float x) -> Button& {
        Button& button = AddPatch(*canvas, name, {x, 500}, {200, 100}).AddComponent<Button>();
        // The name is captured by value, as the handler outlives this call; the string of clicks
        // is shared by reference.
        button.OnClicked.Add([&clicks, name] { clicks += name; });
        return button;
    };
    Button& claim = add("C", 500);
    // In the very place of the first button, and hidden until that one is clicked.
    Button& go = add("G", 500);
    add("N", 705);
    go.GetObject().SetActive(false);
    claim.OnClicked.Add([&] {
        claim.GetObject().SetActive(false);
        go.GetObject().SetActive(true);
    });
    Tap({590, 500});
    // Lands on the button that has only just appeared there, so it must be swallowed.
    Tap({590, 500});
    EXPECT_EQ(clicks, "C");
    // After half a second the new button takes taps like any other.
    World::StepFor(0.5);
    Tap({590, 500});
    // Only 20 pixels from the last tap and right after it, but this button spans 605 to 805 and
    // was there before, so it counts at once.
    Tap({610, 500}); // beside it, where it was all the time
    EXPECT_EQ(clicks, "CGN");
}

TEST_F(Screen, CanvasThatEndsThisFrameTakesNoPointers) {
    AddPatch(*canvas, "Horn", {500, 500}, {200, 100});
    // Without a hit beforehand, the empty result below would prove nothing.
    ASSERT_FALSE(EventSystem::RaycastAll({500, 500}).empty());
    // The canvas goes at the end of the frame, and no step comes in between, so the raycast itself
    // has to pass over it.
    canvas->GetComponent<Canvas>()->Destroy();
    EXPECT_TRUE(EventSystem::RaycastAll({500, 500}).empty());
}

TEST_F(Screen, GroupsDecideOverPointersIndependently) {
    SceneObject& screen = canvas->AddChild("Screen");
    screen.AddComponent<RectTransform>().Stretch();
    CanvasGroup& outer = screen.AddComponent<CanvasGroup>();
    SceneObject& patch = AddPatch(screen, "Play", {500, 500}, {200, 100});
    CanvasGroup& inner = patch.AddComponent<CanvasGroup>();
    int clicks = 0;
    patch.AddComponent<Button>().OnClicked.Add([&] { ++clicks; });

    struct Case {
        const char* what;
        CanvasGroup& group;
        // A pointer to the member lets one loop switch either flag on either group.
        bool CanvasGroup::* flag;
        // What isn't interactable still catches the pointer without a click; what doesn't block
        // lets it through altogether.
        bool isOver;
    };

    outer.alpha = 0.0f;
    Tap({500, 500});
    EXPECT_EQ(clicks, 1) << "invisible things take taps";
    for (const Case& c : {Case{"outer interactable", outer, &CanvasGroup::interactable, true},
                          Case{"inner interactable", inner, &CanvasGroup::interactable, true},
                          Case{"outer blocks", outer, &CanvasGroup::blocksPointers, false},
                          Case{"inner blocks", inner, &CanvasGroup::blocksPointers, false}}) {
        c.group.*c.flag = false;
        Tap({500, 500});
        EXPECT_EQ(clicks, 1) << c.what;
        EXPECT_EQ(EventSystem::IsOverInterface({500, 500}), c.isOver) << c.what;
        // Set back, so that the next case is refused by its own flag alone.
        c.group.*c.flag = true;
    }
    outer.interactable = false;
    // The button takes on its disabled colour in the course of a frame, not at the moment the
    // group changes.
    World::Step();
    EXPECT_EQ(patch.GetComponent<Graphic>()->GetTint(), patch.GetComponent<Button>()->disabledColor);
    outer.Show(false);
    // The inner group no longer asks the hidden outer one: it takes the tap, and its alpha stays 1
    // instead of being multiplied by that of the parent.
    inner.ignoresParentGroups = true;
    Tap({500, 500});
    EXPECT_EQ(clicks, 2);
    EXPECT_EQ(GroupState::At(patch).alpha, 1.0f);
}

TEST_F(Screen, TheTopmostObjectGetsThePointer) {
    SceneObject& low = AddPatch(*canvas, "Low", {500, 500}, {200, 200});
    SceneObject& high = AddPatch(*canvas, "High", {500, 500}, {100, 100});
    SceneObject& overlay = SceneObject::Create("Overlay");
    Canvas& top = overlay.AddComponent<Canvas>();
    top.order = 100;
    SceneObject& popUp = AddPatch(overlay, "PopUp", {500, 500}, {50, 50});
    popUp.SetLayer(5);
    const auto getNames = [](Vector2 pixel) {
        std::string names;
        for (const PointerHit& hit : EventSystem::RaycastAll(pixel)) {
            // The layer is written after the name, to show that the hit carries that of the
            // object: 5 for the pop-up.
            names += hit.object->GetName() + std::to_string(hit.layer) + " ";
        }
        return names;
    };

    EXPECT_EQ(getNames({500, 500}), "PopUp5 High0 Low0 ");
    // Below the first canvas now. The order of canvases comes before the order of objects within
    // them.
    top.order = -1;
    EXPECT_EQ(getNames({500, 500}), "High0 Low0 PopUp5 ");
    top.takesPointers = false;
    // Later siblings lie on top, so the two change places.
    low.SetAsLastSibling();
    EXPECT_EQ(getNames({500, 500}), "Low0 High0 ");
    low.GetComponent<Graphic>()->takesPointers = false;
    // No step follows: a doomed object must drop out of the hits at once.
    high.Destroy();
    EXPECT_EQ(getNames({500, 500}), "");
}

TEST_F(Screen, MasksHideFromPointersToo) {
    SceneObject& hole = canvas->AddChild("Hole");
    hole.AddComponent<RectTransform>().Place({0, 0}, {100, 100}, {100, 100});
    Mask& mask = hole.AddComponent<Mask>();
    // Takes 10 off the left, so the opening runs from 110 to 200 across. 105 falls into the
    // padding and 250 lies beyond the edge, though the patch reaches under both.
    mask.padding = {10, 0, 0, 0};
    AddPatch(hole, "Patch", {150, 150}, {300, 300});
    EXPECT_TRUE(EventSystem::IsOverInterface({150, 150}));
    EXPECT_FALSE(EventSystem::IsOverInterface({105, 150}));
    EXPECT_FALSE(EventSystem::IsOverInterface({250, 150}));
    // Turns opening and surroundings round, for pointers as well as for painting.
    mask.isInverted = true;
    EXPECT_FALSE(EventSystem::IsOverInterface({150, 150}));
    EXPECT_TRUE(EventSystem::IsOverInterface({250, 150}));
}

TEST_F(Screen, CanvasesInTheWorldAreTappedThroughTheirCamera) {
    SceneObject& eye = SceneObject::Create("Map Camera");
    Camera& camera = eye.AddComponent<Camera>();
    // From 10 m up, half the view of 90 degrees covers 10 m in 540 pixels, which is 54 pixels a
    // metre. The card at 5 m therefore shows 270 pixels from the middle.
    camera.fieldOfView = 90.0f;
    eye.SetPosition({0, 10, 0});
    eye.SetEulerAngles({90, 0, 0}); // looks down, with +z at the top of the screen
    SceneObject& map = SceneObject::Create("Map");
    map.AddComponent<WorldCanvas>().camera = &camera;
    map.SetEulerAngles({90, 0, 0});
    map.SetLocalScale({0.01f, 0.01f, 0.01f}); // 100 units a metre
    SceneObject& card = map.AddChild("Card");
    card.AddComponent<RectTransform>().Place({0.5f, 0.5f}, {500, 0}, {200, 100});
    card.AddComponent<Graphic>();
    int clicks = 0;
    card.AddComponent<Button>().OnClicked.Add([&] { ++clicks; });

    const Vector3 pixel = camera.WorldToScreen({5, 0, 0});
    EXPECT_NEAR(pixel.x, 960 + 270, 0.5f);
    Tap({pixel.x, pixel.y});
    EXPECT_EQ(clicks, 1);
    // The card ends at 6 m; 60 pixels further on is 6.1 m.
    Tap({pixel.x + 60, pixel.y}); // 1.1 m further on
    EXPECT_EQ(clicks, 1);
    // The camera now stands over the card, so the middle of the screen hits it.
    eye.SetPosition({5, 10, 0}); // the map scrolls
    Tap({960, 540});
    EXPECT_EQ(clicks, 2);
    // The card still lies on the line of sight, but behind the camera, where it must not be hit.
    eye.SetEulerAngles({-90, 0, 0}); // looks away
    Tap({960, 540});
    EXPECT_EQ(clicks, 2);
    eye.SetEulerAngles({90, 0, 0});
    AddPatch(*canvas, "Panel", {960, 540}, {100, 100}); // on the screen, and so before it
    Tap({960, 540});
    EXPECT_EQ(clicks, 2);
}

TEST_F(Screen, EveryFingerHasItsOwnPress) {
    Recorder& pedal = AddPatch(*canvas, "Pedal", {1700, 200}, {200, 200}).AddComponent<Recorder>();
    SceneObject& wheelPatch = AddPatch(*canvas, "Wheel", {300, 300}, {400, 400});
    Recorder& wheel = wheelPatch.AddComponent<Recorder>();
    DragRecorder& turning = wheelPatch.AddComponent<DragRecorder>();

    Touch(0, TouchPhase::Began, {1700, 200});
    Touch(1, TouchPhase::Began, {300, 450});
    // A move of 2 pixels starts the drag and also counts as its first movement, hence "sm".
    Touch(1, TouchPhase::Moved, {302, 450}); // no threshold: nothing else wants this press
    // Off the wheel: it is told that the finger left, but the drag goes on.
    Touch(1, TouchPhase::Moved, {900, 900});
    EXPECT_EQ(pedal.events, "ed");
    EXPECT_EQ(wheel.events, "edl");
    EXPECT_EQ(turning.events, "smm");
    // Ends the press of this finger only; the drag of the other one gets nothing.
    Touch(0, TouchPhase::Ended, {1700, 200});
    EXPECT_EQ(pedal.events, "educl");
    EXPECT_EQ(turning.events, "smm");
    // Lifted outside, so there is an "u" without a "c", and no second "l".
    Touch(1, TouchPhase::Ended, {900, 900});
    EXPECT_EQ(wheel.events, "edlu");
    EXPECT_EQ(turning.events, "smme");
}

TEST_F(Screen, ADragAroundAButtonTakesItsPress) {
    SceneObject& list = AddPatch(*canvas, "List", {500, 500}, {400, 800});
    DragRecorder& scrolling = list.AddComponent<DragRecorder>();
    Recorder& card = AddPatch(list, "Card", {500, 500}, {300, 100}).AddComponent<Recorder>();

    Touch(0, TouchPhase::Began, {500, 500});
    // 10 pixels are too few for the list to take the press, so the card is clicked.
    Touch(0, TouchPhase::Moved, {500, 510});
    Touch(0, TouchPhase::Ended, {500, 510});
    EXPECT_EQ(card.events, "educl");
    EXPECT_EQ(scrolling.events, "");
    card.events.clear();

    Touch(0, TouchPhase::Began, {500, 500});
    // With 30 pixels the list takes over: the card gets its "u" early and no click, and only the
    // list sees the drag.
    Touch(0, TouchPhase::Moved, {500, 530});
    Touch(0, TouchPhase::Ended, {500, 530});
    EXPECT_EQ(card.events, "edul");
    EXPECT_EQ(scrolling.events, "sme");
}

TEST_F(Screen, AUsedEventIsLeftAlone) {
    SceneObject& patch = AddPatch(*canvas, "State", {500, 500}, {200, 100});
    // Added before the button, so it sees the click first and can use it up.
    Recorder& blocker = patch.AddComponent<Recorder>();
    int clicks = 0;
    patch.AddComponent<Button>().OnClicked.Add([&] { ++clicks; });
    blocker.usesClicks = true;
    Tap({500, 500});
    blocker.usesClicks = false;
    EXPECT_EQ(clicks, 0);
    Tap({500, 500});
    EXPECT_EQ(clicks, 1);
}

TEST_F(Screen, SwitchingPointersOffEndsPresses) {
    Recorder& pedal = AddPatch(*canvas, "Pedal", {500, 500}, {200, 200}).AddComponent<Recorder>();
    Touch(0, TouchPhase::Began, {500, 500});
    EventSystem::isEnabled = false;
    // The press ends here, while the finger is still down: up and left, but no click.
    World::Step();
    EXPECT_EQ(pedal.events, "edul");
    // Shared by all tests, so it has to be switched on again.
    EventSystem::isEnabled = true;
    // Its press is already over, so lifting the finger adds nothing.
    Touch(0, TouchPhase::Ended, {500, 500});
    EXPECT_EQ(pedal.events, "edul");
}

} // namespace engine
