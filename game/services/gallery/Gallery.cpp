/*
 * Picks the pictures folder from the environment, makes the album below it and saves the picture
 * there as a PNG under a name that is still free.
 */
#include "game/services/gallery/Gallery.h"

#include <cstdlib>

namespace services {

static std::filesystem::path GetFolder() {
    for (const char* variable : {"XDG_PICTURES_DIR", "HOME"}) {
        if (const char* folder = std::getenv(variable); folder && *folder) {
            return variable == std::string_view("HOME") ? std::filesystem::path(folder) / "Pictures" : folder;
        }
    }
    // With both variables unset or empty, pictures still get a place.
    return std::filesystem::temp_directory_path();
}

std::filesystem::path Gallery::Save(const engine::Picture& picture, std::string_view album, std::string_view name) {
    const std::filesystem::path folder = GetFolder() / album;
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    std::filesystem::path file = folder / (std::string(name) + ".png");
    // If "Screenshot 3.png" is taken, "Screenshot 3 (2).png" is tried next, then "Screenshot 3
    // (3).png".
    for (int number = 2; std::filesystem::exists(file, error); ++number) {
        file = folder / (std::string(name) + " (" + std::to_string(number) + ").png");
    }
    return picture.SavePng(file) ? file : std::filesystem::path();
}

} // namespace services
