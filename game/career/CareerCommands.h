#pragma once

namespace career {

// "player.add CURRENCY AMOUNT", "player.exp AMOUNT" and "player.show".
void AddCareerCommands();

} // namespace career
