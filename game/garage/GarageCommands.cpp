/*
 * Gives developers console words to inspect and change buses. AddGarageCommands ties each word to
 * a handler that takes the typed arguments and returns the answer as text; handlers that test
 * their preconditions throw invalid_argument when these fail. The garage words work on the records
 * in GarageSaveData, the bus words on what is live in the scene: the damage handler, the condition
 * tracker, the dirt and the builder.
 */
#include "game/garage/GarageCommands.h"

#include "engine/core/Console.h"
#include "engine/core/Format.h"
#include "engine/core/Json.h"
#include "engine/core/ReadNumber.h"
#include "engine/core/Text.h"
#include "engine/scene/Scene.h"
#include "game/company/drivers/EmployeeSaveData.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/VehicleBuilder.h"
#include "game/garage/condition/BusConditionTracker.h"
#include "game/garage/condition/VehicleDirt.h"
#include "game/garage/damage/DamageHandler.h"
#include "game/garage/record/GarageSaveData.h"

#include <stdexcept>

using Words = std::vector<std::string>;

namespace garage {

// All arguments are joined into one name, so a name with spaces needs no quotes. The answer is the
// unique id that CreateTruckSaveData writes into the empty string it is given.
static std::string Add(const Words& arguments) {
    const auto model = GarageInfo::Get().truckInfo->GetBusSO(engine::Join(arguments, " "));
    // The slot has to come before the bus that will take it, and is added only when CanBuy says
    // no.
    if (!GarageSaveData::CanBuy()) {
        GarageSaveData::AddNumberOfTruckCanBuyCount();
    }
    std::string uniqueID;
    GarageSaveData::CreateTruckSaveData(model->GenerateBaseTruck(), uniqueID);
    return uniqueID;
}

static std::string Damage(const Words& arguments) {
    const auto damage = engine::Scenes::FindFirst<DamageHandler>();
    if (!damage || arguments.size() != 1) {
        throw std::invalid_argument("it needs a bus that can be damaged, and a share from 0 to 1");
    }
    const auto share = engine::ReadNumber<float>(arguments, 0);
    // Mending first makes the share count from whole parts: 0.3 and then 0.5 ends at 0.5, not at
    // the sum. A share of 0 therefore just mends.
    damage->RepairAll();
    damage->DamageAll(share);
    if (const auto tracker = BusConditionTracker::GetCurrent()) { // as after crashes, the driver sees it on his bar
        // The bar takes points, not a share: with a capacity of 80, a share of 0.25 leaves 60.
        tracker->SetCondition(tracker->GetCapacity() * (1.0f - share));
    }
    return "";
}

static std::string Show(const Words& /*arguments*/) {
    const auto garage = GarageSaveData::Instance();
    std::string text =
        engine::Format("{0} of {1} slots taken", garage->currentlyOwnedTruckCount, GarageSaveData::GetNumberOfSlots());
    for (const auto& bus : garage->truckSaveDatas) {
        text += engine::Format("\n{0}: {1}, {2:F1} km, condition {3:0} %, fuel {4:P0}, dirt {5:P0}", bus->truckName,
                               engine::ToText(bus->truckID), bus->kilometersDriven, bus->GetBusCondition(),
                               bus->fuelPercentage, bus->dirt.GetShare());
        // A bus is tied to its driver by the unique id, since two buses may be of the same model.
        // Without a driver the lookup gives null and the line ends here.
        if (const company::EmployeeSaveItem* driver =
                company::EmployeeSaveData::TryGetEmployeeSaveData(bus->uniqueID)) {
            text += engine::Format(", away with {0} for {1}", engine::ToText(driver->employeeID), driver->rewardCash);
        }
    }
    return text;
}

// The same words for the same bus, whether it stands in the yard or drives.
static std::string ShowBus(const Words& /*arguments*/) {
    const auto builder = engine::Scenes::FindFirst<VehicleBuilder>();
    if (!builder || !builder->GetLoadedTruck()) {
        throw std::invalid_argument("needs a bus.");
    }
    // Read from the builder in the scene, not from the saved record, so it tells what the loaded
    // bus was dressed in.
    const BusOutfit& outfit = builder->GetOutfit();
    std::string text =
        engine::Format("the bus: {0} {1}", builder->GetLoadedTruck()->GetName(), engine::ToJson(outfit.livery).Print());
    for (const CustomizationOption& part : outfit.parts) {
        text += engine::Format(" {0} {1}", engine::ToText(part.customizablePartType),
                               engine::ToText(part.customizationType));
    }
    return text;
}

static std::string SetCondition(const Words& arguments) {
    const auto tracker = BusConditionTracker::GetCurrent();
    if (!tracker || arguments.size() != 1) {
        throw std::invalid_argument("needs a ride and a number of points.");
    }
    tracker->SetCondition(engine::ReadNumber<float>(arguments, 0));
    // The condition is read back from the tracker, so the answer shows what it holds now and not
    // just what was typed.
    return engine::Format("{0:0.##} of {1:0}", tracker->GetCondition(), tracker->GetCapacity());
}

static std::string SetDirt(const Words& arguments) {
    const auto dirt = engine::Scenes::FindFirst<VehicleDirt>();
    if (!dirt || arguments.size() > 1) {
        throw std::invalid_argument("needs a bus, and a share to change it.");
    }
    // Without an argument this only reports; the dirt is changed when a share is given. Both ways
    // end with the current value.
    if (!arguments.empty()) {
        dirt->SetVisibility(engine::ReadNumber<float>(arguments, 0));
    }
    return engine::Format("{0:F3}", dirt->GetVisibility());
}

static std::string Wear(const Words& arguments) {
    // With no number given, the fallback of 0 is used, so the bare word wears all his buses down
    // to nothing.
    const auto condition = engine::ReadNumber<float>(arguments, 0, 0.0f);
    for (const auto& bus : GarageSaveData::Instance()->truckSaveDatas) {
        GarageSaveData::SetBusCondition(bus->uniqueID, condition);
    }
    return "";
}

// Whether he has it or not. The next look at the bus shows it.
static std::string WearPart(const Words& arguments) {
    // A missing word is passed on as empty text, so arguments is not read past its end. The test
    // below then refuses a part or type that could not be read.
    const auto part = engine::FromText<CustomizablePartType>(arguments.empty() ? "" : arguments[0]);
    const auto type = engine::FromText<CustomizationType>(arguments.size() < 2 ? "" : arguments[1]);
    const GarageSaveData::Bus bus = GarageSaveData::GetHomeScreenBus();
    if (!part || !type || !bus) {
        throw std::invalid_argument("needs a bus of the player, a part and a type: Front_Guard Type1.");
    }
    for (CustomizationAreaSaveItem& area : bus->customizationAreaSaveItems) {
        for (CustomizationZoneSaveItem& zone : area.customizationZoneSaveItems) {
            // The command is not told where the part belongs, so it is put on in every zone that
            // the bus has on record.
            bus->Wear({area.customizationAreaType, zone.customizationZoneType, *part, *type});
        }
    }
    // One save after the loops covers all zones.
    GarageSaveData::Save();
    return "";
}

static std::string Rent(const Words& arguments) {
    if (arguments.empty()) {
        throw std::invalid_argument("needs the name of a bus.");
    }
    GarageSaveData::RentTruck(GarageInfo::Get().truckInfo->GetBusSO(engine::Join(arguments, " "))->vehicleID);
    return "";
}

// The help texts repeat what the handlers check, so change both together: bus.dirt has its
// argument in brackets because SetDirt also runs without one.
void AddGarageCommands() {
    engine::Console::Add("garage.rent", "NAME: lends the player a bus for one ride", Rent);
    engine::Console::Add("garage.add", "NAME: gives the player a bus, and a slot for it if need be", Add);
    engine::Console::Add("bus.condition", "POINTS: wears or mends the bus of the ride", SetCondition);
    engine::Console::Add("bus.damage", "SHARE: damages all parts of the bus of the ride so far; 0 mends them", Damage);
    engine::Console::Add("bus.dirt", "[SHARE]: how dirty the bus is that one sees, or shall be", SetDirt);
    engine::Console::Add("bus.show", "which model the bus is that one sees, and what it wears", ShowBus);
    engine::Console::Add("garage.part", "PART TYPE: the player's bus wears it, as Front_Guard Type1", WearPart);
    engine::Console::Add("garage.show", "shows the player's buses", Show);
    engine::Console::Add("garage.wear", "POINTS: the condition of all his buses", Wear);
}

} // namespace garage
