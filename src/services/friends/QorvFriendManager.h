// The player's friends, and the way to their towns.
#pragma once

#include "platform/instances/Singleton.h"
#include "platform/ports/ServiceManagers.h"

namespace qorv {

class IAuthUser;

class QorvFriendManager final : public MonoSingleton<QorvFriendManager>, public IFriendManager {
  QORV_TYPE(QorvFriendManager, MonoSingleton<QorvFriendManager>)
 public:
  bool DestroyGameObjectOnQuit() const override { return false; }

  // Shows the town; a_isGuildMate only changes how the player is led home.
  void GetFriendTown(IAuthUser* a_user, bool a_isGuildMate);

  bool CanCollectSocialGifts() override { return false; }
  bool IsGiftValid(const SocialGift* a_gift) override;  // the store knows what it brings
  // Whoever hands over the gifts of a mail says so.
  void NotifyGiftsReceived(const std::string& a_title, const std::string& a_body,
                           const std::vector<Ref<SocialGift>>& a_gifts) override;
  std::function<void()> GiftsReceived;  // after that; one listener

  void OnEnabled() override;
};

}  // namespace qorv
