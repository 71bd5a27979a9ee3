#include "client/start/PlayerSetUp.h"

namespace qorv {

void PlayerSetUp::InitializePlayer(PlayerInstance& /*a_player*/) {}

void PlayerSetUp::SwitchPushNotificationsOff() {}

void PlayerSetUp::AddToMailbox(StorageItem& /*a_item*/) {}

void PlayerSetUp::SetChatLastOpenTime(const PlayerInfoData& /*a_info*/) {}

}  // namespace qorv
