#include "game/company/drivers/EmployeeInfo.h"

#include "engine/assets/Resources.h"

#include <algorithm>

namespace company {

DATA_ASSET_CODE(EmployeeInfo)

const EmployeeInfo& EmployeeInfo::Get() { return *engine::Resources::Load<EmployeeInfo>("Company/Drivers"); }

const EmployeeSO* EmployeeInfo::TryGetEmployee(EmployeeID driver) const {
    const auto found = std::ranges::find(employees, driver, &EmployeeSO::employeeID);
    return found != employees.end() ? &*found : nullptr;
}

} // namespace company
