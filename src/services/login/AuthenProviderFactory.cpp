#include "services/login/AuthenProviderFactory.h"

#include "foundation/types/Describe.h"
#include "foundation/types/Types.h"

namespace qorv {

QORV_DESCRIBE(AuthenProviderFactory) {
  type.Namespace("Platform.Login");
}

static std::string& Version() {
  static std::string version;
  return version;
}
const std::string& AuthenProviderFactory::AuthVersion() {
  if (Version().empty()) throw std::logic_error("AuthVersion not set!");
  return Version();
}
void AuthenProviderFactory::SetAuthVersion(const std::string& a_version) {
  if (!Version().empty()) throw std::logic_error("AuthVersion already set!");
  Version() = a_version;
}

void AuthenProviderFactory::OnCreateInstance() {
  for (const TypeInfo* type : Types::Derived(ISocialCreator::StaticType())) {
    if (type->IsAbstract() || type->FullName().find(AuthVersion()) == std::string::npos) continue;
    const StaticInfo* isAvailable = type->FindStatic("IsAvailableForDevice");
    if (isAvailable && !isAvailable->get().To<bool>()) continue;
    const Ref<Object> creator = type->Create();
    m_creatorMap[As<ISocialCreator>(creator)->ProviderID()] = creator;
  }
}

ISocialCreator* AuthenProviderFactory::GetCreator(AuthenProvider a_providerID) const {
  const auto found = m_creatorMap.find(a_providerID);
  return found == m_creatorMap.end() ? nullptr : As<ISocialCreator>(found->second);
}

}  // namespace qorv
