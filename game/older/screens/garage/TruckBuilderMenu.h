#pragma once
// TruckBuilderMenu: the player puts a bus together: a step each for brand, chassis, engine, gearbox and cabin. It gets
// its name in the garage. garage::BusBuilder has the rules.

#include "game/garage/deals/BusBuilder.h"
#include "game/older/screens/OlderPage.h"

namespace older {

class TruckBuilderMenu : public OlderPage {
    COMPONENT(TruckBuilderMenu, OlderPage)

protected:
    OlderView Describe() const override;
    void Begin() override;
    void OnTab() override; // another step
    void OnCard() override;
    void Act() override; // next, or buy

private:
    void ShowStage();
    void TellWhatIsMissing() const;
    void Buy();

    garage::BusBuilder _builder;
};

} // namespace older
