/*
 * Builds the radio's bars and list for the ride's HUD and keeps them in step with the shared
 * RadioController. Build has to link the widgets before WhenStarted and EachFrame run, since these
 * use most of them unchecked. Clicks and keys go to the controller; Show then reads its state back
 * each frame and sets texts, icons, waves and the game's volume from it. Show also writes down
 * what plays, which ResumeFromLastRide reads on the next ride. PlayerBarAutoHide holds the two
 * forms of the bar, and EachFrame closes the list once the wide one has folded.
 */
#include "game/radio/bar/RadioControllerUI.h"

#include "engine/assets/Resources.h"
#include "engine/audio/Synthesis.h"
#include "engine/core/StoredSettings.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "engine/ui/EventSystem.h"
#include "game/foundation/settings/SettingsSaveData.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/PauseMenu.h"
#include "game/gameflow/ride/PauseSystem.h"
#include "game/gameflow/ride/RideScreen.h"
#include "game/radio/RadioAnalytics.h"
#include "game/radio/RadioStationService.h"
#include "game/ui/MoreShade.h"
#include "game/ui/messages/InGameMessageService.h"
#include "game/ui/messages/ToastMessageSystem.h"
#include "game/ui/ride/ButtonKey.h"
#include "game/ui/ride/KeyCap.h"
#include "game/ui/ride/RideKeys.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/settings/NewSettingsScreen.h"
#include "game/ui/widgets/Texts.h"
#include "game/vehicle/hud/RideHud.h"
#include "game/vehicle/hud/RideHudParts.h"
#include "game/vehicle/sounds/GameAudioVolume.h"

#include <algorithm>

using namespace engine;
using gameflow::GameManager;
using gameflow::GameState;

