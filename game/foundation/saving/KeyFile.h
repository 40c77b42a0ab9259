#pragma once
// KeyFile: a small file without which all others of a store are lost. It is kept twice, and what can't be read just now
// is told from what is damaged: only the second may ever be replaced.

#include <filesystem>
#include <functional>
#include <string>
#include <string_view>

namespace foundation {

class KeyFile {
public:
    enum class Result {
        Missing, // there never was one, or both were removed
        Taken,
        Unavailable, // it is there, but the disk doesn't give it: try again later
        Damaged,     // neither file holds a key
    };

    explicit KeyFile(std::filesystem::path path);

    // Hands the content to `take`, which throws when it is no key; then the second file has its turn. A file that is
    // damaged or missing is written anew from the other.
    Result Read(const std::function<void(const std::string&)>& take);
    // Why the last Read took nothing.
    const std::string& GetReason() const { return _reason; }

    bool Write(std::string_view content, std::string& error) const;
    bool Exists() const;
    const std::filesystem::path& GetPath() const { return _path; }

private:
    void Repair(const std::filesystem::path& target, const std::string& content) const;

    std::filesystem::path _path;
    std::filesystem::path _copy;
    std::string _reason;
};

} // namespace foundation
