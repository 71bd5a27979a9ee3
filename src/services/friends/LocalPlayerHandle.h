// The player's own identity, with his friends.
#pragma once

#include "foundation/json/Json.h"
#include "services/friends/PlayerHandle.h"

namespace qorv {

class AccountIDs;

class LocalPlayerHandle final : public PlayerHandle {
  QORV_TYPE(LocalPlayerHandle, PlayerHandle)
 public:
  static Ref<LocalPlayerHandle> CreateFromJSON(const Json& a_record, const AccountIDs& a_accountIDs = {});
  // The friend service is asked every half minute.
  void RelationshipPollingPause(bool a_pauses);
};

}  // namespace qorv
