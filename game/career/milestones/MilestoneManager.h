#pragma once
// MilestoneManager: hears of what the player does, for the goals of his career. Whoever lets him do something that
// counts says so, whether anybody listens or not:
//
//   MilestoneManager::OnTaskCompleted.Raise(TaskType::BuyCity, 1);

#include "engine/core/Enum.h"
#include "engine/core/Event.h"

namespace career {

GAME_ENUM(TaskType, int, BuyTruck, ClaimDailyReward, CompleteFreightJob, CompleteJob, CompleteQuickJob, DriveDistance,
          FollowUs, RefuelFullTank, CustomizeHorn_ReverseAndTier, RestStopCommision, DriveWithoutDamage,
          DrivewithoutRefuel, EarnCash, VisitRestStop, BuyTruckSlot, BuyDriverSlot, HireDriver, PickUpPassenger,
          BuyCity, PlayAdJob, PlayAllTypesOfJobs, BuyAmenities, MasterLevel, GarageLevel)

struct MilestoneManager {
    static inline engine::Event<TaskType, int /*amount*/> OnTaskCompleted;
};

} // namespace career
