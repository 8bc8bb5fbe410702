#include <arpa/inet.h>
#include <ifaddrs.h>
#include <net/if.h>

#include "sql/connection.h"

// Returns a network card's address. The host name often gives the loopback address, which tells others nothing.
std::optional<std::string> GetLocalIpAddress() {
  ifaddrs* all = nullptr;
  if (getifaddrs(&all) != 0) return {};
  std::optional<std::string> found;
  for (const ifaddrs* card = all; card && !found; card = card->ifa_next) {
    if (!card->ifa_addr || card->ifa_addr->sa_family != AF_INET ||
        (card->ifa_flags & (IFF_UP | IFF_LOOPBACK)) != IFF_UP)
      continue;
    char text[INET_ADDRSTRLEN];
    if (inet_ntop(AF_INET, &reinterpret_cast<const sockaddr_in*>(card->ifa_addr)->sin_addr, text, sizeof text))
      found = text;
  }
  freeifaddrs(all);
  return found;
}
