// A change that the client has made to its own copy of the player, for the game server to make in its copy. Actions
// travel in batches (ServerActionManager). Their class and field names are what the server reads: never rename them.
//
//   const auto action = New<DemolishBuildingAction>();
//   action->m_buildingID = building.m_buildingId;
//   ServerActionManager::SendAction(action);
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/json/QorvTime.h"

namespace qorv {

class LogSubSystem;
class Value;

inline constexpr const char* c_actionsNamespace = "Assets.Scripts.QorvSim.Shared.ServerActions";

class ServerAction : public Object {
  QORV_TYPE(ServerAction, Object)
 public:
  static LogSubSystem& SubSys;

  QorvTime m_actionTime;  // on the server's clock, when the action was made
  // Gets what the server answers to this action; none when it answers nothing.
  std::function<void(ServerAction&, const Value& a_result)> OnActionProcessed;
  bool IsAwaited = false;  // it gets none also when the server refuses all that left together

 protected:
  ServerAction();
};

// What the customer-service console changes.
class CSRAction : public ServerAction {
  QORV_TYPE(CSRAction, ServerAction)
 protected:
  CSRAction() = default;
};

class CrystalSlotAction : public ServerAction {
  QORV_TYPE(CrystalSlotAction, ServerAction)
 public:
  int32_t m_slotOwnerTemplateID = 0;

 protected:
  CrystalSlotAction() = default;
};

class IGuildAction {
  QORV_INTERFACE(IGuildAction)
  virtual ~IGuildAction() = default;
  virtual const std::string& GuildID() const = 0;
};

// What is sent at once.
class ActionBatch : public Object {
  QORV_TYPE(ActionBatch, Object)
 public:
  int32_t m_batchNumber = 0;
  std::vector<Ref<ServerAction>> m_actions;
};

}  // namespace qorv
