#pragma once
// JobOrder: a contract with all that the player has decided about it. Job board, ticket and confirmation hand it on,
// until the ride begins or a driver is sent.

#include "game/company/drivers/EmployeeSaveData.h"
#include "game/jobs/records/JobLevelData.h"

#include <string>

namespace jobs {

struct JobOrder {
    JobLevelData job;
    std::string busID = {};                                 // the player's own; empty for the one that he rents
    company::EmployeeID driver = company::EmployeeID::None; // none is the player himself
    int ticketPrice = 0;                                    // 0 is the one that brings most
};

} // namespace jobs
