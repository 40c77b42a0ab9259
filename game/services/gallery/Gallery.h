#pragma once
// Gallery: the player's own pictures, in albums: folders below $XDG_PICTURES_DIR, or ~/Pictures.
//
//   const std::filesystem::path file = Gallery::Save(picture, "Zelmora", "Screenshot 3");   // empty when it failed

#include "engine/render/Picture.h"

#include <filesystem>
#include <string_view>

namespace services {

class Gallery {
public:
    // Never over an earlier picture: the name gets a number then. What goes wrong is logged.
    static std::filesystem::path Save(const engine::Picture& picture, std::string_view album, std::string_view name);
};

} // namespace services
