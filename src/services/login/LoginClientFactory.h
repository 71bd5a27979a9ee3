// Returns the login client of this build.
#pragma once

namespace qorv {

class ILoginClient;

struct LoginClientFactory {
  static ILoginClient* LoginClient();
};

}  // namespace qorv
