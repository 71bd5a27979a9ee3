/*
 * Finds the player's current live event for a component and collects the component's rewards from
 * the server. A request names the component by its event identifier and id. The reply is then
 * either granted to the player or answered with a reload, and the caller is told the result in
 * both cases.
 */
#include "simulation/world/events/QorvEventComponentInstance.h"

#include "foundation/types/Describe.h"
#include "net/ServerActionManager.h"
#include "serialization/json/QSJsonReader.h"
#include "serialization/json/RecordMarks.h"
#include "simulation/economy/rewards/GrantRewardLists.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/player/PlayerData.h"
#include "simulation/ports/ClientPort.h"
#include "simulation/ports/LoginPort.h"
#include "simulation/world/events/QorvEventData.h"
#include "simulation/world/events/RewardProgressBarInstance.h"

namespace qorv {

QORV_DESCRIBE(QorvEventComponentInstance) {
  type.Add("m_instanceIdentifier", &Self::m_instanceIdentifier).With(New<MayBeNone>());
  QORV_FIELDS(m_componentId);
}

// Looked up again on each call, because a sync replaces the record. Without a current player there
// is none.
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
  // Left out of the form for calls that collect no particular breakpoint. Index 0 is still sent,
  // because the pointer is tested and not the value.
  if (a_breakpointIndex) form.emplace_back("a_breakpointIndex", Value(*a_breakpointIndex));
  form.emplace_back("a_handleID", Value(LoginPort::Get().HandleID()));
  // The callback owns its data and doesn't capture this, because a sync may replace the component
  // before the reply arrives.
  ServerActionManager::SendVTSRequest(
      "QorvEventsAPI/" + a_call, std::move(form),
      [details = std::move(a_details), onGranted = std::move(a_onGranted),
       callback = std::move(a_callback)](const ServerActionManager::Response* a_response) {
        const auto reply = a_response->Get<Ref<CollectProgressBarRewardResponse>>();
        if (reply) {
          // The rewards are granted before onGranted and the callback run, so both see the player
          // with the rewards. onGranted is called without a test, so it must not be empty, while
          // the callback may be.
          GrantRewardLists(reply->Lists(), details);
          onGranted();
        } else {
          ClientPort::Get().ReloadWhenIdle();  // the player may have collected the rewards on another device
        }
        // The pointer leads into the reply, so the callback must copy what it wants to keep.
        if (callback) callback(reply ? &reply->m_rewards : nullptr);
      });
}

}  // namespace qorv
