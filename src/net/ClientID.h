// The ids by which the servers tell clients of the same player apart.
#pragma once

#include <string>

#include "foundation/files/Cipher.h"
#include "platform/device/OS.h"
#include "platform/ports/SettingsPort.h"

namespace qorv {

// Identifies this run of the client. The server only accepts the actions of the client that has loaded the player last.
inline const std::string& ClientID() {
  static const auto& s_id = *new std::string(Cipher::NewGuid());
  return s_id;
}

// Identifies this device, also after a restart.
inline std::string DeviceID() {
  return OS::GetDeviceId(SettingsPort::Item("proj.DeviceIDStrategy"));
}

}  // namespace qorv
