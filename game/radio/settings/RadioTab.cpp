#include "game/radio/settings/RadioTab.h"

#include "engine/core/Text.h"
#include "engine/core/Time.h"
#include "engine/device/Device.h"
#include "engine/ui/InputField.h"
#include "game/foundation/helpers/SafeUrl.h"
#include "game/foundation/settings/SettingsSaveData.h"
#include "game/radio/RadioAnalytics.h"
#include "game/radio/RadioLinkNaming.h"
#include "game/radio/RadioStationService.h"
#include "game/radio/library/MediaLibrary.h"
#include "game/services/remote/ABTestingManager.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/settings/NewSettingsScreen.h"

#include <algorithm>
#include <stdexcept>

using namespace engine;

namespace radio {

namespace colors = ui::colors;

namespace {

// A page that lists stations, if one was set from afar.
std::string GetDirectory() {
    std::string page;
    services::ABTestingManager::Instance().TryGetValue("radio_station_directory", page, "");
    return foundation::SafeUrl::IsWellFormed(page) ? page : "";
}

class RadioTabNew : public Component {
    COMPONENT(RadioTabNew, Component)

public:
    static void Build(SceneObject& panel) {
        RadioTabNew& tab = panel.AddComponent<RadioTabNew>();
        tab.volume = &ui::AddSlider(ui::AddSetting(panel, ui::Icon::Sound, "Radio volume"), 0.0f, 1.0f, 1.0f);
        LinearLayout& list = ui::AddList(panel, "Stations", 4.0f);
        list.GetObject().GetParent()->GetOrAddComponent<LayoutElement>().preferredSize.y = 300.0f;
        tab.rows = &list.GetObject();

        SceneObject& form = ui::AddRow(panel).GetObject();
        tab.nameField = &ui::AddInputField(form, "Name");
        tab.nameField->characterLimit = static_cast<int>(RadioController::longestName);
        tab.nameField->GetObject().GetOrAddComponent<LayoutElement>().preferredSize.x = 280.0f;
        tab.urlField = &ui::AddInputField(form, "https://...");
        tab.urlField->GetObject().GetOrAddComponent<LayoutElement>().preferredSize.x = 640.0f;
        tab.message = &ui::AddText(panel, " ", ui::TextKind::Body, colors::softInk);

        SceneObject& buttons = ui::AddRow(panel).GetObject();
        tab.confirm = &ui::AddButton(buttons, "Add station", ui::ButtonKind::Good, ui::Icon::Plus);
        tab.paste = &ui::AddButton(buttons, "Paste", ui::ButtonKind::Info);
        tab.find = &ui::AddButton(buttons, "Find Stations", ui::ButtonKind::Quiet, ui::Icon::Search);
        tab.cancel = &ui::AddButton(buttons, "Cancel", ui::ButtonKind::Quiet);
    }

    Ref<Slider> volume;
    Ref<SceneObject> rows;
    Ref<InputField> nameField;
    Ref<InputField> urlField;
    Ref<Label> message;
    Ref<Button> confirm;
    Ref<Button> paste;
    Ref<Button> find;
    Ref<Button> cancel;
    FIELDS(volume, rows, nameField, urlField, message, confirm, paste, find, cancel)

private:
    void WhenCreated() {
        volume->OnChanged.Add(this, [](float value) { RadioStationService::SetVolume(value); });
        confirm->OnClicked.Add(this, &RadioTabNew::ConfirmPopup);
        paste->OnClicked.Add(this, &RadioTabNew::PasteLinkFromClipboard);
        cancel->OnClicked.Add(this, &RadioTabNew::Clear);
        find->OnClicked.Add(this, [this] {
            RadioAnalytics::LogFunnelStepOnce("find_stations_tapped", _editing.empty() ? "add_popup" : "edit_popup");
            foundation::SafeUrl::Open(GetDirectory());
        });
        RadioStationService::StationsChanged.Add(this, &RadioTabNew::Refresh);
    }

    void WhenEnabled() {
        RadioAnalytics::LogFunnelStepOnce("settings_tab_opened");
        volume->SetValueSilently(foundation::SettingsSaveData::Instance()->radioVolume);
        find->GetObject().SetActive(!GetDirectory().empty());
        Clear();
    }

    void Clear() {
        _editing.clear();
        ++_attempt; // what is being tried out counts no more
        _isChecking = false;
        nameField->SetText("");
        urlField->SetText("");
        message->SetText(" ");
        Refresh();
    }

    void Refresh() {
        while (rows->GetChildCount() > 0) {
            rows->GetChild(0).DestroyNow();
        }
        for (const Station& station : RadioStationService::GetAll()) {
            AddStationRow(station);
        }
        cancel->GetObject().SetActive(!_editing.empty());
        ShowConfirm();
    }

    void AddStationRow(const Station& station) {
        LinearLayout& row = ui::AddRow(*rows, 16.0f);
        row.alignment = ChildAlignment::MiddleLeft;
        ui::AddIcon(row.GetObject(), ui::Icon::Radio, 40.0f, colors::sky);
        ui::FillRow(ui::ShowAsWritten(ui::AddLine(row.GetObject(), station.Name, 34.0f, colors::ink)));
        ui::AddIconButton(row.GetObject(), ui::Icon::Edit, ui::ButtonKind::Quiet, 64.0f)
            .OnClicked.Add(this, [this, station] {
                _editing = station.Id;
                nameField->SetText(station.Name);
                urlField->SetText(station.Url);
                Refresh();
            });
        ui::AddIconButton(row.GetObject(), ui::Icon::Trash, ui::ButtonKind::Quiet, 64.0f)
            .OnClicked.Add(this, [id = station.Id] { RadioStationService::Delete(id); });
    }

