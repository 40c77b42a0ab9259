/*
 * Builds a card on a canvas of its own and fills it with buttons and texts. Add has to come first,
 * as it makes the column that all later parts go into. Each frame the lines given to Say are asked
 * for their text again, and the card is scaled down if it has grown too tall.
 */
#include "game/devtools/testground/TesterPanel.h"

#include "engine/ui/Canvas.h"
#include "game/ui/Theme.h"

using namespace engine;

namespace devtools {

COMPONENT_CODE(TesterPanel)

static constexpr float width = 560.0f;
static constexpr float fromTop = 180.0f; // below the top bar
static constexpr int overScreens = 50;

TesterPanel& TesterPanel::Add(SceneObject& tester) {
    SceneObject& object = tester.AddChild("Tester Panel");
    object.AddComponent<Canvas>().order = overScreens;
    Image& card = ui::AddPanel(object, "Card", ui::PanelKind::Card);
    card.GetComponent<RectTransform>()->Place({0, 1}, {ui::gap, -fromTop}, {width, 0});
    auto& column = card.GetObject().AddComponent<LinearLayout>();
    column.padding = {ui::gap, ui::gap, ui::gap, ui::gap};
    column.spacing = ui::smallGap;
    column.expandsWidth = true;
    card.GetObject().AddComponent<SizeFitter>();
    auto& panel = object.AddComponent<TesterPanel>();
    panel._column = &card.GetObject();
    return panel;
}

Button& TesterPanel::AddButton(std::string words) {
    Button& button = ui::AddButton(*_column, std::move(words), ui::ButtonKind::Info);
    Label& label = *button.GetComponentInChildren<Label>();
    TextStyle style = label.GetStyle(); // long words shrink
    style.isAutoSized = true;
    style.largestSize = style.size;
    // A style of size 20 may go down to 12, but never grows beyond 20.
    style.smallestSize = style.size * 0.6f;
    label.SetStyle(style);
    return button;
}

Label& TesterPanel::AddText(std::string text) { return ui::AddText(*_column, std::move(text), ui::TextKind::Small); }

void TesterPanel::Say(std::function<std::string()> describe) {
    // The order within the braces matters: they are evaluated from left to right, so describe is
    // called for the first text before it is moved into the line.
    _lines.push_back({&AddText(describe()), std::move(describe)});
}

void TesterPanel::EachFrame() {
    for (const Line& line : _lines) {
        line.label->SetText(line.describe());
    }
    // What is left below the card's upper edge, less a gap at the bottom. With room for 880 and a
    // card of 1100 the scale is 0.8; a card that fits keeps 1.
    const float room = GetComponent<RectTransform>()->GetSize().y - fromTop - ui::gap;
    const float height = _column->GetComponent<RectTransform>()->GetSize().y;
    const float scale = height > room ? room / height : 1.0f; // long texts shrink with it
    _column->SetLocalScale({scale, scale, 1.0f});
}

} // namespace devtools
