// The result of a finished battle. The sequence after the fight waits for it until the server has responded.
#pragma once

#include <cstdint>

#include "engine/routines/Routine.h"
#include "net/ServerActionManager.h"

namespace qorv {

class BattleResultData;
class LogSubSystem;
class LootTableRewards;
class MapPOIData;

// The result of a battle as shown in the summary.
struct CombatCompletionState {
  CombatCompletionState() = default;
  CombatCompletionState(const BattleResultData& a_result, int32_t a_starCount, int32_t a_time, bool a_locksmithFull,
                        Ref<MapPOIData> a_mapData);

  int32_t Damage = 0;  // percent
  int32_t StarCount = 0;
  int32_t Time = 0;  // remaining seconds
  Ref<LootTableRewards> Rewards;
  bool LocksmithFull = false;
  bool Win = false;
  Ref<MapPOIData> MapData;
  bool IsUndelivered = false;  // the server has not processed the record; it will be sent again

  static const CombatCompletionState ERROR;  // used if there is no result
};

class PendingCombatResult : public WaitObject {
  QORV_TYPE(PendingCombatResult, Object)
 public:
  static LogSubSystem& SubSys;

  bool Waits() override { return (m_request && !m_request->IsDone()) || !m_completionStateSet; }
  // For both setters, only the first call has an effect.
  void SetRequest(Ref<ServerActionManager::VTSRequest> a_request);
  void SetCombatCompletionState(const CombatCompletionState& a_state);
  bool TryGetCompletionState(CombatCompletionState& a_state) const;
  // True if the server did not respond or could not process the request. The record is kept on the device and sent
  // again.
  bool IsUndelivered() const { return m_isUndelivered; }
  void SetUndelivered() { m_isUndelivered = true; }

 private:
  Ref<ServerActionManager::VTSRequest> m_request;
  CombatCompletionState m_completionState;
  bool m_completionStateSet = false;
  bool m_isUndelivered = false;
};

}  // namespace qorv
