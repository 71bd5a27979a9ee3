// What a battle has brought: stars, losses, rewards. The player goes home from here, or tries once more.
#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "ui/flow/CombatMode.h"

namespace qorv {

class BattleResultPvP;
class PvPData;
class TownArmyList;
struct CombatCompletionState;

class CombatSummaryUI final : public Component {
  QORV_TYPE(CombatSummaryUI, Component)
 public:
  // The rank before the battle and its result are those of attacks on players; each may be none.
  void InitDisplay(const CombatCompletionState& a_state, CombatMode a_mode, TownArmyList* a_army,
                   PvPData* a_startingRank, BattleResultPvP* a_result);
  void CloseUI();
  bool IsBGAnimatorStateActive(const std::string& a_state) const;
};

}  // namespace qorv
