#include "game/liveops/cloud/CloudSaveService.h"

#include "engine/core/Console.h"
#include "engine/core/DateTime.h"
#include "engine/core/Files.h"
#include "engine/core/Format.h"
#include "engine/core/Guarded.h"
#include "engine/core/Log.h"
#include "engine/core/StoredSettings.h"
#include "engine/scene/OwnThread.h"
#include "game/career/currencies/Sale.h"
#include "game/foundation/PersistentService.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/garage/deals/BusDeals.h"
#include "game/liveops/cloud/CloudReceipts.h"
#include "game/liveops/cloud/CloudRecords.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

using namespace engine;
using foundation::GameDebug;
using foundation::IPluginManager;

namespace liveops {

COMPONENT_CODE(CloudSaveService)

static constexpr const char* folderSetting = "cloud_folder";

static CloudFolder::Copies ReadFolder(const std::string& folder) {
    return CloudFolder::Read(folder, CloudRecords::GetNames());
}

static void WriteFolder(const std::string& folder, const std::vector<CloudRecords::Upload>& uploads,
                        const CloudFolder::Copies& readBefore) {
    for (const CloudRecords::Upload& upload : uploads) {
        const auto copies = readBefore.find(upload.name);
        CloudFolder::Write(folder, upload.name, upload.header, upload.text,
                           copies == readBefore.end() ? std::vector<CloudCopy>() : copies->second, upload.author);
    }
}

Ref<CloudSaveService> CloudSaveService::Get() {
    static Ref<CloudSaveService> instance;
    if (!instance) {
        instance = &foundation::MakePersistentService<CloudSaveService>("CloudSaveService");
    }
    return instance;
}

void CloudSaveService::Create() { Get(); }

void CloudSaveService::WhenCreated() {
    IPluginManager::Instance().AddPlugin(*this);
    career::Sale::OnTried.Add(this, [this](const career::Sale& sale) {
        if (sale.missing == 0) {
            CloudReceipts::Keep(sale);
            SaveData();
        }
    });
    garage::BusDeals::OnSold.Add(this, [this](const std::string& bus, const auto& price) {
        CloudReceipts::KeepOfSoldBus(bus, price);
        SaveData();
    });
}

std::string CloudSaveService::GetFolder() { return StoredSettings::GetText(folderSetting); }

void CloudSaveService::SignIn(const std::string& folder) {
    if (folder.empty()) {
        throw std::invalid_argument("Write the folder's name into the field first.");
    }
    const std::filesystem::path path(folder);
    std::error_code error;
    if (!path.is_absolute() || !std::filesystem::is_directory(path, error)) {
        throw std::invalid_argument("There is no folder \"" + folder + "\".");
    }
    if (std::filesystem::equivalent(path, Files::GetDataFolder(), error)) {
        throw std::invalid_argument("That is where this game keeps its own files. Choose another folder.");
    }
    std::string reason;
    const std::filesystem::path probe = path / "busgame.probe";
    if (!Files::WriteSafely(probe, "", reason)) {
        throw std::invalid_argument("Nothing can be written to \"" + folder + "\".");
    }
    std::filesystem::remove(probe, error);
    StoredSettings::SetText(folderSetting, folder);
    StoredSettings::Save();
    LoadData();
}

void CloudSaveService::SignOut() {
    StoredSettings::DeleteKey(folderSetting);
    StoredSettings::Save();
    _status.clear();
    _question.clear();
}

// --- Runs ---

void CloudSaveService::LoadData(Callback onLoaded) {
    if (askCanLoad()) {
        Ask(_loads, std::move(onLoaded));
    }
}

void CloudSaveService::SaveData(Callback onSaved) { Ask(_saves, std::move(onSaved)); }

void CloudSaveService::Ask(Queue& queue, Callback callback) {
    if (!IsSignedIn()) {
        return;
    }
    queue.isAsked = true;
    if (callback) {
        queue.callbacks.push_back(std::move(callback));
    }
    if (!_running) {
        _running = StartRoutine(RunAll());
    }
}

void CloudSaveService::Answer(bool agrees) {
    const std::string question = std::exchange(_question, "");
    if (agrees) {
        _agreed = question;
        return LoadData();
    }
    _isRefused = true;
    SaveData();
}

Routine CloudSaveService::RunAll() {
    co_await NextFrame(); // a purchase is still on its way through several records
    while (_loads.isAsked || _saves.isAsked) {
        const bool isLoad = _loads.isAsked;
        Queue queue = std::exchange(isLoad ? _loads : _saves, {});
        try {
            co_await Run(isLoad);
            Finish(isLoad, "");
        } catch (...) {
            Finish(isLoad, Log::GetReason(std::current_exception()));
        }
        for (const Callback& callback : queue.callbacks) {
            Guarded("who waits for the cloud", callback);
        }
    }
}

Routine CloudSaveService::Run(bool isLoad) {
    const std::string folder = GetFolder();
    _status = isLoad ? "Loading data from cloud...." : "Saving data to cloud....";
    CloudRecords::RestoreMoney();
    const bool isRefused = std::exchange(_isRefused, false);
    const CloudFolder::Copies copies = co_await OnOwnThread([=] {
        if (isRefused) {
            CloudFolder::Refuse(folder, CloudRecords::GetNames());
        }
        return ReadFolder(folder);
    });
    if (folder != GetFolder()) {
        co_return; // he has signed out meanwhile, or plays in a copy of his records
    }
    const std::string agreed = isLoad ? std::exchange(_agreed, "") : "";
    const CloudRecords::Result result = CloudRecords::Update(copies, isLoad, agreed);
    _question = isLoad ? result.question : _question;
    _hasChanged = result.hasChanged;
    _wasFolderEmpty = std::ranges::all_of(copies, [](const auto& record) { return record.second.empty(); });
    _writing = OnOwnThread([=] { WriteFolder(folder, result.uploads, copies); });
    co_await _writing;
}

std::string CloudSaveService::DescribeEnd(bool isLoad) const {
    if (foundation::saving::SaveTextFile::Instance().HasUnsaved()) {
        return "Your progress can't be saved here just now, so the cloud waits, too.";
    }
    if (isLoad && _wasFolderEmpty) {
        return "There was no progress in this folder. From now on yours is kept there.";
    }
    const DateTime now = WallClock::GetNow();
    return Format("{0} at {1:00}:{2:00}",
                  !isLoad       ? "Saved"
                  : _hasChanged ? "Loaded"
                                : "Nothing new",
                  now.GetHour(), now.GetMinute());
}

void CloudSaveService::Finish(bool isLoad, const std::string& problem) {
    if (!IsSignedIn()) {
        return;
    }
    if (!problem.empty()) {
        _status = problem;
        GameDebug::LogWarning("[CloudSaveService] " + problem);
        Guarded("a listener to the cloud", [] { OnCloudOperationFailed.Raise(); });
        return;
    }
    if (isLoad && !_question.empty()) {
        _status = _question;
        return;
    }
    _status = DescribeEnd(isLoad);
    Guarded("a listener to the cloud",
            [this, isLoad] { isLoad ? restoredSaveData.Raise(_hasChanged) : OnDataLoaded.Raise(); });
}

Routine CloudSaveService::Initialize(IPluginManager* /*manager*/) {
    LoadData();
    while (_running) {
        co_await NextFrame();
    }
    _isInitialized = true;
}

void CloudSaveService::WhenPaused(bool isPaused) {
    if (isPaused) {
        SaveData();
    }
}

// No frame follows.
void CloudSaveService::WhenQuitting() {
    if (!IsSignedIn() || !_isInitialized) {
        return;
    }
    Guarded("the last copy for the cloud", [this] {
        if (_writing.result.valid()) {
            _writing.result.wait(); // else that older copy could take the place of this one
        }
        const CloudFolder::Copies copies = ReadFolder(GetFolder());
        WriteFolder(GetFolder(), CloudRecords::Update(copies, false).uploads, copies);
    });
}

void CloudSaveService::AddConsoleCommands() {
    Console::Add("cloud.folder", "FOLDER: keeps copies of the progress there; none stops that",
                 [](const std::vector<std::string>& arguments) {
                     arguments.empty() ? Get()->SignOut() : Get()->SignIn(arguments[0]);
                     return std::string(IsSignedIn() ? "The cloud is " + GetFolder() : "There is no cloud.");
                 });
    Console::Add("cloud.save", "writes copies of the progress into the cloud", [](const std::vector<std::string>&) {
        Get()->SaveData();
        return std::string();
    });
    Console::Add("cloud.load", "takes over what was done on other machines", [](const std::vector<std::string>&) {
        Get()->LoadData();
        return std::string();
    });
}

} // namespace liveops
