#include "simulation/combat/PendingCombatResult.h"

#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "simulation/combat/reports/BattleResultData.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/world/MapPOIData.h"

namespace qorv {

QORV_DESCRIBE(PendingCombatResult) {}

LogSubSystem& PendingCombatResult::SubSys = LogSubSystem::Create("PendingCombatResult", LogLevel::DebugHigh);

const CombatCompletionState CombatCompletionState::ERROR;

CombatCompletionState::CombatCompletionState(const BattleResultData& a_result, int32_t a_starCount, int32_t a_time,
                                             bool a_locksmithFull, Ref<MapPOIData> a_mapData)
    : Damage(a_result.m_percentDamage),
      StarCount(a_starCount),
      Time(a_time),
      Rewards(a_result.m_rewards),
      LocksmithFull(a_locksmithFull),
      Win(a_result.m_won),
      MapData(std::move(a_mapData)) {}

void PendingCombatResult::SetRequest(Ref<ServerActionManager::VTSRequest> a_request) {
  if (!m_request) m_request = std::move(a_request);
}
void PendingCombatResult::SetCombatCompletionState(const CombatCompletionState& a_state) {
  if (!std::exchange(m_completionStateSet, true)) m_completionState = a_state;
}
bool PendingCombatResult::TryGetCompletionState(CombatCompletionState& a_state) const {
  if (m_completionStateSet) a_state = m_completionState;
  return m_completionStateSet;
}

}  // namespace qorv
