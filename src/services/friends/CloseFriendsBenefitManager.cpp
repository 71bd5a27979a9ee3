#include "services/friends/CloseFriendsBenefitManager.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(CloseFriendsBenefitManager) {}

static Ref<CloseFriendsBenefitManager> s_instance;

CloseFriendsBenefitManager::CloseFriendsBenefitManager() {
  s_instance = this;
  InitializeManager();
}

CloseFriendsBenefitManager* CloseFriendsBenefitManager::Instance() {
  return s_instance.Get();
}

}  // namespace qorv
