#include "game/ChannelListeners.h"

#include "engine/scene/Scene.h"
#include "game/foundation/events/ChannelRow.h"

#include <vector>

using namespace engine;
using foundation::ChannelRow;

// One CallOnRaise a line. Of the listeners of one channel that are enabled together, those further down are called
// first.
static const std::vector<ChannelRow> rows = {};

static void Connect(SceneObject& root) {
    for (const ChannelRow& row : rows) {
        row.connect(root, row.channel);
    }
}

void ChannelListeners::ConnectWhatIsBuilt() {
    static bool isDone = false;
    if (std::exchange(isDone, true)) {
        return;
    }
    Resources::OnTemplateBuilt.Add(&Connect);
    Scenes::OnBuilt.Add([](Scene& scene) {
        for (SceneObject* root : scene.GetRootObjects()) {
            Connect(*root);
        }
    });
}
