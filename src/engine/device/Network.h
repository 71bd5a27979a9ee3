// The kind of network connection and the network interfaces of the device.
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
  std::string id;  // hardware address, "02:42:ac:11:00:02"
  std::string description;
  std::string status = "Unknown";  // "Up", "Down", "Dormant", …
  std::vector<Address> dhcpServers;
  std::vector<Address> dnsServers;
  std::vector<Address> addresses;
};

class Network {
 public:
  // Thread-safe. Servers on this device can be reached without a network: for their URLs, returns Local.
  static NetworkKind Kind(const std::string& a_serverUrl = "");
  static void SetKind(std::optional<NetworkKind> a_kind);  // for tests; std::nullopt restores the device's own value

  // In the order of the operating system.
  static std::vector<NetworkInterface> Interfaces();
};

}  // namespace qorv
