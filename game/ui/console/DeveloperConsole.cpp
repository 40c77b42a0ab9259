/*
 * Draws a panel with an output label and an input field, and passes what is typed there to
 * engine::Console. EachFrame handles the keys that open, close and recall, while the field's
 * OnSubmit calls Run. Run lets the console answer, prints the line and its answer through Print,
 * and keeps the line in _written for the Up key. The field is then emptied and edited again, so
 * that commands can follow each other.
 */
#include "game/ui/console/DeveloperConsole.h"

#include "engine/core/Console.h"
#include "engine/core/Text.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "game/ui/Theme.h"

using namespace engine;

namespace ui {

COMPONENT_CODE(DeveloperConsole)

static constexpr std::size_t shownLines = 16;

void DeveloperConsole::Create() {
    SceneObject& object = SceneObject::Create("Developer Console");
    object.AddComponent<Canvas>().order = 2000; // over pop-ups, too
    object.AddComponent<DeveloperConsole>();
    Scenes::KeepAcrossLoads(object);
}

void DeveloperConsole::WhenCreated() {
    Image& panel = AddPanel(GetObject(), "Panel", PanelKind::Glass);
    panel.GetComponent<RectTransform>()->SetPivot({0.5f, 1}).SetAnchors({0, 1}, {1, 1}).SetSizeDelta({-2 * gap, 660});
    panel.GetComponent<RectTransform>()->SetAnchoredPosition({0, -gap});
    _panel = &panel.GetObject();

    Label& output = AddText(*_panel, "", TextKind::Small, colors::snow);
    // One entry of _printed has to take one line on the screen, so long lines are cut and not
    // wrapped. Tags in an answer are shown as plain characters.
    TextStyle style = output.GetStyle();
    style.vertical = VerticalAlignment::Bottom;
    style.wraps = false;
    style.hasTags = false;
    style.overflow = TextOverflow::Cut;
    output.SetStyle(style);
    // The input field begins smallGap above the bottom and is controlHeight - smallGap high, so it
    // ends at controlHeight. The output starts one gap above that.
    output.GetComponent<RectTransform>()->Stretch(gap, controlHeight + gap, gap, gap);
    _output = &output;

    _input = &AddInputField(*_panel, "help");
    _input->OnSubmit.Add(this, &DeveloperConsole::Run);
    _input->GetComponent<RectTransform>()
        ->SetPivot({0.5f, 0})
        .SetAnchors({0, 0}, {1, 0})
        .SetSizeDelta({-2 * smallGap, controlHeight - smallGap});
    _input->GetComponent<RectTransform>()->SetAnchoredPosition({0, smallGap});
    // Only the panel is switched off. This component sits on the canvas object over it, so
    // EachFrame goes on and can see F1.
    _panel->SetActive(false);
}

void DeveloperConsole::EachFrame() {
    if (Input::WasKeyPressed(Key::F1)) {
        Show(!_panel->IsActive());
        return;
    }
    if (!_panel->IsActive()) {
        return;
    }
    if (Input::WasKeyPressed(Key::Escape)) {
        Input::TakeRelease(Key::Escape);
        Show(false);
    } else if (Input::WasKeyPressed(Key::Up) && _recalled < _written.size()) {
        ++_recalled;
        // With "a" and "b" written, the first Up sets _recalled to 1 and reads index 1, "b"; the
        // second reads index 0, "a". A third does nothing, as 2 < 2 fails.
        _input->SetText(_written[_written.size() - _recalled]);
    }
}

void DeveloperConsole::Show(bool isOpen) {
    _panel->SetActive(isOpen);
    if (isOpen) {
        _input->BeginEditing();
    }
}

void DeveloperConsole::Run(const std::string& line) {
    if (!line.empty()) {
        std::string answer;
        Console::Run(line, answer);
        Print("> " + line);
        if (const std::string_view shown = Trim(answer); !shown.empty()) {
            Print(std::string(shown));
        }
        _written.push_back(line);
    }
    _recalled = 0;
    _input->SetText("");
    _input->BeginEditing(); // the key that sent the line has ended it
}

void DeveloperConsole::Print(const std::string& text) {
    for (const std::string& line : Split(text, '\n')) {
        _printed.push_back(line);
    }
    if (_printed.size() > shownLines) {
        // Keeps the newest lines: of 20, the first 4 go.
        _printed.erase(_printed.begin(), _printed.end() - shownLines);
    }
    _output->SetText(Join(_printed, "\n"));
}

} // namespace ui
