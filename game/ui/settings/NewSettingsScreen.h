#pragma once
// NewSettingsScreen: how the player likes to play: sound, driving, graphics. What he changes is stored and acts at
// once: whoever is concerned listens to SettingsSaveData::OnChanged. There is a row for what has an effect, and for
// nothing else.

#include "engine/ui/Controls.h"
#include "game/ui/ride/NamedTabs.h"
#include "game/ui/screens/CanvasScreen.h"

namespace ui {

class NewSettingsScreen : public CanvasScreen {
    COMPONENT(NewSettingsScreen, CanvasScreen)

public:
    static void Build(engine::SceneObject& root);

    engine::Ref<NamedTabs> _tabs;
    std::vector<engine::Ref<engine::SceneObject>> _panels; // one for each tab
    // Sound and display
    engine::Ref<engine::Slider> _volume;
    engine::Ref<engine::Toggle> _guideArrows;
    // Driving
    engine::Ref<engine::Dropdown> _steering;
    engine::Ref<engine::Slider> _sensitivity;
    engine::Ref<engine::Slider> _opacity;
    engine::Ref<engine::Dropdown> _gearbox;
    // Graphics
    engine::Ref<engine::Dropdown> _quality;
    engine::Ref<engine::Toggle> _shadows;
    FIELDS(_tabs, _panels, _volume, _guideArrows, _steering, _sensitivity, _opacity, _gearbox, _quality, _shadows)

protected:
    void OnInit() override;
    void OnOpenStart() override;

private:
    void ShowTab(int tab);
    void Load();
};

} // namespace ui
