// UnitTemplate: the data that screens display, such as texts, levels and effects.
#include <algorithm>

#include "localisation/LocalizationText.h"
#include "simulation/economy/progression/LevelInfoManager.h"
#include "simulation/effects/CombatEffectLevelData.h"
#include "simulation/effects/presentation/CombatDisplayData.h"
#include "simulation/effects/timing/CombatResultEffectInfo.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"

namespace qorv {

// The pointer carries no reference of its own; m_displayName holds the text.
LocalizationText* UnitTemplate::DisplayName() const {
  return m_displayName.Get();
}
std::string UnitTemplate::DisplayNameKey() const {
  // A template without a display name gives an empty key, so this can be called before checking
  // for one.
  return m_displayName ? m_displayName->SectionKey() : std::string();
}
LocalizationText* UnitTemplate::NumUnitText() const {
  return m_numUnitText.Get();
}
// Each call creates a new text object, which the caller shares through the returned Ref.
Ref<LocalizationText> UnitTemplate::GetUnitTypeDescriptionString() const {
  return New<LocalizationText>("UnitTypeDescription", ClassIconName);
}
Ref<UnitTemplate> UnitTemplate::GetSecondaryUnit() const {
  // IDs below 1 mean that there is no second unit, so the manager is not asked.
  return m_secondaryUnitID >= 1 ? UnitManager::Get().FindUnit(m_secondaryUnitID) : nullptr;
}
std::string UnitTemplate::GetResourceName() const {
  // Built from the template ID, not from m_tokenResourceID: template 42 gives "UnitToken42".
  return "UnitToken" + std::to_string(UnitTemplateID);
}
std::string UnitTemplate::ResourceTitle() const {
  // Returns the text itself, where DisplayNameKey returns its key.
  return m_displayName ? m_displayName->Text() : std::string();
}
std::string UnitTemplate::ResourceDescription() const {
  return ShortBioText ? ShortBioText->Text() : std::string();
}

// An effect without results for the level adds nothing, so the container may stay empty.
static void PopulateResults(const CombatEffectLevelData& a_effect, int32_t a_level,
                            CombatDisplayDataContainer& a_displayData) {
  if (const Ref<CombatEffectLevelResults> results = a_effect.GetResults(a_level)) {
    results->PopulateDisplayData(a_displayData);
  }
}
static void PopulateInfo(const CombatEffectLevelData& a_effect, CombatDisplayDataContainer& a_displayData) {
  if (const CombatResultEffectInfo* info = a_effect.ResultEffectInfo()) info->PopulateDisplayData(a_displayData);
}

// The container is never null, even without effects; all activation effects write into the same
// one, in the order of the list.
Ref<CombatDisplayDataContainer> UnitTemplate::GetActivateDisplayData(int32_t a_level) const {
  Ref<CombatDisplayDataContainer> displayData = New<CombatDisplayDataContainer>();
  for (const Ref<CombatEffectLevelData>& effect : ActivateEffectData) PopulateResults(*effect, a_level, *displayData);
  return displayData;
}
Ref<CombatDisplayDataContainer> UnitTemplate::GetAttackDisplayData(int32_t a_level) const {
  Ref<CombatDisplayDataContainer> displayData = New<CombatDisplayDataContainer>();
  for (const Ref<CombatEffectLevelData>& effect : AttackEffectData) PopulateResults(*effect, a_level, *displayData);
  return displayData;
}
Ref<CombatDisplayDataContainer> UnitTemplate::GetPassiveDisplayData(int32_t a_level) const {
  Ref<CombatDisplayDataContainer> displayData = New<CombatDisplayDataContainer>();
  // Activation effects come before death effects, and for each effect the results of the level are
  // added before its info, which does not depend on the level. Activation effects therefore show
  // up both here and in GetActivateDisplayData.
  for (const auto* effects : {&ActivateEffectData, &DeathEffectData}) {
    for (const Ref<CombatEffectLevelData>& effect : *effects) {
      PopulateResults(*effect, a_level, *displayData);
      PopulateInfo(*effect, *displayData);
    }
  }
  return displayData;
}

// --- Levels ---

static const LevelInfoTemplate* LevelsOf(Enums::RARITY a_rarity) {
  return a_rarity != Enums::RARITY::NONE ? LevelInfoManager::Get().FindCitizenLevelInfo(a_rarity) : nullptr;
}
int32_t UnitTemplate::GetRewardTokensToLevelUp(int32_t a_currentLevel) const {
  const LevelInfoTemplate* levels = LevelsOf(Rarity);
  // The table is asked for the level to be reached: a unit at level 3 reads the entry for level 4.
  // The cost and experience methods below shift the level in the same way.
  return levels ? levels->RewardTokenCountForLevel(a_currentLevel + 1) : -1;
}
int32_t UnitTemplate::GetCurrencyCostToLevelUp(int32_t a_currentLevel) const {
  const LevelInfoTemplate* levels = LevelsOf(Rarity);
  return levels ? levels->CurrencyCostForLevel(a_currentLevel + 1) : -1;
}
int32_t UnitTemplate::GetExperienceEarnedOnLevelUp(int32_t a_currentLevel) const {
  const LevelInfoTemplate* levels = LevelsOf(Rarity);
  return levels ? levels->TownExperienceForLevel(a_currentLevel + 1) : -1;
}
int32_t UnitTemplate::GetMaxLevel() const {
  const LevelInfoTemplate* levels = LevelsOf(Rarity);
  // No shift by one here, as this is a limit of the whole table and not the entry of a level.
  return levels ? levels->GetMaxLevel() : -1;
}

}  // namespace qorv
