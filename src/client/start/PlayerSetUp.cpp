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

// Removes purchases that the player has collected on another device.
static void RemoveCollected(const PlayerInfoData& a_info) {
  MailboxManager* mailbox = MailboxManager::Instance();
  for (const auto& entry : mailbox ? mailbox->Mail() : MailboxManager::Entries()) {
    const auto* bundle = dynamic_cast<const QorvMailFactory::DelayedBundle*>(entry.Get());
    const StorageItem* item = bundle ? bundle->Stored() : nullptr;
    if (item && !a_info.PurchaseStorage->InStorage(item->m_itemID)) mailbox->DeleteMessage(entry->Key());
  }
}

void PlayerSetUp::InitializePlayer(PlayerInstance& a_player) {
  RemoveCollected(*a_player.Data->Info);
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
