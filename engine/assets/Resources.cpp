/*
 * Turns paths into shared objects, each made at first use and then kept. Load, the queue of later
 * requests, the content check and references by path all go through LoadAny, which finds or adds
 * the entry for a path and either calls its builder or reads a JSON file. It also notes the
 * object's id, from which GetPathOf leads back to the path. Failures end in LoadAny as a log line
 * and an empty result.
 */
#include "engine/assets/Resources.h"

#include "engine/assets/DataAsset.h"
#include "engine/assets/StandIns.h"
#include "engine/core/Files.h"
#include "engine/core/FrameBudget.h"
#include "engine/core/Guarded.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/ReferencePaths.h"
#include "engine/core/Workers.h"

#include <algorithm>
#include <deque>
#include <filesystem>
#include <map>
#include <set>
#include <stdexcept>
#include <unordered_map>

namespace engine {

namespace {

// With neither an object nor isBroken set, the next LoadAny makes the object.
struct Entry {
    std::function<std::unique_ptr<Object>()> build; // null for what is read from a file
    std::unique_ptr<Object> object;
    bool isBroken = false; // said once, then missing; also while it is being made
};

struct State {
    std::map<std::string, Entry, std::less<>> entries;
    std::unordered_map<ObjectId, std::string> paths;
    std::deque<std::shared_ptr<ResourceRequest>> requests;
};

// Made at the first call, so that static initialisers can register resources in whatever order
// they run.
State& GetState() {
    static State state;
    return state;
}

[[maybe_unused]] const bool areReferencesNamed = [] {
    ReferencePaths::getPath = &Resources::GetPathOf;
    ReferencePaths::load = [](std::string_view path) {
        const Ref<Object> resource = Resources::LoadAny(path);
        return resource ? resource : StandIns::Find(path);
    };
    return true;
}();

// "Menu/Icons/cash.png" -> "Menu/Icons/cash"
std::string_view WithoutEnding(std::string_view path) {
    const std::size_t dot = path.rfind('.');
    const std::size_t slash = path.rfind('/');
    // A dot in a folder's name is no ending: "Menu/v1.2/cash" stays whole.
    const bool hasEnding = dot != std::string_view::npos && (slash == std::string_view::npos || dot > slash);
    return hasEnding ? path.substr(0, dot) : path;
}

std::filesystem::path GetAssetFile(std::string_view path) {
    return Files::GetContentFolder() / (std::string(path) + ".json");
}

bool HasAssetFile(std::string_view path) {
    std::error_code ignored; // a save may hold anything as a path, also one that no file can have
    return !path.empty() && std::filesystem::is_regular_file(GetAssetFile(path), ignored);
}

} // namespace

void Resources::RegisterTemplate(std::string path, std::function<void(SceneObject& root)> build) {
    // Without a slash, rfind gives npos, and npos + 1 is 0: the whole path is the name.
    const std::string name = path.substr(path.rfind('/') + 1);
    Register(std::move(path), [name, build = std::move(build)]() -> std::unique_ptr<Object> {
        std::unique_ptr<SceneObject> root = SceneObject::CreateDetached(name);
        build(*root);
        // The entry doesn't hold the root yet, so a listener that loads this same path gets none.
        OnTemplateBuilt.Raise(*root);
        return root;
    });
}

// Registering again is also what lets a failed path be tried once more; otherwise isBroken stays
// set for good.
void Resources::Register(std::string path, std::function<std::unique_ptr<Object>()> build) {
    Entry& entry = GetState().entries[std::move(path)];
    entry.build = std::move(build);
    entry.isBroken = false; // what was built already stays: others hold it
}

Ref<Object> Resources::LoadAny(std::string_view path) {
    MainThread::Need("loading a resource");
    State& state = GetState();
    // The whole path goes first, so a name registered with a dot in it is found before its ending
    // is cut off.
    auto found = state.entries.find(path);
    if (found == state.entries.end()) {
        path = WithoutEnding(path);
        found = state.entries.find(path);
    }
    if (found == state.entries.end()) {
        // A missing path gets no entry and no log line, so a file that appears later is still
        // found.
        if (!HasAssetFile(path)) {
            return {};
        }
        found = state.entries.emplace(std::string(path), Entry()).first;
    }

    Entry& entry = found->second; // stays in place while others are added
    if (entry.object || entry.isBroken) {
        return entry.object.get();
    }
    entry.isBroken = true; // until it stands: a template that asks for itself gets none
    try {
        if (entry.build) {
            entry.object = entry.build();
        } else {
            // A builder hands over its object at the end, but this fills entry.object midway: a
            // LoadAny of the same path from inside returns the asset that is still being read.
            ReadAsset(found->first, entry.object);
        }
        if (!entry.object) {
            throw std::invalid_argument("nothing was made");
        }
        state.paths[entry.object->GetId()] = found->first;
        entry.isBroken = false;
    } catch (const std::exception& error) {
        // Drops a half-read asset. As isBroken stays true, later calls return none without trying
        // or logging again.
        entry.object.reset();
        const std::string what =
            entry.build ? found->first + " couldn't be made: " : "content/" + found->first + ".json was refused: ";
        Log::Error(what + error.what());
    }
    return entry.object.get();
}

// `place` gets the asset before its fields are read, so that assets may refer to each other in circles.
void Resources::ReadAsset(const std::string& path, std::unique_ptr<Object>& place) {
    const std::optional<std::string> text = Files::Read(GetAssetFile(path));
    if (!text) {
        throw std::invalid_argument("the file can't be read");
    }
    Json json;
    std::string error;
    if (!Json::TryParse(*text, json, error)) {
        throw std::invalid_argument(error);
    }
    const std::string typeName = json["type"].AsText();
    const TypeInfo* type = TypeInfo::Find(typeName);
    // The cast to DataAsset below relies on this check.
    if (!type || !type->create || !type->IsA(DataAsset::GetStaticType())) {
        throw std::invalid_argument("type: there is no data asset \"" + typeName + "\"");
    }
    place = type->create();
    auto& asset = static_cast<DataAsset&>(*place);
    asset._path = path;
    asset._name = path.substr(path.rfind('/') + 1);
    for (const auto& [name, value] : json.AsMembers()) {
        if (name != "type" && !type->fields.HasField(name)) {
            throw std::invalid_argument(name + ": there is no such field"); // a typing error would go unnoticed
        }
    }
    if (!FromJson(json, type->fields, place.get(), error, UnknownMembers::Refuse)) {
        throw std::invalid_argument(error);
    }
    // Comes last, with name, path and fields in place. What it throws is caught in LoadAny and
    // refuses the asset like a wrong field.
    asset.WhenLoaded();
}

// Only queues. The queue shares ownership, so the request is carried out even if the caller lets
// go of it.
std::shared_ptr<ResourceRequest> Resources::LoadLater(std::string_view path) {
    auto request = std::make_shared<ResourceRequest>();
    request->path = path;
    GetState().requests.push_back(request);
    return request;
}

void Resources::FinishRequests() {
    std::deque<std::shared_ptr<ResourceRequest>>& waiting = GetState().requests;
    FrameBudget::StartWatch();
    // Counts what was waiting at the start: with three waiting and a listener that adds a fourth,
    // the fourth stays for the next call. So does whatever the time doesn't suffice for, in its
    // order.
    for (std::size_t left = waiting.size(); left > 0 && FrameBudget::HasTimeLeft(); --left) {
        const std::shared_ptr<ResourceRequest> request = std::move(waiting.front());
        waiting.pop_front();
        request->resource = LoadAny(request->path);
        // Set before the event, so that listeners see a finished request, and also when the
        // resource is none.
        request->isDone = true;
        Guarded("a listener of " + request->path, [&request] { request->OnCompleted.Raise(request->resource); });
    }
}

std::vector<std::string> Resources::GetPaths(std::string_view folder) {
    // Merges registered paths with those of files, sorted and without duplicates.
    std::set<std::string> paths;
    const std::string prefix =
        folder.empty() || folder.ends_with('/') ? std::string(folder) : std::string(folder) + "/";
    for (const auto& [path, entry] : GetState().entries) {
        if (path.starts_with(prefix)) {
            paths.insert(path);
        }
    }
    std::error_code error;
    const std::filesystem::path content = Files::GetContentFolder();
    // With the error code, a folder that doesn't exist gives an empty range instead of throwing.
    for (const auto& file : std::filesystem::recursive_directory_iterator(content / folder, error)) {
        if (file.path().extension() == ".json") {
            // generic_string writes forward slashes on all platforms, as the entries' paths have
            // them.
            paths.emplace(WithoutEnding(file.path().lexically_relative(content).generic_string()));
        }
    }
    return {paths.begin(), paths.end()};
}

std::string Resources::GetPathOf(ObjectId resource) {
    const auto found = GetState().paths.find(resource);
    return found == GetState().paths.end() ? std::string() : found->second;
}

int Resources::CheckContent() {
    int refused = 0;
    const int standIns = StandIns::GetUsedCount();
    // The paths are a copy, so loading may add entries meanwhile.
    for (const std::string& path : GetPaths("")) {
        refused += !LoadAny(path);
    }
    return refused + StandIns::GetUsedCount() - standIns;
}

} // namespace engine
