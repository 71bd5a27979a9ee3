// The button of a unit's power in the army bar: shows when it is ready, and lets the player aim.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class BattleSquadEntry;
class CombatPower;

class CombatHUDAbilityButton final : public Component {
  QORV_TYPE(CombatHUDAbilityButton, Component)
 public:
  CombatHUDAbilityButton();
  ~CombatHUDAbilityButton() override;

  const Ref<CombatPower>& ActivePower() const { return m_activePower; }
  const Ref<qorv::BattleSquadEntry>& BattleSquadEntry() const { return m_battleSquadEntry; }
  void AbilityDeselected();
  void AbilityActivated();
  void Destroy();  // with the outlines of its power; the button goes back to its pool

 private:
  Ref<CombatPower> m_activePower;
  Ref<qorv::BattleSquadEntry> m_battleSquadEntry;
};

}  // namespace qorv
