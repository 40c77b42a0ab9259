#pragma once
// BranchOfficeMenu: the first list of branch offices: all cities, or those of a state. He opens offices there for cash,
// up to the number that his company may have, and makes them larger, level by level.

#include "game/menus/older/company/OlderMapPage.h"

namespace menus {

class BranchOfficeMenu : public OlderMapPage {
    COMPONENT(BranchOfficeMenu, OlderMapPage)

public:
    engine::Ref<engine::Dropdown> _states; // all, then one by one
    FIELDS(_states)

protected:
    void OnInit() override;
    void AddControls(engine::SceneObject& column) override;
    OlderView Describe() const override;
    void Begin() override;
    void OnTab() override;
    void OnCard() override;
    void Act() override;

private:
    void SetCardAsSelected(world::TerrainID city);
    std::vector<world::TerrainID> GetOffices() const; // the company's first
    OlderView DescribeLevels() const;

    world::TerrainID _city = world::TerrainID::None;
};

} // namespace menus
