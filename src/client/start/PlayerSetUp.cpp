#include "client/start/PlayerSetUp.h"

#include "client/start/GameOptionsManager.h"
#include "services/mailbox/MailboxManager.h"
#include "services/mailbox/QorvMailFactory.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/player/PlayerRecords.h"
#include "tutorial/TutorialManager.h"
#include "ui/guild/GuildChatView.h"

namespace qorv {

void PlayerSetUp::InitializePlayer(PlayerInstance& a_player) {
  if (TutorialManager::HasInstance()) TutorialManager::Instance()->Initialize(a_player.Data->Challenges);
}

void PlayerSetUp::SwitchPushNotificationsOff() {
  GameOptionsManager::Get().SetPNEnabled(false);
}

void PlayerSetUp::AddToMailbox(StorageItem& a_item) {
  MailboxManager* mailbox = MailboxManager::Instance();
  if (mailbox) mailbox->AddMessage(New<QorvMailFactory::DelayedBundle>(&a_item), nullptr);
}

void PlayerSetUp::SetChatLastOpenTime(const PlayerInfoData& a_info) {
  GuildChatView::LastOpenTime = a_info.LastAccessTime ? a_info.LastAccessTime->AsDateTime() : DateTime();
}

}  // namespace qorv
