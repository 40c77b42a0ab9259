#include "game/foundation/ai/Request.h"

#include <algorithm>

namespace foundation {

void ReceiverContainer::AddReceiver(engine::Ref<IReceiver> receiver) {
    if (receiver && std::ranges::find(receivers, receiver) == receivers.end()) {
        receivers.push_back(receiver);
    }
}

} // namespace foundation
