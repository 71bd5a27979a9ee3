#include "simulation/player/PlayerData.h"

#include <algorithm>

#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "serialization/json/QSJsonReader.h"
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
}

PlayerData::PlayerData()
    : PvP(New<PvPData>()), Analytics(New<AnalyticsData>()), QorvEventData(New<qorv::QorvEventData>()) {}
PlayerData::~PlayerData() = default;

PlayerData::PlayerData(QSJsonReader& a_reader) : PlayerData() {
  a_reader.ProcessObject([this](QSJsonReader& a_reader, const std::string& a_name) { ReadProperty(a_reader, a_name); });
}

// All records are made from null too, but for two.
void PlayerData::ReadProperty(QSJsonReader& a_reader, const std::string& a_name) {
  if (a_name == "Town") Town = New<TownData>(a_reader);
  if (a_name == "MapData") MapData = New<PlayerMapData>(a_reader);
  if (a_name == "Challenges") Challenges = New<ChallengeData>(a_reader);
  if (a_name == "PvP") PvP = New<PvPData>(a_reader);
  if (a_name == "Info") Info = New<PlayerInfoData>(a_reader);
  if (a_name == "PlayerExhaustionData") {
    PlayerExhaustionData = a_reader.IsValueNull() ? nullptr : New<qorv::PlayerExhaustionData>(a_reader);
  }
  if (a_name == "Analytics") Analytics = New<AnalyticsData>(a_reader);
  if (a_name == "QorvEventData") QorvEventData = New<qorv::QorvEventData>(a_reader);
  if (a_name == "CostTableData") CostTableData = New<qorv::CostTableData>(a_reader);
  if (a_name == "SystemStatus") SystemStatus = New<qorv::SystemStatus>(a_reader);
  if (a_name == "DustStoreData") DustStoreData = New<qorv::DustStoreData>(a_reader);
  if (a_name == "IsNew") IsNew = a_reader.ValueAsBool();
  if (a_name == "m_clientGuildData") {
    ClientGuildData = a_reader.IsValueNull() ? nullptr : New<PlayerGuildData>(a_reader);
  }
}

PlayerData* PlayerData::Current() {
  const GameInstance* game = Current::Game();
  return game && game->Player ? game->Player->Data.Get() : nullptr;
}

static LogSubSystem& s_log = LogSubSystem::Create("PlayerData");

void PlayerData::SetNewPvPRankData(Ref<PvPData> a_newData) {
  if (!a_newData || !a_newData->Shared) {
    log::Final(s_log.Error() + "The new rank data are damaged: the old ones stay");
    return;
  }
  const Ref<PvPData> oldData = PvP;
  if (!oldData || oldData->CurrentBandID() != a_newData->CurrentBandID()) {
    AnalyticsPort::Get().PostMarketingEvent("PvPBand", {a_newData->CurrentBandID()});
  }
  a_newData->RemoveOldRewards(m_collectedRewards);
  PvP = a_newData;
  OnPvPRankUpdated.Raise(oldData.Get(), a_newData.Get());
}

void PlayerData::LogSurvivalCrate(int32_t a_id) {
  constexpr size_t c_limit = 8;
  if (std::ranges::count(m_collectedRewards, a_id) > 0) return;
  m_collectedRewards.push_back(a_id);
  if (m_collectedRewards.size() > c_limit) m_collectedRewards.erase(m_collectedRewards.begin());
}

void PlayerData::ForgetSurvivalCrate(int32_t a_id) {
  std::erase(m_collectedRewards, a_id);
}

}  // namespace qorv
