// Keeps the player's last battle against another player on the device until the server has it, so that it reaches the
// server also when the program ends in between.
#pragma once

#include "foundation/Ref.h"

namespace qorv {

class BattleRecordPvP;

class LocalBattlePort {
 public:
  virtual ~LocalBattlePort() = default;

  virtual Ref<BattleRecordPvP> LastActivePvPBattle() const = 0;            // may be none
  virtual void SetLastActivePvPBattle(Ref<BattleRecordPvP> a_battle) = 0;  // saved at once

  static LocalBattlePort* Installed();  // may be none
  static void Install(LocalBattlePort* a_port);
};

}  // namespace qorv
