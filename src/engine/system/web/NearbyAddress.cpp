/*
 * Reads IPv4 and IPv6 through one parser by writing IPv4 as mapped IPv6, then judges the leading
 * bits; what can't be parsed counts as nearby.
 */
#include "engine/system/web/NearbyAddress.h"

#include <arpa/inet.h>

#include <algorithm>

namespace quillon {

bool IsNearbyAddress(const std::string& ip) {
  const bool isOld = ip.find(':') == ip.npos;
  in6_addr address;
  if (inet_pton(AF_INET6, isOld ? ("::ffff:" + ip).c_str() : ip.substr(0, ip.find('%')).c_str(), &address) != 1) {
    return true;
  }
  const unsigned char* byte = address.s6_addr;
  constexpr unsigned char translated[12] = {0, 0x64, 0xff, 0x9b};  // by a network that has no IPv4
  // Other IPv6 counts as outside only with the leading bits 001: 0x2a >> 5 is 1, but 0xfe >> 5 is
  // 7.
  if (!IN6_IS_ADDR_V4MAPPED(&address) && !std::equal(translated, translated + 12, byte)) return byte[0] >> 5 != 1;

  const int first = byte[12], second = byte[13];
  // 172.20 matches, since 20 >> 4 is 1; 172.32 gives 2.
  return first == 0 || first == 10 || first == 127 || first >= 224 || (first == 100 && second >> 6 == 1) ||
         (first == 169 && second == 254) || (first == 172 && second >> 4 == 1) || (first == 192 && second == 168);
}

}  // namespace quillon
