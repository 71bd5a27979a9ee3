#include "net/NetworkHelpers.h"

#include <fmt/format.h>

namespace qorv {

std::string NetworkHelpers::IPAddressToString(const NetworkInterface::Address& a_ipAddr) {
  if (a_ipAddr.size() == 4) return fmt::format("{}", fmt::join(a_ipAddr, "."));
  return fmt::format("{:02X}", fmt::join(a_ipAddr, ":"));
}

std::string NetworkHelpers::GetLocalIPInfo() {
  std::string text;
  const auto add = [&text](const std::vector<NetworkInterface::Address>& a_addresses) {
    for (const auto& address : a_addresses) text += IPAddressToString(address) + " ";
  };
  int number = 0;
  for (const NetworkInterface& device : Network::Interfaces()) {
    text += fmt::format("Device[{}]\tName: {}\tMAC : {}\tDesc: {}\tStat: {}", number++, device.name, device.id,
                        device.description, device.status);
    if (device.status == "Up") {
      text += "\tDHCP: ";
      add(device.dhcpServers);
      text += "\tDNS : ";
      add(device.dnsServers);
      text += "Addr: ";
      add(device.addresses);
    }
    text += "\n";
  }
  return text;
}

}  // namespace qorv
