#pragma once

#include <cstdint>

namespace engine {

// What has come over this socket so far, headers and all; 0 when nobody knows.
std::uint64_t CountReceivedBytes(int socket);

} // namespace engine
