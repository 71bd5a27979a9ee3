#include "simulation/world/events/QorvEventComponentInstance.h"

#include "foundation/types/Describe.h"
#include "net/ServerActionManager.h"
#include "serialization/json/QSJsonReader.h"
#include "simulation/economy/currency/PurchaseInfo.h"
#include "simulation/economy/currency/TransactionID.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/missions/PlayerMissionData.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/economy/rules/GameEventParticipant.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/PlayerData.h"
#include "simulation/ports/ClientPort.h"
#include "simulation/ports/LoginPort.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/world/events/QorvEventData.h"
#include "simulation/world/events/RewardProgressBarInstance.h"

namespace qorv {

QORV_DESCRIBE(QorvEventComponentInstance) {
  QORV_FIELDS(m_instanceIdentifier, m_componentId);
}

void QorvEventComponentInstance::ReadProperty(QSJsonReader& a_reader, const std::string& a_name) {
  if (a_name == "m_instanceIdentifier" && !a_reader.IsValueNull()) {
    m_instanceIdentifier = New<QorvEventInstanceIdentifier>(a_reader);
  }
  if (a_name == "m_componentId") m_componentId = a_reader.ValueAsInt();
}

QorvEventData* QorvEventComponentInstance::CurrentRecord() {
  const PlayerData* player = PlayerData::Current();
  return player ? player->QorvEventData.Get() : nullptr;
}
QorvEventInstance* QorvEventComponentInstance::FindEvent() const {
  const QorvEventData* record = CurrentRecord();
  return record ? record->FindEventInstance(*this) : nullptr;
}

void QorvEventComponentInstance::RequestRewards(const std::string& a_call, const int32_t* a_breakpointIndex,
                                                std::string a_details, std::function<void()> a_onGranted,
                                                RewardsCallback a_callback) const {
  QVServiceClient::Form form = {{"a_instanceIdentifier", Value(m_instanceIdentifier)},
                                {"a_componentID", Value(m_componentId)}};
  if (a_breakpointIndex) form.emplace_back("a_breakpointIndex", Value(*a_breakpointIndex));
  form.emplace_back("a_handleID", Value(LoginPort::Installed().HandleID()));
  ServerActionManager::SendVTSRequest(
      "QorvEventsAPI/" + a_call, std::move(form),
      [details = std::move(a_details), onGranted = std::move(a_onGranted),
       callback = std::move(a_callback)](const ServerActionManager::Response* a_response) {
        const auto reply = a_response->Get<Ref<CollectProgressBarRewardResponse>>();
        if (reply) {
          std::vector<std::pair<int32_t, const LootTableRewards*>> groups;
          for (size_t i = 0; i < std::min(reply->m_rewardIDs.size(), reply->m_rewards.size()); ++i) {
            groups.emplace_back(reply->m_rewardIDs[i], reply->m_rewards[i].Get());
          }
          Grant(groups, details);
          onGranted();
        }
        if (callback) callback(reply ? &reply->m_rewards : nullptr);
      });
}

void QorvEventComponentInstance::Grant(const std::vector<std::pair<int32_t, const LootTableRewards*>>& a_rewards,
                                       const std::string& a_details) {
  GameInstance* game = ClientPort::Installed() ? ClientPort::Installed()->Game() : nullptr;
  // All groups share it: the ledger books them under the first one's heading.
  const auto grant = New<GameEventParticipant>(game);
  for (const auto& [id, rewards] : a_rewards) {
    const auto info = New<PurchaseInfo>(LedgerReason::Reward);
    info->transactionType = "Reward";
    info->templateId = static_cast<uint32_t>(id);
    info->transactionReferenceNumber = GenerateTransactionID();
    info->gameDetails = a_details;
    grant->AddData(New<LootTablePurchaseData>(info));
    if (!rewards) continue;
    for (const Ref<LootTableReward>& reward : rewards->Rewards) reward->Grant(*grant);
  }

  const auto event = New<GameEventParticipant>(game);
  const auto town = New<MissionTownData>();
  if (game && game->PlayerTown) town->TownData = game->PlayerTown->Data;
  event->AddData(town);
  if (PlayerMissionData* missions = PlayerMissionData::Current()) missions->HandleMissionEvent(*event);
}

}  // namespace qorv
