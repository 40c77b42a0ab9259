/*
 * Checks the loaded table of vehicle classes, brings it into the order of VehicleKind and answers
 * from it. Get takes a kind's number as its index and so relies on that check and order; Choose
 * draws a kind by the shares that Get returns.
 */
#include "game/world/vehicles/VehicleClasses.h"

#include "engine/assets/Resources.h"

#include <algorithm>
#include <stdexcept>

namespace world {

DATA_ASSET_CODE(VehicleClasses)

void VehicleClasses::WhenLoaded() {
    for (VehicleKind kind : engine::EnumValues<VehicleKind>()) {
        const std::string name(engine::ToText(kind));
        if (std::ranges::count(classes, kind, &VehicleClass::kind) != 1) {
            throw std::invalid_argument("classes: " + name + " has to be there once");
        }
        const VehicleClass& each = *std::ranges::find(classes, kind, &VehicleClass::kind);
        const bool drives = each.topSpeeds.x > 0 && each.topSpeeds.y >= each.topSpeeds.x &&
                            each.secondsToTopSpeed > 0 && each.braking > 0 && each.bends > 0;
        if (each.share < 0 || each.mass <= 0 || !drives) {
            throw std::invalid_argument("classes: " + name + " has a number that no vehicle has");
        }
    }
    // As each kind is there exactly once, sorting puts it at the index of its own number, where
    // Get looks.
    std::ranges::sort(classes, {}, &VehicleClass::kind);
}

const VehicleClass& VehicleClasses::Get(VehicleKind kind) {
    return engine::Resources::Load<VehicleClasses>("World/Vehicles")->classes.at(static_cast<std::size_t>(kind));
}

VehicleKind VehicleClasses::Choose(std::span<const VehicleKind> among, float chance) {
    float all = 0;
    for (VehicleKind kind : among) {
        all += Get(kind).share;
    }
    // Shares 1 and 3 with chance 0.5 leave 2, then 1, then -2: the second kind.
    float left = chance * all;
    for (VehicleKind kind : among) {
        left -= Get(kind).share;
        if (left < 0) {
            return kind;
        }
    }
    // Chance 1 can end here, with nothing left over. `among` must not be empty.
    return among.back();
}

} // namespace world
