// What is set up around the player when his data has come: tutorials, friends, mail and chat.
#pragma once

namespace qorv {

class PlayerInfoData;
class PlayerInstance;
class StorageItem;

class PlayerSetUpPort {
 public:
  virtual ~PlayerSetUpPort() = default;

  virtual void InitializePlayer(PlayerInstance& /*a_player*/) {}  // tutorials and friends
  virtual void SwitchPushNotificationsOff() {}
  virtual void AddToMailbox(StorageItem& /*a_item*/) {}  // to be collected there
  virtual void SetChatLastOpenTime(const PlayerInfoData& /*a_info*/) {}

  static PlayerSetUpPort& Installed();  // never none
  static void Install(PlayerSetUpPort* a_port);
};

}  // namespace qorv
