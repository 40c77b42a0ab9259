#pragma once
// BranchOfficeMenu: the first list of branch offices: all cities, or those of a state. He opens offices there for cash,
// up to the number that his company may have, and makes them larger, level by level.

#include "game/career/currencies/ICurrencyResolver.h"
#include "game/older/screens/company/OlderMapPage.h"

namespace older {

GAME_ENUM(OfficeKind, int, Headquarters, Bought, Safe, Far) // in the order of the list

class BranchOfficeMenu : public OlderMapPage {
    COMPONENT(BranchOfficeMenu, OlderMapPage)

public:
    engine::Ref<engine::Dropdown> _states; // all, then one by one
    FIELDS(_states)

    // Written at once with the experience that it brings, of which it returns how much; none when he can't pay.
    static int BuyOrUpgrade(world::TerrainID city, career::ICurrencyResolver& wallet);

protected:
    void OnInit() override;
    void AddControls(engine::SceneObject& column) override;
    OlderView Describe() const override;
    void Begin() override;
    void OnTab() override;
    void OnCard() override;
    void Act() override;

private:
    void BuyChosen();
    void SetCardAsSelected(world::TerrainID city);
    void ListOffices(); // the company's first; looking for ways to each takes a while
    OlderView DescribeLevels() const;

    struct Office {
        world::TerrainID city;
        OfficeKind kind;
    };
    std::vector<Office> _offices; // by card
    world::TerrainID _city = world::TerrainID::None;
};

} // namespace older
