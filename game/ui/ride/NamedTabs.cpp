#include "game/ui/ride/NamedTabs.h"

#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/focus/FocusSearch.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/sounds/ButtonSoundManager.h"

#include <algorithm>
#include <tuple>

using namespace engine;

namespace ui {

COMPONENT_CODE(NamedTabs)

void NamedTabs::WhenCreated() {
    for (int i = 0; i < static_cast<int>(buttons.size()); ++i) {
        buttons[static_cast<std::size_t>(i)]->OnClicked.Add(this, [this, i] { Choose(i); });
    }
}

// One bar has the keys: the highest that can be reached, and of two the left one.
Ref<NamedTabs> NamedTabs::FindLeading() {
    Ref<NamedTabs> leading;
    Vector3 place;
    for (const Ref<NamedTabs>& bar : _all) {
        const Vector3 corner = bar->GetComponent<RectTransform>()->GetWorldCorners()[1]; // the upper left one
        const bool isBefore = corner.y > place.y + 1.0f || (corner.y > place.y - 1.0f && corner.x < place.x);
        if ((!leading || isBefore) &&
            std::ranges::any_of(bar->buttons, [](const Ref<Button>& tab) { return IsWithinReach(*tab); })) {
            leading = bar;
            place = corner;
        }
    }
    return leading;
}

// What the player has pressed goes from one tab to the next, and from the last to the first.
static int GetStep() {
    if (Input::WasKeyPressed(Key::Tab) && !Input::isTyping) {
        return Input::IsKeyHeld(Key::LeftShift) || Input::IsKeyHeld(Key::RightShift) ? -1 : 1;
    }
    return Input::WasPressed(GamepadButton::LeftShoulder)    ? -1
           : Input::WasPressed(GamepadButton::RightShoulder) ? 1
                                                             : 0;
}

void NamedTabs::EachFrame() {
    constexpr int interval = 15; // frames between two looks at which one it is
    const int step = GetStep();
    if (step != 0 || Time::GetFrameCount() % interval == 0) {
        const bool isLeading = GetHands() != Hands::Fingers && FindLeading() == this;
        _keys->SetActive(isLeading);
        if (isLeading && step != 0) {
            Input::TakePress(Key::Tab);
            Input::TakePress(GamepadButton::LeftShoulder);
            Input::TakePress(GamepadButton::RightShoulder);
            Step(step);
        }
    }
}

void NamedTabs::Step(int step) {
    const auto count = static_cast<int>(buttons.size());
    int next = _chosen;
    do {
        next = (next + step + count) % count;
    } while (!buttons[static_cast<std::size_t>(next)]->IsActiveAndEnabled());
    FocusArea::Follow(*buttons[static_cast<std::size_t>(_chosen)], *buttons[static_cast<std::size_t>(next)]);
    buttons[static_cast<std::size_t>(next)]->Click(); // heard, too
}

void NamedTabs::Choose(int tab) {
    if (tab != _chosen) {
        ChooseSilently(tab);
        OnChosen.Raise(tab);
    }
}

void NamedTabs::ChooseSilently(int tab) {
    _chosen = tab;
    for (int i = 0; i < static_cast<int>(buttons.size()); ++i) {
        SceneObject& face = buttons[static_cast<std::size_t>(i)]->GetObject();
        const bool isChosen = i == tab;
        const Color chosenColor = size == TabSize::Large ? colors::sun : colors::snow;
        face.GetComponent<Image>()->SetColor(isChosen ? chosenColor : chosenColor.WithAlpha(0.0f));
        face.GetComponentInChildren<Label>(true)->SetColor(isChosen ? colors::ink : colors::softSnow);
    }
}

void NamedTabs::SetNames(const std::vector<std::string>& names) {
    for (std::size_t i = 0; i < buttons.size(); ++i) {
        SceneObject& face = buttons[i]->GetObject();
        face.SetActive(i < names.size());
        face.GetComponentInChildren<Label>(true)->SetText(i < names.size() ? names[i] : " ");
    }
    ChooseSilently(0);
}

NamedTabs& AddNamedTabs(SceneObject& parent, const std::vector<std::string>& names, TabSize size) {
    const bool isLarge = size == TabSize::Large;
    const float height = isLarge ? 72.0f : 60.0f;
    const float margin = isLarge ? 34.0f : 28.0f;
    LinearLayout& rail = AddGlass(parent, "Tabs", false, 4.0f, {8, 8, 8, 8});
    rail.GetComponent<Image>()->box.radius = 100.0f;
    NamedTabs& tabs = rail.GetObject().AddComponent<NamedTabs>();
    tabs.size = size;
    for (const std::string& name : names) {
        Image& face = rail.GetObject().AddChild(name).AddComponent<Image>();
        face.box.radius = height / 2;
        LinearLayout& content = face.GetObject().AddComponent<LinearLayout>();
        content.isVertical = false;
        content.alignment = ChildAlignment::MiddleCenter;
        content.padding = {margin, 0, margin, 0};
        FixHeight(face, height);
        AddLine(face.GetObject(), name, isLarge ? 34.0f : 28.0f, colors::softSnow);
        Button& button = face.GetObject().AddComponent<Button>();
        ButtonOnClickSound& sound = face.GetObject().AddComponent<ButtonOnClickSound>();
        sound.soundType = ButtonSoundType::SwitchTab;
        button.OnClicked.AddAuthored(&sound, &ButtonOnClickSound::OnClick);
        tabs.buttons.emplace_back(&button);
    }
    SceneObject& keys = rail.GetObject().AddChild("Keys");
    keys.AddComponent<RectTransform>().Stretch();
    keys.AddComponent<LayoutElement>().isIgnored = true;
    for (const auto& [key, cap, edge] : {std::tuple{"", "LB", 0.0f}, {"Tab", "RB", 1.0f}}) {
        RectTransform& place = *AddKeyCap(keys, key, cap).GetComponent<RectTransform>();
        place.Place({edge, 1.0f}, {edge > 0.5f ? -20.0f : 20.0f, 22.0f}, {42, 42});
    }
    tabs._keys = &keys;
    tabs.ChooseSilently(0);
    return tabs;
}

} // namespace ui
