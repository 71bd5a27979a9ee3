// A change that the client has made to its copy of the player, and that the game server must apply to its own copy.
// ServerActionManager sends actions in batches. The server reads their class and field names, so these must not be
// renamed.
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

  QorvTime m_actionTime;  // server time at which the action was created
  // Called with the server's result for this action, which may be empty.
  std::function<void(ServerAction&, const Value& a_result)> OnActionProcessed;
  bool IsAwaited = false;  // call OnActionProcessed without a result if the action is dropped

 protected:
  ServerAction();
};

// Base class for actions of the customer service console.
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

// The actions that are sent in one request.
class ActionBatch : public Object {
  QORV_TYPE(ActionBatch, Object)
 public:
  int32_t m_batchNumber = 0;
  std::vector<Ref<ServerAction>> m_actions;
};

}  // namespace qorv