namespace radio {

namespace colors = ui::colors;

COMPONENT_CODE(RadioControllerUI)

static constexpr const char* resumeSetting = "zel_radio_resume_next_ride";
// Keeps its value while a song plays, so that there is a station to fall back on when the song
// can't be found again.
static constexpr const char* lastStationSetting = "zel_radio_last_station_id";
static constexpr const char* lastSongSetting = "zel_radio_last_song"; // none when a station played
static constexpr float listSeconds = 8.0f;                            // that it stays open untouched

// --- How it looks ---

namespace {

// Where the bar sits while no toasts are shown; MakeRoomForToasts adds their height to it.
constexpr float belowNextStop = vehicle::hud::topMargin + 132.0f + 8.0f;
constexpr float rowHeight = 64.0f;

// Makes the frame for one form of the bar, hidden at first. The caller fills the row it gets
// through the reference, and hands the returned group to PlayerBarAutoHide.
CanvasGroup& AddBarForm(SceneObject& root, const char* name, Vector2 size, LinearLayout*& row) {
    row = &ui::AddGlass(root, name, false, 14.0f, {20, 8, 20, 8});
    row->alignment = ChildAlignment::MiddleLeft;
    row->GetComponent<RectTransform>()->Place({0.5f, 1}, {0, 0}, size);
    CanvasGroup& group = row->GetObject().GetOrAddComponent<CanvasGroup>();
    group.Show(false);
    return group;
}

Button& AddBarButton(SceneObject& row, ui::Icon icon, const char* name) {
    Button& button = ui::AddIconButton(row, icon, ui::ButtonKind::Dark, 72.0f);
    button.GetObject().SetName(name);
    return button;
}

// The label starts with a blank, and its text is set later: by Show for the bars, by ShowRows for
// the list.
Label& AddTitle(SceneObject& parent, float size, float width, bool isBold) {
    Label& title = ui::ShowAsWritten(ui::AddLine(parent, " ", size, isBold ? colors::snow : colors::softSnow, isBold));
    ui::RunningText::Add(title, width);
    return title;
}

void BuildWideBar(RadioControllerUI& radio, SceneObject& root) {
    LinearLayout* row = nullptr;
    radio.bar->extended = &AddBarForm(root, "Radio Wide", {800, 96}, row);
    SceneObject& parent = row->GetObject();
    // The drawer has the lower digits; gamepads find the radio there.
    const auto answer = [](Button& button, ui::RideKey key) {
        ui::AnswerKeys(button, key);
        ui::AddEdgeKeyCap(button.GetObject(), key, ui::CapSide::Below);
    };
    Button& previous = AddBarButton(parent, ui::Icon::Forward, "Previous Station");
    // The same Forward icon serves both directions; a negative width scale mirrors it here, so
    // that it points back.
    previous.GetObject().GetChild(0).SetLocalScale({-1, 1, 1});
    previous.OnClicked.AddAuthored(&radio, &RadioControllerUI::Previous);
    answer(previous, ui::RideKey::PreviousStation);
    Button& play = AddBarButton(parent, ui::Icon::Play, "Play Radio");
    play.OnClicked.AddAuthored(&radio, &RadioControllerUI::TogglePlayPause);
    answer(play, ui::RideKey::PlayRadio);
    // Child 0 is the icon, whose sprite Show swaps between Play and Pause.
    radio.playImage = play.GetObject().GetChild(0).GetComponent<Image>();
    Button& next = AddBarButton(parent, ui::Icon::Forward, "Next Station");
    next.OnClicked.AddAuthored(&radio, &RadioControllerUI::Next);
    answer(next, ui::RideKey::NextStation);
    LinearLayout& texts = ui::AddColumn(parent, 0.0f);
    texts.alignment = ChildAlignment::MiddleLeft;
    // The texts take the width that is left over, which keeps the waves and the Stations button at
    // the right end.
    texts.GetObject().GetOrAddComponent<LayoutElement>().flexibleSize.x = 1.0f;
    radio.stationText = &AddTitle(texts.GetObject(), 34.0f, 316.0f, true);
    radio.nowPlayingText = &AddTitle(texts.GetObject(), 26.0f, 316.0f, false);
    // Both forms put their waves into the same vector, so Show drives them together, whichever
    // form is visible.
    radio.waves.emplace_back(&RadioWaveAnimator::Build(parent, 40.0f, colors::sun));
    AddBarButton(parent, ui::Icon::Menu, "Stations").OnClicked.AddAuthored(&radio, &RadioControllerUI::TogglePlaylist);
}

void BuildSmallBar(RadioControllerUI& radio, SceneObject& root) {
    LinearLayout* row = nullptr;
    radio.bar->container = &AddBarForm(root, "Radio Small", {420, 60}, row);
    radio.waves.emplace_back(&RadioWaveAnimator::Build(row->GetObject(), 28.0f, colors::sun));
    radio.smallText = &AddTitle(row->GetObject(), 28.0f, 255.0f, true);
    // The whole small bar is one button. It calls the bar directly and not ToggleRadioBar, so
    // opening it this way isn't counted by CountBarOpen.
    Button& open = row->GetObject().AddComponent<Button>();
    open.OnClicked.AddAuthored(radio.bar.Get(), &PlayerBarAutoHide::ShowExtended);
}

void BuildList(RadioControllerUI& radio, SceneObject& root) {
    LinearLayout& panel = ui::AddGlass(root, "Radio List", true, 10.0f, {20, 16, 20, 16});
    panel.expandsWidth = true;
    // 104 is the wide bar's height of 96 and a gap of 8; change both together.
    panel.GetComponent<RectTransform>()->Place({0.5f, 1}, {0, -104}, {660, 350}); // beside what is to be done
    radio.list = &panel.GetObject();
    SceneObject& head = ui::AddRow(panel.GetObject()).GetObject();
    radio.tabs = &ui::AddNamedTabs(head, {"Radio", "Music"});
    ui::AddSpace(head);
    ui::AddButton(head, "Add", ui::ButtonKind::Good, ui::Icon::Plus)
        .OnClicked.AddAuthored(&radio, &RadioControllerUI::OpenSettings);
    radio.rows = &ui::AddList(panel.GetObject(), "Rows", 0.0f).GetObject();
    // AddList returns the content, and its parent is the view it scrolls in. The view gets 3.4 *
    // 64 = 217.6 units, so three rows and a part of the fourth fit.
    SceneObject& view = *radio.rows->GetParent();
    view.GetOrAddComponent<LayoutElement>().preferredSize.y = 3.4f * rowHeight;
    view.GetComponent<ui::MoreShade>()->SetGround(colors::night, colors::night);
    radio.list->SetActive(false);
}

} // namespace

// Between two stations.
static std::unique_ptr<AudioClip> MakeTuning() {
    // Noise cut to the band from 900 to 4200, with a sweep laid over it that falls from 2100 to
    // 640.
    Sound tuning(0.45f);
    tuning.Add(Sound(0.4f).AddNoise(0.5f, 17).HighPass(900.0f).LowPass(4200.0f).Fade(0.03f, 0.2f));
    tuning.Add(Sound(0.32f).AddSweep(2100.0f, 640.0f, 0.16f).Fade(0.02f, 0.12f), 0.05f);
    return tuning.Normalize(0.35f).ToClip("Tuning");
}

// GetRadio loads the clip by this same path, so the two strings must agree, and this has to run
// before the first station change.
void RadioControllerUI::RegisterSounds() { AudioClip::Register("Sounds/Radio/Tuning", &MakeTuning); }

// Order matters here: BuildSmallBar links its button to radio.bar, and BuildWideBar writes into
// it, so the bar is added before either runs. The CanvasGroup on the root is the one EachFrame
// fades for the greeting.
void RadioControllerUI::Build(const vehicle::HudPlaces& places) {
    SceneObject& root = places.screen.AddChild("Radio");
    root.AddComponent<RectTransform>().Place({0.5f, 1}, {0, -belowNextStop}, {800, 96});
    root.AddComponent<CanvasGroup>();
    RadioControllerUI& radio = root.AddComponent<RadioControllerUI>();
    radio.greeting = places.hud.GetObject().GetComponentInChildren<vehicle::CityWelcome>(true);
    radio.tuning = &root.AddComponent<AudioSource>();
    radio.tuning->spatialBlend = 0.0f;
    radio.bar = &root.AddComponent<PlayerBarAutoHide>();
    BuildWideBar(radio, root);
    BuildSmallBar(radio, root);
    BuildList(radio, root);

    Button& button = vehicle::hud::AddTopButton(places.screen, ui::Icon::Radio, 1);
    ui::AddEdgeKeyCap(button.GetObject(), ui::RideKey::Radio, ui::CapSide::Below);
    ui::AnswerKeys(button, ui::RideKey::Radio);
    button.OnClicked.AddAuthored(&radio, &RadioControllerUI::ToggleRadioBar);
    radio.indicator = button.GetObject().GetChild(0).GetComponent<Image>();
    // Within reach of a gamepad
    radio.drawer = places.drawer.GetComponent<vehicle::SlideInOptionsUI>();
    // This switch plays and pauses, unlike the top button, which opens the bar. TogglePlayPause
    // does ask for the wide bar, but FoldForOthers folds it again as long as the drawer is open.
    vehicle::hud::AddSwitch(places.drawer, places.hud,
                            {ui::Icon::Radio,
                             "Radio",
                             {},
                             colors::sun,
                             [](VehicleController&) {
                                 // GetInstance can be null, which here simply means that nothing
                                 // plays.
                                 const Ref<RadioController> player = RadioController::GetInstance();
                                 return player && player->IsBusy();
                             }})
        .OnClicked.AddAuthored(&radio, &RadioControllerUI::TogglePlayPause);
}

// --- What it does ---

void RadioControllerUI::WhenStarted() {
    RadioAnalytics::LogFunnelStepOnce("exposed");
    // Choosing a tab counts as a touch: the eight seconds start again, and the rows are built anew
    // for the other kind.
    tabs->OnChosen.Add(this, [this](int) {
        _listHidesAt = Time::GetUnscaledNow() + listSeconds;
        ShowRows();
    });
    // Read once, at the start. What SetOn writes later in this ride is meant for the next one.
    _isResumePending = StoredSettings::GetInt(resumeSetting) == 1;
    if (const Ref<ui::MessageRouter> messages = Scenes::FindFirst<ui::MessageRouter>()) {
        _toasts = messages->_toastSystem->_toastParent->GetComponent<LinearLayout>();
    }
    if (const Ref<GameManager> ride = GameManager::GetInstance()) {
        // Lets the ride's screen ask whether the wide bar is open, instead of being told about
        // each change.
        ride->screen->Add(gameflow::RidePanel::Radio, [this] { return bar->IsExtendedShown(); });
        ride->OnGameStateChanged.Add(this, [this](GameState /*previous*/, GameState current) {
            if (current == GameState::RideCompleted) {
                EndWithRide(); // what comes has music of its own
            }
        });
    }
}

// Gets the controller and subscribes to it on the first call only; std::exchange returns the old
// flag while setting it. Without the flag each call would add another handler, and one station
// change would play the tuning sound several times.
Ref<RadioController> RadioControllerUI::GetRadio() {
    const Ref<RadioController> radio = RadioController::Get();
    if (!std::exchange(_isFollowing, true)) {
        radio->StationChanged.Add(
            this, [this](const Station&) { tuning->PlayOneShot(Resources::Load<AudioClip>("Sounds/Radio/Tuning")); });
    }
    return radio;
}

// The next ride goes on with it.
void RadioControllerUI::EndWithRide() {
    // Runs at the end of the ride and again when this component is disabled. It doesn't go through
    // SetOn(false), because that would store 0 for the resume setting and the next ride would stay
    // silent.
    if (const Ref<RadioController> radio = RadioController::GetInstance(); radio && (_isOn || radio->IsBusy())) {
        radio->PauseStation();
        vehicle::GameAudioVolume::SetDucked(false);
    }
}

// On his first ride somebody explains the bus where the wide bar would be: the button only plays.
void RadioControllerUI::ToggleRadioBar() {
    // EachFrame forbids the wide bar during the tutorial.
    if (!bar->IsExtendedAllowed()) {
        return TogglePlayPause();
    }
    if (bar->IsExtendedShown()) {
        list->SetActive(false);
        bar->ShowContainer();
        return;
    }
    // The drawer is closed first, since FoldForOthers would fold the wide bar right away while it
    // is open.
    drawer->Close();
    RadioAnalytics::CountBarOpen();
    // Show dereferences RadioController::GetInstance(), so GetRadio has to come before it. Calling
    // Show now fills the texts before the bar appears.
    GetRadio();
    Show();
    bar->ShowExtended();
}

// Keeps the flag, the stored wish and the lowered game volume in agreement. Places that must leave
// the stored wish alone change the others directly, as Show does after an error.
void RadioControllerUI::SetOn(bool isOn) {
    _isOn = isOn;
    StoredSettings::SetInt(resumeSetting, isOn ? 1 : 0);
    vehicle::GameAudioVolume::SetDucked(isOn, DuckedGameVolume);
}

// Whoever switches it on wants to hear it.
static void TurnUpIfSilent() {
    // Only a volume of zero or less is raised, and then to full; a quiet 0.1 stays as the player
    // set it.
    if (foundation::SettingsSaveData::Instance()->radioVolume <= 0.0f) {
        foundation::SettingsSaveData::Change([](auto& settings) { settings.radioVolume = 1.0f; });
    }
}

// Pausing calls SetOn(false) at once, but playing doesn't call SetOn(true): Show does that when
// the state reaches Playing, so the game isn't lowered while a station is still buffering.
void RadioControllerUI::TogglePlayPause() {
    const Ref<RadioController> radio = GetRadio();
    bar->ShowExtended();
    if (radio->IsBusy()) {
        RadioAnalytics::CountPause();
        SetOn(false);
        radio->PauseStation();
    } else {
        RadioAnalytics::CountPlay();
        TurnUpIfSilent();
        radio->PlayCurrentOrFirst();
    }
}

void RadioControllerUI::Next() {
    bar->ShowExtended();
    TurnUpIfSilent();
    // GetRadio subscribes before the station changes, so even the first change of a ride is heard
    // with the tuning sound.
    GetRadio()->NextStation();
}

void RadioControllerUI::Previous() {
    bar->ShowExtended();
    TurnUpIfSilent();
    GetRadio()->PreviousStation();
}

void RadioControllerUI::TogglePlaylist() {
    // The wide bar must be open first, since EachFrame closes a list whose bar is folded.
    bar->ShowExtended();
    list->SetActive(!list->IsActiveSelf());
    if (list->IsActiveSelf()) {
        RadioAnalytics::CountPlaylistOpen();
        _listHidesAt = Time::GetUnscaledNow() + listSeconds;
        ShowRows();
    }
}

// Of the open tab; -1 when nothing of it plays.
int RadioControllerUI::GetPlayingRow() {
    const Ref<RadioController> radio = GetRadio();
    const bool isMusic = tabs->GetChosen() == 1;
    const Track* track = radio->GetCurrentTrack();
    const Station* station = radio->GetCurrentStation();
    if (!radio->IsBusy() || isMusic != (track != nullptr)) {
        return -1;
    }
    // The row is the distance of the pointer from the start of the vector: a track at &tracks[2]
    // gives 2. This holds only while the controller's current track and station point into the
    // very vectors that GetTracks and GetStations return.
    return static_cast<int>(isMusic   ? track - radio->GetTracks().data()
                            : station ? station - radio->GetStations().data()
                                      : -1);
}

// Builds all rows anew and remembers which one plays, so that Show can tell when they are out of
// date. It runs when the list opens, when a tab is chosen and when the playing row changes.
void RadioControllerUI::ShowRows() {
    _playingRow = GetPlayingRow();
    // The first child is removed until none is left, so the count has to fall at once; a delayed
    // destroy would never end this loop.
    while (rows->GetChildCount() > 0) {
        rows->GetChild(0).DestroyNow();
    }
    const Ref<RadioController> radio = GetRadio();
    const bool isMusic = tabs->GetChosen() == 1;
    const auto count = static_cast<int>(isMusic ? radio->GetTracks().size() : radio->GetStations().size());
    for (int i = 0; i < count; ++i) {
        const auto index = static_cast<std::size_t>(i);
        const std::string name = isMusic ? radio->GetTracks()[index].Title : radio->GetStations()[index].Name;
        LinearLayout& row = ui::AddRow(*rows, 14.0f);
        row.alignment = ChildAlignment::MiddleLeft;
        ui::FixHeight(row, rowHeight);
        if (i == _playingRow) {
            RadioWaveAnimator::Build(row.GetObject(), 30.0f, colors::sun).SetPlaying(true);
        } else {
            ui::AddIcon(row.GetObject(), isMusic ? ui::Icon::Play : ui::Icon::Radio, 36.0f, colors::sun);
        }
        AddTitle(row.GetObject(), 32.0f, 530.0f, false).SetText(name);
        row.GetObject().AddComponent<Image>().SetColor(Color::Clear()); // so that all of it can be touched
        // The index is captured by value and refers to the tab for which the rows were built;
        // choosing another tab rebuilds them.
        row.GetObject().AddComponent<Button>().OnClicked.Add(this, [this, i] { PlayRow(i); });
    }
    if (count == 0) {
        ui::AddLine(*rows, isMusic ? "Add your own music in the settings." : "Add a station in the settings.", 28.0f,
                    colors::softSnow, false);
    }
}

void RadioControllerUI::PlayRow(int index) {
    _listHidesAt = Time::GetUnscaledNow() + listSeconds;
    // GetPlayingRow gives an index only while the radio is busy, so a tap on the playing row
    // always ends in the pause branch of TogglePlayPause. After that it returns -1, and the next
    // tap starts the row again.
    if (index == GetPlayingRow()) {
        return TogglePlayPause();
    }
    bar->ShowExtended();
    RadioAnalytics::CountPlay();
    TurnUpIfSilent();
    const Ref<RadioController> radio = GetRadio();
    tabs->GetChosen() == 1 ? radio->PlayTrack(index) : radio->PlayStationAt(index);
}

void RadioControllerUI::OpenSettings() {
    RadioAnalytics::LogFunnelStepOnce("add_tapped", "bar_add");
    list->SetActive(false);
    const Ref<gameflow::PauseSystem> pause = GameManager::GetInstance() ? GameManager::GetInstance()->pause : nullptr;
    // The settings open from the pause menu, so the ride is paused first. IsPaused is asked again
    // afterwards, and without a pause or a menu nothing opens.
    if (pause && !pause->IsPaused()) {
        pause->Pause();
    }
    if (pause && pause->IsPaused() && pause->menu) {
        pause->menu->OpenSettings(ui::SettingsID::RadioTab);
    }
}

// Called each frame until it has started something once. It waits for the engine, then tries the
// last song, the last station, and finally whatever PlayCurrentOrFirst picks.
void RadioControllerUI::ResumeFromLastRide() {
    const Ref<GameManager> ride = GameManager::GetInstance();
    if (!_isResumePending || !ride || !ride->hudController || !ride->hudController->IsEngineRunning()) {
        return;
    }
    const Ref<RadioController> radio = GetRadio();
    const std::string song = StoredSettings::GetText(lastSongSetting);
    // FindTrack could miss the song while the library is still being read, so the resume stays
    // pending and is tried again next frame. A stored station needs no such wait.
    if (!song.empty() && !radio->IsLibraryRead()) {
        return; // his music is being looked through
    }
    _isResumePending = false;
    if (const int track = radio->FindTrack(song); track >= 0) {
        return radio->PlayTrack(track);
    }
    // Find returns null when the station has been removed since.
    const Station* last = radio->GetStore().Find(StoredSettings::GetText(lastStationSetting));
    last ? radio->PlayStation(*last) : radio->PlayCurrentOrFirst();
}

// It is silent while the ride is held, and goes on with it.
void RadioControllerUI::FollowPause() {
    const Ref<GameManager> ride = GameManager::GetInstance();
    const bool isPaused = ride && ride->pause && ride->pause->IsPaused();
    // Goes on only in the frame in which the pause begins or ends; std::exchange stores the new
    // state and returns the old one.
    if (std::exchange(_isPaused, isPaused) == isPaused) {
        return;
    }
    const Ref<RadioController> radio = RadioController::GetInstance();
    if (!radio) {
        return;
    }
    if (isPaused) {
        // Remembered so that a radio which was already silent before the pause stays silent after
        // it. The controller is paused directly, which leaves _isOn and the resume setting as they
        // were.
        _wasPlayingBeforePause = radio->IsBusy();
        radio->PauseStation();
    } else if (std::exchange(_wasPlayingBeforePause, false)) {
        radio->Resume();
    }
}

// A tap beside it and all buttons puts it away.
void RadioControllerUI::FoldForOthers() {
    // Only the frame in which a finger comes down counts, so a drag that began on the bar doesn't
    // fold it. The rectangle is tested as well, because a touch between the buttons needn't hit
    // any interface element.
    const bool isOutside = std::ranges::any_of(Input::GetTouches(), [this](const Touch& touch) {
        return touch.phase == TouchPhase::Began && !EventSystem::IsOverInterface(touch.position) &&
               !bar->extended->GetComponent<RectTransform>()->ContainsScreenPoint(touch.position);
    });
    if (isOutside || drawer->IsOpen()) {
        list->SetActive(false);
        bar->ShowContainer();
    }
}

// They come at the same place, and are there to be read.
void RadioControllerUI::MakeRoomForToasts() {
    constexpr float between = 24.0f;
    const float room = _toasts ? _toasts->GetPreferredSize().y : 0.0f;
    // Moves the bar only when the height has changed. _toastRoom starts at 0, which fits the
    // position from Build. The gap grows with the toasts up to 24: a room of 60 lowers the bar by
    // 84, one of 10 by 20, and none by 0.
    if (std::exchange(_toastRoom, room) != room) {
        GetComponent<RectTransform>()->SetAnchoredPosition({0.0f, -belowNextStop - room - std::min(room, between)});
    }
}

void RadioControllerUI::EachFrame() {
    MakeRoomForToasts();
    const Ref<GameManager> ride = GameManager::GetInstance();
    // Without a ride or its data the wide bar is allowed; only the tutorial forbids it.
    bar->SetExtendedAllowed(!ride || !ride->_gameData ||
                            ride->_gameData->eventManagerEnum != gameflow::EventManagerEnum::Tutorial);
    // A city greets the driver at the same place
    GetComponent<CanvasGroup>()->alpha = greeting && greeting->_welcomeTextCanvas->alpha > 0.0f ? 0.0f : 1.0f;
    ResumeFromLastRide();
    FollowPause();
    FoldForOthers();
    // This check has to come before the ShowExtended below. The other way round the bar would be
    // opened again first, and the list could no longer follow it when it folds.
    if (list->IsActiveSelf() && (Time::GetUnscaledNow() >= _listHidesAt || !bar->IsExtendedShown())) {
        list->SetActive(false);
    }
    if (list->IsActiveSelf()) {
        bar->ShowExtended(); // the list hangs from it
    }
    // Show needs an existing controller; this asks for one without calling GetRadio.
    if (RadioController::GetInstance()) {
        Show();
    }
}

// The track goes first, since a station can still be the current one while a song plays.
static std::string GetName(const RadioController& radio) {
    const Track* track = radio.GetCurrentTrack();
    const Station* station = radio.GetCurrentStation();
    return track ? track->Title : station ? station->Name : "No station";
}

// Must only be called when a RadioController exists. It is the one place that notices that
// playback has really begun or failed, however it was started.
void RadioControllerUI::Show() {
    const RadioController& radio = *RadioController::GetInstance();
    const PlaybackState state = radio.GetState();
    const bool isPlaying = state == PlaybackState::Playing;
    const bool isBusy = radio.IsBusy();
    // Only the change to playing gets here, so the setting and the volume aren't written in every
    // frame.
    if (isPlaying && !_isOn) {
        SetOn(true);
    } else if (_isOn && (state == PlaybackState::Idle || state == PlaybackState::Error)) {
        _isOn = false; // the next ride tries again
        vehicle::GameAudioVolume::SetDucked(false);
    }
    const Station* station = radio.GetCurrentStation();
    const Track* track = radio.GetCurrentTrack();
    if (isPlaying && (station || track)) {
        // A song leaves the stored station alone, and a station clears the stored song. After
        // station A and then song S, both A and S are stored: the next ride tries S first and
        // falls back on A.
        StoredSettings::SetText(lastSongSetting, track ? track->Id : "");
        StoredSettings::SetText(lastStationSetting,
                                station && !track ? station->Id : StoredSettings::GetText(lastStationSetting));
    }
    // Rebuilding destroys and creates each row, so it happens only when another row plays than the
    // one shown.
    if (list->IsActiveSelf() && GetPlayingRow() != _playingRow) {
        ShowRows();
    }
    const std::string name = GetName(radio);
    const std::string& title = radio.GetNowPlaying();
    stationText->SetText(state == PlaybackState::Error       ? "Error"
                         : state == PlaybackState::Buffering ? "Buffering..."
                                                             : name);
    nowPlayingText->GetObject().GetParent()->SetActive(!title.empty());
    nowPlayingText->SetText(title);
    // The small bar has one line, so the name gives way to what is playing now.
    smallText->SetText(title.empty() ? name : title);
    playImage->SetSprite(ui::GetIcon(isBusy ? ui::Icon::Pause : ui::Icon::Play));
    indicator->SetColor(isBusy ? colors::sun : colors::snow);
    // Two animators share each wave, and exactly one is enabled: MusicWaveAnimator while a song
    // plays, otherwise RadioWaveAnimator, which also shows the resting state.
    for (const Ref<RadioWaveAnimator>& wave : waves) {
        wave->SetPlaying(isPlaying);
        wave->SetEnabled(!isPlaying || !track);
        wave->GetComponent<MusicWaveAnimator>()->SetEnabled(isPlaying && track);
    }
    bar->SetPlaying(isBusy);
}

} // namespace radio
