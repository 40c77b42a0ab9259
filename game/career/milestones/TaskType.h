#pragma once
// TaskType: what the player does that counts for his career.

#include "engine/core/Enum.h"

namespace career {

GAME_ENUM(TaskType, int, BuyTruck, ClaimDailyReward, CompleteFreightJob, CompleteJob, CompleteQuickJob, DriveDistance,
          FollowUs, RefuelFullTank, CustomizeHorn_ReverseAndTier, RestStopCommision, DriveWithoutDamage,
          DrivewithoutRefuel, EarnCash, VisitRestStop, BuyTruckSlot, BuyDriverSlot, HireDriver, PickUpPassenger,
          BuyCity, PlayAdJob, PlayAllTypesOfJobs, BuyAmenities, MasterLevel, GarageLevel, DriveWithoutPenalty)

} // namespace career
