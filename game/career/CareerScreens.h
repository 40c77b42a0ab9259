#pragma once
// The scene "career", to look at the player's statistics by themselves: ./play --scene career

namespace career {

void RegisterCareerScene();

} // namespace career
