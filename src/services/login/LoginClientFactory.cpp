#include "services/login/LoginClientFactory.h"

#include "services/login/LoginClient.h"

namespace qorv {

ILoginClient* LoginClientFactory::LoginClient() {
  return qorv::LoginClient::Instance();
}

}  // namespace qorv
