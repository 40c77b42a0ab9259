/*
 * Turns names into paths below the assets folder and works on the files there. Each operation
 * calls GetFile inside Try, so a refused name ends like a failing disk: logged, and answered with
 * the fallback value.
 */
#include "game/devtools/bundles/BundleCache.h"

#include "engine/core/Files.h"
#include "engine/core/Text.h"
#include "game/foundation/logging/GameDebug.h"

#include <algorithm>
#include <stdexcept>

using engine::Files;
using foundation::GameDebug;

namespace devtools {

// Checks one part between slashes. "trucks/Tarva407" passes with both parts, while "../Tarva407"
// fails at its first, which begins with a dot.
static bool IsFileName(const std::string& part) {
    constexpr std::size_t longest = 100;
    return !part.empty() && part.size() <= longest && part.front() != '.' &&
           std::ranges::none_of(part, [](unsigned char c) { return c < ' ' || c == '\\' || c == 127; });
}

// What `work` gives, or `otherwise` when it throws.
template <class Result, class Work>
static Result Try(Result otherwise, const Work& work) {
    try {
        return work();
    } catch (const std::exception&) {
        GameDebug::LogException();
        return otherwise;
    }
}

std::filesystem::path BundleCache::GetFile(const std::string& name) {
    if (!std::ranges::all_of(engine::Split(name, '/'), &IsFileName)) {
        throw std::invalid_argument("\"" + name + "\" is no name of a file in the cache.");
    }
    // "trucks/Tarva407" ends as assets/trucks/Tarva407.assetBundles.
    return Files::GetDataFolder() / "assets" / (name + ".assetBundles");
}

CheckResult BundleCache::Check(const std::string& name) {
    return Try(CheckResult::not_downloaded, [&name] {
        return std::filesystem::exists(GetFile(name)) ? CheckResult::downloaded : CheckResult::not_downloaded;
    });
}

std::optional<std::string> BundleCache::Read(const std::string& name) {
    return Try(std::optional<std::string>(), [&name] { return Files::Read(GetFile(name)); });
}

bool BundleCache::Write(const std::string& name, const std::string& file) {
    return Try(false, [&] {
        std::string problem;
        if (!Files::WriteSafely(GetFile(name), file, problem)) {
            // WriteSafely reports by text; thrown, it reaches the same log as the other failures.
            throw std::runtime_error(problem);
        }
        return true;
    });
}

bool BundleCache::Delete(const std::string& name) {
    return Try(false, [&name] {
        // remove() doesn't throw for a file that isn't there, hence true in that case too.
        std::filesystem::remove(GetFile(name));
        return true;
    });
}

} // namespace devtools
