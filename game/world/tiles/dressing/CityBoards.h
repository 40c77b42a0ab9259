#pragma once
// CityBoards: boards that name a city, in English and in the language of the state where they stand.
//
// A face is a flat piece of its own in front of a board. Which city it names depends on its material alone, so that
// tiles can be named when they are laid.

#include "engine/render/Material.h"
#include "game/world/builders/Model.h"
#include "game/world/ids/WorldIds.h"

#include <memory>

namespace world {

// Ahead: green, for those who leave. Town: yellow, where one begins. Stand: above a bus stand. Left and Right: green,
// for those who turn off.
GAME_ENUM(CityBoard, int, Ahead, Town, Stand, Left, Right)

// Looks along +z, with its middle at the origin, and shows one of its material's pictures. In metres.
Model BuildBoardFace(int picture, engine::Vector2 size);
Model BuildCityBoardFace(CityBoard board, float width);

// Painted in some milliseconds, unless somebody still has it: get those of a route behind the loading screen, and keep
// them as long as it lasts, at 2 MB a city. Default wishes a good journey. For the main thread only.
std::shared_ptr<engine::Material> GetCityBoards(CityID city, StateID state);

} // namespace world
