#include "engine/platform/network.h"

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

namespace {
// Connecting a datagram socket only looks for a route.
template <class Address>
bool HasRoute(int family, const Address& address) {
  const int socketId = socket(family, SOCK_DGRAM | SOCK_CLOEXEC, 0);
  if (socketId < 0) return false;
  const bool found = connect(socketId, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0;
  close(socketId);
  return found;
}
}  // namespace

// Any public address does; these are reserved for examples.
bool Network::IsReachable() {
  sockaddr_in four{.sin_family = AF_INET, .sin_port = htons(443)};
  inet_pton(AF_INET, "192.0.2.1", &four.sin_addr);
  if (HasRoute(AF_INET, four)) return true;
  sockaddr_in6 six{.sin6_family = AF_INET6, .sin6_port = htons(443)};
  inet_pton(AF_INET6, "2001:db8::1", &six.sin6_addr);
  return HasRoute(AF_INET6, six);
}
