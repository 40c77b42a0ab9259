#include "game/ui/ride/NamedTabs.h"

#include "engine/input/Input.h"
#include "game/ui/focus/FocusSearch.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/sounds/ButtonSoundManager.h"

using namespace engine;

namespace ui {

COMPONENT_CODE(NamedTabs)

void NamedTabs::WhenCreated() {
    for (int i = 0; i < static_cast<int>(buttons.size()); ++i) {
        buttons[static_cast<std::size_t>(i)]->OnClicked.Add(this, [this, i] { Choose(i); });
    }
}

void NamedTabs::EachFrame() {
    for (const auto& [shoulder, step] :
         {std::pair{GamepadButton::LeftShoulder, -1}, {GamepadButton::RightShoulder, 1}}) {
        const int next = _chosen + step;
        if (Input::WasPressed(shoulder) && next >= 0 && next < static_cast<int>(buttons.size()) &&
            IsWithinReach(*buttons[static_cast<std::size_t>(next)])) {
            Input::TakePress(shoulder);
            Choose(next);
        }
    }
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
        button.OnClicked.AddAuthored(&face.GetObject().AddComponent<ButtonOnClickSound>(),
                                     &ButtonOnClickSound::OnClick);
        tabs.buttons.emplace_back(&button);
    }
    for (const auto& [cap, edge] : {std::pair{"LB", 0.0f}, {"RB", 1.0f}}) {
        SceneObject& key = AddKeyCap(rail.GetObject(), "", cap).GetObject();
        key.GetOrAddComponent<LayoutElement>().isIgnored = true;
        key.GetComponent<RectTransform>()->Place({edge, 1.0f}, {edge > 0.5f ? -20.0f : 20.0f, 22.0f}, {42, 42});
    }
    tabs.ChooseSilently(0);
    return tabs;
}

} // namespace ui
