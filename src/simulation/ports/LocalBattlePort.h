// Stores the player's last PvP battle on the device until the server has received it, so that it is not lost if the
// program ends.
#pragma once

#include "foundation/Port.h"
#include "foundation/Ref.h"

namespace qorv {

class BattleRecordPvP;

class LocalBattlePort : public PortOf<LocalBattlePort> {
 public:
  virtual ~LocalBattlePort() = default;

  virtual Ref<BattleRecordPvP> LastActivePvPBattle() const;            // may be null
  virtual void SetLastActivePvPBattle(Ref<BattleRecordPvP> a_battle);  // saved immediately

  static LocalBattlePort& None();
};

}  // namespace qorv
