#pragma once
// ChestRewardScreen: chests with cash, gems and keys that nobody knows before.

#include "game/older/screens/OlderPage.h"

namespace older {

class ChestRewardScreen : public OlderPage {
    COMPONENT(ChestRewardScreen, OlderPage)

protected:
    OlderView Describe() const override;
    void Begin() override { ChooseCard(0); }
    void Act() override;
};

} // namespace older
