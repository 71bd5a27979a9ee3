// Uniform access to a unit or tower for its cards and for UnitDetailsUI: either one that the player owns, or only its
// template. Create it on demand instead of storing it.
//
//   const ArmyToken token(unit, unit->Template());
//   SetLevelProgressBars(token.Held(), token.Needed(), token.Rarity());
#pragma once

#include <string>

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
  // a_owned is null if the player does not own the unit or tower.
  ArmyToken(CitizenData* a_owned, UnitTemplate* a_kind);
  ArmyToken(DefenseTowerUnitData* a_owned, TowerDataTemplate* a_kind);
  ~ArmyToken();

  explicit operator bool() const { return m_unit || m_tower; }
  bool IsUnit() const { return m_unit != nullptr; }
  bool IsOwned() const { return m_citizen || m_ownedTower; }

  // --- Template ---
  const Ref<LocalizationText>& Name() const;
  const Ref<LocalizationText>& Description() const;
  int32_t Picture() const;
  Enums::RARITY Rarity() const;
  Enums::FACTION Faction() const;
  int32_t HealthAt(int32_t a_level) const;
  std::string TokenResourceID() const;

  // --- Level and tokens ---
  int32_t Level() const;                   // 1 if not owned
  int32_t Held() const;                    // tokens
  int32_t Needed() const;                  // tokens for the next level; below 0 if there is none
  int32_t TokensLeftAfterLevelUp() const;  // tokens; below 0 if it cannot be levelled up
  int32_t Price() const;                   // gold for the next level; below 0 if there is none or if not owned
  // Returns the town experience that the next level-up gives: 0 if not owned, or if the town has its last level.
  int32_t Experience() const;
  bool IsAtLastLevel() const { return IsOwned() && Needed() < 0; }
  Event<int32_t>* TokenChanged() const;  // null if not owned

 private:
  Ref<CitizenData> m_citizen;
  Ref<UnitTemplate> m_unit;
  Ref<DefenseTowerUnitData> m_ownedTower;
  Ref<TowerDataTemplate> m_tower;
};

}  // namespace qorv
