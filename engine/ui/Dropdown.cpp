#include "engine/ui/Dropdown.h"

#include "engine/scene/SceneObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Mask.h"
#include "engine/ui/ScrollView.h"

#include <algorithm>

namespace engine {

COMPONENT_CODE(Dropdown)

// --- The value ---

void Dropdown::SetOptions(std::vector<std::string> options) {
    Close();
    _options = std::move(options);
    SetValueSilently(_value);
}

void Dropdown::SetValue(int value) {
    const int before = _value;
    SetValueSilently(value);
    if (_value != before) {
        OnChanged.Raise(_value);
    }
}

void Dropdown::SetValueSilently(int value) {
    _value = std::max(std::min(value, static_cast<int>(_options.size()) - 1), 0);
    ShowOption();
}

void Dropdown::ShowOption() {
    if (label) {
        label->SetText(_options.empty() ? "" : _options[static_cast<std::size_t>(_value)]);
    }
}

void Dropdown::WhenEnabled() {
    Selectable::WhenEnabled();
    ShowOption();
}

void Dropdown::WhenDisabled() {
    Selectable::WhenDisabled();
    Close();
}

void Dropdown::EachLateFrame() {
    Selectable::EachLateFrame();
    if (IsOpen() && !IsInteractable()) {
        Close(); // its screen was hidden
    }
}

void Dropdown::WhenPointerClicked(PointerEvent& event) {
    if (!event.isUsed) {
        Open();
    }
}

// --- The list ---

void Dropdown::Close() {
    if (_list) {
        _list->Destroy();
        _list = nullptr;
    }
}

void Dropdown::Open() {
    const Canvas* canvas = Canvas::FindOutermost(GetObject());
    if (IsOpen() || _options.empty() || !canvas || !IsInteractable()) {
        return;
    }
    SceneObject& cover = canvas->GetObject().AddChild("Options");
    _list = &cover;
    const Rect screen = cover.AddComponent<RectTransform>().Stretch().GetRect();
    cover.AddComponent<Graphic>();
    cover.AddComponent<Button>().OnClicked.Add(this, &Dropdown::Close);

    // Below the control, or above it where there is more room.
    const auto corners = GetComponent<RectTransform>()->GetWorldCorners();
    const Vector3 bottomLeft = cover.InverseTransformPoint(corners[0]);
    const Vector3 topRight = cover.InverseTransformPoint(corners[2]);
    const float rowHeight = topRight.y - bottomLeft.y;
    const float roomBelow = bottomLeft.y - screen.min.y;
    const float roomAbove = screen.max.y - topRight.y;
    const float wanted = rowHeight * static_cast<float>(_options.size());
    const bool opensUp = wanted > roomBelow && roomAbove > roomBelow;

    SceneObject& view = cover.AddChild("View");
    RectTransform& area = view.AddComponent<RectTransform>();
    const Vector2 size{topRight.x - bottomLeft.x, std::min(wanted, opensUp ? roomAbove : roomBelow)};
    area.Place({0, opensUp ? 0.0f : 1.0f}, {}, size);
    view.SetLocalPosition({bottomLeft.x, opensUp ? topRight.y : bottomLeft.y, 0});
    view.AddComponent<Image>().box = listLook;
    view.AddComponent<Mask>();

    SceneObject& rows = view.AddChild("Rows");
    RectTransform& content = rows.AddComponent<RectTransform>();
    content.Place({0, 1}, {}, {size.x, wanted});
    ScrollView& scrolling = view.AddComponent<ScrollView>();
    scrolling.content = &content;
    for (int option = 0; option < static_cast<int>(_options.size()); ++option) {
        AddRow(rows, option, rowHeight);
    }
    const float lastRow = std::max(static_cast<float>(_options.size()) - 1.0f, 1.0f);
    scrolling.SetNormalizedPosition({0, 1.0f - static_cast<float>(_value) / lastRow});
}

void Dropdown::AddRow(SceneObject& rows, int option, float height) {
    SceneObject& row = rows.AddChild("Option");
    row.AddComponent<RectTransform>()
        .SetPivot({0.5f, 1})
        .SetAnchors({0, 1}, {1, 1})
        .SetOffsets({0, -height * static_cast<float>(option + 1)}, {0, -height * static_cast<float>(option)});
    Image& background = row.AddComponent<Image>();
    background.box.radius = listLook.radius;
    background.SetColor(chosenColor);
    Button& button = row.AddComponent<Button>();
    button.normalColor = option == _value ? Color::White() : Color::Clear();
    button.pressedColor = Color::White();
    button.OnClicked.Add(this, [this, option] {
        Close();
        SetValue(option);
    });

    SceneObject& writing = row.AddChild("Text");
    writing.AddComponent<RectTransform>().Stretch(height * 0.3f, 0, height * 0.3f, 0);
    Label& text = writing.AddComponent<Label>();
    if (label) {
        text.SetStyle(label->GetStyle());
        text.SetColor(label->GetColor());
    }
    text.SetText(_options[static_cast<std::size_t>(option)]);
}

} // namespace engine
