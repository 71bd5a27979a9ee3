// Initializes services such as the tutorials, the mailbox and the chat when the player's data is loaded.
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
