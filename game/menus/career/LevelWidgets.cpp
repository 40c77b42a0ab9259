#include "game/menus/career/LevelWidgets.h"

#include "engine/core/Format.h"
#include "engine/ui/UiTweens.h"
#include "game/career/levels/LevelSystemSO.h"
#include "game/ui/ride/RideParts.h"

#include <algorithm>

using namespace engine;
using namespace ui;
using career::LevelSystemSO;

namespace menus {

COMPONENT_CODE(LevelNumberUI)
COMPONENT_CODE(PlayerLevelUpFillBar)

static constexpr float fillSeconds = 0.5f;

static bool IsAtLastLevel() { return LevelSystemSO::Get().GetCurrentGameLevel() >= LevelSystemSO::Get().GetMaxLevel(); }

static void Fill(const Ref<Image>& bar, float share) {
    Tweens::KillOf(*bar);
    FillTo(*bar, share, fillSeconds).SetEase(Ease::OutCubic).SetUnscaled();
}

// --- LevelNumberUI ---

void LevelNumberUI::UpdateCurrentLevelNumber() {
    const LevelSystemSO& levels = LevelSystemSO::Get();
    if (_levelNumberText) {
        _levelNumberText->SetText(Format(format, levels.GetCurrentGameLevel()));
        _levelNumberText->SetColor(IsAtLastLevel() ? highlightedColor : normalColor);
    }
    if (fillImage) {
        Fill(fillImage, IsAtLastLevel() ? 1.0f : levels.GetCurrentFillAmount());
    }
    UpdateXPText();
}

void LevelNumberUI::UpdateXPText() const {
    if (_xpText) {
        const LevelSystemSO& levels = LevelSystemSO::Get();
        _xpText->SetText(IsAtLastLevel() ? "Max Level Reached"
                                         : Format("{0}/{1}XP", levels.GetCurrentExp(), levels.GetCurrentLevelXP()));
    }
}

// --- PlayerLevelUpFillBar ---

PlayerLevelUpFillBar& PlayerLevelUpFillBar::Add(SceneObject& parent, Vector2 size) {
    constexpr float discSize = 78.0f;
    LinearLayout& row = AddRow(parent, 14.0f);
    row.alignment = ChildAlignment::MiddleCenter;
    PlayerLevelUpFillBar& bars = row.GetObject().AddComponent<PlayerLevelUpFillBar>();
    for (int i = 0; i < groupSize; ++i) {
        Bar bar;
        SceneObject& container = row.GetObject().AddChild("Level");
        FixSize(container.AddComponent<RectTransform>(), {(size.x - 14.0f * (groupSize - 1)) / groupSize, size.y});
        bar.container = &container;
        bar.fill = &AddProgressBar(container, colors::sky);
        bar.fill->GetObject()
            .GetParent()
            ->GetComponent<RectTransform>()
            ->SetAnchors({0, 0.5f}, {1, 0.5f})
            .SetOffsets({discSize * 0.5f, -10}, {0, 10});
        Image& disc = container.AddChild("Disc").AddComponent<Image>();
        disc.takesPointers = false;
        disc.box = {.radius = discSize / 2, .border = 4, .borderTop = colors::snow, .borderBottom = colors::snow};
        disc.GetComponent<RectTransform>()->Place({0, 0.5f}, {}, {discSize, discSize});
        bar.disc = &disc;
        bar.levelText = &AddLine(disc.GetObject(), " ", 36, colors::snow, true, HorizontalAlignment::Center);
        bar.levelText->GetComponent<RectTransform>()->Stretch();
        bars.playerLevelUpFillBarDatas.push_back(bar);
    }
    return bars;
}

std::vector<std::vector<int>> PlayerLevelUpFillBar::SplitNumbers(const std::vector<int>& numbers, int size) {
    std::vector<std::vector<int>> groups;
    for (const int number : numbers) {
        if (groups.empty() || static_cast<int>(groups.back().size()) == size) {
            groups.emplace_back();
        }
        groups.back().push_back(number);
    }
    return groups;
}

void PlayerLevelUpFillBar::SetPlayerLevelUpFillBar(int currentLevel) {
    std::vector<int> levels;
    for (const career::PlayerLevelUpData& row : LevelSystemSO::Get().GetPlayerLevelUpDatas()) {
        levels.push_back(row._level);
    }
    const auto groups = SplitNumbers(levels, groupSize);
    const auto group = std::ranges::find_if(
        groups, [&](const std::vector<int>& each) { return std::ranges::count(each, currentLevel) > 0; });
    for (std::size_t i = 0; i < playerLevelUpFillBarDatas.size(); ++i) {
        const Bar& bar = playerLevelUpFillBarDatas[i];
        const bool isUsed = group != groups.end() && i < group->size();
        bar.container->SetActive(isUsed);
        if (!isUsed) {
            continue;
        }
        const int level = (*group)[i];
        const Color color = level < currentLevel    ? colors::leaf
                            : level == currentLevel ? colors::sky
                                                    : colors::lightNight;
        bar.levelText->SetText(std::to_string(level));
        bar.disc->SetColor(color);
        bar.fill->SetFillAmount(0);
        Fill(bar.fill, level < currentLevel || IsAtLastLevel() ? 1.0f
                       : level == currentLevel                 ? LevelSystemSO::Get().GetCurrentFillAmount()
                                                               : 0.0f);
    }
}

} // namespace menus
