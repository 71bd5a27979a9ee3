#include "net/server_actions/ServerAction.h"

#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "net/TimeUtility.h"

namespace qorv {

QORV_DESCRIBE(ServerAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_actionTime);
}
QORV_DESCRIBE(CSRAction) {
  type.Namespace(c_actionsNamespace);
}
QORV_DESCRIBE(CrystalSlotAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_slotOwnerTemplateID);
}
QORV_DESCRIBE_INTERFACE(IGuildAction) {
  type.Namespace(c_actionsNamespace);
}
QORV_DESCRIBE(ActionBatch) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_batchNumber, m_actions);
}

LogSubSystem& ServerAction::SubSys = LogSubSystem::Create("ServerAction");

ServerAction::ServerAction() : m_actionTime(TimeUtility::Server()) {}

}  // namespace qorv
