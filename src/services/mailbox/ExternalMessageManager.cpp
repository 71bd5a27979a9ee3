#include "services/mailbox/ExternalMessageManager.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(ExternalMessageManager) {}

static Ref<ExternalMessageManager> s_instance;

ExternalMessageManager::ExternalMessageManager() {
  s_instance = this;
  InitializeManager();
}

ExternalMessageManager* ExternalMessageManager::Instance() {
  return s_instance.Get();
}

}  // namespace qorv
