// The player's own identity, with his friends. The local user holds the one that counts.
#pragma once

#include "services/friends/PlayerHandle.h"

namespace qorv {

class LocalPlayerHandle final : public PlayerHandle {
  QORV_TYPE(LocalPlayerHandle, PlayerHandle)
 public:
  using RequestCallback = std::function<void(PlayerHandleResult)>;

  static inline int32_t RecommendedFriendLimit = 0;  // the most recommendations to ask for

  static Ref<LocalPlayerHandle> CreateFromJSON(const Json& a_record, const AccountIDs& a_accountIDs = {});
  bool isFriend() const override { return true; }

  // Asks the friend service at once, for a handle that has taken the place of another.
  void PollNow();
  // The friend service is asked every half minute.
  static void RelationshipPollingPause(bool a_pauses);

  // What the account service tells now goes into the handle of the local user.
  static void DownloadPlayerHandle(RequestCallback a_onDone);

 private:
  static Routine RetrievePlayerHandle(RequestCallback a_onDone);
};

}  // namespace qorv
