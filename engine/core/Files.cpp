/*
 * Finds the game's folders and reads, writes and sets aside whole files. Both writers put the text
 * into a ".new" file in the target's folder and then rename it over the target, so a reader meets
 * either the old file or the new one. They share that ".new" name, so writes to one path must not
 * overlap. The chosen data folder is a plain global without a lock; it has to be set before it is
 * claimed, or the claim guards a different folder.
 */
#include "engine/core/Files.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"

#include <cerrno>
#include <chrono>
#include <cstring>
#include <fcntl.h>
#include <fstream>
#include <sstream>
#include <stdexcept>
#include <sys/file.h>
#include <thread>
#include <unistd.h>

namespace engine {

namespace {

// Empty as long as SetDataFolder has given none, which sends GetDataFolder to the user's usual
// place.
std::filesystem::path chosenDataFolder;

// Where the user wants such files, or else the usual place in his home.
std::filesystem::path FindUserFolder(const char* variable, const char* placeInHome) {
    // A relative path is passed over, since it would mean another folder for each working
    // directory: "/srv/data" gives "/srv/data/busgame", but "data" leads to the place in the home
    // folder.
    if (const char* wanted = std::getenv(variable); wanted && *wanted == '/') {
        return std::filesystem::path(wanted) / "busgame";
    }
    const char* home = std::getenv("HOME");
    return std::filesystem::path(home && *home ? home : "/tmp") / placeInHome / "busgame";
}

// Writes all of `content` into a new file and makes sure that it is on the disk. What lies there from an interrupted
// save goes first; a link there could else lead the text into any file.
bool WriteThrough(const std::filesystem::path& path, std::string_view content, bool waitsForDisk = true) {
    unlink(path.c_str());
    // O_EXCL makes this fail if something has appeared here since the unlink, instead of opening
    // it. The mode 0600 keeps other users from reading the file.
    const int file = open(path.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0600);
    if (file < 0) {
        return false;
    }
    while (!content.empty()) {
        // One write may take less than it was given: if 4,096 of 10,000 bytes are taken, the next
        // round offers the other 5,904. A signal that comes before any byte is written only means
        // another try.
        const ssize_t written = write(file, content.data(), content.size());
        if (written < 0 && errno == EINTR) {
            continue;
        }
        if (written <= 0) {
            // close may change errno, and WriteSafely builds its message from it, so the reason is
            // carried across.
            const int reason = errno;
            close(file);
            errno = reason;
            return false;
        }
        content.remove_prefix(static_cast<std::size_t>(written));
    }
    const bool isOnDisk = !waitsForDisk || fsync(file) == 0;
    const int reason = errno;
    const bool isClosed = close(file) == 0;
    if (!isOnDisk) {
        errno = reason;
    }
    return isOnDisk && isClosed;
}

} // namespace

// A game that is just being closed still saves: one that is started at once waits for that.
static bool TryLock(int file, std::chrono::milliseconds patience) {
    constexpr std::chrono::milliseconds pause(50);
    const auto end = std::chrono::steady_clock::now() + patience;
    // Tries at least once, even with no patience, and then every 50 ms, so the default of 5
    // seconds allows about 100 tries. The steady clock keeps a change of the system time from
    // stretching or cutting the wait.
    while (flock(file, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) {
        if (std::chrono::steady_clock::now() >= end) {
            return false;
        }
        std::this_thread::sleep_for(pause);
    }
    return true;
}

std::filesystem::path Files::GetDataFolder() {
    return chosenDataFolder.empty() ? FindUserFolder("XDG_DATA_HOME", ".local/share") : chosenDataFolder;
}

void Files::SetDataFolder(std::filesystem::path folder) { chosenDataFolder = std::move(folder); }

std::filesystem::path Files::GetConfigFolder() { return FindUserFolder("XDG_CONFIG_HOME", ".config"); }

void Files::ClaimDataFolder(std::chrono::milliseconds patience) {
    const std::filesystem::path folder = GetDataFolder();
    std::error_code problem;
    std::filesystem::create_directories(folder, problem);
    // The lock hangs on this open file, not on the file being there: the system drops it when the
    // process ends, even by a crash, so a "lock" file left behind keeps nobody out. O_CLOEXEC
    // keeps programs started by the game from inheriting it. A folder that couldn't be made shows
    // up here as a failed open.
    const int lock = open((folder / "lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0644); // stays open for good
    if (lock < 0) {
        throw std::runtime_error("The game can't save anything in \"" + folder.string() + "\".");
    }
    if (!TryLock(lock, patience)) {
        close(lock);
        throw std::runtime_error("The game is running already and saves in \"" + folder.string() + "\".");
    }
}

// Beside the program, as where somebody has copied the game to, or else among its sources.
static std::filesystem::path FindShippedContent() {
    std::error_code problem;
    const std::filesystem::path program = std::filesystem::read_symlink("/proc/self/exe", problem);
    const std::filesystem::path beside = program.parent_path() / "content";
    return std::filesystem::is_directory(beside, problem) ? beside : CONTENT_FOLDER;
}

std::filesystem::path Files::GetContentFolder() {
    // Looked up once and kept, while the environment variable is asked at each call and goes
    // first.
    static const std::filesystem::path shipped = FindShippedContent();
    const char* chosen = std::getenv("BUSGAME_CONTENT");
    return chosen ? chosen : shipped;
}

std::optional<std::string> Files::Read(const std::filesystem::path& path) {
    bool isMissing = false;
    return Read(path, isMissing);
}

std::optional<std::string> Files::Read(const std::filesystem::path& path, bool& isMissing) {
    constexpr std::uintmax_t mostBytes = 256 << 20; // what is larger is damaged, and may not fit into memory
    std::error_code error;
    // A failed check, as in a folder that may not be searched, is not the same as a missing file:
    // then isMissing stays false though nothing is returned.
    isMissing = !std::filesystem::exists(path, error) && !error;
    if (isMissing || !std::filesystem::is_regular_file(path, error) ||
        std::filesystem::file_size(path, error) > mostBytes) {
        return std::nullopt;
    }
    std::ifstream file(path, std::ios::binary);
    std::ostringstream content;
    // Inserting an empty buffer marks the output stream as failed, so an empty file is recognised
    // by peek first and gives an empty text, not nothing.
    if (!file || (file.peek() != std::ifstream::traits_type::eof() && !(content << file.rdbuf()))) {
        return std::nullopt;
    }
    return file.bad() ? std::nullopt : std::optional(std::move(content).str());
}

bool Files::WriteSafely(const std::filesystem::path& path, std::string_view content, std::string& error) {
    std::error_code problem;
    std::filesystem::create_directories(path.parent_path(), problem);
    const std::filesystem::path beside = path.string() + ".new";
    if (!WriteThrough(beside, content)) {
        error = path.string() + " can't be written: " + std::strerror(errno);
        std::filesystem::remove(beside, problem);
        return false;
    }
    // Within one folder the rename replaces the old file in a single step. It must come after the
    // flush in WriteThrough, or a power cut could leave the new name on data that was not yet
    // written.
    std::filesystem::rename(beside, path, problem);
    if (problem) {
        error = path.string() + " can't be replaced: " + problem.message();
        std::filesystem::remove(beside, problem);
        return false;
    }
    return true;
}

void Files::WriteCopy(const std::filesystem::path& path, std::string_view content) {
    const std::filesystem::path beside = path.string() + ".new";
    std::error_code problem;
    const bool isWritten = WriteThrough(beside, content, false);
    if (isWritten) {
        std::filesystem::rename(beside, path, problem);
    }
    if (!isWritten || problem) {
        std::filesystem::remove(beside, problem);
        std::filesystem::remove(path, problem);
    }
}

bool Files::SetAside(const std::filesystem::path& path) {
    const std::string wanted = path.string() + ".unreadable-" + FormatDate(WallClock::GetNow(), "yyyyMMdd-HHmmss");
    std::filesystem::path place = wanted;
    std::error_code problem;
    // A rename would silently replace an earlier file of that name, so a second one within the
    // same second gets "-2" at its end, the next "-3".
    for (int i = 2; std::filesystem::exists(place, problem); ++i) {
        place = wanted + "-" + std::to_string(i);
    }
    std::filesystem::rename(path, place, problem);
    if (problem) {
        Log::Error(path.string() + " can't be set aside: " + problem.message());
        return false;
    }
    Log::Warning(path.string() + " can't be read and was kept as " + place.filename().string());
    return true;
}

} // namespace engine
