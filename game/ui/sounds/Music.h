#pragma once
// Music of the game, made by program. Each piece takes about a second to make and 17 MB: make it on another thread, and
// keep it only while it plays.

#include "engine/audio/AudioClip.h"
#include "engine/core/Enum.h"

#include <memory>

namespace ui {

GAME_ENUM(MusicPiece, int, Menu, RideEnd, RadioSong)

std::unique_ptr<engine::AudioClip> MakeMusic(MusicPiece piece);

} // namespace ui
