// Initialises the features that depend on the player's data: tutorials, mail and chat.
#pragma once

#include "foundation/Port.h"

namespace qorv {

class PlayerInfoData;
class PlayerInstance;
class StorageItem;

class PlayerSetUpPort : public PortOf<PlayerSetUpPort> {
 public:
  virtual ~PlayerSetUpPort() = default;

  virtual void InitializePlayer(PlayerInstance& /*a_player*/) {}  // initialises the tutorials
  virtual void SwitchPushNotificationsOff() {}
  virtual void AddToMailbox(StorageItem& /*a_item*/) {}  // so that the player can collect it
  virtual void SetChatLastOpenTime(const PlayerInfoData& /*a_info*/) {}
};

}  // namespace qorv
