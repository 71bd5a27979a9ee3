// A unit or a tower as its cards and its details tell of it: the one that the player owns, or the kind alone. Screens
// ask it instead of telling the two apart, and make it anew whenever they ask.
//
//   const ArmyToken token(unit, unit->Template());
//   SetLevelProgressBars(token.Held(), token.Needed(), token.Rarity());
#pragma once

#include "foundation/Ref.h"
#include "foundation/events/Event.h"
#include "foundation/types/Enums.h"

namespace qorv {

class CitizenData;
class DefenseTowerUnitData;
class LocalizationText;
class TowerDataTemplate;
class UnitTemplate;

class ArmyToken {
 public:
  // Without the one of the player, the kind alone.
  ArmyToken(CitizenData* a_owned, UnitTemplate* a_kind);
  ArmyToken(DefenseTowerUnitData* a_owned, TowerDataTemplate* a_kind);
  ~ArmyToken();

  explicit operator bool() const { return m_unit || m_tower; }
  bool IsUnit() const { return m_unit != nullptr; }
  bool IsOwned() const { return m_citizen || m_ownedTower; }

  // --- The kind ---
  const Ref<LocalizationText>& Name() const;
  const Ref<LocalizationText>& Description() const;
  int32_t Picture() const;
  Enums::RARITY Rarity() const;
  Enums::FACTION Faction() const;
  int32_t HealthAt(int32_t a_level) const;

  // --- The one of the player; of others what level 1 has ---
  int32_t Level() const;
  int32_t Held() const;              // tokens
  int32_t Needed() const;            // for the next level; below 0: there is none
  int32_t LeftAfterLevelUp() const;  // below 0: it can't rise
  int32_t Price() const;             // in gold; below 0: there is no next level
  int32_t Experience() const;        // that the next level brings to the town
  bool IsAtLastLevel() const { return IsOwned() && Needed() < 0; }
  Event<int32_t>* TokenChanged() const;  // none: it is not owned

 private:
  Ref<CitizenData> m_citizen;
  Ref<UnitTemplate> m_unit;
  Ref<DefenseTowerUnitData> m_ownedTower;
  Ref<TowerDataTemplate> m_tower;
};

}  // namespace qorv
