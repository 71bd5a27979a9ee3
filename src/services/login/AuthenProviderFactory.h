// Which services of others a player can sign in with on this device.
#pragma once

#include "services/login/LoginTypes.h"

namespace qorv {

struct AuthenProviderFactory {
  static bool IsValid(AuthenProvider a_provider);
};

}  // namespace qorv
