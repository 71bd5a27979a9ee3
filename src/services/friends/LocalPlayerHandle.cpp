#include "services/friends/LocalPlayerHandle.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(LocalPlayerHandle) {}

Ref<LocalPlayerHandle> LocalPlayerHandle::CreateFromJSON(const Json& a_record, const AccountIDs& a_accountIDs) {
  Ref<LocalPlayerHandle> handle = New<LocalPlayerHandle>();
  handle->Read(a_record, a_accountIDs);
  return handle;
}

void LocalPlayerHandle::RelationshipPollingPause(bool /*a_pauses*/) {}

}  // namespace qorv
