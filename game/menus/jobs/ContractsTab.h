#pragma once
// ContractsTab: the contracts of the job board: all of them, or those for one class of buses. The player drives them in
// a bus of his own, or sends a driver.

#include "game/company/drivers/EmployeeInfo.h"
#include "game/garage/VehicleIds.h"
#include "game/menus/jobs/JobTab.h"
#include "game/ui/ride/NamedTabs.h"
#include "game/world/ids/WorldIds.h"

namespace jobs {
struct ContractLock;
struct JobLevelData;
} // namespace jobs

namespace menus {

class ContractsTab : public JobTab {
    COMPONENT(ContractsTab, JobTab)

public:
    static ContractsTab& Add(engine::SceneObject& filters);

    void Take() override;
    std::string GetUnlockWords(const jobs::JobLevelData& job) const override;
    const char* GetRefreshEvent() const override { return "Events/Menu/RenewContracts"; }

    Ref<ui::NamedTabs> _contractCategories;
    Ref<engine::Label> _nextOnes; // when others come
    FIELDS(_contractCategories, _nextOnes)

private:
    void Fill() override;
    void OnJobCategoryCardSelected(int tab); // 0 is all, then class by class
    void CreateContractJobCards(garage::BusType busType);
    void ShowLock(const jobs::ContractLock& lock);
    void BuyOffice(world::TerrainID city);
};

} // namespace menus
