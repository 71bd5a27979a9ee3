/*
 * Answers the same questions for units and towers by forwarding them to whichever object is set. A
 * constructor fills either the unit pair or the tower pair, so the methods test one after the
 * other and end in a neutral value. Fixed properties come from the template, progress from the
 * owned data. Tower costs also depend on the player's current town, which is looked up on each
 * call.
 */
#include "ui/army/ArmyToken.h"

#include "localisation/LocalizationText.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/game/Current.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitTemplate.h"

namespace qorv {

// Name and Description return references, so their fallback has to outlive the call.
static const Ref<LocalizationText> s_noText;

ArmyToken::ArmyToken(CitizenData* a_owned, UnitTemplate* a_kind) : m_citizen(a_owned), m_unit(a_kind) {}
ArmyToken::ArmyToken(DefenseTowerUnitData* a_owned, TowerDataTemplate* a_kind)
    : m_ownedTower(a_owned), m_tower(a_kind) {}
ArmyToken::~ArmyToken() = default;

const Ref<LocalizationText>& ArmyToken::Name() const {
  return m_unit ? m_unit->m_displayName : m_tower ? m_tower->DisplayName : s_noText;
}
const Ref<LocalizationText>& ArmyToken::Description() const {
  return m_unit ? m_unit->ShortBioText : m_tower ? m_tower->Description : s_noText;
}
int32_t ArmyToken::Picture() const {
  return m_unit ? m_unit->GetIcon() : m_tower ? m_tower->GetInspectionIcon() : 0;
}
Enums::RARITY ArmyToken::Rarity() const {
  return m_unit ? m_unit->Rarity : m_tower ? m_tower->m_rarity : Enums::RARITY::STARTER;
}
Enums::FACTION ArmyToken::Faction() const {
  return m_unit ? m_unit->Faction : m_tower ? m_tower->m_faction : Enums::FACTION::GENERIC;
}
int32_t ArmyToken::HealthAt(int32_t a_level) const {
  return m_unit ? m_unit->GetMaxHealth(a_level) : m_tower ? m_tower->GetHealthForLevel(a_level) : 0;
}
std::string ArmyToken::TokenResourceID() const {
  return m_unit ? m_unit->TokenResourceID() : m_tower ? m_tower->TokenResourceID() : "";
}

int32_t ArmyToken::Level() const {
  return m_citizen ? m_citizen->Level() : m_ownedTower ? m_ownedTower->Level : 1;
}
int32_t ArmyToken::Held() const {
  return m_citizen ? m_citizen->RewardTokens() : m_ownedTower ? m_ownedTower->UpgradeTokens : 0;
}
int32_t ArmyToken::Needed() const {
  const TownInstance* town = Current::PlayerTown();
  // An owned unit has its template set too, so the citizen has to be tested first; otherwise the
  // cost would always be the one for level 1. Level also reports 1 for what is not owned.
  if (m_citizen) return m_citizen->GetRewardTokensToLevelUp();
  if (m_unit) return m_unit->GetRewardTokensToLevelUp(1);
  if (!town || !m_tower) return 0;
  return m_ownedTower ? m_ownedTower->GetRewardTokensToLevelUp(*town)
                      : town->GetTowerUpgradeTokensCostForLevel(m_tower->TemplateID, 1);
}
int32_t ArmyToken::TokensLeftAfterLevelUp() const {
  // CitizenData does not accept higher levels, so nothing may be charged.
  if (m_citizen && m_citizen->Level() >= CitizenData::CITIZEN_MAX_LEVEL) return -1;
  if (m_citizen) return m_citizen->GetTokensLeftAfterNextLevelUp();
  const TownInstance* town = Current::PlayerTown();
  // Without a town the tower's costs cannot be worked out, so the result is the same -1 as for a
  // tower that is not owned.
  return m_ownedTower && town ? m_ownedTower->GetTokensLeftAfterNextLevelUp(*town) : -1;
}
int32_t ArmyToken::Price() const {
  if (m_citizen) return m_citizen->GetCurrencyCostToLevelUp();
  const TownInstance* town = Current::PlayerTown();
  return m_ownedTower && town ? m_ownedTower->GetCurrencyCostToLevelUp(*town) : -1;
}
int32_t ArmyToken::Experience() const {
  const TownInstance* town = Current::PlayerTown();
  // The qualified name is needed because Experience alone means this method inside the class.
  if (town && town->Data->XP->Level() >= qorv::Experience::MaxLevel()) return 0;
  if (m_citizen) return m_citizen->GetExperienceEarnedOnLevelUp();
  return m_ownedTower && town ? m_ownedTower->GetExperienceEarnedOnLevelUp(*town) : 0;
}
// The event belongs to the owned data and not to this token, so a subscription can outlast the
// token while something else keeps that data.
Event<int32_t>* ArmyToken::TokenChanged() const {
  return m_citizen ? &m_citizen->TokenChangedEvent : m_ownedTower ? &m_ownedTower->TokenChangedEvent : nullptr;
}

}  // namespace qorv
