#include "game/foundation/saving/KeyFile.h"

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/device/Device.h"
#include "game/foundation/saving/AES.h"
#include "game/foundation/saving/BinaryObjects.h"

using engine::Device;
using engine::Files;

namespace foundation {

KeyFile::KeyFile(std::filesystem::path path, Form form)
    : _path(std::move(path)), _device(_path.string() + ".device"), _copy(_path.string() + ".copy"), _form(form) {}

std::string KeyFile::Encrypt(std::string_view key, const std::string& device) const {
    const std::string cipher = AES::Encrypt(key, device);
    return _form == Form::Record ? BinaryObjects::WriteText(cipher) : cipher;
}

std::string KeyFile::Decrypt(const std::string& content, const std::string& device) const {
    return AES::Decrypt(_form == Form::Record ? BinaryObjects::Read(content).root->GetText() : content, device);
}

KeyFile::Result KeyFile::Read(const std::function<void(const std::string&)>& take) {
    Result result = Result::Missing;
    for (const std::filesystem::path& path : {_path, _copy}) {
        bool isMissing = false;
        const std::optional<std::string> content = Files::Read(path, isMissing);
        if (isMissing) {
            continue;
        }
        if (!content) {
            result = Result::Unavailable;
            continue;
        }
        if (TryTake(*content, take)) {
            return Result::Taken;
        }
        result = result == Result::Unavailable ? result : Result::Damaged;
    }
    bool isMissing = false;
    if (result == Result::Damaged && !Files::Read(_device, isMissing) && !isMissing) {
        result = Result::Unavailable; // that id may open them
    }
    _reason = result == Result::Unavailable ? "the disk doesn't give it" : _reason;
    return result;
}

bool KeyFile::TryTake(const std::string& content, const std::function<void(const std::string&)>& take) {
    const std::string here = Device::GetUniqueId();
    for (const std::string& device : {here, Files::Read(_device).value_or(here)}) {
        try {
            const std::string key = Decrypt(content, device);
            take(key);
            std::string error;
            if (!WriteAll(key, content, error)) {
                engine::Log::Warning("A key can't be written anew: " + error);
            }
            return true;
        } catch (const std::exception& error) {
            _reason = error.what();
        }
    }
    return false;
}

// Keeps what is there under another name, unless it is `known` to be of no more use.
static bool Replace(const std::filesystem::path& file, const std::string& known, const std::string& content,
                    std::string& error) {
    bool isMissing = false;
    const std::optional<std::string> there = Files::Read(file, isMissing);
    if (there == content) {
        return true;
    }
    if (!isMissing && there != known && (!there || !Files::SetAside(file))) {
        error = file.string() + " can't be read just now, or not be kept";
        return false;
    }
    return Files::WriteSafely(file, content, error);
}

// One after the other, and none when the one before failed: wherever this ends, the key opens here, and with the id
// beside it anywhere. `known` holds the same key.
bool KeyFile::WriteAll(std::string_view key, const std::string& known, std::string& error) const {
    const std::string device = Device::GetUniqueId();
    const std::string content = Encrypt(key, device);
    if (!Replace(_path, known, content, error)) {
        return false;
    }
    return Replace(_device, Files::Read(_device).value_or(""), device, error) && Replace(_copy, known, content, error);
}

bool KeyFile::Write(std::string_view key, std::string& error) const {
    return WriteAll(key, "", error) || Exists(); // what is still missing beside it follows at the next start
}

bool KeyFile::Exists() const {
    std::error_code ignored;
    return std::filesystem::exists(_path, ignored);
}

} // namespace foundation
