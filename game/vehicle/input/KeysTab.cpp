#include "game/vehicle/input/KeysTab.h"

#include "game/ui/ride/RideParts.h"
#include "game/ui/settings/NewSettingsScreen.h"

#include <array>
#include <span>

using namespace engine;
namespace colors = ui::colors;

namespace vehicle {

namespace {

struct Control {
    const char* name;
    const char* key;
    const char* button; // of the gamepad
};

constexpr const char* throughDrawer = "via pad down"; // the ring goes on from there

// The left half, then the right one.
constexpr std::array controls{
    Control{"Throttle, brake", "W  S", "triggers"},
    Control{"Backward (automatic)", "2 × S", "2 × left trigger"},
    Control{"Steering", "A  D", "left stick"},
    Control{"Engine", "E", "Y"},
    Control{"Doors", "F", "X"},
    Control{"Handbrake", "Space", "A"},
    Control{"Horn", "H", "press left stick"},
    Control{"Lights", "L", "pad up"},
    Control{"Indicators", "Z  X", "pad left, right"},
    Control{"Hazard lights", "C", throughDrawer},
    Control{"Gear up, down", ".  ,", "RB  LB"},
    Control{"More switches", "Tab", "pad down"},
    Control{"Wipers", "J", throughDrawer},
    Control{"Cabin light", "0", throughDrawer},
    Control{"Tow service", "T", throughDrawer},
    Control{"Next view", "V", "B"},
    Control{"Look around", "drag", "right stick"},
    Control{"Mirrors", "N", throughDrawer},
    Control{"Seats on contracts", "P", "press right stick"},
    Control{"Air conditioning", "G", "back"},
    Control{"Radio", "O", throughDrawer},
    Control{"Mute the bus", "U", ""},
    Control{"Cruise control", "B", throughDrawer},
    Control{"Way to fuel", "M", "pad down, ←, A"},
    Control{"Way to a rest stop", "Q", "pad down, →, A"},
    Control{"Way to a wash", "6", throughDrawer},
    Control{"Journey and cash", "/", throughDrawer},
    Control{"Photo mode", "I", throughDrawer},
    Control{"Self-driving", "Y", "pad down, A"},
    Control{"Skip the boarding", "Tab", "Y"},
    Control{"Pause", "Esc", "start"},
};

void AddControl(SceneObject& list, const Control& control) {
    constexpr float height = 42.0f, keyWidth = 96.0f, buttonWidth = 200.0f;
    SceneObject& row = ui::AddRow(list, 12.0f).GetObject();
    ui::FillRow(ui::AddLine(row, control.name, 28.0f, colors::ink, false));
    ui::FixSize(ui::AddLine(row, control.key, 28.0f, colors::ink), {keyWidth, height});
    ui::FixSize(ui::AddLine(row, control.button, 25.0f, colors::softInk, false), {buttonWidth, height});
}

void Build(SceneObject& panel) {
    constexpr float width = 540.0f, gap = 56.0f;
    LinearLayout& row = ui::AddRow(panel, gap);
    row.alignment = ChildAlignment::UpperLeft;
    SceneObject& halves = row.GetObject();
    const std::span all(controls);
    const std::size_t rows = (all.size() + 1) / 2;
    for (const auto half : {all.first(rows), all.subspan(rows)}) {
        LinearLayout& list = ui::AddColumn(halves, 4.0f);
        list.expandsWidth = true;
        list.GetObject().GetOrAddComponent<LayoutElement>().preferredSize.x = width;
        for (const Control& control : half) {
            AddControl(list.GetObject(), control);
        }
    }
}

} // namespace

void AddKeysTab() { ui::NewSettingsScreen::AddTab({ui::SettingsID::KeysTab, "Keys", &Build}); }

} // namespace vehicle
