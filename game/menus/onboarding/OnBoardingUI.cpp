/*
 * Shows a dialogue of the onboarding: Asha rises from below, a bubble opens beside her, and her
 * lines are typed one after another at the player's pace. Build makes the parts, OnInit notes
 * where she stands, and OnOpenStart hides everything again and starts the routines Speak and
 * Blink. Taps and routines meet in clickAndContinue: a tap sets it, and Speak waits for it. At the
 * end OnDialogueComplete carries the dialogue's id to NewOnBoardingController, which decides what
 * follows.
 */
#include "game/menus/onboarding/OnBoardingUI.h"

#include "engine/core/Random.h"
#include "engine/ui/UiTweens.h"
#include "game/menus/yard/YardCamera.h"
#include "game/menus/yard/YardFrame.h"
#include "game/ui/guide/Typewriter.h"
#include "game/ui/painting/Asha.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"

using namespace engine;
using namespace ui;

namespace menus {

COMPONENT_CODE(OnBoardingUI)

static constexpr Vector2 figure = ashaSize * 1.16f;
static constexpr float bubbleHeight = 262.0f;
static constexpr float bubbleLeft = 720.0f;

// --- How it looks ---

static SceneObject& AddAshaPart(SceneObject& guide, const char* name, AshaPart part) {
    // The place is turned into shares of the whole picture and used as anchors: a point at half of
    // ashaSize.x becomes 0.5. So eyelids and mouth stay on the face whatever size the figure has.
    const Rect place = part == AshaPart::All ? Rect{{0, 0}, ashaSize} : ashaFace;
    const auto share = [](Vector2 p) { return Vector2{p.x / ashaSize.x, p.y / ashaSize.y}; };
    Image& image = AddPainted(guide, name, [part] { return PaintAsha(part); }, figure);
    image.GetComponent<RectTransform>()->SetAnchors(share(place.min), share(place.max)).SetOffsets({0, 0}, {0, 0});
    return image.GetObject();
}

static void AddAsha(SceneObject& root, OnBoardingUI& screen) {
    SceneObject& guide = root.AddChild("Asha");
    guide.AddComponent<RectTransform>().Place({0, 0}, {0, 0}, figure).SetPivot({0.5f, 0});
    // 720 / 2 - 10 = 350: about the middle of the room that the bubble leaves on the left.
    guide.GetComponent<RectTransform>()->SetAnchoredPosition({bubbleLeft / 2 - 10, -10});
    Sway& sway = guide.AddComponent<Sway>();
    sway.degrees = 0.5f;
    sway.seconds = 5.0f;
    screen.guideRect = guide.GetComponent<RectTransform>();
    AddAshaPart(guide, "Asha", AshaPart::All);
    screen.closedEyes = &AddAshaPart(guide, "Asha's Eyelids", AshaPart::ClosedEyes);
    screen.openMouth = &AddAshaPart(guide, "Asha's Mouth", AshaPart::OpenMouth);
    screen.closedEyes->SetActive(false);
    screen.openMouth->SetActive(false);
}

// What she says, on paper with a corner towards her.
static SceneObject& AddTalk(SceneObject& root, OnBoardingUI& screen) {
    SceneObject& talk = root.AddChild("Talk");
    talk.AddComponent<RectTransform>()
        .SetAnchors({0, 0}, {1, 0})
        .SetOffsets({bubbleLeft, 92}, {-72, 92 + bubbleHeight});
    screen.convoRect = talk.GetComponent<RectTransform>();
    Image& corner = AddPanel(talk, "Corner", PanelKind::Card);
    corner.takesPointers = false;
    corner.box.radius = 10.0f;
    corner.box.top = corner.box.bottom = Lerp(colors::paper, colors::shadedPaper, 0.4f);
    corner.box.border = 0.0f;
    corner.GetComponent<RectTransform>()->Place({0, 0.5f}, {6, 24}, {70, 70}).SetPivot({0.5f, 0.5f});
    // Turned by 45 degrees, the square of 70 reaches about 49 from its middle. The middle lies 6
    // inside the bubble's left edge, so some 43 stick out towards her. The paper is added later
    // and covers the rest.
    corner.GetObject().SetLocalRotation(Quaternion::Euler(0, 0, 45));
    Image& paper = AddPanel(talk, "Paper", PanelKind::Window);
    paper.takesPointers = false;
    paper.GetComponent<RectTransform>()->Stretch();

    Label& text = ShowAsWritten(AddText(paper.GetObject(), {}, TextKind::Body, colors::ink)); // she says his name
    TextStyle style = text.GetStyle();
    style.size = 52.0f;
    style.vertical = VerticalAlignment::Top;
    style.lineSpacing = 1.08f;
    style.isAutoSized = true;
    style.largestSize = 52.0f;
    style.smallestSize = 30.0f;
    text.SetStyle(style);
    text.GetComponent<RectTransform>()->Stretch(64, 66, 56, 62);
    screen.guideInstruction = &text;

    Image& name = talk.AddChild("Name").AddComponent<Image>();
    name.takesPointers = false;
    name.box = {.top = Shade(colors::berry, 1.12f),
                .bottom = colors::berry,
                .radius = 34,
                .shadowSize = 12,
                .shadowOffset = {0, -5}};
    name.GetComponent<RectTransform>()->Place({0, 1}, {56, 34}, {174, 68});
    AddLine(name.GetObject(), "Asha", 38.0f, colors::snow, true, HorizontalAlignment::Center)
        .GetComponent<RectTransform>()
        ->Stretch();
    return talk;
}

void OnBoardingUI::Build(SceneObject& root) {
    OnBoardingUI& screen = root.AddComponent<OnBoardingUI>();
    SceneObject& dusk = root.AddChild("Dusk");
    dusk.AddComponent<RectTransform>().Stretch();
    AddNightfall(dusk, 620, 0.86f);
    screen._backroundImage = &dusk;
    AddAsha(root, screen);

    // The whole screen leads on; the yellow button shows it.
    Image& cover = root.AddChild("Cover").AddComponent<Image>();
    // Can't be seen, but still takes the taps. The talk is added after it, so that the button lies
    // above.
    cover.SetColor(Color::White().WithAlpha(0.0f));
    cover.GetComponent<RectTransform>()->Stretch();
    Button& tap = cover.GetObject().AddComponent<Button>();
    tap.pressedColor = Color::White();
    screen.continueBtton = &tap;

    SceneObject& talk = AddTalk(root, screen);
    Button& next = AddButton(talk, "Continue", ButtonKind::Primary);
    next.GetComponent<RectTransform>()->Place({1, 0}, {-40, -30}, {300, 96});
    AddMenuKey(next, MenuKey::Yes);
    screen.tabAndContinueCanvas = &next.GetObject().AddComponent<CanvasGroup>();
    // The button passes its click on to the cover, so a tap anywhere, the button and its key all
    // end in the one handler that OnInit adds.
    next.OnClicked.AddAuthored(&tap, &Button::Click);
}

// --- What she says ---

void OnBoardingUI::OnInit() {
    CanvasScreen::OnInit();
    // Has to be read before the first OnOpenStart, which moves her out of sight; later the hidden
    // place would be taken for her own.
    _guidePlace = guideRect->GetAnchoredPosition();
    continueBtton->OnClicked.Add(this, [this] { clickAndContinue = true; });
}

void OnBoardingUI::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    tabAndContinueCanvas->Show(false);
    guideInstruction->SetText({});
    // Her pivot is at her feet, so a whole figure's height below the edge hides her.
    guideRect->SetAnchoredPosition({_guidePlace.x, -figure.y});
    convoRect->GetObject().SetLocalScale({0, 0, 1});
    YardCamera::ShowBusInYard({{0.34f, 0.44f}, {0.95f, 0.90f}});
    // Without data nobody speaks, and the bubble stays at the size of nothing that it was given
    // above.
    if (const auto data = GetScreenController()->TryGetCustomScreenData<OnBoardingData>(screenId)) {
        _backroundImage->SetActive(!data->hideBackgroundImage);
        StartRoutine(Speak(*data));
        StartRoutine(Blink());
    }
}

