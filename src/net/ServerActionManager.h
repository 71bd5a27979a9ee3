// Collects the changes that the client makes to its copy of the player and sends them to the game server in batches.
#pragma once

#include <vector>

#include "platform/instances/Singleton.h"

namespace qorv {

class ServerAction;

class ServerActionManager : public MonoSingleton<ServerActionManager> {
  QORV_TYPE(ServerActionManager, MonoSingleton<ServerActionManager>)
 public:
  static void SendAction(Ref<ServerAction> a_action);
  // The next batch leaves in the next frame.
  static void PushActionsToVTSImmediately();

  // Those that no batch has taken yet.
  const std::vector<Ref<ServerAction>>& WaitingActions() const { return m_actions; }

  ServerActionManager();
  ~ServerActionManager() override;
  bool DestroyGameObjectOnQuit() const override { return true; }

 private:
  std::vector<Ref<ServerAction>> m_actions;
};

}  // namespace qorv