    void ShowConfirm() {
        confirm->GetObject().GetComponentInChildren<Label>(true)->SetText(_isChecking        ? "Checking..."
                                                                          : _editing.empty() ? "Add station"
                                                                                             : "Save station");
        confirm->SetInteractable(!_isChecking);
    }

    void PasteLinkFromClipboard() {
        const std::string link = RadioLinkNaming::ExtractUrl(Device::GetClipboardText());
        if (link.empty()) {
            message->SetText("Copy a radio stream URL first.");
            return;
        }
        urlField->SetText(link);
        if (IsBlank(nameField->GetText())) {
            _nameOfLink = FirstCharacters(RadioLinkNaming::NameFromUrl(link), RadioController::longestName);
            nameField->SetText(_nameOfLink);
        }
        message->SetText(" ");
    }

    void ConfirmPopup() {
        std::string link(Trim(urlField->GetText()));
        const char* action = _editing.empty() ? "add" : "edit";
        if (link.empty()) {
            RadioAnalytics::LogStationChange(action, link, "empty_url");
            message->SetText("Enter a station URL.");
            return;
        }
        if (link != ownStationUrl && !RadioLinkNaming::TryNormalizeTypedLink(link, link)) {
            RadioAnalytics::LogStationChange(action, link, "not_a_link");
            message->SetText("That isn't a station link. Copy a station's stream link, then tap Paste.");
            return;
        }
        if (!_editing.empty()) {
            RadioStationService::Edit(_editing, nameField->GetText(), link);
            Clear();
            return;
        }
        const auto& all = RadioStationService::GetAll();
        if (std::ranges::any_of(all, [&](const Station& station) { return EqualsIgnoringCase(station.Url, link); })) {
            message->SetText("This station is already in your list.");
            return;
        }
        Try(link);
    }

    void Try(const std::string& link) {
        _isChecking = true;
        ShowConfirm();
        const auto ifCurrent = [self = Ref<RadioTabNew>(this), attempt = ++_attempt](auto act) {
            if (self && self->_attempt == attempt) {
                self->_isChecking = false;
                act(*self);
            }
        };
        const std::string name = nameField->GetText();
        RadioStationService::Add(
            name == _nameOfLink ? "" : name, link, // the station may know a better one
            [ifCurrent](const Station&) { ifCurrent([](RadioTabNew& tab) { tab.Clear(); }); },
            [ifCurrent](const std::string&) {
                ifCurrent([](RadioTabNew& tab) {
                    tab.message->SetText("This station isn't responding. Check the link, or try another station.");
                    tab.ShowConfirm();
                });
            });
    }

    std::string _editing;    // the id of a station; all of these are made at run time
    std::string _nameOfLink; // which nobody typed
    int _attempt = 0;
    bool _isChecking = false;
};

COMPONENT_CODE(RadioTabNew)

class MusicTab : public Component {
    COMPONENT(MusicTab, Component)

public:
    static void Build(SceneObject& panel) {
        MusicTab& tab = panel.AddComponent<MusicTab>();
        SceneObject& row = ui::AddSetting(panel, ui::Icon::Play, "Music folder");
        tab.folder = &ui::AddInputField(row, "/home/me/Music");
        tab.folder->GetObject().GetOrAddComponent<LayoutElement>().preferredSize.x = 620.0f;
        tab.message = &ui::AddText(panel, " ", ui::TextKind::Body, colors::softInk);
        tab.use =
            &ui::AddButton(ui::AddRow(panel).GetObject(), "Use this folder", ui::ButtonKind::Good, ui::Icon::Check);
    }

    Ref<InputField> folder;
    Ref<Label> message;
    Ref<Button> use;
    FIELDS(folder, message, use)

private:
    void WhenCreated() {
        use->OnClicked.Add(this, &MusicTab::Use);
        RadioController::Get()->LibraryChanged.Add(this, &MusicTab::Show);
    }

    void WhenEnabled() {
        folder->SetText(MediaLibrary::GetFolder());
        Show();
    }

    void Use() {
        try {
            MediaLibrary::SetFolder(folder->GetText());
            RadioController::Get()->RefreshLibrary();
        } catch (const std::invalid_argument& problem) {
            message->SetText(problem.what());
        }
    }

    void Show() {
        const std::size_t count = RadioController::Get()->GetTracks().size();
        message->SetText(
            !MediaLibrary::HasPermission()
                ? "The radio in the bus also plays your own music. Nothing else on this machine is looked at."
                : std::to_string(count) + (count == 1 ? " song" : " songs"));
    }
};

COMPONENT_CODE(MusicTab)

} // namespace

void AddRadioTabs() {
    ui::NewSettingsScreen::AddTab({ui::SettingsID::RadioTab, "Radio", &RadioTabNew::Build});
    ui::NewSettingsScreen::AddTab({ui::SettingsID::MusicTab, "Music", &MusicTab::Build});
}

} // namespace radio
