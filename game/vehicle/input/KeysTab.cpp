/*
 * Fills a settings tab with the controls of the ride. AddKeysTab hands the settings screen a
 * pointer to Build, which fetches the lines from ui::ListRideKeys, shares them out over two
 * columns side by side and lets AddControl lay out each line as name, keys and gamepad buttons.
 */
#include "game/vehicle/input/KeysTab.h"

#include "game/ui/ride/RideKeys.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/settings/NewSettingsScreen.h"

#include <span>

using namespace engine;
namespace colors = ui::colors;

namespace vehicle {

namespace {

void AddControl(SceneObject& list, const ui::RideKeyLine& control) {
    constexpr float height = 42.0f, keyWidth = 120.0f, buttonWidth = 200.0f;
    SceneObject& row = ui::AddRow(list, 12.0f).GetObject();
    ui::FillRow(ui::AddLine(row, control.name, 28.0f, colors::ink, false));
    ui::FixSize(ui::AddLine(row, control.keys, 28.0f, colors::ink), {keyWidth, height});
    ui::FixSize(ui::AddLine(row, control.buttons, 25.0f, colors::softInk, false), {buttonWidth, height});
}

void Build(SceneObject& panel) {
    constexpr float width = 540.0f, gap = 56.0f;
    LinearLayout& row = ui::AddRow(panel, gap);
    row.alignment = ChildAlignment::UpperLeft;
    SceneObject& halves = row.GetObject();
    const std::vector<ui::RideKeyLine> lines = ui::ListRideKeys();
    const std::span all(lines);
    // Rounds up, so an odd count puts the extra line on the left: 15 lines become 8 and 7. The
    // halves are views into `lines`, which has to outlive the loop.
    const std::size_t rows = (all.size() + 1) / 2;
    for (const auto half : {all.first(rows), all.subspan(rows)}) {
        LinearLayout& list = ui::AddColumn(halves, 4.0f);
        list.expandsWidth = true;
        list.GetObject().GetOrAddComponent<LayoutElement>().preferredSize.x = width;
        for (const ui::RideKeyLine& control : half) {
            AddControl(list.GetObject(), control);
        }
    }
}

} // namespace

void AddKeysTab() { ui::NewSettingsScreen::AddTab({ui::SettingsID::KeysTab, "Keys", &Build}); }

} // namespace vehicle
