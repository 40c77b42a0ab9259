/*
 * Builds a full-screen picture slide show with a hint under each picture and plays it while the
 * screen is open. Build lays out a backdrop, one canvas group that holds both picture and hint,
 * and a bar, and it stores the pieces in the screen's fields. Opening the screen starts LoopBG as
 * a routine, which swaps the contents while the group is invisible and fades the group in and out.
 * Closing the screen stops that routine through the handle kept in _show.
 */
#include "game/older/screens/career/NewLoadingScreen.h"

#include "engine/assets/Resources.h"
#include "engine/core/Random.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UiTweens.h"
#include "game/gameflow/loading/LoadingScreen.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/ScreenFrame.h"
#include "game/ui/widgets/WidgetLooks.h"

using namespace engine;
using namespace ui;

namespace older {

COMPONENT_CODE(NewLoadingScreen)

void NewLoadingScreen::Build(SceneObject& root) {
    NewLoadingScreen& screen = root.AddComponent<NewLoadingScreen>();
    AddBackdrop(root);
    SceneObject& slide = root.AddChild("Slide");
    slide.AddComponent<RectTransform>().Stretch();
    screen._BGCanvas = &slide.AddComponent<CanvasGroup>();
    screen._BGImage = &slide.AddChild("Picture").AddComponent<Image>();
    screen._BGImage->GetComponent<RectTransform>()->Stretch();
    screen._tipText = &AddLine(slide, " ", 42.0f, colors::snow);
    screen._tipText->GetComponent<RectTransform>()->SetAnchors({0, 0}, {1, 0}).SetOffsets({60, 60}, {-60, 130});
    CenterText(*screen._tipText);
    AddBar(screen);
}

void NewLoadingScreen::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    _show = StartRoutine(LoopBG());
}

void NewLoadingScreen::OnCloseStart() {
    CanvasScreen::OnCloseStart();
    // With slides to show, LoopBG has no end of its own, so it runs until it is stopped here.
    StopRoutine(_show);
}

// Never the same picture twice in a row.
Routine NewLoadingScreen::LoopBG() {
    constexpr float fade = 3.0f; // seconds, each way
    std::vector<gameflow::LoadingScreenImage> slides;
    for (const auto& set : Resources::Load<gameflow::LoadingScreenSets>("UI/Loading")->loadingscreens) {
        std::ranges::copy(set._slide, std::back_inserter(slides));
    }
    std::string shown;
    // With no slides the routine ends at once; otherwise the loop would spin without ever reaching
    // a wait.
    while (!slides.empty()) {
        Random::Shared().Shuffle(slides);
        // Takes the first shuffled slide whose path differs from the last one shown: after B, the
        // order B, C, A gives C. If no path differs, as with a single slide, the front one is used
        // again.
        const auto next = std::ranges::find_if(slides, [&](const auto& slide) { return slide._Imagepath != shown; });
        const gameflow::LoadingScreenImage& slide = next != slides.end() ? *next : slides.front();
        shown = slide._Imagepath;
        _BGImage->SetSprite(Resources::Load<Sprite>(shown));
        _tipText->SetText(slide._Tip);
        // Picture and hint have just changed, so the group starts from invisible and the fade in
        // covers the swap.
        _BGCanvas->alpha = 0.0f;
        for (const float goal : {1.0f, 0.0f}) {
            FadeTo(*_BGCanvas, goal, fade);
            // The wait is as long as the fade, so fading out begins only after fading in: 3
            // seconds each way, 6 for a slide.
            co_await RealSeconds(fade);
        }
    }
}

} // namespace older
