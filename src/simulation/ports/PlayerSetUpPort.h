// What is set up around the player when his data has come: tutorials, friends, mail and chat.
#pragma once

#include "foundation/Port.h"

namespace qorv {

class PlayerInfoData;
class PlayerInstance;
class StorageItem;

class PlayerSetUpPort : public PortOf<PlayerSetUpPort> {
 public:
  virtual ~PlayerSetUpPort() = default;

  virtual void InitializePlayer(PlayerInstance& /*a_player*/) {}  // tutorials and friends
  virtual void SwitchPushNotificationsOff() {}
  virtual void AddToMailbox(StorageItem& /*a_item*/) {}  // to be collected there
  virtual void SetChatLastOpenTime(const PlayerInfoData& /*a_info*/) {}

  static PlayerSetUpPort& None();
};

}  // namespace qorv
