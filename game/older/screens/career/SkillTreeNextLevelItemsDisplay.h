#pragma once
// SkillTreeNextLevelItemsDisplay: the first skill tree, a row of skills by the level that opens them, and the levels
// that come next, of which gems buy one at a time.

#include "game/older/screens/OlderPage.h"

namespace older {

class SkillTreeNextLevelItemsDisplay : public OlderPage {
    COMPONENT(SkillTreeNextLevelItemsDisplay, OlderPage)

protected:
    OlderView Describe() const override;
    void Begin() override { ChooseCard(0); }
    void OnTab() override { ChooseCard(0); }
    void Act() override;
};

} // namespace older
