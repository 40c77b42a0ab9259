#pragma once
// As InBackground of Background.h, for work that waits for a server or a slow disk and would keep all other work
// waiting:
//
//   const WebAnswer answer = co_await OnOwnThread([] { return WebRequest{.address = "https://..."}.Fetch(); });

#include "engine/core/OwnThreads.h"
#include "engine/scene/Background.h"

namespace engine {

template <class Work>
auto OnOwnThread(Work work) {
    return InBackground(std::move(work), RunOnOwnThread);
}

} // namespace engine
