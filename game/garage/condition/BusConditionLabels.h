#pragma once
// BusConditionLabels: how a bus is, in words for the player.

#include "game/garage/condition/BusConditionConfigSO.h"

#include <string>

namespace garage {

struct BusConditionLabels {
    static std::string GetLabel(BusConditionState state);
};

} // namespace garage
