#pragma once
// PhotoAlbum: photographs of buses that were taken before, now or in an earlier start of the game. Each is known by
// what it shows, so that nobody has to tell that a bus has changed.

#include "engine/render/Picture.h"
#include "engine/ui/Sprite.h"
#include "game/menus/garage/BusPhoto.h"

#include <filesystem>
#include <map>
#include <memory>
#include <optional>
#include <string>

namespace menus {

class PhotoAlbum {
public:
    static constexpr std::size_t mostFiles = 80; // some MB; the oldest ones go

    static std::string GetName(const BusPhoto& photo);

    // One that somebody still shows; null when there is none.
    std::shared_ptr<engine::Sprite> Find(const std::string& name) const;
    static std::filesystem::path FindFile(const std::string& name); // empty when there is none
    // None of a spoilt file, which goes. On any thread.
    static std::optional<engine::Picture> Read(const std::filesystem::path& file);

    void Add(const std::string& name, const std::shared_ptr<engine::Sprite>& photo) { _shown[name] = photo; }
    // Written while the game goes on.
    static void Keep(const std::string& name, engine::Picture picture);

private:
    std::map<std::string, std::weak_ptr<engine::Sprite>> _shown;
};

} // namespace menus
