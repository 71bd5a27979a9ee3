// The player's whole state as the game server sends it. It is never sent back: every change is made here first, and
// told to the server as an action. The live player (PlayerInstance) wraps it.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "foundation/events/Event.h"

namespace qorv {

class AnalyticsData;
class ChallengeData;
class CostTableData;
class DustStoreData;
class PlayerExhaustionData;
class PlayerGuildData;
class PlayerInfoData;
class PlayerMapData;
class PvPData;
class QSJsonReader;
class QorvEventData;
class SystemStatus;
class TownData;

class PlayerData : public Object {
  QORV_TYPE(PlayerData, Object)
 public:
  PlayerData();
  explicit PlayerData(QSJsonReader& a_reader);
  ~PlayerData() override;

  static PlayerData* Current();  // of the game that the client runs; may be none

  // Takes a new standing, which may be the very one that is held.
  void SetNewPvPRankData(Ref<PvPData> a_newData);
  void LogSurvivalCrate(int32_t a_id);     // a defence crate was collected
  void ForgetSurvivalCrate(int32_t a_id);  // it was not, after all

  Ref<TownData> Town;
  Ref<PlayerMapData> MapData;
  Ref<ChallengeData> Challenges;
  Ref<PvPData> PvP;
  Ref<PlayerInfoData> Info;
  Ref<qorv::PlayerExhaustionData> PlayerExhaustionData;
  Ref<AnalyticsData> Analytics;
  Ref<qorv::QorvEventData> QorvEventData;
  Ref<qorv::CostTableData> CostTableData;
  Ref<qorv::SystemStatus> SystemStatus;
  Ref<qorv::DustStoreData> DustStoreData;
  Ref<PlayerGuildData> ClientGuildData;
  bool IsNew = false;                          // the account was created by this load
  Event<PvPData*, PvPData*> OnPvPRankUpdated;  // the old one and the new one
  const std::vector<int32_t>& CollectedRewards() const { return m_collectedRewards; }

 private:
  std::vector<int32_t> m_collectedRewards;  // the latest defence crates, the oldest first
};

}  // namespace qorv
