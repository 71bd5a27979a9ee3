// The complete state of a player as sent by the game server. It is never sent back: the client applies each change here
// and sends it to the server as an action. PlayerInstance wraps it in a running game.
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

  static CheckedPointer<PlayerData> Current();  // the player of the client's current game; may be null

  // Replaces PvP and raises OnPvPRankUpdated. a_newData may be the current object. Ignores incomplete data.
  void SetNewPvPRankData(Ref<PvPData> a_newData);
  void LogSurvivalCrate(int32_t a_id);      // call when a defence crate is collected
  void UndoLogSurvivalCrate(int32_t a_id);  // call if collecting it has failed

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
  bool IsNew = false;                          // true if the account was created by this sign-in
  Event<PvPData*, PvPData*> OnPvPRankUpdated;  // arguments: old and new data
  const std::vector<int32_t>& CollectedRewards() const { return m_collectedRewards; }

 private:
  std::vector<int32_t> m_collectedRewards;  // ids of the last collected defence crates, oldest first
};

}  // namespace qorv
