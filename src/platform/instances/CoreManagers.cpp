#include "platform/instances/CoreManagers.h"

#include <algorithm>
#include <map>

#include "foundation/types/TypeInfo.h"
#include "platform/instances/ReflectionFile.h"

namespace qorv {
namespace {

struct CoreInterface {
  const TypeInfo* interface = nullptr;
  const TypeInfo* manager = nullptr;  // the class that implements it; null if no listed class does
};

std::vector<CoreInterface> MakeInterfaces() {
  return {
      {&IAppsFlyerManager::StaticType()},        {&ICatalogManager::StaticType()},   {&ICurrencyManager::StaticType()},
      {&ICustomerSupportManager::StaticType()},  {&IFriendManager::StaticType()},    {&ILoginManager::StaticType()},
      {&IMailboxManager::StaticType()},          {&IMarketingManager::StaticType()}, {&IPersistManager::StaticType()},
      {&IPushNotificationManager::StaticType()}, {&ITapjoyManager::StaticType()},    {&IUserManager::StaticType()}};
}

const std::vector<CoreInterface>& CoreInterfaces() {
  static const std::vector<CoreInterface> s_found = [] {
    std::vector<CoreInterface> all = MakeInterfaces();
    for (const TypeInfo* type :
         ReflectionFile::LoadTypes(CoreManagers::REFLECTION_FILE, &CoreManagers::IsCoreManagerInterface)) {
      if (!CoreManagers::IsCoreManagerInterface(*type)) continue;
      const auto found = std::ranges::find_if(all, [&](const auto& a) { return type->Implements(*a.interface); });
      if (!found->manager || type->Is(*found->manager)) found->manager = type;
    }
    return all;
  }();
  return s_found;
}

}  // namespace

bool CoreManagers::IsCoreManagerInterface(const TypeInfo& a_filterType) {
  static const std::vector<CoreInterface> c_all = MakeInterfaces();
  return !a_filterType.IsAbstract() &&
         std::ranges::any_of(c_all, [&](const auto& a) { return a_filterType.Implements(*a.interface); });
}

Object* CoreManagers::Find(const TypeInfo& a_interface) {
  static std::map<const TypeInfo*, Ref<Object>> sm_managers;
  const auto [known, isNew] = sm_managers.try_emplace(&a_interface);
  // Returns null if called again while the manager is being created.
  if (!isNew) return known->second.Get();
  const auto found = std::ranges::find(CoreInterfaces(), &a_interface, &CoreInterface::interface);
  if (!found->manager) return nullptr;
  const StaticInfo* isShuttingDown = found->manager->FindStatic("ShuttingDown");
  if (isShuttingDown && isShuttingDown->get().To<bool>()) return nullptr;
  const StaticInfo* instance = found->manager->FindStatic("Instance");
  if (instance) known->second = Ref<Object>(instance->get().GetObject<Object>());
  return known->second.Get();
}

}  // namespace qorv
