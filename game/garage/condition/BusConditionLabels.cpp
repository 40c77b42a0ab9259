#include "game/garage/condition/BusConditionLabels.h"

namespace garage {

std::string BusConditionLabels::GetLabel(BusConditionState state) {
    switch (state) {
    case BusConditionState::Good:
        return "Good";
    case BusConditionState::Maintenance:
        return "Good / Maintenance";
    case BusConditionState::Worn:
        return "Worn";
    case BusConditionState::Damaged:
        return "Damaged";
    case BusConditionState::Poor:
        return "Poor / Repair Available";
    default:
        return "Unusable";
    }
}

} // namespace garage
