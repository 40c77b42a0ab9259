/*
 * Puts a small test panel over an AssetsManager. When the manager has fetched what it requires,
 * WhenStarted adds a title and three buttons for each of the first bundles, then a text made by
 * Describe. The buttons hand their work to the manager, and a result comes back through
 * downloadResultEvent to onDownloaded, which swaps the object shown in the scene.
 */
#include "game/devtools/bundles/WrapperClass.h"

#include "engine/core/Format.h"
#include "engine/core/Text.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/ui/Theme.h"
#include "game/ui/messages/Toast.h"

#include <algorithm>

using namespace engine;
using namespace ui;
using foundation::GameDebug;

namespace devtools {

COMPONENT_CODE(WrapperClass)

Routine WrapperClass::WhenStarted() {
    // Listening starts before the await, so that a result raised during the download isn't missed.
    assMan->downloadResultEvent.Add(this, &WrapperClass::onDownloaded);
    co_await assMan->downloadWhatsRequired();
    TesterPanel& panel = TesterPanel::Add(GetObject());
    // Takes the smaller count: with total_packages 3 and a list of 2, packages 0 and 1 get
    // buttons, and an empty list gives none.
    for (int package = 0; package < std::min(total_packages, static_cast<int>(assMan->GetItems().size())); ++package) {
        AddPackage(panel.GetColumn(), package);
    }
    panel.Say([this] { return Describe(); });
}

void WrapperClass::AddPackage(SceneObject& column, int package) {
    ShowAsWritten(AddText(column, assMan->GetItems()[static_cast<std::size_t>(package)].label, TextKind::Title));
    SceneObject& buttons = AddRow(column, smallGap).GetObject();
    AddButton(buttons, "Web").OnClicked.Add(this, [this, package] {
        assMan->StartRoutine(assMan->LoadAsset(package));
    });
    AddButton(buttons, "Disk", ButtonKind::Info).OnClicked.Add(this, [this, package] {
        // Asked at the click, not when the panel is built, since the other two buttons can change
        // the answer.
        if (assMan->checkIfExists(package) == CheckResult::downloaded) {
            assMan->StartRoutine(assMan->LoadAssetFromLocal(package));
        } else {
            ShowToast("Does not exist");
        }
    });
    AddIconButton(buttons, Icon::Trash, ButtonKind::Danger).OnClicked.Add(this, [this, package] {
        assMan->deleteLocalData(package);
    });
}

// The last steps: all of them would soon fill the screen.
std::string WrapperClass::Describe() const {
    constexpr std::size_t mostLines = 5;
    std::vector<std::string> lines = Split(assMan->GetStatus(), '\n');
    // Of 8 lines the first 3 go; of 2 lines none. Without the min, end() - 5 would point before
    // the beginning of a short list.
    lines.erase(lines.begin(), lines.end() - static_cast<std::ptrdiff_t>(std::min(lines.size(), mostLines)));
    return Format("{0:F0} %\nStatus:\n{1}", assMan->GetPercentage(), Join(lines, "\n"));
}

void WrapperClass::onDownloaded(const DownloadResultData& result) {
    GameDebug::Log(result.success ? "download success" : "download failure");
    // A failure leaves the object of the last success standing.
    if (!result.success) {
        return;
    }
    if (_shown) {
        _shown->Destroy();
    }
    // Kept so that the next success can destroy it first: one bundle is shown at a time.
    _shown = &Instantiate(*result.asset);
}

} // namespace devtools
