#pragma once
// CloudSaveService: keeps the player's progress the same on all his machines. He signs in by choosing a folder that a
// sync program watches: see CloudFolder.h. What others have done is taken over when the game starts, and when he asks
// for it in the menu; copies are written after rides and purchases, and when the game is hidden or ends. What would
// take much from him waits for his answer.
//
//   CloudSaveService::Get()->SaveData();
//
// One load or save runs at a time. A call that comes meanwhile gets its turn, and is told when it is done.

#include "engine/core/Event.h"
#include "engine/scene/Background.h"
#include "engine/scene/Component.h"
#include "game/foundation/plugins/IPlugin.h"

#include <functional>
#include <string>

namespace liveops {

class CloudSaveService : public engine::Component, public foundation::IPlugin {
    COMPONENT(CloudSaveService, Component)

public:
    using Callback = std::function<void()>;

    static engine::Ref<CloudSaveService> Get(); // made on first use, outlives all scenes

    // --- The player's folder ---

    // Throws std::invalid_argument with one sentence when it is none that can be written to. Loads from it at once.
    void SignIn(const std::string& folder);
    void SignOut(); // what is there stays there
    static bool IsSignedIn() { return !GetFolder().empty(); }
    static std::string GetFolder(); // empty when he isn't signed in

    // --- Runs. Nothing happens while he isn't signed in ---

    void LoadData(Callback onLoaded = {});
    void SaveData(Callback onSaved = {});

    // Whether he agrees to what others have sold or spent; the menu asks him. Empty when there is nothing to ask.
    const std::string& GetQuestion() const { return _question; }
    void Answer(bool agrees); // else what he has here takes the place of all copies

    // Not while a ride works with the records that a load replaces; set by whoever knows.
    static inline std::function<bool()> askCanLoad = [] { return true; };

    // A load has come to its end. If it has changed records, screens that show any should do so again.
    static inline engine::Event<bool> restoredSaveData;
    static inline engine::Event<> OnDataLoaded; // a save has come to its end
    static inline engine::Event<> OnCloudOperationFailed;
    // "Saved at 15:42", that there is nothing to load yet, or what went wrong.
    const std::string& GetStatus() const { return _status; }

    // --- Plugin ---

    std::string GetName() const override { return "CloudSaveService"; }
    int GetPriority() const override { return 93; }
    bool RequireInternetForInitialize() const override { return false; } // the folder is on this machine
    bool IsInitialized() const override { return _isInitialized; }
    engine::Routine Initialize(foundation::IPluginManager* manager) override;

    static void Create(); // at start-up
    static void AddConsoleCommands();

private:
    struct Queue {
        bool isAsked = false;
        std::vector<Callback> callbacks;
    };

    void WhenCreated();
    void WhenPaused(bool isPaused);
    void WhenQuitting();
    void Ask(Queue& queue, Callback callback);
    engine::Routine RunAll();
    engine::Routine Run(bool isLoad);
    void Finish(bool isLoad, const std::string& problem);
    std::string DescribeEnd(bool isLoad) const;

    engine::RoutineRef _running;
    engine::BackgroundWork<void> _writing; // perhaps to a slow disk
    Queue _loads;
    Queue _saves;
    bool _isInitialized = false;
    std::string _status;
    std::string _question;
    std::string _agreed; // the question to which he has said yes
    bool _isRefused = false;
    bool _wasFolderEmpty = false; // before the last run
    bool _hasChanged = false;     // by the last run, a record here
};

} // namespace liveops
