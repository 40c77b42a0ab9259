/*
 * Keeps a chosen option within the list of options and builds the list of rows anew each time it
 * opens. Open lays a cover over the outermost canvas, AddPanel places the panel on it and AddRow
 * fills in the rows; tapping a row closes the list and goes through SetValue, while tapping the
 * cover only closes it. Close destroys the cover and with it all that was built, so nothing of the
 * list outlives a choice.
 */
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

namespace {

constexpr float gap = 8.0f; // between list and control, and to the end of the screen

} // namespace

// --- The value ---

void Dropdown::SetOptions(std::vector<std::string> options) {
    // Rows of an open list carry places in the old options, so the list has to go before these are
    // replaced.
    Close();
    _options = std::move(options);
    SetValueSilently(_value);
}

void Dropdown::SetValue(int value) {
    const int before = _value;
    SetValueSilently(value);
    // Compares after the limiting: with three options and a value of 2, setting 7 gives 2 again
    // and raises nothing.
    if (_value != before) {
        OnChanged.Raise(_value);
    }
}

void Dropdown::SetValueSilently(int value) {
    // The upper limit comes first: without options it is -1, which the lower limit then lifts to
    // 0.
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
    // A second list would take the place of the first in _list, and Close could no longer reach
    // the first.
    if (IsOpen() || _options.empty() || !canvas || !IsInteractable()) {
        return;
    }
    SceneObject& cover = canvas->GetObject().AddChild("Options");
    _list = &cover;
    cover.AddComponent<RectTransform>().Stretch();
    cover.AddComponent<Graphic>();
    cover.AddComponent<Button>().OnClicked.Add(this, &Dropdown::Close);

    // The corners go through world space into that of the cover, where AddPanel can measure them
    // against the screen.
    const auto corners = GetComponent<RectTransform>()->GetWorldCorners();
    const Vector3 bottomLeft = cover.InverseTransformPoint(corners[0]);
    const Vector3 topRight = cover.InverseTransformPoint(corners[2]);
    AddPanel(cover, {{bottomLeft.x, bottomLeft.y}, {topRight.x, topRight.y}});
}

// Below the control, or above it where there is more room.
void Dropdown::AddPanel(SceneObject& cover, Rect control) {
    const Rect screen = cover.GetComponent<RectTransform>()->GetRect();
    const float rowHeight = control.GetSize().y;
    const float rowsHeight = rowHeight * static_cast<float>(_options.size());
    // One gap lies between control and list, the other between list and screen end.
    const float roomBelow = control.min.y - screen.min.y - 2.0f * gap;
    const float roomAbove = screen.max.y - control.max.y - 2.0f * gap;
    const float edge = listLook.radius; // above the first row and below the last
    const float wanted = rowsHeight + 2.0f * edge;
    // With five rows of 40 and a radius of 10, 220 are wanted. Given 150 below and 300 above, it
    // opens upwards in full; given 150 below and 100 above, it stays below, is cut to 150 and
    // scrolls.
    const bool opensUp = wanted > roomBelow && roomAbove > roomBelow;

    SceneObject& panel = cover.AddChild("Panel");
    const Vector2 size{control.GetSize().x, std::min(wanted, opensUp ? roomAbove : roomBelow)};
    panel.AddComponent<RectTransform>().Place({0, opensUp ? 0.0f : 1.0f}, {}, size);
    panel.SetLocalPosition({control.min.x, opensUp ? control.max.y + gap : control.min.y - gap, 0});
    Image& back = panel.AddComponent<Image>();
    back.SetColor(targetGraphic ? targetGraphic->GetColor() : Color::White());
    back.box = listLook;

    SceneObject& view = panel.AddChild("View");
    view.AddComponent<RectTransform>().Stretch(0, edge, 0, edge);
    view.AddComponent<Mask>();
    SceneObject& rows = view.AddChild("Rows");
    rows.AddComponent<RectTransform>().Place({0, 1}, {}, {size.x, rowsHeight});
    for (int option = 0; option < static_cast<int>(_options.size()); ++option) {
        AddRow(rows, option, rowHeight);
    }
    ScrollView& scrolling = view.AddComponent<ScrollView>();
    scrolling.content = rows.GetComponent<RectTransform>();
    // At least 1, so that a single option does not divide by zero. Of five options, the first
    // gives 1, the third 0.5 and the last 0.
    const float lastRow = std::max(static_cast<float>(_options.size()) - 1.0f, 1.0f);
    scrolling.SetNormalizedPosition({0, 1.0f - static_cast<float>(_value) / lastRow});
}

void Dropdown::AddRow(SceneObject& rows, int option, float height) {
    SceneObject& row = rows.AddChild("Option");
    // Rows hang down from the top edge: at a height of 40, option 2 reaches from -80 to -120.
    const float top = -height * static_cast<float>(option);
    row.AddComponent<RectTransform>().SetAnchors({0, 1}, {1, 1}).SetOffsets({0, top - height}, {0, top});
    row.AddComponent<Image>().SetColor(chosenColor);
    Button& button = row.AddComponent<Button>();
    // Each row has an image in chosenColor, and the button's colour lets it show only for the
    // chosen option or while pressed.
    button.normalColor = option == _value ? Color::White() : Color::Clear();
    button.pressedColor = Color::White();
    button.OnClicked.Add(this, [this, option] {
        // Closed first, so that whoever hears OnChanged finds no open list and may set new options
        // or open it again.
        Close();
        SetValue(option);
    });

    SceneObject& writing = row.AddChild("Text");
    RectTransform& place = writing.AddComponent<RectTransform>();
    Label& text = writing.AddComponent<Label>();
    text.SetText(_options[static_cast<std::size_t>(option)]);
    if (label) {
        const RectTransform& own = *label->GetComponent<RectTransform>();
        place.SetAnchors(own.GetAnchorMin(), own.GetAnchorMax()).SetOffsets(own.GetOffsetMin(), own.GetOffsetMax());
        text.SetStyle(label->GetStyle());
        text.SetColor(label->GetColor());
        text.SetMargin(label->GetMargin());
    }
}

} // namespace engine
