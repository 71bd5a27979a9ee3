// What the end of a battle waits for: the server's answer to its record, and what the summary shows of it.
#pragma once

#include <cstdint>

#include "engine/routines/Routine.h"
#include "net/ServerActionManager.h"

namespace qorv {

class BattleResultData;
class LogSubSystem;
class LootTableRewards;
class MapPOIData;

// A value.
struct CombatCompletionState {
  CombatCompletionState() = default;
  CombatCompletionState(const BattleResultData& a_result, int32_t a_starCount, int32_t a_time, bool a_locksmithFull,
                        Ref<MapPOIData> a_mapData);

  int32_t Damage = 0;  // in percent
  int32_t StarCount = 0;
  int32_t Time = 0;  // left, in seconds
  Ref<LootTableRewards> Rewards;
  bool LocksmithFull = false;
  bool Win = false;
  Ref<MapPOIData> MapData;
  bool IsUnheard = false;  // the server has not answered; it is told once more

  static const CombatCompletionState ERROR;  // there was no result
};

class PendingCombatResult : public WaitObject {
  QORV_TYPE(PendingCombatResult, Object)
 public:
  static LogSubSystem& SubSys;

  bool Waits() override { return (m_request && !m_request->IsDone()) || !m_completionStateSet; }
  // Of both the first one counts.
  void SetRequest(Ref<ServerActionManager::VTSRequest> a_request);
  void SetCombatCompletionState(const CombatCompletionState& a_state);
  bool TryGetCompletionState(CombatCompletionState& a_state) const;
  bool IsUnheard() const;

 private:
  Ref<ServerActionManager::VTSRequest> m_request;
  CombatCompletionState m_completionState;
  bool m_completionStateSet = false;
};

}  // namespace qorv
