// The login providers that are available in this build and on this device. To add a provider, describe its class as an
// ISocialCreator, in the namespace of the build's login protocol. A static method "IsAvailableForDevice" can exclude
// the provider on some devices.
#pragma once

#include <map>
#include <string>

#include "platform/instances/Singleton.h"
#include "services/login/LoginInterfaces.h"

namespace qorv {

class AuthenProviderFactory final : public Singleton<AuthenProviderFactory> {
  QORV_TYPE(AuthenProviderFactory, Singleton<AuthenProviderFactory>)
 public:
  // The version of the login protocol. The login client must set it before the first use of the factory.
  static const std::string& AuthVersion();
  static void SetAuthVersion(const std::string& a_version);

  ISocialCreator* GetCreator(AuthenProvider a_providerID) const;  // null if the provider is not available
  bool IsValid(AuthenProvider a_providerID) const { return GetCreator(a_providerID) != nullptr; }

  void OnCreateInstance() override;

 private:
  std::map<AuthenProvider, Ref<Object>> m_creatorMap;
};

}  // namespace qorv
