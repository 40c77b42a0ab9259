#pragma once
// NewSettingsScreen: how the player likes to play: sound, driving, graphics. What he changes is stored and acts at
// once: whoever is concerned listens to SettingsSaveData::OnChanged. There is a row for what has an effect, and for
// nothing else.

#include "engine/ui/Controls.h"
#include "engine/ui/Label.h"
#include "game/ui/Icons.h"
#include "game/ui/ride/NamedTabs.h"
#include "game/ui/screens/CanvasScreen.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace foundation {
struct SettingsSaveData;
}

namespace ui {

GAME_ENUM(SettingsID, int, ControlTab, MusicTab, GraphicsTab, Steering, Tilt, Button, SignInTab, SystemTab, RadioTab,
          KeysTab)

// A tab of another folder. What it shows stands in a column that is made anew with each screen.
struct SettingsTab {
    SettingsID id;
    std::string name;
    void (*build)(engine::SceneObject& panel);
};

// A row of such a tab, with a picture and a name: what it sets comes to its end.
engine::SceneObject& AddSetting(engine::SceneObject& panel, Icon icon, std::string name);
// A slider up to 1 at its end, with the percentage that it stands at.
engine::Slider& AddShare(engine::SceneObject& setting, float lowest = 0.0f);

class NewSettingsScreen : public CanvasScreen {
    COMPONENT(NewSettingsScreen, CanvasScreen)

public:
    static void Build(engine::SceneObject& root);

    // At start-up; they follow the screen's own.
    static void AddTab(SettingsTab tab);

    // Whether the bus can be filmed at all; a folder above answers.
    static inline std::function<bool()> askIsCinematicOffered = [] { return true; };

    // The next time it opens, it opens there; else, and when there is no such tab, at the first.
    static void RequestTab(SettingsID tab) { _pendingTab = tab; }

    engine::Ref<NamedTabs> _tabs;
    std::vector<engine::Ref<engine::SceneObject>> _panels; // one for each tab
    // Sound and display
    engine::Ref<engine::Toggle> _sound;
    engine::Ref<engine::Slider> _volume;
    engine::Ref<engine::Toggle> _guideArrows;
    engine::Ref<engine::SceneObject> _cinematicRow; // only where it is offered
    engine::Ref<engine::Toggle> _cinematicCamera;
    engine::Ref<engine::Toggle> _notifications; // reminders on the desktop while the game is hidden
    engine::Ref<engine::Toggle> _vibration;     // of gamepads
    // Driving
    engine::Ref<engine::SceneObject> _forFingers; // wheel and pedals on the screen: others don't see them
    engine::Ref<engine::Dropdown> _steering;
    engine::Ref<engine::SceneObject> _sensitivityRow;
    engine::Ref<engine::Slider> _sensitivity;
    engine::Ref<engine::Dropdown> _layout;
    engine::Ref<engine::Slider> _opacity;
    engine::Ref<engine::Toggle> _onlyEdges;
    engine::Ref<engine::Dropdown> _gearbox;
    // Graphics
    engine::Ref<engine::Dropdown> _quality;
    engine::Ref<engine::Toggle> _shadows;
    engine::Ref<engine::SceneObject> _reflectionsRow; // only where they are allowed
    engine::Ref<engine::Toggle> _reflections;
    engine::Ref<engine::Dropdown> _traffic;
    FIELDS(_tabs, _panels, _sound, _volume, _guideArrows, _cinematicRow, _cinematicCamera, _notifications, _vibration,
           _forFingers, _steering, _sensitivityRow, _sensitivity, _layout, _opacity, _onlyEdges, _gearbox, _quality,
           _shadows, _reflectionsRow, _reflections, _traffic)

protected:
    void OnInit() override;
    void OnOpenStart() override;

private:
    void EachFrame();
    void ShowTab(int tab);
    void Show(const foundation::SettingsSaveData& settings);

    static inline std::vector<SettingsTab> _tabsOfOthers;
    static inline std::optional<SettingsID> _pendingTab;
    float _lastGameVolume = 1.0f; // before there was silence
};

} // namespace ui
