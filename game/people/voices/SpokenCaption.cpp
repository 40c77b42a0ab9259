/*
 * Shows one line of speech on the HUD, shared by passengers and people in the street. Both kinds
 * arrive as static events, heard only while the component is enabled. A passenger's line carries
 * its duration and is counted down here; a street line stays until its feed clears it or a
 * passenger speaks. While the countdown runs, street events change nothing.
 */
#include "game/people/voices/SpokenCaption.h"

#include "engine/core/Time.h"
#include "game/people/voices/PassengerVoiceSystem.h"
#include "game/ui/guards/SafeAreaMechanism.h"
#include "game/ui/ride/RideParts.h"

namespace people {

using namespace engine;

COMPONENT_CODE(SpokenCaption)

SpokenCaption& SpokenCaption::Add(Scene& scene) {
    constexpr float margin = 40.0f, aboveWheel = 396.0f;
    constexpr float width = 500.0f; // two lines at most, below what the driver is told to do
    SceneObject& canvas = scene.AddObject("Spoken Caption");
    canvas.AddComponent<Canvas>().order = -1; // what the driver opens lies over it
    // This group hides the whole canvas for SetHidden, while the panel below has its own for the
    // current line. Kept apart, a line can come and go while the caption is hidden, and the right
    // state shows afterwards.
    canvas.AddComponent<CanvasGroup>();
    auto& caption = canvas.AddComponent<SpokenCaption>();

    // The middle belongs to the road, and the drawer with the switches opens beside it.
    LinearLayout& sign = ui::AddGlass(ui::AddSafeArea(canvas), "Line", false, 0.0f, {26, 12, 26, 14});
    sign.expandsWidth = true;
    sign.GetObject().AddComponent<SizeFitter>();
    sign.GetComponent<RectTransform>()->Place({0, 0}, {margin, aboveWheel}, {width, 60});
    // Touches go through the sign to whatever lies beneath it.
    sign.GetComponent<Image>()->takesPointers = false;
    caption._panel = &sign.GetObject().AddComponent<CanvasGroup>();
    caption._panel->Show(false);
    caption._line = &ui::AddText(sign.GetObject(), "", ui::TextKind::Body, ui::colors::snow);
    return caption;
}

void SpokenCaption::WhenEnabled() {
    PassengerVoiceSystem::OnDialogueTriggered.Add(this, &SpokenCaption::ShowPassenger);
    PassengerVoiceSystem::OnDialogueCleared.Add(this, &SpokenCaption::HidePassenger);
    PedDialogueFeed::OnDisplayLine.Add(this, &SpokenCaption::ShowStreet);
    PedDialogueFeed::OnClearLine.Add(this, &SpokenCaption::HideStreet);
}

void SpokenCaption::WhenDisabled() {
    // Must mirror WhenEnabled entry for entry: the events are static and outlive this component.
    PassengerVoiceSystem::OnDialogueTriggered.Remove(this, &SpokenCaption::ShowPassenger);
    PassengerVoiceSystem::OnDialogueCleared.Remove(this, &SpokenCaption::HidePassenger);
    PedDialogueFeed::OnDisplayLine.Remove(this, &SpokenCaption::ShowStreet);
    PedDialogueFeed::OnClearLine.Remove(this, &SpokenCaption::HideStreet);
}

void SpokenCaption::EachFrame() {
    // The time is reduced within the test, so hiding happens once, in the frame that uses up the
    // rest. A line of 1.5 seconds at 0.5 a frame goes in the third.
    if (_passengerLeft > 0.0f && (_passengerLeft -= engine::Time::GetDelta()) <= 0.0f) {
        HidePassenger();
    }
}

void SpokenCaption::ShowPassenger(const std::string& text, float seconds) {
    _passengerLeft = seconds;
    Show(text);
}

void SpokenCaption::HidePassenger() {
    _passengerLeft = 0.0f;
    _panel->Show(false);
}

void SpokenCaption::ShowStreet(const PedSpokenLine& line) {
    // A street line that comes while a passenger speaks is dropped, not kept for later.
    if (_passengerLeft <= 0.0f) {
        Show("Passer-by: " + line.Line.text); // the driver may have nobody on board
    }
}

void SpokenCaption::HideStreet() {
    // The end of a street line must not close the panel under a passenger who has taken it over.
    if (_passengerLeft <= 0.0f) {
        _panel->Show(false);
    }
}

void SpokenCaption::Show(const std::string& text) {
    _line->SetText(text);
    _panel->Show(true);
}

} // namespace people
