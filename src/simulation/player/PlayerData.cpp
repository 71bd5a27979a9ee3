/*
 * Reads the player's state from a JSON record and applies changes that take more than an
 * assignment. Crates and rank data are linked: LogSurvivalCrate remembers an id, and
 * SetNewPvPRankData hands the remembered ids to the incoming data before anyone sees it. The list
 * of ids is not among the described fields, so it starts empty in each new object.
 */
#include "simulation/player/PlayerData.h"

#include <algorithm>

#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "serialization/json/QSJsonReader.h"
#include "serialization/json/RecordMarks.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/safes/CostTableData.h"
#include "simulation/economy/safes/DustStoreData.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/game/SystemStatus.h"
#include "simulation/guild/PlayerGuildData.h"
#include "simulation/player/AnalyticsData.h"
#include "simulation/player/PlayerExhaustionData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/player/PlayerRecords.h"
#include "simulation/ports/AnalyticsPort.h"
#include "simulation/town/TownData.h"
#include "simulation/world/PlayerMapData.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/events/QorvEventData.h"

namespace qorv {

QORV_DESCRIBE(PlayerData) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(Town, MapData, Challenges, PvP, Info, Analytics, QorvEventData, CostTableData, SystemStatus,
              DustStoreData, IsNew);
  type.Add("PlayerExhaustionData", &Self::PlayerExhaustionData).With(New<MayBeNone>());
  type.Add("m_clientGuildData", &Self::ClientGuildData).With(New<MayBeNone>());
}

PlayerData::PlayerData()
    : PvP(New<PvPData>()), Analytics(New<AnalyticsData>()), QorvEventData(New<qorv::QorvEventData>()) {}
PlayerData::~PlayerData() = default;

// Delegates to the default constructor first, so that PvP, Analytics and QorvEventData have
// objects before the record is read.
PlayerData::PlayerData(QSJsonReader& a_reader) : PlayerData() {
  a_reader.ReadRecord(*this);
}

CheckedPointer<PlayerData> PlayerData::Current() {
  const GameInstance* game = Current::Game();
  return game && game->Player ? game->Player->Data.Get() : nullptr;
}

static LogSubSystem& s_log = LogSubSystem::Create("PlayerData");

void PlayerData::SetNewPvPRankData(Ref<PvPData> a_newData) {
  if (!a_newData || !a_newData->Shared) {
    log::Final(s_log.Error() + "The new rank data are invalid; keeping the current ones");
    return;
  }
  // This reference keeps the old data alive after PvP is replaced, because the event below passes
  // them as a raw pointer.
  const Ref<PvPData> oldData = PvP;
  if (!oldData || oldData->CurrentBandID() != a_newData->CurrentBandID()) {
    AnalyticsPort::Get().PostMarketingEvent("PvPBand", {a_newData->CurrentBandID()});
  }
  // Must come before the event, so that listeners get the data after this step.
  a_newData->RemoveOldRewards(m_collectedRewards);
  PvP = a_newData;
  OnPvPRankUpdated.Raise(oldData.Get(), a_newData.Get());
}

void PlayerData::LogSurvivalCrate(int32_t a_id) {
  constexpr size_t c_limit = 8;
  // A repeated id keeps its place in the list and does not count as newer.
  if (std::ranges::count(m_collectedRewards, a_id) > 0) return;
  m_collectedRewards.push_back(a_id);
  // With eight ids stored, a ninth pushes out the oldest, so the list never grows beyond eight.
  if (m_collectedRewards.size() > c_limit) m_collectedRewards.erase(m_collectedRewards.begin());
}

void PlayerData::UndoLogSurvivalCrate(int32_t a_id) {
  std::erase(m_collectedRewards, a_id);
}

}  // namespace qorv
