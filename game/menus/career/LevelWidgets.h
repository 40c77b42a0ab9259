#pragma once
// LevelNumberUI: the player's master level, with what he has gathered for the next one. PlayerLevelUpFillBar: the four
// levels around his, a bar for each.
//
//   LevelNumberUI& level = card.AddComponent<LevelNumberUI>();
//   level._levelNumberText = &AddBadge(card, " ");
//   level.UpdateCurrentLevelNumber(); // it also follows what he gains while it is shown

#include "engine/ui/Controls.h"
#include "game/career/levels/ExpAddEventData.h"

#include <vector>

namespace menus {

class LevelNumberUI : public engine::Component {
    COMPONENT(LevelNumberUI, Component)

public:
    std::string format = "{0}";
    engine::Ref<engine::Image> fillImage; // may be none, and so may the texts
    engine::Ref<engine::Label> _levelNumberText;
    engine::Ref<engine::Label> _xpText; // "250/1000XP"
    engine::Color normalColor = engine::Color::White();
    engine::Color highlightedColor = engine::Color::White(); // at the last level
    FIELDS(format, fillImage, _levelNumberText, _xpText, normalColor, highlightedColor)

    void UpdateCurrentLevelNumber();
    // For the channel of gained experience.
    void OnExpAdd(std::shared_ptr<career::ExpAddEventData> /*gained*/) { UpdateCurrentLevelNumber(); }

private:
    void UpdateXPText() const;
};

class PlayerLevelUpFillBar : public engine::Component {
    COMPONENT(PlayerLevelUpFillBar, Component)

public:
    static constexpr int groupSize = 4;
    static PlayerLevelUpFillBar& Add(engine::SceneObject& parent, engine::Vector2 size);

    struct Bar {
        engine::Ref<engine::SceneObject> container;
        engine::Ref<engine::Label> levelText;
        engine::Ref<engine::Image> disc;
        engine::Ref<engine::Image> fill;
        RECORD(Bar, container, levelText, disc, fill)
    };
    std::vector<Bar> playerLevelUpFillBarDatas;
    FIELDS(playerLevelUpFillBarDatas)

    void SetPlayerLevelUpFillBar(int currentLevel);

    static std::vector<std::vector<int>> SplitNumbers(const std::vector<int>& numbers, int size);
};

} // namespace menus
