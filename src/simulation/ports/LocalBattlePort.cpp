#include "simulation/ports/LocalBattlePort.h"

namespace qorv {

Ref<BattleRecordPvP> LocalBattlePort::LastActivePvPBattle() const {
  return nullptr;
}
void LocalBattlePort::SetLastActivePvPBattle(Ref<BattleRecordPvP>) {}
LocalBattlePort& LocalBattlePort::None() {
  static LocalBattlePort none;
  return none;
}

}  // namespace qorv
