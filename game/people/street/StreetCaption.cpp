/*
 * Shows what pedestrians say as one line on a canvas of its own. Add builds the canvas with a
 * hidden panel and hands its label to the component. While that is enabled, PedDialogueFeed brings
 * each spoken line to Show and calls Hide when the line is over.
 */
#include "game/people/street/StreetCaption.h"

#include "game/ui/ride/RideParts.h"

namespace people {

using namespace engine;

COMPONENT_CODE(StreetCaption)

StreetCaption& StreetCaption::Add(Scene& scene) {
    constexpr float aboveDial = 320.0f;
    SceneObject& canvas = scene.AddObject("Street Caption");
    canvas.AddComponent<Canvas>();
    SceneObject& place = canvas.AddChild("Place");
    place.AddComponent<RectTransform>().Place({0.5f, 0}, {0, aboveDial}, {1200, 64});
    // Sits on the canvas, not on the panel that it hides. Show and Hide use _panel and _line
    // without a check, so Add sets both.
    auto& caption = canvas.AddComponent<StreetCaption>();
    caption._panel = &place.AddComponent<CanvasGroup>();
    caption._panel->Show(false);

    LinearLayout& sign = ui::AddGlass(place, "Line", false, 0.0f, {28, 10, 28, 10});
    sign.GetObject().AddComponent<SizeFitter>().fitsWidth = true;
    sign.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {}, {1200, 60});
    sign.GetComponent<Image>()->takesPointers = false;
    caption._line = &ui::AddLine(sign.GetObject(), "", 32.0f, ui::colors::snow);
    return caption;
}

void StreetCaption::WhenEnabled() {
    PedDialogueFeed::OnDisplayLine.Add(this, &StreetCaption::Show);
    PedDialogueFeed::OnClearLine.Add(this, &StreetCaption::Hide);
}

void StreetCaption::WhenDisabled() {
    PedDialogueFeed::OnDisplayLine.Remove(this, &StreetCaption::Show);
    PedDialogueFeed::OnClearLine.Remove(this, &StreetCaption::Hide);
}

void StreetCaption::Show(const PedSpokenLine& line) {
    // Text first, so that the panel never appears with the line before.
    _line->SetText(line.Line.text);
    _panel->Show(true);
}

} // namespace people
