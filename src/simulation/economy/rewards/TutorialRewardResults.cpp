/*
 * Pays tutorial rewards, a resource amount or a safe, to the player behind a game event. Both
 * results first look up the player's data through the participant and return false, before
 * anything is booked, if it can't be reached. Otherwise they create a PurchaseInfo with the Reward
 * reason and a details text, then pass it along with the grant: as an argument for the resource,
 * as event data for the safe.
 */
#include "simulation/economy/rewards/TutorialRewardResults.h"

#include <fmt/format.h>

#include "foundation/json/JsonMarks.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/currency/PurchaseInfo.h"
#include "simulation/economy/currency/TransactionID.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/rules/GameEventParticipant.h"
#include "simulation/economy/rules/ServerSharedTutorialResultAttribute.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"

namespace qorv {

QORV_DESCRIBE(RewardPlayerWithResourceRes) {
  type.With(New<JsonOptIn>());
  type.With(New<ServerSharedTutorialResultAttribute>());
  type.Add("m_resourceType", &Self::m_resourceType).InJson();
  type.Add("m_amount", &Self::m_amount).InJson();
}
QORV_DESCRIBE(RewardPlayerWithSafeResult) {
  type.With(New<JsonOptIn>());
  type.With(New<ServerSharedTutorialResultAttribute>());
  type.Add("m_safeID", &Self::m_safeID).InJson();
}

// Returns null if the participant is not a GameEventParticipant or if its game, player or data is
// not set, so that callers need just one check.
static PlayerData* FindPlayer(ServerShared::EventParticipant& a_participant) {
  const auto* event = dynamic_cast<GameEventParticipant*>(&a_participant);
  const PlayerInstance* player = event && event->Game ? event->Game->Player.Get() : nullptr;
  return player ? player->Data.Get() : nullptr;
}

static Ref<PurchaseInfo> Reward(std::string a_details) {
  const auto info = PurchaseInfo::Booked(LedgerReason::Reward);
  info->gameDetails = std::move(a_details);
  return info;
}

bool RewardPlayerWithResourceRes::RunResult(ServerShared::EventParticipant& a_participant) {
  const PlayerData* player = FindPlayer(a_participant);
  if (!player) return false;
  const Ref<PurchaseInfo> info = Reward("TutorialReward:" + Value(m_resourceType).ToText());
  player->Info->IncrementResource(m_resourceType, m_amount, info.Get());
  return true;
}

bool RewardPlayerWithSafeResult::RunResult(ServerShared::EventParticipant& a_participant) {
  if (!FindPlayer(a_participant)) return false;
  // For m_safeID 12 the details read "Tutorial reward safeID:12".
  const Ref<PurchaseInfo> info = Reward(fmt::format("Tutorial reward safeID:{}", m_safeID));
  info->transactionReferenceNumber = GenerateTransactionID();
  // GrantReward gets nothing but the participant, so the purchase data has to be attached to it
  // before that call.
  a_participant.AddData(New<LootTablePurchaseData>(info));
  New<SafeReward>(m_safeID)->GrantReward(a_participant);
  // True is returned whatever becomes of the safe, even if it was lost for want of a free slot.
  return true;
}

}  // namespace qorv
