#include "engine/device/EndSignals.h"

#include <csignal>
#include <initializer_list>

namespace engine {

static volatile std::sig_atomic_t haveCome = 0;

void EndSignals::Listen() {
    for (const int signal : {SIGTERM, SIGHUP, SIGINT}) {
        std::signal(signal, [](int) { haveCome = 1; });
    }
}

bool EndSignals::HaveCome() { return haveCome != 0; }

} // namespace engine
