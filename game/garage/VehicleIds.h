#pragma once
// The numbers by which records and catalogues know a bus model, its parts and what can be chosen for it. Saved games
// hold them: new members go to the end.

#include "engine/core/Enum.h"
#include "game/vehicle/passengers/Comfort.h"

namespace garage {

// A model of the catalogue.
GAME_ENUM(VehicleID, int, None, Valda_9400B11R, Valda_9400XL, Bharat_Brenn_1824, Bharat_Brenn_1624,
          Bharat_Brenn_1624_SemiSleeper, TARO_Deluxe_3x2, KARO_Deluxe, SELO_AC_Semi_Sleeper, SELO_Non_AC_Semi_Sleeper,
          Private_Deluxe_3x2)

// The class of a model, by which jobs ask for buses.
GAME_ENUM(BusType, int, None, Economy, Comfort, Premium, Luxury)

GAME_ENUM(BusSeatCategory, int, Seater, Sleeper, SemiSleeper)

GAME_ENUM(EngineID, int, None, Engine_MK_Glider_Sleeper, Engine_MK_Glider_SemiSleeper, Engine_Capela, Engine_Valda_9400,
          Engine_TARO_Deluxe, Engine_KARO, Engine_Private_Deluxe, Engine_SELO_AC_Semi_Sleeper,
          Engine_SELO_Non_AC_Semi_Sleeper)

GAME_ENUM(GearBoxID, int, None, SixGears, NineGears, TwelveGears, SixForwardOneReverse_1824,
          FiveForwardOneReverse_Grade_1, EightForwardOneReverse, FourForwardOneReverse, SevenFowardOneReverse,
          FiveForwardOneReverse_Grade_2, NineForwardOneReverse_T1_Grade_1, TenForwardOneReverse,
          TwelveForwardTwoReverse, SixForwardOneReverse_1624, FourGearSELO, FourGearKARO, Private_Deluxe_3x2,
          KARO_Deluxe, SELO_Non_AC_Semi_Sleeper, SELO_AC_Sleeper, MK_Strider_Semi_Sleeper, MK_Strider_Sleeper,
          Valda_9400_B11R, Prakosh_Capela, TARO_Deluxe_3x2)

GAME_ENUM(ChasisID, int, None, MK_Glider_Sleeper_2x1, MK_Glider_SemiSleeper_2x2, Prakosh_Capela_2x2, Valda_9400_2x2,
          TARO_Deluxe_3x2, KARO_Deluxe_3x2, SELO_AC_Semi_Sleeper_2x2, SELO_Non_AC_Semi_Sleeper_2x2, Private_Deluxe_3x2)

GAME_ENUM(CabinID, int, None, Cabin_One, Cabin_Two, Cabin_Three, Cabin_Four, Cabin_Five, Plain_Cabin, Round_Cabin,
          High_Cabin, Low_Cabin, Wide_Cabin, Panorama_Cabin, Valda_Cabin, TARO_Cabin, KARO_Cabin, SELO_Cabin,
          Deluxe_Cabin)

using vehicle::AmenityType;

// A part of a bus that can look different, and as what it is chosen: Default is how the model comes, None is nothing.
GAME_ENUM(CustomizablePartType, int, Mirror, Front_Guard, Rear_Guard, Tyre, Tyres, TyreB, Side_Indicator, None,
          Front_Top_Carrier, Lemon_And_Chilli, Evil_Eye, Paint_Camera_Angle, Sticker_Camera_Angle, Rim, Cabin, Cargo,
          FrontDashboard, DriverDashboard, Top, RearWallpaper, SeatUpholstery, AudioJukeBox, Penstand, MelodyHornMaker,
          FlowerGarland, Photoframe, Photopole, SteelTumbler, SteelPlate, CamphorStand, Fan, HangingFlower, SupportBox,
          SwitchBoard, Speakers, Lights, Pillow, MP3Player, WaterBottleStand, CandlePole, MusicPlayer,
          Trianglo_Reflector, Mustache, BlackThread, CabinGlass, Clock, AirCoditioner, Tanker, Peacock, Flag_2, Jet,
          Tiger, Flag, Chicken, Ganesh, Potted_Plant, Cricketball, Football, Dice, Plane, Smiley)
GAME_ENUM(CustomizationType, int, Default, Type1, Type2, Type3, Type4, Type5, Type6, Type7, None, Custom, Type8, Type9,
          Type10, Type11, Type12, Type13, Type14, Type15, Type16)
GAME_ENUM(ColorCustomizablePart, int, Truck, Cargo, FrontGaurd, None)

} // namespace garage
