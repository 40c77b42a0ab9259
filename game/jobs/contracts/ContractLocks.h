#pragma once
// ContractLocks: why a contract can't be driven now, and where the player can do something about it.

#include "game/jobs/records/JobLevelData.h"
#include "game/ui/screens/ScreenNames.h"

#include <functional>
#include <optional>

namespace jobs {

struct ContractLock {
    std::string lockType; // for reports, as the next one
    std::string redirectTarget;
    std::string heading;
    std::string message;
    std::string redirect;                              // the words on the button that leads there
    std::optional<ui::ScreenName> screen = {};         // none leads to the quick jobs, or to the drivers
    bool isBusAway = false;                            // with a driver, who can be called back, or waits for his pay
    garage::BusType busType = garage::BusType::None;   // what showroom and garage are to show
    garage::VehicleID model = garage::VehicleID::None; // that the showroom shows first; none is any
    garage::AmenityType amenity = garage::AmenityType::None; // that is missing, where a certain one is
    std::string busID = {};                                  // of the player's bus that gets it for least
    int requiredLevel = 0;
    std::optional<world::TerrainID> city = {}; // where an office is missing
    int price = 0;                             // of bus, amenity, slot and office, or of what else opens it
    bool waitsForSlot = false;                 // a bus is missing, and the garage has no room for sale yet
    std::string shortReason = {};              // for the ticket: "Comfort", "Salem"
};

class ContractLocks {
public:
    // Looks at the garage and the player's level of now. Nothing for a job that can be driven.
    static std::optional<ContractLock> Find(const JobLevelData& job);
    // What the job asks for with today's answers, for the paper beside the board.
    static std::vector<RequirementLockedState> GetRequirements(const JobLevelData& job);

    // The bus of a ride that can be gone on with: no driver takes it. Answered by whoever keeps such rides; empty
    // without one.
    static inline std::function<std::string()> askLeftBus = [] { return std::string(); };

    // The player's buses of the right class that are at home: first that in the yard, then those that earn more, and at
    // last, with an empty id, the one that he rents. A hired driver gets those first that are fit to drive, and that in
    // the yard last.
    static std::vector<std::string> ListBuses(const JobLevelData& job, bool isForDriver = false);
    // The first of them, or none.
    static std::string ChooseBus(const JobLevelData& job, bool isForDriver = false);
    // With that bus, or else with a plain one of the class, at the best price of its tickets.
    // So much a driver brings in any bus, less what he needs on the way.
    static int GetPay(const JobLevelData& job, bool isForDriver = false);

    static void Report(const ContractLock& lock, const JobLevelData& job);
};

} // namespace jobs
