#include "game/menus/garage/PhotoAlbum.h"

#include "engine/core/Files.h"
#include "engine/core/Format.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/Workers.h"

#include <algorithm>

namespace menus {

static constexpr int looks = 4; // rises when buses are built or lit in another way: old photographs are taken anew

static std::filesystem::path GetFolder() { return engine::Files::GetDataFolder() / "Photographs"; }

std::string PhotoAlbum::GetName(const BusPhoto& photo) {
    std::uint64_t hash = 0xCBF29CE484222325; // FNV-1a: the same in each start
    for (const char letter : std::to_string(looks) + engine::ToJson(photo).Print()) {
        hash = (hash ^ static_cast<unsigned char>(letter)) * 0x100000001B3;
    }
    return engine::Format("{0:X16}", hash);
}

std::shared_ptr<engine::Sprite> PhotoAlbum::Find(const std::string& name) const {
    const auto photo = _shown.find(name);
    return photo != _shown.end() ? photo->second.lock() : nullptr;
}

std::filesystem::path PhotoAlbum::FindFile(const std::string& name) {
    std::filesystem::path file = GetFolder() / (name + ".png");
    std::error_code ignored;
    return std::filesystem::exists(file, ignored) ? file : std::filesystem::path();
}

std::optional<engine::Picture> PhotoAlbum::Read(const std::filesystem::path& file) {
    const std::string bytes = engine::Files::Read(file).value_or("");
    engine::Picture picture;
    if (engine::Picture::TryDecode({reinterpret_cast<const std::uint8_t*>(bytes.data()), bytes.size()}, picture)) {
        return picture;
    }
    std::error_code ignored;
    std::filesystem::remove(file, ignored);
    return std::nullopt;
}

static void RemoveOldest(const std::filesystem::path& folder) {
    std::error_code error;
    std::vector<std::pair<std::filesystem::file_time_type, std::filesystem::path>> files;
    for (const auto& entry : std::filesystem::directory_iterator(folder, error)) {
        files.emplace_back(entry.last_write_time(error), entry.path());
    }
    std::ranges::sort(files, std::greater());
    for (std::size_t i = PhotoAlbum::mostFiles; i < files.size(); ++i) {
        std::filesystem::remove(files[i].second, error);
    }
}

void PhotoAlbum::Keep(const std::string& name, engine::Picture picture) {
    engine::RunInBackground([folder = GetFolder(), name, picture = std::move(picture)] {
        std::error_code ignored;
        std::filesystem::create_directories(folder, ignored);
        const std::vector<std::uint8_t> png = picture.EncodePng();
        std::string error;
        const std::string_view bytes(reinterpret_cast<const char*>(png.data()), png.size());
        if (!engine::Files::WriteSafely(folder / (name + ".png"), bytes, error)) {
            engine::Log::Warning("A photograph can't be kept: " + error);
        }
        RemoveOldest(folder);
    });
}

} // namespace menus
