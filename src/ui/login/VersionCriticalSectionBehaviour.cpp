#include "ui/login/VersionCriticalSectionBehaviour.h"

#include "foundation/types/Describe.h"
#include "services/login/LoginManager.h"

namespace qorv {

QORV_DESCRIBE(VersionCriticalSectionBehaviour) {}

void VersionCriticalSectionBehaviour::OnEnabled() {
  if (LoginManager::HasInstance()) LoginManager::Instance()->EnterVersionCriticalSection(Id());
}
void VersionCriticalSectionBehaviour::OnDisabled() {
  if (LoginManager::HasInstance()) LoginManager::Instance()->ExitVersionCriticalSection(Id());
}

}  // namespace qorv
