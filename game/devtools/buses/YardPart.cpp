/*
 * Adds a console command that opens the yard's hall and then shows the part named by the first
 * word, or the cabin when there is no word.
 */
#include "game/devtools/buses/YardPart.h"

#include "engine/core/Console.h"
#include "game/menus/yard/YardCamera.h"

namespace devtools {

static std::string ShowPart(const std::vector<std::string>& words) {
    menus::YardCamera::OpenHall();
    if (words.empty()) {
        menus::YardCamera::ShowCabin();
        return "";
    }
    const auto part = engine::FromText<garage::CustomizablePartType>(words[0]);
    // An unknown name ends in an exception, but by then the hall is already open.
    if (!part) {
        throw std::invalid_argument("there is no part " + words[0]);
    }
    menus::YardCamera::ShowPart({.customizablePartType = *part});
    return "";
}

void AddYardPartCommand() {
    engine::Console::Add("yard.part", "[PART]: shows it on the yard's bus, as \"yard.part Fan\", or the whole cabin",
                         ShowPart);
}

} // namespace devtools
