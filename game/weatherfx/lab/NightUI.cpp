#include "game/weatherfx/lab/NightUI.h"

#include "engine/core/Format.h"
#include "engine/ui/Canvas.h"
#include "game/ui/Theme.h"

#include <utility>

using namespace engine;

namespace weatherfx {

COMPONENT_CODE(NightUI)

namespace {

// The interface's controls are made for thumbs on a phone.
constexpr float size = 0.5f;
constexpr float minimisedWidth = 188.0f;

SceneObject& AddLine(SceneObject& parent, float height) {
    LinearLayout& row = ui::AddRow(parent, ui::smallGap);
    row.alignment = ChildAlignment::MiddleLeft;
    row.GetObject().AddComponent<LayoutElement>().preferredSize.y = height;
    return row.GetObject();
}

} // namespace

NightUI& NightUI::RunWindow(std::string heading, Vector2 corner, float expandedWidth) {
    SceneObject& screen = SceneObject::Create(heading + " Window");
    screen.AddComponent<Canvas>().order = 500;
    Image& panel = ui::AddPanel(screen, heading, ui::PanelKind::Glass);
    panel.GetComponent<RectTransform>()->Place({0, 1}, {corner.x, -corner.y}, {expandedWidth / size, 100});
    SceneObject& object = panel.GetObject();
    object.SetLocalScale(Vector3::One() * size);
    auto& column = object.AddComponent<LinearLayout>();
    column.spacing = 8;
    column.padding = {20, 20, 20, 16};
    object.AddComponent<SizeFitter>();

    auto& window = object.AddComponent<NightUI>();
    window._width = expandedWidth / size;
    SceneObject& head = AddLine(object, 52);
    ui::AddText(head, std::move(heading), ui::TextKind::Title, ui::colors::snow);
    ui::AddSpace(head);
    Button& fold = ui::AddIconButton(head, ui::Icon::Minus, ui::ButtonKind::Dark, 44);
    fold.OnClicked.Add(&window, [&window] { window.SetMinimised(!window._isMinimised); });
    window._body = &ui::AddColumn(object, 6).GetObject();
    return window;
}

void NightUI::Close(Ref<NightUI>& window) {
    if (window) {
        window->_refresh.clear();
        window->GetObject().GetParent()->Destroy();
    }
    window = nullptr;
}

void NightUI::SetMinimised(bool minimised) {
    _isMinimised = minimised;
    _body->SetActive(!minimised);
    RectTransform& rect = *GetComponent<RectTransform>();
    rect.SetSize({minimised ? minimisedWidth / size : _width, rect.GetSize().y});
}

void NightUI::Section(std::string heading) {
    SceneObject& line = AddLine(*_body, 44);
    Button& fold = ui::AddIconButton(line, ui::Icon::Minus, ui::ButtonKind::Dark, 40);
    ui::AddText(line, heading, ui::TextKind::Small, ui::colors::sun);
    _section = &ui::AddColumn(*_body, 4).GetObject();
    fold.OnClicked.Add(&fold, [folded = _section] { folded->SetActive(!folded->IsActiveSelf()); });
}

void NightUI::Label(std::function<std::string()> text) {
    engine::Label& label = ui::AddText(GetPlace(), text(), ui::TextKind::Small, ui::colors::softSnow);
    _refresh.emplace_back([&label, text = std::move(text)] { label.SetText(text()); });
}

void NightUI::Toggle(std::string label, bool& value, Action changed) {
    SceneObject& line = AddLine(GetPlace(), 62);
    engine::Toggle& toggle = ui::AddToggle(line, value);
    engine::Label& text = ui::AddText(line, std::move(label), ui::TextKind::Small, ui::colors::snow);
    text.takesPointers = true;
    auto& words = text.GetObject().AddComponent<Button>();
    words.OnClicked.Add(&words, [&toggle] { toggle.SetOn(!toggle.IsOn()); });
    toggle.OnChanged.Add(&toggle, [&value, changed = std::move(changed)](bool on) {
        value = on;
        if (changed) {
            changed();
        }
    });
    _refresh.emplace_back([&toggle, &value] { toggle.SetOnSilently(value); });
}

void NightUI::Slider(std::string label, float& value, float least, float most, Action changed) {
    SceneObject& line = AddLine(GetPlace(), 52);
    engine::Label& text = ui::AddText(line, label, ui::TextKind::Small, ui::colors::snow);
    text.GetObject().AddComponent<LayoutElement>().preferredSize.x = 270;
    engine::Slider& slider = ui::AddSlider(line, least, most, value);
    slider.GetComponent<LayoutElement>()->flexibleSize.x = 1;
    slider.OnChanged.Add(&slider, [&value, changed = std::move(changed)](float chosen) {
        value = chosen;
        if (changed) {
            changed();
        }
    });
    _refresh.emplace_back([&slider, &text, &value, label = std::move(label)] {
        text.SetText(Format("{0}: {1:0.00}", label, value));
        slider.SetValueSilently(value);
    });
}

void NightUI::List(std::vector<std::string> names, std::function<int()> current, std::function<void(int)> choose,
                   int columns) {
    SceneObject* line = nullptr;
    for (int i = 0; i < static_cast<int>(names.size()); ++i) {
        if (i % columns == 0) {
            line = &AddLine(GetPlace(), 48);
            line->GetComponent<LinearLayout>()->expandsWidth = true;
        }
        const std::string& name = names[static_cast<std::size_t>(i)];
        SceneObject& entry = line->AddChild(name);
        auto& face = entry.AddComponent<Image>();
        face.box = ui::MakePanelStyle(ui::PanelKind::Glass);
        entry.AddComponent<LayoutElement>().flexibleSize.x = 1;
        auto& button = entry.AddComponent<Button>();
        engine::Label& label = ui::AddText(entry, name, ui::TextKind::Small, ui::colors::snow);
        label.GetComponent<RectTransform>()->Stretch(14, 0, 6, 0);
        label.takesPointers = false;
        button.OnClicked.Add(&button, [choose, i] { choose(i); });
        _refresh.emplace_back(
            [&label, current, i] { label.SetColor(current() == i ? ui::colors::sun : ui::colors::snow); });
    }
}

void NightUI::EachLateFrame() {
    for (const Action& refresh : _refresh) {
        refresh();
    }
}

void NightUI::WhenDragged(PointerEvent& event) {
    RectTransform& rect = *GetComponent<RectTransform>();
    const float scale = GetComponentInParents<Canvas>()->GetScale();
    rect.SetAnchoredPosition(rect.GetAnchoredPosition() + event.delta / scale);
}

} // namespace weatherfx
