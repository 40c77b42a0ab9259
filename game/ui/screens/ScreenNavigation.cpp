// How the screen controller carries out requests.

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/scene/Scene.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"

#include <algorithm>

using namespace engine;

namespace ui {

namespace {

// Used for the screen itself and for its parents alike.
constexpr float closingSeconds = 0.1f;
constexpr float parentOpeningSeconds = 0.1f;

// In whole milliseconds, on the real clock: screens open while the world is held, too.
auto Pause(float seconds) { return RealSeconds(static_cast<int>(seconds * 1000.0f) / 1000.0); }

} // namespace

// --- Ways to ask for it ---

Task<bool> CanvasScreenControllerSO::UpdateScreen(ScreenId screenId, ScreenParameter screenParameter) {
    // The steps below read the name of the screen without asking, so null has to end here.
    if (!screenId) {
        LogError("Cannot update screen: screenId is null");
        co_return false;
    }
    co_return co_await UpdateScreenGuarded(screenId, std::move(screenParameter));
}

Task<bool> CanvasScreenControllerSO::UpdateScreenAsync(ScreenId screenId, ScreenParameter screenParameter) {
    if (!screenId) {
        co_return false;
    }
    // A request during a load would be cancelled by UpdateScreenInternal. Waiting first lets it
    // through, whether the load brings the screen or fails; in the latter case the request starts
    // a new one.
    co_await WaitForScreenLoadAsync(screenId);
    co_return co_await UpdateScreenGuarded(screenId, std::move(screenParameter));
}

Task<bool> CanvasScreenControllerSO::OpenScreen(ScreenId screenId, Appear appear, float speed, ScreenData data) {
    return UpdateScreen(screenId,
                        ScreenParameter::OpenAndFocus().SetAppear(appear).SetSpeed(speed).SetData(std::move(data)));
}

Task<bool> CanvasScreenControllerSO::OpenScreenExclusive(ScreenId screenId, Appear appear, float speed,
                                                         ScreenData data) {
    // The history is emptied before the screen opens, so the way back doesn't lead to the pages
    // visited before.
    return UpdateScreen(
        screenId, ScreenParameter::OpenExclusive().SetAppear(appear).SetSpeed(speed).SetClearHistory(true).SetData(
                      std::move(data)));
}

Task<bool> CanvasScreenControllerSO::CloseScreen(ScreenId screenId, float speed) {
    // This form of Create leaves open false, so the second instruction counts; here both are the
    // same.
    return UpdateScreen(screenId, ScreenParameter::Create(Instruction::CloseAndFocusPrevious,
                                                          Instruction::CloseAndFocusPrevious, Appear::None, speed));
}

Task<bool> CanvasScreenControllerSO::ToggleScreen(ScreenId screenId, Appear appear, float speed) {
    return UpdateScreen(
        screenId,
        ScreenParameter::Create(Instruction::Toggle, Instruction::CloseAndFocusPrevious, appear, speed).SetOpen(true));
}

Task<bool> CanvasScreenControllerSO::CloseAllScreens() {
    if (_screenDictionary.empty()) {
        LogWarning("No screens available to close.");
        co_return false;
    }
    co_return co_await UpdateScreen(
        _screenDictionary.front().first,
        ScreenParameter::Create(Instruction::CloseAll, Instruction::CloseAll, Appear::None));
}

// --- The request, step by step ---

// A screen that fails must not leave the player before an empty interface.
Task<bool> CanvasScreenControllerSO::UpdateScreenGuarded(ScreenId screenId, ScreenParameter parameter) {
    // Remembered before the request runs, as it can take several frames and the scene may be gone
    // by the time it fails.
    const Ref<Scene> scene = &Scenes::GetActive();
    try {
        co_return co_await UpdateScreenInternal(screenId, std::move(parameter));
    } catch (...) {
        Log::Error("[CanvasScreenControllerSO] " + GetName() + ": UpdateScreen(" + screenId->GetName() + ") threw");
        Log::Exception("in a request for a screen", std::current_exception());
    }
    // Stands after the handler because a coroutine can't wait inside one. If the default screen
    // itself has failed, there is nothing to fall back on.
    if (defaultScreen && defaultScreen != screenId) {
        co_await NextFrame(); // only then does a screen that began to open count as open, and is closed
        try {
            if (scene) { // the next one has a first screen of its own
                co_await GoBackToDefault();
            }
        } catch (...) {
            // A failure on the way back is only logged, so the caller gets false and no exception.
            Log::Exception("on the way back to the default screen", std::current_exception());
        }
    }
    co_return false;
}

Task<bool> CanvasScreenControllerSO::UpdateScreenInternal(ScreenId screenId, ScreenParameter parameter) {
    const std::string& name = screenId->GetName();
    const std::string instruction(ToText(parameter.GetInstruction()));
    LogDebug("UpdateScreen called for " + name + " with instruction " + instruction);
    // Noted before the checks, so a request that is cancelled or has to wait for a load also
    // counts as a use and puts off the unloading.
    UpdateScreenLastUsedTime(screenId);
    if (parameter.clearHistory) {
        ClearHistory();
    }
    // The request is dropped, not queued. Whoever wants it carried out after the load calls
    // UpdateScreenAsync.
    if (IsScreenLoading(screenId)) {
        LogDebug("Screen " + name + " is currently loading, operation cancelled");
        co_return false;
    }
    if (_screenHistory.GetCount() >= maxHistorySize) {
        // Makes room for the entry that this request may add: with a maximum of 10 and 10 entries,
        // the oldest goes and 9 remain.
        _screenHistory.Trim(maxHistorySize - 1);
    }
    if (!IsScreenLoaded(screenId)) {
        // Not awaited: the load runs on by itself and comes back to this function with the same
        // parameter. False therefore means here that the screen isn't open yet, not that it
        // failed.
        LoadAndUpdateScreen(screenId, std::move(parameter));
        co_return false;
    }
    // A request without data leaves what an earlier one has stored. For a screen that had to be
    // loaded, this happens in the second pass.
    if (parameter.data) {
        _customScreenData[screenId] = parameter.data;
        LogDebug("Stored custom data for screen: " + name);
    }
    LogDebug("UpdateScreen: " + name + " with instruction " + instruction);
    co_return co_await ExecuteScreenInstruction(screenId, std::move(parameter));
}

Task<bool> CanvasScreenControllerSO::ExecuteScreenInstruction(ScreenId screenId, ScreenParameter parameter) {
    switch (parameter.GetInstruction()) {
    case Instruction::OpenAndFocus:
        co_return co_await ExecuteOpenAndFocus(screenId, std::move(parameter), "Opened and focused screen: ");
    case Instruction::OpenWithTransition:
        co_return co_await ExecuteOpenAndFocus(screenId, std::move(parameter), "Opened screen with transition: ");
    case Instruction::OpenIfNotOpen:
        co_return co_await ExecuteOpenAndFocus(screenId, std::move(parameter), "Opened screen if not open: ");
    case Instruction::OpenExclusive:
        co_return co_await ExecuteOpenExclusive(screenId, std::move(parameter));
    case Instruction::OpenAdditive:
        LogDebug("Opened additive screen: " + screenId->GetName());
        // SetActiveScreen isn't called here, which is what keeps focus and history as they were.
        co_return co_await OpenIfClosed(screenId, std::move(parameter));
    case Instruction::Toggle:
        co_return co_await ExecuteToggle(screenId, std::move(parameter));
    case Instruction::CloseAndFocusPrevious:
        co_return co_await ExecuteCloseAndFocusPrevious(screenId);
    case Instruction::CloseWithTransition:
        co_return co_await ExecuteCloseIfOpen(screenId, "Closed screen with transition: ");
    case Instruction::CloseIfOpen:
        co_return co_await ExecuteCloseIfOpen(screenId, "Closed screen if open: ");
    case Instruction::CloseAdditive:
        co_return co_await ExecuteCloseAdditive(screenId);
    case Instruction::CloseAll:
        co_return co_await ExecuteCloseAll();
    }
    // Reached only with a number that is none of the instructions, since each case returns.
    LogError(Format("Unknown instruction: {0}", static_cast<int>(parameter.GetInstruction())));
    co_return false;
}

// --- Instructions that open ---

// What has been opened is also entered in the history when it was open before.
Task<bool> CanvasScreenControllerSO::ExecuteOpenAndFocus(ScreenId screenId, ScreenParameter parameter,
                                                         const char* message) {
    LogDebug(message + screenId->GetName());
    // Focus comes before opening, and the parameter is copied because both steps need it.
    SetActiveScreen(screenId, parameter);
    // False if the screen was open already, although it has just received the focus.
    co_return co_await OpenIfClosed(screenId, parameter);
}

Task<bool> CanvasScreenControllerSO::ExecuteOpenExclusive(ScreenId screenId, ScreenParameter parameter) {
    for (const ScreenId& other : GetLoadedScreens()) {
        const bool isParent = std::ranges::count(screenId->screenParents, other) > 0;
        // A screen that has only begun to open doesn't count as open yet; without the second
        // question it would appear beside the new one. Parents are spared because the new screen
        // stands on them.
        if (other != screenId && !isParent && (IsScreenOpened(other) || GetScreen(other)->IsAboutToOpen())) {
            GetScreen(other)->CloseCanvas(closingSeconds);
            FireEvent(OnScreenClosed, other);
        }
    }
    LogDebug("Opened exclusive screen: " + screenId->GetName());
    // With the history A, B, C, D a request for B takes off D, C and B, and SetActiveScreen then
    // enters B anew: A, B. The loop has to come first, or it would take off the new entry as well.
    // It can't pop an empty history, as that contains nothing.
    while (_screenHistory.Contains(screenId)) { // whoever comes to a page again is back there
        _screenHistory.Pop();
    }
    SetActiveScreen(screenId, parameter);
    co_return co_await OpenIfClosed(screenId, parameter);
}

Task<bool> CanvasScreenControllerSO::ExecuteToggle(ScreenId screenId, ScreenParameter parameter) {
    if (co_await CloseIfOpened(screenId)) {
        // The focus moves only if this screen had it; closing one that lay beside the active
        // screen leaves it where it is.
        if (_activeScreen == screenId) {
            co_await SetActiveScreenFromHistory(screenId);
        }
        LogDebug("Closed toggled screen: " + screenId->GetName());
        FireEvent(OnScreenClosed, screenId);
        co_return true;
    }
    co_await HandleParentElementsBeforeOpen(screenId);
    // Asked again after the wait, since GetScreen would have nothing to open.
    if (!IsScreenLoaded(screenId)) {
        co_return false; // its scene has ended meanwhile
    }
    GetScreen(screenId)->OpenCanvas(parameter.appear, parameter.speed);
    SetActiveScreen(screenId, parameter);
    LogDebug("Opened toggled screen: " + screenId->GetName());
    FireEvent(OnScreenOpened, screenId);
    co_return true;
}

Task<bool> CanvasScreenControllerSO::OpenIfClosed(ScreenId screenId, ScreenParameter parameter) {
    // An open screen isn't opened a second time, so no event is fired for it and its parents are
    // left alone.
    if (!IsScreenLoaded(screenId) || IsScreenOpened(screenId)) {
        co_return false;
    }
    // The parents come first, and the screen waits until their delay is over.
    co_await HandleParentElementsBeforeOpen(screenId);
    if (!IsScreenLoaded(screenId)) {
        co_return false; // its scene has ended meanwhile
    }
    GetScreen(screenId)->OpenCanvas(parameter.appear, parameter.speed);
    FireEvent(OnScreenOpened, screenId);
    co_return true;
}

// --- Instructions that close ---

Task<bool> CanvasScreenControllerSO::ExecuteCloseAndFocusPrevious(ScreenId screenId) {
    // A screen that isn't open changes nothing: history and focus stay, and no event is fired.
    if (!co_await CloseIfOpened(screenId)) {
        co_return false;
    }
    co_await NextFrame(); // the screen counts as closed from then on
    // Awaited, so listeners to OnScreenClosed already find the focus settled on the screen before.
    co_await SetActiveScreenFromHistory(screenId);
    LogDebug("Closed screen and focused previous: " + screenId->GetName());
    FireEvent(OnScreenClosed, screenId);
    co_return true;
}

Task<bool> CanvasScreenControllerSO::ExecuteCloseIfOpen(ScreenId screenId, const char* message) {
    if (!co_await CloseIfOpened(screenId)) {
        co_return false;
    }
    SetActiveScreenFromHistory();
    LogDebug(message + screenId->GetName());
    FireEvent(OnScreenClosed, screenId);
    co_return true;
}

Task<bool> CanvasScreenControllerSO::ExecuteCloseAdditive(ScreenId screenId) {
    // Whoever had the focus keeps it, so only the closing itself is reported.
    if (!co_await CloseIfOpened(screenId)) {
        co_return false;
    }
    LogDebug("Closed additive screen: " + screenId->GetName());
    FireEvent(OnScreenClosed, screenId);
    co_return true;
}

Task<bool> CanvasScreenControllerSO::ExecuteCloseAll() {
    std::vector<ScreenId> closed;
    for (const ScreenId& screenId : GetLoadedScreens()) {
        // One after the other: each screen with parents waits for its own delay. With three of
        // them and a delay of 0.2 s, that makes 0.6 s before the history is cleared.
        if (co_await CloseIfOpened(screenId)) {
            closed.push_back(screenId);
        }
    }
    _screenHistory.Clear();
    _activeScreen = {};
    LogDebug(Format("Closed all screens ({0} screens)", closed.size()));
    // Reported only now, when history and active screen are empty, so no listener still finds a
    // closed screen active.
    for (const ScreenId& screenId : closed) {
        FireEvent(OnScreenClosed, screenId);
    }
    // The empty id tells listeners that no screen is active. It goes out before the default screen
    // is opened, so that it can't hide the change to that one.
    FireEvent(OnActiveScreenChanged, {});
    OpenDefaultScreen();
    co_return true;
}

// The part that all closing instructions share. It neither touches the history nor fires
// OnScreenClosed; both are left to the caller, who does them in the order that suits the
// instruction.
Task<bool> CanvasScreenControllerSO::CloseIfOpened(ScreenId screenId) {
    if (!IsScreenOpened(screenId)) {
        co_return false;
    }
    GetScreen(screenId)->CloseCanvas(closingSeconds);
    co_await HandleParentElementsAfterClose(screenId);
    co_return true;
}

// --- Parents ---

Task<> CanvasScreenControllerSO::HandleParentElementsBeforeOpen(ScreenId screenId) {
    const std::vector<ScreenId>& parents = screenId->screenParents;
    if (parents.empty()) {
        co_return;
    }
    LogDebug(Format("Opening {0} parent elements before target screen", parents.size()));
    for (const ScreenId& parentId : parents) {
        const Ref<CanvasScreen> parent = GetScreen(parentId);
        // Parents that aren't loaded are passed over, not loaded for the occasion, and those that
        // are open already aren't started again.
        if (parent && parent->GetScreenState() != ScreenState::Open) {
            parent->OpenCanvas(parentOpeningSeconds);
            LogDebug("Opened parent screen: " + parent->GetObject().GetName());
        }
    }
    // The wait depends only on there being parents, so it also takes place if all of them were
    // open. A delay of 0.25 s becomes 250 ms; one below a millisecond is cut to 0.
    if (_parentOpenDelay > 0.0f) {
        co_await Pause(_parentOpenDelay);
    }
}

Task<> CanvasScreenControllerSO::HandleParentElementsAfterClose(ScreenId screenId) {
    if (screenId->screenParents.empty()) {
        co_return;
    }
    // The screen has begun to close by now; its parents stay behind it for this long before they
    // follow.
    if (_parentCloseDelay > 0.0f) {
        co_await Pause(_parentCloseDelay);
    }
    LogDebug(Format("Closing {0} parent elements before target screen", screenId->screenParents.size()));
    for (const ScreenId& parentId : screenId->screenParents) {
        const Ref<CanvasScreen> parent = GetScreen(parentId);
        // A parent that is already closed, or isn't loaded, is left out.
        if (parent && parent->GetScreenState() != ScreenState::Close) {
            parent->CloseCanvas(closingSeconds);
            LogDebug("Closed parent screen: " + parent->GetObject().GetName());
        }
    }
}

} // namespace ui
