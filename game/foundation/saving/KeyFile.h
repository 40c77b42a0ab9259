#pragma once
// KeyFile: a small file without which all others of a store are lost. It is kept twice, and what can't be read just now
// is told from what is damaged: only the second may ever be replaced.
//
// The key is encrypted with the id of the device that wrote it last, and that id lies beside it: whoever copies the
// data folder to another computer has all of his progress there, where the key is written anew. Older versions of the
// game only know the id of the device that they run on.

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
    enum class Form {
        Text,   // the cipher text alone
        Record, // the same in the format of a record
    };

    explicit KeyFile(std::filesystem::path path, Form form = Form::Text);

    // Hands the key to `take`, which throws when it is none; then the second file has its turn. What is damaged,
    // missing or from another device is written anew.
    Result Read(const std::function<void(const std::string& key)>& take);
    // Why the last Read took nothing.
    const std::string& GetReason() const { return _reason; }

    bool Write(std::string_view key, std::string& error) const;
    bool Exists() const;

private:
    std::string Encrypt(std::string_view key, const std::string& device) const;
    std::string Decrypt(const std::string& content, const std::string& device) const;
    bool TryTake(const std::string& content, const std::function<void(const std::string&)>& take);
    bool WriteAll(std::string_view key, const std::string& known, std::string& error) const;

    std::filesystem::path _path;
    std::filesystem::path _device; // whose id it is encrypted with
    std::filesystem::path _copy;
    Form _form;
    std::string _reason;
};

} // namespace foundation
