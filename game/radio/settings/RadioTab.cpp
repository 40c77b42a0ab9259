/*
 * Builds two settings tabs, one for the player's stations and one for his own music. In both,
 * Build lays out the widgets and keeps refs to them, WhenCreated hooks up the handlers, and
 * WhenEnabled fills in current values each time. The station form serves for adding and editing
 * alike, told apart by _editing; a new station is tried out first, and a counter of attempts sorts
 * out answers that come too late. The music tab sends its changes through one method that turns a
 * refusal into a message. Rows are rebuilt from the stored lists rather than patched.
 */
#include "game/radio/settings/RadioTab.h"

#include "engine/World.h"
#include "engine/animation/Tween.h"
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
#include <cmath>
#include <functional>
#include <stdexcept>

using namespace engine;

namespace radio {

namespace colors = ui::colors;

namespace {

// A page that lists stations. The game comes without one.
std::string GetDirectory() {
    std::string page;
    services::ABTestingManager::Instance().TryGetValue("radio_station_directory", page, "");
    // An address that isn't well formed counts as none, and the callers ask just whether the
    // result is empty.
    return foundation::SafeUrl::IsWellFormed(page) ? page : "";
}

// One form with two uses: while _editing is empty it adds a station, else it saves the one with
// that id. _attempt and _isChecking belong to the try-out of a new station.
class RadioTabNew : public Component {
    COMPONENT(RadioTabNew, Component)

public:
    static void Build(SceneObject& panel) {
        RadioTabNew& tab = panel.AddComponent<RadioTabNew>();
        tab.volume = &ui::AddShare(ui::AddSetting(panel, ui::Icon::Sound, "Radio volume"));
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
    // The refs that Build sets; the handlers and EachFrame reach through them without asking
    // whether they are there.
    FIELDS(volume, rows, nameField, urlField, message, confirm, paste, find, cancel)

private:
    void WhenCreated() {
        // Runs on losing focus as well as on gaining it, which does no harm, as ShowPaste just
        // reads the clipboard again.
        World::OnFocused.Add(this, [this](bool /*isFocused*/) { ShowPaste(); }); // he may have copied a link meanwhile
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
        // Set silently because this is the saved value; the handler of OnChanged would send it
        // back to the station service as if he had moved the slider.
        volume->SetValueSilently(foundation::SettingsSaveData::Instance()->radioVolume);
        find->GetObject().SetActive(!GetDirectory().empty());
        // Coming back to the tab starts with an empty form: what was half typed is dropped and a
        // check still under way no longer changes it.
        Clear();
        ShowPaste();
    }

    void EachFrame() {
        constexpr float period = 0.9f; // seconds from bright to bright
        constexpr float darkest = 0.25f;
        // True on many frames in a row while he types, so NoteBegun leans on the step being logged
        // once.
        if (nameField->IsEditing() || urlField->IsEditing()) {
            NoteBegun();
        }
        // Goes from 1 to -1 and back in each period, by unscaled time, so it doesn't follow the
        // game's speed. For a new link the alpha is 1 at the start of a period and 0.25 after 0.45
        // seconds.
        const auto swing = static_cast<float>(std::cos(2.0 * pi * std::fmod(Time::GetUnscaledNow() / period, 1.0)));
        paste->GetObject().GetOrAddComponent<CanvasGroup>().alpha =
            _isLinkNew ? Lerp(darkest, 1.0f, 0.5f + 0.5f * swing) : 1.0f;
    }

    // Only with a link to paste. It blinks until he has.
    void ShowPaste() {
        const std::string link = RadioLinkNaming::ExtractUrl(Device::GetClipboardText());
        paste->GetObject().SetActive(!link.empty());
        // The link pasted last is still offered but no longer blinks; copying another one makes it
        // blink again.
        _isLinkNew = !link.empty() && link != _pastedLink;
    }

    static void NoteBegun() { RadioAnalytics::LogFunnelStepOnce("add_popup_opened"); }

    void Clear() {
        _editing.clear();
        ++_attempt; // what is being tried out counts no more
        _isChecking = false;
        nameField->SetText("");
        urlField->SetText("");
        message->SetText(" ");
        // Comes last, since the cancel button and the caption of the confirm button follow from
        // _editing and _isChecking.
        Refresh();
    }

    void Refresh() {
        // Takes the first child until none is left, which ends because DestroyNow removes it at
        // once; a delayed removal would leave the count as it was.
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
        if (station.Url == ownStationUrl) { // nobody could bring it back
            return;
        }
        // The handler has its own copy of the station, as the list may have changed by the time of
        // the click. Refresh takes down all rows, this one too, so it follows the last use of that
        // copy.
        ui::AddIconButton(row.GetObject(), ui::Icon::Edit, ui::ButtonKind::Quiet, 64.0f)
            .OnClicked.Add(this, [this, station] {
                _editing = station.Id;
                nameField->SetText(station.Name);
                urlField->SetText(station.Url);
                Refresh();
            });
        ui::AddIconButton(row.GetObject(), ui::Icon::Trash, ui::ButtonKind::Quiet, 64.0f)
            .OnClicked.Add(this, [this, id = station.Id] {
                message->SetText(" "); // it may have been about this one
                RadioStationService::Delete(id);
            });
    }

    void ShowConfirm() {
        // Checking goes before the other two captions. The button is also locked meanwhile, so a
        // second attempt can't be started by it.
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
        NoteBegun();
        urlField->SetText(link);
        _pastedLink = link;
        _isLinkNew = false;
        // A name that is already there stays, whether typed or taken from an earlier link.
        if (IsBlank(nameField->GetText())) {
            // Cut before it is remembered, so that _nameOfLink is the same text as in the field.
            // Try compares the two to find out whether he typed a name himself.
            _nameOfLink = FirstCharacters(RadioLinkNaming::NameFromUrl(link), RadioController::longestName);
            nameField->SetText(_nameOfLink);
        }
        message->SetText(" ");
    }

    // Goes from the cheapest test to the slowest: something written, a usable link, then saving an
    // edit, then looking for a double, and last the try-out over the net.
    void ConfirmPopup() {
        std::string link(Trim(urlField->GetText()));
        const char* action = _editing.empty() ? "add" : "edit";
        if (link.empty()) {
            RadioAnalytics::LogStationChange(action, link, "empty_url");
            message->SetText("Enter a station URL.");
            return;
        }
        if (!RadioLinkNaming::TryNormalizeTypedLink(link, link)) {
            RadioAnalytics::LogStationChange(action, link, "not_a_link");
            message->SetText(
                GetDirectory().empty()
                    ? "That isn't a station link. Copy a station's stream link, then write it here or paste it."
                    : "That isn't a station link. Tap Find Stations, copy a station's stream link, then tap Paste.");
            return;
        }
        // An edit is saved without a try-out and without the search for doubles, which would find
        // the edited station itself if its link had stayed the same.
        if (!_editing.empty()) {
            RadioStationService::Edit(_editing, nameField->GetText(), link);
            Clear();
            return;
        }
        const auto& all = RadioStationService::GetAll();
        // Compares the normalized link, not the typed one, and takes capitals and small letters as
        // equal.
        if (std::ranges::any_of(all, [&](const Station& station) { return EqualsIgnoringCase(station.Url, link); })) {
            message->SetText("This station is already in your list.");
            return;
        }
        Try(link);
    }

    // Starts the try-out and returns at once. Three things can end it: an answer, a failure or the
    // time limit, and whichever comes first settles it.
    void Try(const std::string& link) {
        _isChecking = true;
        ShowConfirm();
        // Lets an outcome act if the tab still exists, no newer attempt or Clear has come between,
        // and nothing has settled this one yet. Started as attempt 3, an answer is dropped once
        // Clear has made the count 4. _isChecking is reset before act, so ShowConfirm inside it
        // already unlocks the button.
        const auto ifCurrent = [self = Ref<RadioTabNew>(this), attempt = ++_attempt](auto act) {
            if (self && self->_attempt == attempt && self->_isChecking) {
                self->_isChecking = false;
                act(*self);
            }
        };
        // By unscaled time, so the limit is ten real seconds even if the game's own time is
        // slowed.
        CallLater(this, longestCheck, [ifCurrent] {
            ifCurrent([](RadioTabNew& tab) {
                ++tab._attempt; // an answer that comes later counts no more
                tab.message->SetText("The station is taking too long to respond. Check your connection, or try another "
                                     "station.");
                tab.ShowConfirm();
            });
        }).SetUnscaled();
        const std::string name = nameField->GetText();
        // A name that came from the link is sent as empty. Pasting a second link keeps the first
        // one's name in the field, and that too still equals _nameOfLink and isn't taken for his
        // own.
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

    std::string _editing;                        // the id of a station; all of these are made at run time
    static constexpr float longestCheck = 10.0f; // seconds

    std::string _nameOfLink; // which nobody typed
    std::string _pastedLink; // last
    bool _isLinkNew = false; // in the clipboard
    // Goes up with each try-out, each Clear and each time limit reached; its value matters just in
    // comparison with the one that a callback took along.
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
        tab.folder = AddField(row, "/home/me/Music", 620.0f);
        tab.use = &ui::AddIconButton(row, ui::Icon::Check, ui::ButtonKind::Good, 72.0f);
        SceneObject& song = ui::AddRow(panel).GetObject();
        tab.title = AddField(song, "Title", 280.0f);
        tab.title->characterLimit = static_cast<int>(MediaLibrary::longestTitle);
        tab.link = AddField(song, "https://... or a file", 560.0f);
        tab.add = &ui::AddButton(song, "Add song", ui::ButtonKind::Good, ui::Icon::Plus);
        tab.message = &ui::AddText(panel, " ", ui::TextKind::Body, colors::softInk);
        LinearLayout& songs = ui::AddList(panel, "Songs", 4.0f);
        songs.GetObject().GetParent()->GetOrAddComponent<LayoutElement>().preferredSize.y = 260.0f;
        tab.rows = &songs.GetObject();
    }

    Ref<InputField> folder;
    Ref<Button> use;
    Ref<InputField> title;
    Ref<InputField> link;
    Ref<Button> add;
    Ref<Label> message;
    Ref<SceneObject> rows; // of the songs that he has added
    FIELDS(folder, use, title, link, add, message, rows)

private:
    static Ref<InputField> AddField(SceneObject& row, const char* placeholder, float width) {
        InputField& field = ui::AddInputField(row, placeholder);
        field.GetObject().GetOrAddComponent<LayoutElement>().preferredSize.x = width;
        return &field;
    }

    void WhenCreated() {
        use->OnClicked.Add(this, &MusicTab::Use);
        add->OnClicked.Add(this, &MusicTab::Add);
        // Needs the controller to be there when the tab is created. The list and the count then
        // follow any change of the library, also one made elsewhere.
        RadioController::Get()->LibraryChanged.Add(this, &MusicTab::Show);
    }

    void WhenEnabled() {
        // Shows the folder in use, so a path that was typed but not confirmed is gone when the tab
        // opens again.
        folder->SetText(MediaLibrary::GetFolder());
        Show();
    }

    void Use() {
        Try([this] { MediaLibrary::SetFolder(folder->GetText()); });
    }

    void Add() {
        Try([this] {
            // Before the fields are emptied: if the song is refused, the exception skips both
            // lines and he can mend what he wrote.
            MediaLibrary::AddSong(title->GetText(), link->GetText());
            title->SetText("");
            link->SetText("");
        });
    }

    // Runs a change and has the library read anew. If the change throws invalid_argument, the
    // refresh is skipped and the exception's text becomes the message; other exceptions pass
    // through.
    void Try(const std::function<void()>& change) {
        try {
            change();
            RadioController::Get()->RefreshLibrary();
        } catch (const std::invalid_argument& problem) {
            message->SetText(problem.what());
        }
    }

    void ShowSongs() {
        while (rows->GetChildCount() > 0) {
            rows->GetChild(0).DestroyNow();
        }
        for (const Track& song : MediaLibrary::GetLinkedSongs()) {
            LinearLayout& row = ui::AddRow(*rows, 16.0f);
            row.alignment = ChildAlignment::MiddleLeft;
            ui::AddIcon(row.GetObject(), ui::Icon::Play, 40.0f, colors::sky);
            ui::FillRow(ui::ShowAsWritten(ui::AddLine(row.GetObject(), song.Title, 34.0f, colors::ink)));
            ui::AddIconButton(row.GetObject(), ui::Icon::Trash, ui::ButtonKind::Quiet, 64.0f)
                .OnClicked.Add(this, [song] {
                    // Removed first, so that the refresh no longer finds it. The handler holds a
                    // copy of the song, since the row outlives the loop.
                    MediaLibrary::RemoveSong(song.Id);
                    RadioController::Get()->RefreshLibrary();
                });
        }
    }

    void Show() {
        ShowSongs();
        const std::size_t count = RadioController::Get()->GetTracks().size();
        // With no songs and no permission it explains what the radio does with his music.
        // Otherwise it counts: "0 songs", "1 song", "2 songs".
        message->SetText(
            count == 0 && !MediaLibrary::HasPermission()
                ? "The radio in the bus also plays your own music. Nothing else on this machine is looked at."
                : std::to_string(count) + (count == 1 ? " song" : " songs"));
    }
};

COMPONENT_CODE(MusicTab)

} // namespace

void AddRadioTabs() {
    // Build is static and takes just the panel, so it can be handed over here as a plain function
    // before any tab component exists.
    ui::NewSettingsScreen::AddTab({ui::SettingsID::RadioTab, "Radio", &RadioTabNew::Build});
    ui::NewSettingsScreen::AddTab({ui::SettingsID::MusicTab, "Music", &MusicTab::Build});
}

} // namespace radio
