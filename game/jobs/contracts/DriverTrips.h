#pragma once
// DriverTrips: contracts that hired drivers take over, each in one of the player's buses. They need no player: only
// somebody who sends them off and, when they are back, takes the pay.

#include "game/company/drivers/EmployeeInfo.h"

namespace career {
class ICurrencyResolver;
}
namespace jobs {

struct JobLevelData;

class DriverTrips {
public:
    using EmployeeID = company::EmployeeID;

    // False when he is away, or when no bus of the right class is free.
    static bool Begin(EmployeeID driver, const JobLevelData& job);
    static void Shorten(EmployeeID driver); // by half an hour

    // Both bring him and the bus back. Who is called back has driven a part of the way, and earns nothing.
    static void Collect(EmployeeID driver, career::ICurrencyResolver& wallet);
    static void Abort(EmployeeID driver);

    static float GetShare(const company::EmployeeSaveItem& driver); // of his trip that lies behind him
};

} // namespace jobs
