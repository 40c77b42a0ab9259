#pragma once
// ChestShop: chests with cash, gems and keys that nobody knows before.

#include "game/older/screens/OlderPage.h"

namespace older {

class ChestShop : public OlderPage {
    COMPONENT(ChestShop, OlderPage)

protected:
    OlderView Describe() const override;
    void Begin() override { ChooseCard(0); }
    void Act() override;
};

} // namespace older
