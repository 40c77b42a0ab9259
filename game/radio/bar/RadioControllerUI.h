#pragma once
// RadioControllerUI: the radio in a ride's HUD, below the next stop: a wide bar with what one needs to play, which
// folds up into a small one with the title, and a list of stations and of the player's own music. The button beside the
// views, and O, open and close it. While it plays, the game is lower; on the next ride it plays on once the engine
// runs.

#include "engine/audio/AudioSource.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "game/radio/RadioController.h"
#include "game/radio/bar/PlayerBarAutoHide.h"
#include "game/ui/ride/NamedTabs.h"
#include "game/vehicle/hud/CityWelcome.h"
#include "game/vehicle/hud/SlideInOptionsUI.h"

namespace vehicle {
struct HudPlaces;
}

namespace radio {

class RadioControllerUI : public engine::Component {
    COMPONENT(RadioControllerUI, Component)

public:
    static constexpr float DuckedGameVolume = 0.45f;

    static void RegisterSounds();
    static void Build(const vehicle::HudPlaces& places);

    void ToggleRadioBar();
    void TogglePlayPause();
    void Next();
    void Previous();
    void TogglePlaylist();
    void OpenSettings(); // where stations are added

    engine::Ref<PlayerBarAutoHide> bar;
    engine::Ref<engine::Label> stationText;
    engine::Ref<engine::Label> nowPlayingText;
    engine::Ref<engine::Label> smallText;
    engine::Ref<engine::Image> playImage;
    engine::Ref<engine::Image> indicator; // the icon of its button
    std::vector<engine::Ref<RadioWaveAnimator>> waves;
    engine::Ref<engine::SceneObject> list;
    engine::Ref<engine::SceneObject> rows;
    engine::Ref<ui::NamedTabs> tabs;
    engine::Ref<vehicle::CityWelcome> greeting;
    engine::Ref<vehicle::SlideInOptionsUI> drawer; // of switches, which the wide bar would hide
    engine::Ref<engine::AudioSource> tuning;       // is heard when the station changes
    FIELDS(bar, stationText, nowPlayingText, smallText, playImage, indicator, waves, list, rows, tabs, greeting, drawer,
           tuning)

private:
    void WhenStarted();
    void WhenDisabled() { EndWithRide(); }
    void EachFrame();
    void Show();
    engine::Ref<RadioController> GetRadio(); // which this one listens to from then on
    int GetPlayingRow();
    void ShowRows();
    void PlayRow(int index);
    void SetOn(bool isOn);
    void ResumeFromLastRide();
    void EndWithRide();
    void FollowPause();
    void FoldForOthers();
    void MakeRoomForToasts();

    bool _isOn = false; // the player wants to hear it
    bool _isResumePending = false;
    bool _wasPlayingBeforePause = false;
    bool _isPaused = false;
    bool _isFollowing = false; // the radio
    int _playingRow = -1;      // of those that are shown
    double _listHidesAt = 0.0; // unscaled seconds
    engine::Ref<engine::LinearLayout> _toasts;
    float _toastRoom = 0.0f; // that they take now
};

} // namespace radio
