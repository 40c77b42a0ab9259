/*
 * Keeps a function for each registered folder that gives a plain object, and the set of paths that
 * have needed one. Find looks up the path's folder, logs the path at its first use and returns
 * what the function gives; the size of the set is the count.
 */
#include "engine/assets/StandIns.h"

#include "engine/core/Log.h"

#include <map>
#include <set>

namespace engine {

static std::map<std::string, Object& (*)(), std::less<>>& GetStandIns() {
    static std::map<std::string, Object& (*)(), std::less<>> standIns; // by folder
    return standIns;
}

static std::set<std::string, std::less<>>& GetUsed() {
    static std::set<std::string, std::less<>> used;
    return used;
}

void StandIns::Register(std::string folder, Object& (*get)()) { GetStandIns()[std::move(folder)] = get; }

Ref<Object> StandIns::Find(std::string_view path) {
    const std::size_t slash = path.rfind('/');
    // The folder must match exactly: "Sky/Weather/Rain" is looked up as "Sky/Weather", not as
    // "Sky".
    const auto found = GetStandIns().find(path.substr(0, slash == std::string_view::npos ? 0 : slash));
    if (found == GetStandIns().end()) {
        return {};
    }
    if (GetUsed().emplace(path).second) {
        Log::Error("content/" + std::string(path) + ".json is missing or damaged: a plain one stands in for it.");
    }
    return &found->second();
}

int StandIns::GetUsedCount() { return static_cast<int>(GetUsed().size()); }

} // namespace engine
