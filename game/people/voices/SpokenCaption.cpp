#include "game/people/voices/SpokenCaption.h"

#include "engine/core/Time.h"
#include "game/people/voices/PassengerVoiceSystem.h"
#include "game/ui/ride/RideParts.h"

namespace people {

using namespace engine;

COMPONENT_CODE(SpokenCaption)

SpokenCaption& SpokenCaption::Add(Scene& scene) {
    constexpr float aboveDial = 320.0f;
    SceneObject& canvas = scene.AddObject("Spoken Caption");
    canvas.AddComponent<Canvas>();
    SceneObject& place = canvas.AddChild("Place");
    place.AddComponent<RectTransform>().Place({0.5f, 0}, {0, aboveDial}, {1200, 64});
    auto& caption = canvas.AddComponent<SpokenCaption>();
    caption._panel = &place.AddComponent<CanvasGroup>();
    caption._panel->Show(false);

    LinearLayout& sign = ui::AddGlass(place, "Line", false, 0.0f, {28, 10, 28, 10});
    sign.GetObject().AddComponent<SizeFitter>().fitsWidth = true;
    sign.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {}, {1200, 60});
    sign.GetComponent<Image>()->takesPointers = false;
    caption._line = &ui::AddLine(sign.GetObject(), "", 32.0f, ui::colors::snow);
    return caption;
}

void SpokenCaption::WhenEnabled() {
    PassengerVoiceSystem::OnDialogueTriggered.Add(this, &SpokenCaption::ShowPassenger);
    PassengerVoiceSystem::OnDialogueCleared.Add(this, &SpokenCaption::HidePassenger);
    PedDialogueFeed::OnDisplayLine.Add(this, &SpokenCaption::ShowStreet);
    PedDialogueFeed::OnClearLine.Add(this, &SpokenCaption::HideStreet);
}

void SpokenCaption::WhenDisabled() {
    PassengerVoiceSystem::OnDialogueTriggered.Remove(this, &SpokenCaption::ShowPassenger);
    PassengerVoiceSystem::OnDialogueCleared.Remove(this, &SpokenCaption::HidePassenger);
    PedDialogueFeed::OnDisplayLine.Remove(this, &SpokenCaption::ShowStreet);
    PedDialogueFeed::OnClearLine.Remove(this, &SpokenCaption::HideStreet);
}

void SpokenCaption::EachFrame() {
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
    if (_passengerLeft <= 0.0f) {
        Show(line.Line.text);
    }
}

void SpokenCaption::HideStreet() {
    if (_passengerLeft <= 0.0f) {
        _panel->Show(false);
    }
}

void SpokenCaption::Show(const std::string& text) {
    _line->SetText(text);
    _panel->Show(true);
}

} // namespace people
