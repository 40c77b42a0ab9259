#pragma once
// EmployeeInfo: the drivers whom the company can hire: the data asset "Company/Drivers".

#include "engine/assets/DataAsset.h"
#include "engine/maths/Color.h"
#include "game/career/player/AvatarID.h"
#include "game/company/drivers/EmployeeSaveData.h"

#include <string>
#include <vector>

namespace company {

struct EmployeeSO {
    EmployeeID employeeID = EmployeeID::None;
    std::string employeeName;
    career::AvatarID employeeImage = career::AvatarID::AvatarOne;
    float rating = 1.0f;                   // stars, 1..5
    std::int32_t cost = 0;                 // cash, once
    float drivingDurationInSeconds = 0.0f; // of every trip
    std::string description;
    bool isAdEmployee = false;     // comes for an advertisement, and stays for half an hour
    engine::Color employeeColorID; // of his way on the map
    RECORD(EmployeeSO, employeeID, employeeName, employeeImage, rating, cost, drivingDurationInSeconds, description,
           isAdEmployee, employeeColorID)
};

class EmployeeInfo : public engine::DataAsset {
    DATA_ASSET(EmployeeInfo, DataAsset)

public:
    std::vector<EmployeeSO> employees;
    FIELDS(employees)

    static const EmployeeInfo& Get();

    const EmployeeSO* TryGetEmployee(EmployeeID driver) const; // or null
};

} // namespace company
