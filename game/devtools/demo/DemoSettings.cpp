/*
 * Puts a demo settings screen under the given root: one frame, then a row with an icon and a name
 * for each setting, to which a slider, a dropdown or a switch is added. Nothing is read from
 * stored settings here and no handlers are attached, so the literals in the calls are the starting
 * values.
 */
#include "game/devtools/demo/DemoScreens.h"
#include "game/ui/screens/ScreenFrame.h"
#include "game/ui/settings/NewSettingsScreen.h"

using namespace engine;
using namespace ui;

namespace devtools {

COMPONENT_CODE(DemoSettings)

void DemoSettings::Build(SceneObject& root) {
    const ScreenFrame frame = AddScreenFrame(root.AddComponent<DemoSettings>(), "Settings", 1000.0f);
    AddSlider(AddSetting(frame.content, Icon::Sound, "Sounds"), 0.0f, 1.0f, 0.8f);
    AddSlider(AddSetting(frame.content, Icon::Radio, "Music"), 0.0f, 1.0f, 0.5f);
    AddDropdown(AddSetting(frame.content, Icon::Steering, "Steering"), {"Wheel", "Buttons", "Tilt"});
    AddToggle(AddSetting(frame.content, Icon::Sun, "Shadows"), true);
    AddToggle(AddSetting(frame.content, Icon::Rain, "Drops on the windscreen"), true);
    AddToggle(AddSetting(frame.content, Icon::TurnRight, "Arrows on the road"), true);
    AddDropdown(AddSetting(frame.content, Icon::People, "Language"), {"English", "हिन्दी", "தமிழ்", "తెలుగు"});
}

} // namespace devtools
