#include "engine/net/ReceivedBytes.h"

#include <linux/tcp.h> // names the same things as netinet/tcp.h, and more of them: so this has a file of its own
#include <netinet/in.h>
#include <sys/socket.h>

namespace engine {

std::uint64_t CountReceivedBytes(int socket) {
    tcp_info info{};
    socklen_t size = sizeof(info);
    return getsockopt(socket, IPPROTO_TCP, TCP_INFO, &info, &size) == 0 ? info.tcpi_bytes_received : 0;
}

} // namespace engine
