#include "simulation/combat/reports/BattleRecordPvP.h"

#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "simulation/combat/reports/AttackLedgerManager.h"
#include "simulation/combat/reports/PvPTarget.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/ports/ClientPort.h"
#include "simulation/town/TownInstance.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"
#include "simulation/world/PvPData.h"

namespace qorv {

QORV_DESCRIBE(BattleRecordPvP) {
  QORV_FIELDS(m_defender, m_defenderProfileID, m_defenderName, m_defenderLevel, m_defenderELOChange, m_citizenLevels,
              m_citizensKilled, m_attackerELO, m_attackerBand, m_attackerELOChange, m_attackerRewardBand,
              m_revengeTaken, m_hasBeenViewed, m_hasBeenWatched);
}

LogSubSystem& BattleRecordPvP::SubSys = LogSubSystem::Create("BattleRecordPvP");

BattleRecordPvP::BattleRecordPvP() = default;
BattleRecordPvP::~BattleRecordPvP() = default;

std::vector<Ref<UnitTemplate>> BattleRecordPvP::UnitsUsed() const {
  std::vector<Ref<UnitTemplate>> units;
  for (const int32_t id : m_citizenIDs) units.push_back(UnitManager::Get().FindUnit(id));
  return units;
}

void BattleRecordPvP::RemoveRecord() {
  const Ref<BattleRecordPvP> self = this;
  if (TownInstance* town = Current::PlayerTown()) std::erase(town->PendingResults, self);
  AttackLedgerManager::Get().DismissBattleRecord(m_id);
}
void BattleRecordPvP::MarkBattleRecordWatched() {
  m_hasBeenWatched = true;
  AttackLedgerManager::Get().MarkBattleRecordWatched(m_id);
}
void BattleRecordPvP::GetRevengeTarget(std::function<void()> a_onLoaded) {
  const auto target = New<PvPTarget>(m_attackerHandleID);
  target->OnTownLoaded = [self = Ref(this), onLoaded = std::move(a_onLoaded)] {
    self->m_revengeTaken = true;
    AttackLedgerManager::Get().LogRevengeTaken(self->m_id);
    if (onLoaded) onLoaded();
  };
  ClientPort::Get().StartPvPWithSpecificTarget(*target);
}
void BattleRecordPvP::MarkAllBattleRecordsViewed() {
  const TownInstance* town = Current::PlayerTown();
  if (!town || !town->HasUnviewedBattleRecord()) return;
  for (const Ref<BattleRecordPvP>& record : town->PendingResults) record->m_hasBeenViewed = true;
  AttackLedgerManager::Get().MarkAllBattleRecordsViewed();
}

}  // namespace qorv
