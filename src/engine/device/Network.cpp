#include "engine/device/Network.h"

#include <arpa/inet.h>
#include <ifaddrs.h>
#include <net/if.h>

#include <algorithm>
#include <mutex>

#include "engine/net/Url.h"
#include "foundation/files/Files.h"
#include "foundation/types/Describe.h"

namespace qorv {
namespace {

using Address = NetworkInterface::Address;

struct Settings {
  std::mutex mutex;
  std::optional<NetworkKind> kind;
};

Settings s_settings;

// Calls the function for every address of every interface. Interfaces without an address are included.
template <class Function>
bool ForEachAddress(Function a_function) {
  ifaddrs* first = nullptr;
  if (::getifaddrs(&first) != 0) return false;
  for (ifaddrs* entry = first; entry; entry = entry->ifa_next) a_function(*entry);
  ::freeifaddrs(first);
  return true;
}

Address BytesOf(const sockaddr* a_address) {
  auto copy = [](const auto& a_bytes) {
    auto* first = reinterpret_cast<const uint8_t*>(&a_bytes);
    return Address(first, first + sizeof a_bytes);
  };
  if (a_address && a_address->sa_family == AF_INET) {
    return copy(reinterpret_cast<const sockaddr_in*>(a_address)->sin_addr);
  }
  if (a_address && a_address->sa_family == AF_INET6) {
    return copy(reinterpret_cast<const sockaddr_in6*>(a_address)->sin6_addr);
  }
  return {};
}

Address ParseAddress(const std::string& a_text) {
  Address address(16);
  if (::inet_pton(AF_INET6, a_text.c_str(), address.data()) == 1) return address;
  address.resize(4);
  return ::inet_pton(AF_INET, a_text.c_str(), address.data()) == 1 ? address : Address();
}

NetworkKind FindKind(bool a_countsLoopback) {
  // If the interfaces cannot be read, assumes a connection and leaves it to the requests to fail.
  NetworkKind kind = NetworkKind::None;
  bool known = ForEachAddress([&](const ifaddrs& a_entry) {
    constexpr unsigned wanted = IFF_UP | IFF_RUNNING;
    if ((a_entry.ifa_flags & wanted) != wanted || BytesOf(a_entry.ifa_addr).empty()) return;
    if (a_entry.ifa_flags & IFF_LOOPBACK && !a_countsLoopback) return;
    std::string_view name = a_entry.ifa_name;
    bool carrier = name.starts_with("ww") || name.starts_with("rmnet") || name.starts_with("ppp");
    kind = std::max(kind, carrier ? NetworkKind::Carrier : NetworkKind::Local);
  });
  return known ? kind : NetworkKind::Local;
}

std::vector<std::string> LinesOf(const std::string& a_path) {
  try {
    return Files::ReadLines(a_path);
  } catch (const FileError&) {
    return {};
  }
}

std::string FirstLineOf(const std::string& a_path) {
  std::vector<std::string> lines = LinesOf(a_path);
  return lines.empty() ? "" : lines[0];
}

// Returns the addresses in lines that start with the given word.
std::vector<Address> AddressesAfter(std::string_view a_word, const std::string& a_path) {
  std::vector<Address> addresses;
  for (const std::string& line : LinesOf(a_path)) {
    if (!line.starts_with(a_word)) continue;
    Address address = ParseAddress(line.substr(a_word.size()));
    if (!address.empty()) addresses.push_back(address);
  }
  return addresses;
}

std::string StatusOf(const std::string& a_interface) {
  std::string state = FirstLineOf("/sys/class/net/" + a_interface + "/operstate");
  if (state == "up") return "Up";
  if (state == "down") return "Down";
  if (state == "testing") return "Testing";
  if (state == "dormant") return "Dormant";
  if (state == "notpresent") return "NotPresent";
  if (state == "lowerlayerdown") return "LowerLayerDown";
  return "Unknown";
}

}  // namespace

QORV_DESCRIBE_ENUM(NetworkKind) {
  QORV_MEMBERS(NetworkKind, None, Carrier, Local);
}

NetworkKind Network::Kind(const std::string& a_serverUrl) {
  {
    std::lock_guard lock(s_settings.mutex);
    if (s_settings.kind) return *s_settings.kind;
  }
  const std::optional<Url> server = Url::Parse(a_serverUrl);
  return FindKind(server && server->IsThisDevice());
}

void Network::SetKind(std::optional<NetworkKind> a_kind) {
  std::lock_guard lock(s_settings.mutex);
  s_settings.kind = a_kind;
}

std::vector<NetworkInterface> Network::Interfaces() {
  std::vector<NetworkInterface> interfaces;
  ForEachAddress([&](const ifaddrs& a_entry) {
    auto known = std::find_if(interfaces.begin(), interfaces.end(),
                              [&](const NetworkInterface& a_known) { return a_known.name == a_entry.ifa_name; });
    if (known == interfaces.end()) {
      NetworkInterface found;
      found.name = found.description = a_entry.ifa_name;
      found.id = FirstLineOf("/sys/class/net/" + found.name + "/address");
      found.status = StatusOf(found.name);
      found.dhcpServers = AddressesAfter(
          "SERVER_ADDRESS=", "/run/systemd/netif/leases/" + std::to_string(::if_nametoindex(a_entry.ifa_name)));
      found.dnsServers = AddressesAfter("nameserver ", "/etc/resolv.conf");
      known = interfaces.insert(known, std::move(found));
    }
    Address address = BytesOf(a_entry.ifa_addr);
    if (!address.empty()) known->addresses.push_back(address);
  });
  return interfaces;
}

}  // namespace qorv
