#include "game/ui/focus/LetterPanel.h"

#include "engine/core/Text.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UiTweens.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/ride/RideParts.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <utility>

using namespace engine;

namespace ui {

COMPONENT_CODE(LetterPanel)

namespace {

constexpr std::array rows{"1234567890-_", "qwertyuiop/:", "asdfghjkl'&!", "zxcvbnm,.?=%"};
constexpr char first = 'g'; // the ring begins in the middle
constexpr float keyWidth = 112.0f;
constexpr float keyHeight = 84.0f;

// Nobody else hears of it.
bool TakePress(GamepadButton button) {
    const bool isPressed = Input::WasPressed(button);
    Input::TakePress(button);
    return isPressed;
}

} // namespace

void LetterPanel::Create() {
    SceneObject& object = SceneObject::Create("Letters");
    object.AddComponent<Canvas>().order = 1100; // over pop-ups, below the ring
    _instance = &object.AddComponent<LetterPanel>();
    Scenes::KeepAcrossLoads(object);
}

bool LetterPanel::IsOpen() { return _instance && _instance->_cover->IsActive(); }

// --- Its look ---

void LetterPanel::WhenCreated() {
    _cover = &GetObject().AddChild("Cover");
    _cover->AddComponent<RectTransform>().Stretch();
    _cover->AddComponent<Graphic>();
    _group = &_cover->AddComponent<CanvasGroup>();

    Image& panel = _cover->AddChild("Panel").AddComponent<Image>();
    panel.box = {.top = colors::lightNight,
                 .bottom = colors::night,
                 .shadowSize = 40.0f,
                 .shadowColor = Shade(colors::night, 0.5f).WithAlpha(0.5f)};
    _letters = panel.GetComponent<RectTransform>();
    _letters->SetAnchors({0, 0}, {1, 0}).SetPivot({0.5f, 0});

    LinearLayout& column = panel.GetObject().AddComponent<LinearLayout>();
    column.spacing = smallGap;
    column.alignment = ChildAlignment::UpperCenter;
    column.padding = {gap, gap, gap, gap};
    panel.GetObject().AddComponent<SizeFitter>();
    panel.GetObject().AddComponent<FocusArea>().kind = AreaKind::Question;
    AddLetters(panel.GetObject());
    AddLastRow(panel.GetObject());
    _cover->SetActive(false);
}

void LetterPanel::AddLetters(SceneObject& column) {
    for (const std::string_view letters : rows) {
        SceneObject& row = AddRow(column, smallGap).GetObject();
        for (const char letter : letters) {
            Button& key = AddButton(row, std::string(1, letter), ButtonKind::Quiet);
            FixSize(key, {keyWidth, keyHeight});
            const Ref<Label> print = key.GetComponentInChildren<Label>(true);
            key.OnClicked.Add(this, [print] { Input::InjectText(print->GetText()); });
            _prints.push_back(print);
            if (letter == first) {
                column.GetComponent<FocusArea>()->first = &key;
            }
        }
    }
}

void LetterPanel::AddLastRow(SceneObject& column) {
    SceneObject& row = AddRow(column, smallGap).GetObject();
    const auto add = [&row](const char* name, ButtonKind kind, float columns, const char* cap) -> Button& {
        Button& key = AddButton(row, name, kind);
        FixSize(key, {columns * (keyWidth + smallGap) - smallGap, keyHeight});
        AddKeyCap(key.GetObject(), "", cap);
        return key;
    };
    Button& capitals = add("ABC", ButtonKind::Dark, 2, "");
    _casePrint = capitals.GetComponentInChildren<Label>(true);
    capitals.OnClicked.Add(this, [this] { _wishesCapitals = !HasCapitals(); });
    add("Space", ButtonKind::Quiet, 5, "Y").OnClicked.Add(this, [] { Input::InjectText(" "); });
    add("Delete", ButtonKind::Dark, 2.5f, "X").OnClicked.Add(this, [] { Input::InjectText("\b"); });
    add("Done", ButtonKind::Good, 2.5f, "≡").OnClicked.Add(this, &LetterPanel::Finish);
}

// --- Each frame ---

void LetterPanel::EachFrame() {
    const Ref<InputField> field = InputField::GetEdited();
    const bool isNeeded = IsNeeded(field);
    if (isNeeded != IsOpen()) {
        Show(isNeeded);
    }
    if (isNeeded) {
        KeepInSight(*field);
        PrintLetters();
        TakeButtons();
    }
}

bool LetterPanel::IsNeeded(const Ref<InputField>& field) const {
    if (!field || Canvas::FindOutermost(field->GetObject())->order >= GetComponent<Canvas>()->order) {
        return false;
    }
    const Hands hands = GetHands();
    return hands == Hands::Gamepad || (IsOpen() && hands == Hands::Fingers);
}

void LetterPanel::Show(bool isOpen) {
    PushUp(0.0f);
    _cover->SetActive(isOpen);
    InputField::lettersOnScreen = isOpen ? _letters : nullptr;
    _wishesCapitals.reset();
    _group->alpha = 0.0f;
    FadeTo(*_group, 1.0f, 0.15f).SetUnscaled();
}

void LetterPanel::Finish() {
    InputField::GetEdited()->EndEditing();
    Show(false);
}

void LetterPanel::TakeButtons() {
    using enum GamepadButton;
    if (IsDeleting()) {
        Input::InjectText("\b");
    } else if (TakePress(North)) {
        Input::InjectText(" ");
    } else if (TakePress(East)) {
        InputField::GetEdited()->CancelEditing();
        Show(false);
    } else if (TakePress(Start)) {
        Finish();
    }
}

// The last letter at the press, and soon one after the other while it is held.
bool LetterPanel::IsDeleting() {
    constexpr double patience = 0.45, interval = 0.07; // seconds
    const bool isPressed = TakePress(GamepadButton::West);
    if (!isPressed && (!Input::IsHeld(GamepadButton::West) || !_deletePause.IsOver())) {
        return false;
    }
    _deletePause.Begin(isPressed ? patience : interval);
    return true;
}

// The panel pushes it up as it comes.
void LetterPanel::KeepInSight(const InputField& field) {
    const float bottom = field.GetComponent<RectTransform>()->GetWorldCorners()[0].y - _pushed;
    const float top = _letters->GetWorldCorners()[1].y + gap * GetComponent<Canvas>()->GetScale();
    PushUp(std::max(top - bottom, 0.0f) * _group->alpha);
}

void LetterPanel::PushUp(float pixels) {
    _pushed = pixels;
    Canvas::PushUp(pixels, GetComponent<Canvas>()->order);
}

// --- Capitals ---

bool LetterPanel::HasCapitals() const {
    const InputField& field = *InputField::GetEdited();
    const std::string& text = field.GetText();
    const std::string example = field.placeholder ? field.placeholder->GetText() : "";
    const bool isName = !example.empty() && std::isupper(static_cast<unsigned char>(example.front()));
    const bool isNewWord = text.empty() || field.IsAllMarked() || text.back() == ' ';
    return _wishesCapitals.value_or(isName && isNewWord);
}

void LetterPanel::PrintLetters() {
    const bool areCapitals = HasCapitals();
    if (std::exchange(_areCapitals, areCapitals) == areCapitals) {
        return;
    }
    for (const Ref<Label>& print : _prints) {
        print->SetText(_areCapitals ? ToUpper(print->GetText()) : ToLower(print->GetText()));
    }
    _casePrint->SetText(_areCapitals ? "abc" : "ABC");
}

} // namespace ui
