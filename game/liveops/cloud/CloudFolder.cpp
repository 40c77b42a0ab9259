#include "game/liveops/cloud/CloudFolder.h"

#include "engine/core/Crypto.h"
#include "engine/core/Files.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"

#include <algorithm>
#include <stdexcept>

using engine::Files;
using engine::Json;

namespace fs = std::filesystem;

namespace liveops {

static constexpr const char* suffix = "2028"; // of the names of all copies

std::string CloudFolder::GetDigest(const std::string& text) { return engine::ToHex(engine::Crypto::Sha256(text)); }

static std::string GetSeal(CloudHeader header) {
    header.seal.clear();
    return CloudFolder::GetDigest(engine::ToJson(header).Print());
}

// Of more machines and things than anybody has.
static bool IsEndless(const CloudHeader& header) {
    constexpr std::size_t longest = 300; // of the names of what is gone
    return header.shares.size() > CloudHeader::mostShares || header.gone.size() > CloudHeader::mostGone ||
           std::ranges::any_of(header.gone, [](const std::string& thing) { return thing.size() > longest; }) ||
           std::ranges::any_of(header.shares, [](const CloudShare& share) {
               return share.count < 0 || share.count > CloudShare::mostWrites;
           });
}

static bool Parse(const std::string& content, CloudCopy& copy) {
    const std::size_t end = content.find('\n');
    Json header;
    std::string error;
    if (end == std::string::npos || !Json::TryParse(content.substr(0, end), header, error) ||
        !engine::FromJson(header, copy.header, error) || IsEndless(copy.header) ||
        (!copy.header.seal.empty() && copy.header.seal != GetSeal(copy.header))) {
        return false;
    }
    copy.text = content.substr(end + 1);
    return copy.text.size() == static_cast<std::size_t>(copy.header.length) &&
           CloudFolder::GetDigest(copy.text) == copy.header.digest;
}

static bool IsCopyOf(const fs::path& file, const std::string& name) {
    const std::string fileName = file.filename().string();
    return fileName.starts_with(name + suffix) && fileName.ends_with(".save");
}

static void ReadFile(const fs::path& file, std::vector<CloudCopy>& copies) {
    std::error_code error;
    const bool isOurs = fs::is_regular_file(file, error) && fs::file_size(file, error) <= CloudFolder::largestFile;
    if (!isOurs || copies.size() >= CloudFolder::mostCopies) {
        return;
    }
    CloudCopy copy{.file = file};
    if (const auto content = Files::Read(file); content && Parse(*content, copy)) {
        copies.push_back(std::move(copy));
    } else if (content) {
        engine::Log::Warning("[CloudSaveService] " + file.string() + " is damaged, and kept under another name.");
        Files::SetAside(file);
    }
}

CloudFolder::Copies CloudFolder::Read(const fs::path& folder, const std::vector<std::string>& names) {
    std::error_code error;
    if (!fs::is_directory(folder, error)) {
        throw std::runtime_error("There is no folder " + folder.string() + ".");
    }
    std::vector<fs::path> files;
    for (fs::directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error)) {
        files.push_back(entry->path());
    }
    std::ranges::sort(files); // folders have no order of their own
    Copies copies;
    for (const std::string& name : names) {
        for (const fs::path& file : files) {
            if (IsCopyOf(file, name)) {
                ReadFile(file, copies[name]);
            }
        }
    }
    return copies;
}

void CloudFolder::Refuse(const fs::path& folder, const std::vector<std::string>& names) {
    for (const auto& [name, copies] : Read(folder, names)) {
        for (const CloudCopy& copy : copies) {
            std::error_code ignored;
            fs::rename(copy.file, copy.file.string() + ".refused", ignored);
        }
    }
}

void CloudFolder::Write(const fs::path& folder, const std::string& name, CloudHeader header, const std::string& text,
                        const std::vector<CloudCopy>& replaced, const std::string& author) {
    header.length = static_cast<std::int32_t>(text.size());
    header.digest = GetDigest(text);
    header.seal = GetSeal(header);
    const fs::path file = folder / (name + suffix + (author.empty() ? "" : "-" + author) + ".save");
    std::string error;
    if (!Files::WriteSafely(file, engine::ToJson(header).Print() + "\n" + text, error)) {
        throw std::runtime_error(file.string() + " can't be written: " + error);
    }
    for (const CloudCopy& copy : replaced) {
        if (copy.file != file && author.empty()) {
            std::error_code ignored;
            fs::remove(copy.file, ignored);
        }
    }
}

} // namespace liveops
