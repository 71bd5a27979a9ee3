// Updates the tutorials, the mailbox, the chat and the settings for push notifications from the player's data.
#pragma once

#include "simulation/ports/PlayerSetUpPort.h"

namespace qorv {

class PlayerSetUp final : public PlayerSetUpPort {
 public:
  void InitializePlayer(PlayerInstance& a_player) override;
  void SwitchPushNotificationsOff() override;
  void AddToMailbox(StorageItem& a_item) override;
  void SetChatLastOpenTime(const PlayerInfoData& a_info) override;
};

}  // namespace qorv
