// The maker's own plug-ins as they answer off the phone. NativeBridge has them from the start.
#pragma once

#include <map>
#include <string>

#include "foundation/Ref.h"

namespace qorv {

// By class name:
//   "com.Felderwyn.player.OS"                what Device knows, and its actions
//   "com.Felderwyn.player.AndroidLogger"     writes to standard error
//   "com.Felderwyn.player.FelderwynActivity" the activity: advertising id, tracking flag
std::map<std::string, Ref<Object>> MakeNativeStandIns();

}  // namespace qorv
