#pragma once
// MapViewGuideController: Asha leads through the menu, step by step: she says something, a hand points at what she
// speaks of, or at a real button, which then does what it does. Bars close in from above and below while she only
// talks.
//
//   co_await guide.PlayTutorialStep({.lines = {"Here is all the work there is."}, .button = jobs, .edge = Edge::Top});

#include "engine/ui/Controls.h"
#include "game/ui/screens/CanvasScreen.h"

#include <string>
#include <vector>

namespace engine {
class CanvasGroup;
}

namespace older {

// OnlyDialogue: captions without her, which go by themselves.
GAME_ENUM(StepType, int, ClickAndContinue, OnlyDialogue, UIIntraction, Highlight)
GAME_ENUM(Edge, int, Top, Bottom, Left, Right)

struct Step {
    StepType stepType = StepType::ClickAndContinue;
    std::vector<std::string> lines;
    engine::Ref<engine::Button> button = {}; // that the player is to press, or that she tells of
    Edge edge = Edge::Top;                   // of it, where the hand is
};

class MapViewGuideController : public ui::CanvasScreen {
    COMPONENT(MapViewGuideController, CanvasScreen)

public:
    static void Build(engine::SceneObject& root);

    engine::Routine PlayTutorialStep(Step step);

    engine::Ref<engine::Button> continueBtton; // all of the screen
    engine::Ref<engine::RectTransform> guideRect;
    engine::Ref<engine::Label> guideInstruction;
    engine::Ref<engine::Label> tapToContinue;
    engine::Ref<engine::RectTransform> cutsceneTopBar;
    engine::Ref<engine::RectTransform> cutscenBottomBar;
    engine::Ref<engine::Label> caption; // in the lower bar
    engine::Ref<engine::Button> mapBtn; // lies over the real button
    engine::Ref<engine::RectTransform> pointerRect;
    engine::Ref<engine::RectTransform> hintRect;
    engine::Ref<engine::Label> mapBtnHint;
    FIELDS(continueBtton, guideRect, guideInstruction, tapToContinue, cutsceneTopBar, cutscenBottomBar, caption, mapBtn,
           pointerRect, hintRect, mapBtnHint)

protected:
    void OnInit() override;
    void OnOpenStart() override;
    void OnCloseStart() override;

private:
    void HideAll();
    void SetCutsceneBars(bool isShown);
    engine::Routine PlayTour();
    engine::Routine ShowCaptions(std::vector<std::string> lines);
    engine::Routine Talk(std::vector<std::string> lines);
    engine::Routine WriteLine(std::string line);
    void PointAt(const engine::RectTransform& target, Edge edge);
    engine::Routine WaitForPress(Step step);

    engine::RoutineRef _tour;
    bool clickAndContinue = false;
    bool waitUntilClick = false;
    bool _isWritten = false; // the line
};

} // namespace older
