#pragma once
// NamedTabs: names side by side, of which one is chosen: the lists of a screen, or what a list is filtered by. The
// gamepad's shoulder buttons and the Tab key go from one to the next; of several bars the highest has them, and shows
// so.
//
//   NamedTabs& tabs = ui::AddNamedTabs(bar, {"Contracts", "Quick jobs"}, TabSize::Large);
//   tabs.OnChosen.AddAuthored(&screen, &JobBoard::ShowList);        // with the tab's number, when the player changes
//   it

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

#include <string>
#include <vector>

namespace ui {

GAME_ENUM(TabSize, int, Small, Large)

class NamedTabs : public engine::Component {
    COMPONENT(NamedTabs, Component)

public:
    static constexpr int executionOrder = -150; // before the bus changes gears

    int GetChosen() const { return _chosen; }
    void Choose(int tab); // raises the event when it changes
    void ChooseSilently(int tab);
    // Other ones, at most as many as it was made with. The first is chosen, silently.
    void SetNames(const std::vector<std::string>& names);

    engine::Event<int> OnChosen;
    TabSize size = TabSize::Small;
    std::vector<engine::Ref<engine::Button>> buttons; // each with its label as its only child
    FIELDS(OnChosen, size, buttons, _chosen, _keys)

private:
    void WhenCreated();
    void WhenEnabled() { _all.emplace_back(this); }
    void WhenDisabled() { std::erase(_all, engine::Ref<NamedTabs>(this)); }
    void EachFrame();
    void Step(int step);
    static engine::Ref<NamedTabs> FindLeading();

    static inline std::vector<engine::Ref<NamedTabs>> _all; // enabled ones

    int _chosen = 0;
    engine::Ref<engine::SceneObject> _keys; // their caps

    friend NamedTabs& AddNamedTabs(engine::SceneObject& parent, const std::vector<std::string>& names, TabSize size);
};

NamedTabs& AddNamedTabs(engine::SceneObject& parent, const std::vector<std::string>& names,
                        TabSize size = TabSize::Small);

} // namespace ui
