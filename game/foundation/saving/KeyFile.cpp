#include "game/foundation/saving/KeyFile.h"

#include "engine/core/Files.h"
#include "engine/core/Log.h"

using engine::Files;

namespace foundation {

KeyFile::KeyFile(std::filesystem::path path) : _path(std::move(path)), _copy(_path.string() + ".copy") {}

KeyFile::Result KeyFile::Read(const std::function<void(const std::string&)>& take) {
    Result result = Result::Missing;
    for (const std::filesystem::path& path : {_path, _copy}) {
        bool isMissing = false;
        const std::optional<std::string> content = Files::Read(path, isMissing);
        if (isMissing) {
            continue;
        }
        if (!content) {
            _reason = "the disk doesn't give it";
            result = Result::Unavailable;
            continue;
        }
        try {
            take(*content);
            Repair(path == _path ? _copy : _path, *content);
            return Result::Taken;
        } catch (const std::exception& error) {
            if (result != Result::Unavailable) {
                _reason = error.what();
                result = Result::Damaged;
            }
        }
    }
    return result;
}

void KeyFile::Repair(const std::filesystem::path& target, const std::string& content) const {
    bool isMissing = false;
    const std::optional<std::string> there = Files::Read(target, isMissing);
    if (there == content || (!there && !isMissing)) {
        return; // the same, or not to be read just now
    }
    std::string error;
    if (!isMissing) {
        engine::Log::Warning(target.string() + " was damaged and is written anew from its copy.");
    }
    if ((!isMissing && !Files::SetAside(target)) || !Files::WriteSafely(target, content, error)) {
        engine::Log::Warning(target.string() + " can't be written anew: " + error);
    }
}

bool KeyFile::Write(std::string_view content, std::string& error) const {
    std::string ignored;
    if (!Files::WriteSafely(_path, content, error)) {
        return false;
    }
    Files::WriteSafely(_copy, content, ignored); // the next start tries again
    return true;
}

bool KeyFile::Exists() const {
    std::error_code ignored;
    return std::filesystem::exists(_path, ignored);
}

} // namespace foundation