void OnBoardingUI::OnCloseStart() {
    CanvasScreen::OnCloseStart();
    // A dialogue that is closed early must not go on and raise OnDialogueComplete.
    StopAllRoutines();
    YardCamera::ShowYard();
}

Routine OnBoardingUI::Speak(OnBoardingData data) {
    AnchoredMoveYTo(*guideRect, _guidePlace.y, 0.35f).SetEase(Ease::OutBack).SetUnscaled();
    co_await RealSeconds(0.3f);
    PopIn(convoRect->GetObject(), 0.0f, 0.35f);
    co_await RealSeconds(0.3f);
    for (const std::string& line : data._contents) {
        // Each line waits twice. The first wait ends with a tap or when Say has typed everything,
        // the second only with a new tap. So a tap during the typing shows the whole line and
        // doesn't skip it. The flag is cleared before both waits, or one tap would count for two.
        clickAndContinue = false;
        const RoutineRef talking = StartRoutine(Say(line));
        co_await Until([&] { return clickAndContinue; });
        StopRoutine(talking);
        EndLine();
        clickAndContinue = false;
        co_await Until([&] { return clickAndContinue; });
        tabAndContinueCanvas->Show(false);
    }
    ScaleTo(convoRect->GetObject(), {0, 0, 1}, 0.25f).SetEase(Ease::InBack).SetUnscaled();
    AnchoredMoveYTo(*guideRect, -figure.y, 0.35f).SetEase(Ease::InExpo).SetUnscaled();
    co_await RealSeconds(0.35f);
    const std::string id = data.id; // a listener may open the next dialogue, which ends this one
    OnDialogueComplete.Raise(id);
}

Routine OnBoardingUI::Say(std::string line) {
    const std::string_view vowels = "aeiouyAEIOUY";
    co_await Typewriter::Write(guideInstruction, std::move(line), _typingSpeed, [this, vowels](char letter) {
        // In "bus" the mouth is closed at b, open at u and closed again at s. Spaces and signs
        // close it too.
        openMouth->SetActive(vowels.find(letter) != std::string_view::npos);
    });
    // Sets the same flag as a tap, so Speak needn't know which of the two ended the typing.
    clickAndContinue = true;
}

// A tap can stop Say right after a vowel, with the mouth open and part of the line unseen, so both
// are settled here and not in Say.
void OnBoardingUI::EndLine() {
    openMouth->SetActive(false);
    guideInstruction->SetVisibleCharacters(-1);
    tabAndContinueCanvas->Show(true);
}

Routine OnBoardingUI::Blink() {
    // With a fixed seed she blinks in the same rhythm whenever the screen opens. The loop has no
    // end of its own: StopAllRoutines in OnCloseStart ends it.
    Random random(3);
    while (true) {
        co_await RealSeconds(random.Range(1.8f, 4.2f));
        closedEyes->SetActive(true);
        co_await RealSeconds(0.12f);
        closedEyes->SetActive(false);
    }
}

} // namespace menus
