#pragma once
// DriverTrips: contracts that hired drivers take over, each in one of the player's buses. They need no player: only
// somebody who sends them off and, when they are back, takes the pay.

#include "game/company/drivers/EmployeeInfo.h"

namespace career {
class ICurrencyResolver;
}
namespace jobs {

struct JobOrder;

class DriverTrips {
public:
    using EmployeeID = company::EmployeeID;

    // False when he is away, or the bus.
    static bool Begin(const JobOrder& order);
    static void Shorten(EmployeeID driver); // by half an hour

    // Both bring him and the bus back. A driver who is called back has driven a part of the way, and earns nothing.
    static void Collect(EmployeeID driver, career::ICurrencyResolver& wallet);
    static void Abort(EmployeeID driver);

    static float GetShare(const company::EmployeeSaveItem& driver); // of his trip that lies behind him
};

} // namespace jobs
