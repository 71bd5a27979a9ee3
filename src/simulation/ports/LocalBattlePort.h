// Keeps the player's last battle against another player on the device until the server has it, so that it reaches the
// server also when the program ends in between.
#pragma once

#include "foundation/Port.h"
#include "foundation/Ref.h"

namespace qorv {

class BattleRecordPvP;

class LocalBattlePort : public PortOf<LocalBattlePort> {
 public:
  virtual ~LocalBattlePort() = default;

  virtual Ref<BattleRecordPvP> LastActivePvPBattle() const;            // may be none
  virtual void SetLastActivePvPBattle(Ref<BattleRecordPvP> a_battle);  // saved at once

  static LocalBattlePort& None();
};

}  // namespace qorv
