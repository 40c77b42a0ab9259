#pragma once
// SkillTreeControllerNew: the skill tree: a banyan tree at dusk, with a lantern for each skill that is lit when the
// player buys it. SkillTreeBuyResolver: what he gets for it.

#include "engine/ui/Controls.h"
#include "game/career/skills/SkillTree.h"
#include "game/menus/career/FestiveParts.h"
#include "game/ui/screens/CanvasScreen.h"

namespace menus {

struct SkillTreeBuyResolver {
    // Changes the records that own the limits; a part of the purchase.
    static void OnSkillTreeItemBought(const career::SkillTreeSO& skill);
};

class SkillTreeControllerNew : public ui::CanvasScreen {
    COMPONENT(SkillTreeControllerNew, CanvasScreen)

public:
    static void Build(engine::SceneObject& root);

    // A lantern.
    struct SkillTreeItemCard {
        std::int32_t skillTreeId = 0;
        engine::Ref<Sway> string;
        engine::Ref<engine::SceneObject> glow;
        engine::Ref<engine::Image> dark;
        engine::Ref<engine::SceneObject> lit;
        engine::Ref<engine::Image> icon;
        engine::Ref<engine::SceneObject> ring;
        engine::Ref<engine::Button> button;
        engine::Ref<engine::Label> label;
        RECORD(SkillTreeItemCard, skillTreeId, string, glow, dark, lit, icon, ring, button, label)
    };

    std::vector<SkillTreeItemCard> _skillTreeItemCards;
    engine::Ref<engine::Label> _skillsBoughtCount;
    engine::Ref<engine::SceneObject> details;
    engine::Ref<engine::Label> keys;
    engine::Ref<engine::Button> _buyButton;
    engine::Ref<engine::Label> reason; // why it can't be bought
    FIELDS(_skillTreeItemCards, _skillsBoughtCount, details, keys, _buyButton, reason)

protected:
    void OnInit() override;
    void OnOpenStart() override;

private:
    void Choose(std::size_t card);
    void OnBuyButtonClicked();
    void BuyChosen();
    void UpdateUI();
    void UpdateSkillsCount();
    void ShowDetails(const career::SkillTreeSO& skill);
    const career::SkillTreeSO& GetSkill(const SkillTreeItemCard& card) const;

    std::size_t _chosen = 0;
};

} // namespace menus
