// Describes the device's network interfaces for customer support.
#pragma once

#include <string>

#include "engine/device/Network.h"

namespace qorv {

class NetworkHelpers {
 public:
  static std::string GetLocalIPInfo();
  static std::string IPAddressToString(const NetworkInterface::Address& a_ipAddr);
};

}  // namespace qorv
