#pragma once
// ChannelListeners: makes the listeners that the rows of all folders ask for. See Registration.h.

#include "game/foundation/events/ChannelRow.h"

#include <vector>

namespace foundation {

class ChannelListeners {
public:
    // At start-up: from then on every scene and every template is connected when it has been built.
    static void ConnectWhatIsBuilt(std::vector<ChannelRow> rows);
    static const std::vector<ChannelRow>& GetRows();

    // For what is made in another way, with all below it. Of the listeners of one channel that are enabled together,
    // those of later rows are called first.
    static void Connect(engine::SceneObject& root);
};

} // namespace foundation
