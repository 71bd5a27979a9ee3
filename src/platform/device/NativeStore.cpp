#include "platform/device/NativeStore.h"

#include "engine/device/Device.h"
#include "engine/device/NativeBridge.h"
#include "platform/ports/SettingsPort.h"

namespace qorv {

void NativeStore::Open(const std::string& a_bundleID, const std::string& /*a_appleId*/) {
  if (!Device::Facts().editor) NativeBridge::Class("com.Felderwyn.player.OS").Call("OpenAppStore", a_bundleID);
}

std::string NativeStore::GetAppleID() {
  return SettingsPort::Item("proj.iTunesID");
}

}  // namespace qorv
