#include "engine/scene/SceneObject.h"
#include "game/ui/PressedLook.h"
#include "game/ui/ShrinkToFit.h"
#include "game/ui/SwitchLook.h"
#include "game/ui/Theme.h"
#include "game/ui/buttons/Price.h"
#include "game/ui/sounds/ButtonSoundManager.h"

namespace ui {

using namespace engine;

namespace {

constexpr float buttonDepth = 8.0f;
constexpr float smallestWidth = 160.0f; // of what has no text of its own to fit

struct ButtonColors {
    Color face;
    Color text;
};

ButtonColors GetColors(ButtonKind kind) {
    switch (kind) {
    case ButtonKind::Primary:
        return {colors::sun, Color::FromHex(0x4A2B00)};
    case ButtonKind::Good:
        return {colors::leaf, colors::snow};
    case ButtonKind::Info:
        return {colors::sky, colors::snow};
    case ButtonKind::Danger:
        return {colors::berry, colors::snow};
    case ButtonKind::Quiet:
        return {colors::shadedPaper, colors::ink};
    case ButtonKind::Dark:
        break;
    }
    return {colors::lightNight, colors::snow};
}

// A thick face whose content lies in a row on top of it.
Button& AddFace(SceneObject& parent, std::string name, ButtonKind kind, float height) {
    SceneObject& object = parent.AddChild(std::move(name));
    const Color face = GetColors(kind).face;
    Image& image = object.AddComponent<Image>();
    image.box = {.top = Shade(face, 1.2f),
                 .bottom = Shade(face, 0.97f),
                 .radius = height * 0.34f,
                 .border = 2.5f,
                 .borderTop = Shade(face, 1.55f),
                 .borderBottom = Shade(face, 0.97f),
                 .depth = buttonDepth,
                 .depthColor = Shade(face, 0.7f),
                 .shadowSize = 12.0f,
                 .shadowOffset = {0, -6},
                 .shadowColor = colors::night.WithAlpha(0.28f)};
    Button& button = object.AddComponent<Button>();
    button.pressedColor = {0.94f, 0.94f, 0.94f, 1.0f};
    button.disabledColor = Color::White(); // PressedLook shows it
    LinearLayout& row = object.AddComponent<LinearLayout>();
    row.isVertical = false;
    row.spacing = 14.0f;
    row.alignment = ChildAlignment::MiddleCenter;
    object.AddComponent<LayoutElement>().preferredSize.y = height;
    object.AddComponent<PressedLook>();
    button.OnClicked.AddAuthored(&object.AddComponent<ButtonOnClickSound>(), &ButtonOnClickSound::OnClick);
    return button;
}

} // namespace

Button& AddButton(SceneObject& parent, std::string text, ButtonKind kind, std::optional<Icon> icon) {
    Button& button = AddFace(parent, text, kind, controlHeight);
    SceneObject& object = button.GetObject();
    LinearLayout& row = *object.GetComponent<LinearLayout>();
    row.padding.x = icon ? 28.0f : 40.0f;
    row.padding.z = 40.0f;
    const Color color = GetColors(kind).text;
    if (icon) {
        Image& picture = AddIcon(object, *icon, 48.0f, color);
        if (IsTaken(*icon)) {
            Price& price = object.AddComponent<Price>();
            price.words = text;
            price.cost = Cost{*icon};
            price.picture = &picture;
        }
    }
    const Label& label = AddText(object, std::move(text), TextKind::Title, color);
    const float width =
        label.GetPreferredSize().x + row.padding.x + row.padding.z + (icon ? 48.0f + row.spacing : 0.0f);
    button.GetComponent<RectTransform>()->SetSize({width, controlHeight});
    return button;
}

Button& AddIconButton(SceneObject& parent, Icon icon, ButtonKind kind, float size) {
    Button& button = AddFace(parent, std::string(ToText(icon)), kind, size);
    AddIcon(button.GetObject(), icon, size * 0.56f, GetColors(kind).text);
    if (icon == Icon::Close || icon == Icon::Back) {
        button.GetComponent<ButtonOnClickSound>()->soundType = ButtonSoundType::Close;
    }
    LayoutElement& element = *button.GetComponent<LayoutElement>();
    element.smallestSize = {size, size};
    element.preferredSize = {size, size};
    button.GetComponent<RectTransform>()->SetSize({size, size});
    return button;
}

Toggle& AddToggle(SceneObject& parent, bool isOn) {
    SceneObject& object = parent.AddChild("Toggle");
    object.AddComponent<RectTransform>().SetSize({112.0f, 62.0f});
    Toggle& toggle = object.AddComponent<Toggle>();
    toggle.SetOnSilently(isOn);
    object.AddComponent<SwitchLook>();
    return toggle;
}

Slider& AddSlider(SceneObject& parent, float lowest, float highest, float value) {
    constexpr float knobSize = 52.0f;
    SceneObject& object = parent.AddChild("Slider");
    object.AddComponent<RectTransform>().SetSize({420.0f, 64.0f});
    object.AddComponent<LayoutElement>().smallestSize.x = smallestWidth;
    object.AddComponent<Graphic>(); // the whole height can be touched

    // The knob's middle moves along this, so that it never hangs over an end.
    SceneObject& track = object.AddChild("Track");
    track.AddComponent<RectTransform>().SetAnchors({0, 0.5f}, {1, 0.5f}).SetSizeDelta({-knobSize, 18.0f});
    const auto addBar = [&track](const char* name, Color color) -> Image& {
        Image& bar = track.AddChild(name).AddComponent<Image>();
        bar.takesPointers = false;
        bar.box = {.top = Shade(color, 0.92f), .bottom = color, .radius = 9.0f};
        return bar;
    };
    addBar("Rail", colors::track).GetComponent<RectTransform>()->Stretch(-9, 0, -9, 0);
    RectTransform& fill = *addBar("Fill", colors::sky).GetComponent<RectTransform>();
    fill.Stretch(-9, 0, 0, 0);

    Image& knob = track.AddChild("Knob").AddComponent<Image>();
    knob.takesPointers = false;
    knob.box = {.bottom = colors::shadedPaper,
                .radius = knobSize / 2,
                .border = 2.0f,
                .borderBottom = colors::track,
                .shadowSize = 10.0f,
                .shadowOffset = {0, -4}};
    RectTransform& handle = *knob.GetComponent<RectTransform>();
    handle.SetAnchors({0, 0.5f}, {0, 0.5f}).SetSizeDelta({knobSize, knobSize});
    Image& dot = knob.GetObject().AddChild("Dot").AddComponent<Image>();
    dot.takesPointers = false;
    dot.SetColor(colors::sky);
    dot.box.radius = 9.0f;
    dot.GetComponent<RectTransform>()->SetSize({18.0f, 18.0f});

    Slider& slider = object.AddComponent<Slider>();
    slider.targetGraphic = &knob;
    slider.fill = &fill;
    slider.handle = &handle;
    slider.SetRange(lowest, highest);
    slider.SetValueSilently(value);
    return slider;
}

Dropdown& AddDropdown(SceneObject& parent, std::vector<std::string> options, int value) {
    Image& panel = AddPanel(parent, "Dropdown", PanelKind::Inset);
    SceneObject& object = panel.GetObject();
    panel.GetComponent<RectTransform>()->SetSize({420.0f, controlHeight - buttonDepth});
    object.AddComponent<LayoutElement>().smallestSize.x = smallestWidth;
    Label& label = AddText(object, {}, TextKind::Body);
    label.GetComponent<RectTransform>()->Stretch(gap, 0, 72, 0);
    TextStyle style = label.GetStyle();
    style.wraps = false;
    style.overflow = TextOverflow::Ellipsis;
    label.SetStyle(style);
    AddIcon(object, Icon::Down, 40.0f, colors::softInk)
        .GetComponent<RectTransform>()
        ->Place({1, 0.5f}, {-22, 0}, {40, 40});
    Dropdown& dropdown = object.AddComponent<Dropdown>();
    dropdown.label = &label;
    dropdown.listLook = MakePanelStyle(PanelKind::Card);
    dropdown.listLook.shadowSize = 40.0f;
    dropdown.chosenColor = colors::sun.WithAlpha(0.3f);
    dropdown.SetOptions(std::move(options));
    dropdown.SetValueSilently(value);
    return dropdown;
}

Label& ShowAsWritten(Label& label) {
    TextStyle style = label.GetStyle();
    style.hasTags = false;
    label.SetStyle(style);
    return label;
}

InputField& AddInputField(SceneObject& parent, std::string placeholder) {
    Image& panel = AddPanel(parent, "Input", PanelKind::Inset);
    SceneObject& object = panel.GetObject();
    panel.GetComponent<RectTransform>()->SetSize({420.0f, controlHeight - buttonDepth});
    object.AddComponent<LayoutElement>().smallestSize.x = smallestWidth;
    const auto addLabel = [&object](std::string text, Color color) -> Label& {
        Label& label = ShowAsWritten(AddText(object, std::move(text), TextKind::Body, color));
        TextStyle style = label.GetStyle();
        style.wraps = false;
        style.overflow = TextOverflow::Cut;
        label.SetStyle(style);
        ShrinkToFit(label); // a long name stays in sight to its end, where one writes on
        label.GetComponent<RectTransform>()->Stretch(gap, 0, gap, 0);
        return label;
    };
    InputField& field = object.AddComponent<InputField>();
    field.placeholder = &addLabel(std::move(placeholder), colors::softInk);
    field.label = &addLabel({}, colors::ink);
    return field;
}

} // namespace ui
