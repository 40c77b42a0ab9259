#pragma once
// What makes passengers comfortable, by the numbers and names that records and tables hold: new members go to the end.

#include "engine/core/Enum.h"

namespace vehicle {

// What a bus offers its passengers.
GAME_ENUM(AmenityType, int, None, AC, MobileChargingPort, WiFi, Blanket, LeatherSeats, CarpetFlooring,
          PrivacyPartitions, IndividualACVents, RecliningSeats, PremiumCushionSeats, WindowCurtains, SleeperCurtains,
          ReadingLights, AmbientLighting, USBCharging, UnderBusLuggageBay, SeatPocket, MusicSystem, AnnouncementSystem,
          Toilet, HandwashBasin, SanitizerDispenser, AirFreshener, CCTVCameras, GPSTracking, FirstAidKit,
          FireExtinguisher, DriverAlertSystem, GarbageBin)

// How it feels inside the bus.
GAME_ENUM(CabinTemperatureStatus, int, None, TooCold, Cold, Normal, Warm, Hot, TooHot)

// Outside, as far as those inside care.
GAME_ENUM(Weather, int, None, Summer, Winter, Rainy, Cloudy)

} // namespace vehicle
