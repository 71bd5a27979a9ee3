// Which providers a player can sign in with in this build, on this device. A provider is there once a class describes
// itself as its ISocialCreator, in the namespace of this build's login protocol; with a static "IsAvailableForDevice"
// it can stay away.
#pragma once

#include <map>
#include <string>

#include "platform/instances/Singleton.h"
#include "services/login/LoginInterfaces.h"

namespace qorv {

class AuthenProviderFactory final : public Singleton<AuthenProviderFactory> {
  QORV_TYPE(AuthenProviderFactory, Singleton<AuthenProviderFactory>)
 public:
  // The generation of the login protocol. Said once, by the login client, before anybody asks.
  static const std::string& AuthVersion();
  static void SetAuthVersion(const std::string& a_version);

  ISocialCreator* GetCreator(AuthenProvider a_providerID) const;  // may be none
  bool IsValid(AuthenProvider a_providerID) const { return GetCreator(a_providerID) != nullptr; }

  void OnCreateInstance() override;

 private:
  std::map<AuthenProvider, Ref<Object>> m_creatorMap;
};

}  // namespace qorv
