#include "game/older/screens/radio/RadioPlayerUI.h"

#include "engine/core/Text.h"
#include "engine/ui/InputField.h"
#include "game/radio/RadioController.h"
#include "game/radio/RadioStationService.h"
#include "game/ui/ride/RideParts.h"

using namespace engine;
using radio::PlaybackState;
using radio::RadioController;
using radio::RadioStationService;
using radio::Station;

namespace older {

COMPONENT_CODE(RadioPlayerUI)

void RadioPlayerUI::AddControls(SceneObject& column) {
    SceneObject& steps = ui::AddRow(column, 12.0f).GetObject();
    previous = &ui::AddButton(steps, "Previous", ui::ButtonKind::Quiet);
    next = &ui::AddButton(steps, "Next", ui::ButtonKind::Quiet);
    nameInput = &ui::AddInputField(column, "Name");
    urlInput = &ui::AddInputField(column, "https://...");
    add = &ui::AddButton(column, "Add station", ui::ButtonKind::Good, ui::Icon::Plus);
}

void RadioPlayerUI::OnInit() {
    OlderPage::OnInit();
    const Ref<RadioController> radio = RadioController::Get();
    previous->OnClicked.Add(this, [radio] { radio->PreviousStation(); });
    next->OnClicked.Add(this, [radio] { radio->NextStation(); });
    add->OnClicked.Add(this, &RadioPlayerUI::AddStationFromLink);
    const auto show = [this] {
        if (IsOpen()) {
            Refresh();
        }
    };
    radio->StateChanged.Add(this, [this, show](PlaybackState state) {
        _problem = state == PlaybackState::Error ? _problem : "";
        show();
    });
    radio->NowPlayingChanged.Add(this, [show](const std::string&) { show(); });
    radio->Error.Add(this, [this, show](const std::string& problem) {
        _problem = problem;
        show();
    });
}

void RadioPlayerUI::Begin() { _problem.clear(); }

OlderView RadioPlayerUI::Describe() const {
    const RadioController& radio = *RadioController::Get();
    const Station* current = radio.GetCurrentStation();
    const PlaybackState state = radio.GetState();
    OlderView view{.heading = "Radio",
                   .text = _problem.empty() ? radio.GetNowPlaying() : _problem,
                   .action = radio.IsBusy() ? "Pause" : "Play"};
    for (const Station& station : radio.GetStations()) {
        const bool isPlaying = radio.IsBusy() && &station == current;
        view.cards.push_back(
            {.picture = ui::Icon::Radio, .title = station.Name, .note = isPlaying ? "Playing" : "Tap to play"});
    }
    const std::string name = state == PlaybackState::Buffering ? "Loading"
                             : state == PlaybackState::Error   ? "Error"
                             : current                         ? current->Name
                                                               : "";
    if (!name.empty()) {
        view.facts.push_back({"Station", name});
    }
    return view;
}

// A second tap pauses it.
void RadioPlayerUI::OnCard() {
    const Ref<RadioController> radio = RadioController::Get();
    const Station& chosen = radio->GetStations().at(static_cast<std::size_t>(GetCard()));
    if (radio->IsBusy() && radio->GetCurrentStation() == &chosen) {
        radio->PauseStation();
    } else {
        radio->PlayStationAt(GetCard());
    }
    ChooseCard(-1); // so that it can be tapped again
}

void RadioPlayerUI::Act() {
    const Ref<RadioController> radio = RadioController::Get();
    radio->IsBusy() ? radio->PauseStation() : radio->PlayCurrentOrFirst();
}

void RadioPlayerUI::AddStationFromLink() {
    if (IsBlank(urlInput->GetText())) {
        _problem = "It needs the address of a station.";
        return Refresh();
    }
    _problem = "Trying it out...";
    Refresh();
    RadioController::Get()->AddStation(
        RadioStationService::CleanName(nameInput->GetText()), urlInput->GetText(),
        [page = Ref<RadioPlayerUI>(this)](const Station& station) {
            if (page) {
                page->nameInput->SetText("");
                page->urlInput->SetText("");
                RadioController::Get()->PlayStation(station);
            }
        },
        [page = Ref<RadioPlayerUI>(this)](const std::string& problem) {
            if (page) {
                page->_problem = problem;
                page->Refresh();
            }
        });
}

} // namespace older
