// The device's way into the network, and its interfaces. Tests set the kind.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "foundation/Object.h"

namespace qorv {

enum class NetworkKind { None, Carrier, Local };
QORV_ENUM(NetworkKind)

struct NetworkInterface {
  using Address = std::vector<uint8_t>;  // 4 or 16 bytes

  std::string name;
  std::string id;  // the hardware address, "02:42:ac:11:00:02"
  std::string description;
  std::string status = "Unknown";  // "Up", "Down", "Dormant", …
  std::vector<Address> dhcpServers;
  std::vector<Address> dnsServers;
  std::vector<Address> addresses;
};

class Network {
 public:
  // Usable from any thread.
  static NetworkKind Kind();
  static void SetKind(std::optional<NetworkKind> a_kind);  // none: what the device has

  // In the order of the device.
  static std::vector<NetworkInterface> Interfaces();
};

}  // namespace qorv
