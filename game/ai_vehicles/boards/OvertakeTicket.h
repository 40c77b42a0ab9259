#pragma once
// OvertakeTicket: who is passing somebody just now. Nobody passes him meanwhile, and those behind him keep more room.

#include "engine/core/Time.h"
#include "game/ai_vehicles/Ids.h"

#include <unordered_map>

namespace ai_vehicles {

class OvertakeTicket {
public:
    // For so many seconds from now, whatever ticket the vehicle had.
    static void Claim(VehicleId id, float seconds) {
        if (id != VehicleId::None) {
            _expiries[id] = engine::Time::GetNow() + seconds;
        }
    }
    static void Release(VehicleId id) { _expiries.erase(id); }
    static bool IsPassing(VehicleId id) {
        const auto expiry = _expiries.find(id);
        return expiry != _expiries.end() && engine::Time::GetNow() < expiry->second;
    }
    static void ResetStatics() { _expiries.clear(); }

private:
    static inline std::unordered_map<VehicleId, double> _expiries;
};

} // namespace ai_vehicles
