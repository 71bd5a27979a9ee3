#include "net/ServerActionManager.h"

#include "net/server_actions/ServerAction.h"

namespace qorv {

QORV_DESCRIBE(ServerActionManager) {}

ServerActionManager::ServerActionManager() = default;
ServerActionManager::~ServerActionManager() = default;

void ServerActionManager::SendAction(Ref<ServerAction> a_action) {
  if (ServerActionManager* manager = Instance()) manager->m_actions.push_back(std::move(a_action));
}

void ServerActionManager::PushActionsToVTSImmediately() {}

}  // namespace qorv
