// Part of UnitDetailsUI: fills UnitDetailsStatEntryList with the values of the unit or tower (including its crystals),
// of its power, and of its minions.
#include <tuple>

#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/crystals/CrystalModificationContainer.h"
#include "simulation/economy/crystals/CrystalSlotData.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/TowerDataTemplate.h"
#include "ui/army/ArmyToken.h"
#include "ui/army/DamageBoostData.h"
#include "ui/army/StatFigures.h"
#include "ui/army/TokenSettings.h"
#include "ui/army/UnitDetailsStatEntryList.h"
#include "ui/army/UnitDetailsUI.h"
#include "ui/base/GameSettings.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"

namespace qorv {

using namespace StatFigures;
using CrystalModifierCategory = Enums::CrystalModifierCategory;

// This unit has a minion besides those of its power.
static constexpr int32_t c_withTwoMinions = 23;

void UnitDetailsUI::BuildStats() {
  m_statsList->DestroyEntries();
  if (m_citizenTemplate) {
    BuildUnitStats();
  } else if (m_towerTemplate) {
    BuildTowerStats();
  }
}

void UnitDetailsUI::ShowFaction(Enums::FACTION a_faction) {
  const TokenSettings& tokens = GameSettings::Tokens();
  SpriteDisplayData::UpdateImage(m_FactionIcon, tokens.GetIconForFaction(a_faction, m_useLargeFactionIcon));
  SpriteDisplayData::UpdateImage(m_TitleBarFactionIcon, tokens.GetIconForFaction(a_faction, true));
}

// --- Units ---

static View BaseValues(const UnitTemplate& a_unit, const CitizenData* a_citizen, int32_t a_level) {
  const auto attack = a_unit.GetAttackDisplayData(a_level);
  const auto* damage = Find<DamageDisplayData>(attack.Get());
  const auto* area = Find<AoEDisplayData>(attack.Get());
  View view;
  view.SetBaseIntValue(a_citizen ? a_citizen->BaseMaxHP() : a_unit.GetMaxHealth(1), ModifierType::Health);
  if (damage) view.SetBaseIntValue(damage->Damage, ModifierType::Damage);
  view.SetBaseFixedValue(AttackInterval(a_unit), ModifierType::Cooldown);
  view.SetBaseFixedValue(a_citizen ? a_citizen->BaseRange() : a_unit.MaxAttackRange, ModifierType::AttackRange);
  view.SetBaseFixedValue(a_unit.MoveSpeed, ModifierType::MoveSpeed);
  if (area) view.SetBaseFixedValue(area->Radius, ModifierType::AreaRange);
  return view;
}

void UnitDetailsUI::BuildUnitStats() {
  const UnitTemplate& unit = *m_citizenTemplate;
  const int32_t level = Displayed().Level();
  UIUtils::SetActive(m_gooCostIcon, true);
  if (m_DeployCostText) UIUtils::SetActive(Ref<SceneObject>(m_DeployCostText->Owner().Parent()), true);
  UIUtils::SetPlainText(m_DeployCostText, std::to_string(unit.DeploymentCost));
  ShowFaction(unit.Faction);

  const bool hasCrystals = m_citizenData && m_citizenData->CrystalSlotData;
  m_modContainer =
      hasCrystals ? m_citizenData->CrystalSlotData->GetModificationContainer(unit.UnitTemplateID) : nullptr;
  View view = BaseValues(unit, m_citizenData.Get(), level);
  if (m_modContainer) m_modContainer->ApplyToContainerView(view, CrystalModifierCategory::Instance);
  m_statsList->InitWithCitizenData(m_citizenData.Get(), unit, view, m_damageBoostDataTemplate.Get());
  BuildUnitPower(level);
  m_statsList->Sort();
}

void UnitDetailsUI::BuildUnitPower(int32_t a_level) {
  const UnitTemplate& unit = *m_citizenTemplate;
  const auto power = unit.GetCombatPowerDisplayData(a_level);
  const auto nextPower = unit.GetCombatPowerDisplayData(m_citizenData ? a_level + 1 : 1);
  const auto passive = unit.GetPassiveDisplayData(a_level);
  m_summonedCreature_Secondary = nullptr;
  m_summonedCreatureLevel_Secondary = -1;
  std::tie(m_summonedCreature, m_summonedCreatureLevel) =
      UnitDetailsStatEntryList::GetUnitDetailsFromSummonDisplayData(Find<SummonDisplayData>(passive.Get()));

  m_hasPower = power != nullptr;
  if (power) {
    UIUtils::SetText(m_powerDetailsTitle, unit.ActivePowerNameText);
    UIUtils::SetText(m_powerDetailsDescription, unit.ActivePowerDescriptionText);
    SpriteDisplayData::UpdateImage(m_powerDetailsIcon, unit.GetActivePowerIcon());
    m_statsList->InitWithCitizenDataCreateEntries(unit, power.Get(), nextPower.Get(), m_modContainer.Get());
    m_statsList->CreateCombatPowerEntries(m_citizenData.Get(), unit, power.Get(), m_modContainer.Get());

    const auto* growing = Find<SummonScalableDisplayData>(power.Get());
    if (growing && !growing->UnitTemplateIDs.empty()) {
      const auto minion = UnitDetailsStatEntryList::GetUnitDetailsFromSummonDisplayData(growing);
      if (unit.UnitTemplateID == c_withTwoMinions) {
        std::tie(m_summonedCreature_Secondary, m_summonedCreatureLevel_Secondary) = minion;
      } else {
        std::tie(m_summonedCreature, m_summonedCreatureLevel) = minion;
      }
    } else {
      std::tie(m_summonedCreature, m_summonedCreatureLevel) =
          UnitDetailsStatEntryList::GetUnitDetailsFromSummonDisplayData(Find<SummonDisplayData>(power.Get()));
    }
  }
  m_statsList->CreateUnitSummonNumStatEntry(unit, m_citizenData.Get());
  m_numMinions = m_summonedCreature ? 1 : 0;
  if (m_summonedCreature) {
    CreateMinionView(*m_summonedCreature, m_summonedCreatureLevel, m_modContainer.Get(), false);
  }
  if (m_summonedCreature_Secondary) {
    CreateMinionView(*m_summonedCreature_Secondary, m_summonedCreatureLevel_Secondary, m_modContainer.Get(), true);
  }
}

// --- Minions ---

static int32_t DamageOf(const UnitTemplate& a_unit, int32_t a_level) {
  const auto attack = a_unit.GetAttackDisplayData(a_level);
  if (const auto* damage = Find<DamageDisplayData>(attack.Get())) return damage->Damage;
  const auto passive = a_unit.GetPassiveDisplayData(a_level);
  const auto* damage = Find<DamageDisplayData>(passive.Get());
  return damage ? damage->Damage : 0;
}

// Returns an empty view if a_crystals is null.
static View SpawnValues(const UnitTemplate& a_unit, int32_t a_level, CrystalModificationContainer* a_crystals,
                        bool a_withMovement) {
  View view;
  if (!a_crystals) return view;
  view.SetBaseIntValue(a_unit.GetMaxHealth(a_level), ModifierType::Health);
  view.SetBaseIntValue(DamageOf(a_unit, a_level), ModifierType::Damage);
  view.SetBaseFixedValue(AttackInterval(a_unit), ModifierType::Cooldown);
  if (a_withMovement) {
    view.SetBaseFixedValue(a_unit.MaxAttackRange, ModifierType::AttackRange);
    view.SetBaseFixedValue(a_unit.MoveSpeed, ModifierType::MoveSpeed);
  }
  a_crystals->ApplyToContainerView(view, CrystalModifierCategory::Spawn);
  return view;
}

void UnitDetailsUI::CreateMinionView(const UnitTemplate& a_unit, int32_t a_level,
                                     CrystalModificationContainer* a_crystals, bool a_isSecondary) {
  if (!a_isSecondary) ShowMinion(&a_unit, a_level);
  m_statsList->InitMinionUnit(a_unit, a_level, SpawnValues(a_unit, a_level, a_crystals, true),
                              SpawnValues(a_unit, a_level + 1, a_crystals, false),
                              a_isSecondary ? StatSource::Minion2 : StatSource::Minion);
}

void UnitDetailsUI::ShowMinion(const UnitTemplate* a_unit, int32_t a_level) {
  if (a_unit) ShowMinion(a_unit->GetIcon(), a_unit->m_displayName, a_unit->ShortBioText, a_level);
}
void UnitDetailsUI::ShowMinion(int32_t a_icon, const Ref<LocalizationText>& a_name,
                               const Ref<LocalizationText>& a_description, int32_t a_level) {
  SpriteDisplayData::UpdateImage(m_UnitIcon, a_icon);
  UIUtils::SetText(m_NameText, a_name);
  UIUtils::SetPlainText(m_LevelPlateText, std::to_string(a_level));
  UIUtils::SetText(m_descriptionText, a_description);
  UIUtils::SetActive(m_descriptionText, a_description != nullptr);
  UIUtils::SetActive(m_levelUpgradeText, false);
}

// --- Towers ---

void UnitDetailsUI::BuildTowerStats() {
  const TowerDataTemplate& tower = *m_towerTemplate;
  const int32_t level = Displayed().Level();
  const auto data = tower.GetDisplayDataForLevel(level);
  m_hasPower = false;
  m_numMinions = 0;
  m_summonedCreature = nullptr;
  m_summonedCreature_Secondary = nullptr;
  m_summonedTower = nullptr;
  m_modContainer = nullptr;  // towers have no crystals
  UIUtils::SetActive(m_gooCostIcon, false);
  UIUtils::SetPlainText(m_DeployCostText, "");
  ShowFaction(tower.m_faction);

  if (const auto* summon = Find<SummonDisplayData>(data.Get())) {
    std::tie(m_summonedCreature, m_summonedCreatureLevel) =
        UnitDetailsStatEntryList::GetUnitDetailsFromSummonDisplayData(summon);
  }
  if (m_summonedCreature) {
    CreateMinionView(*m_summonedCreature, m_summonedCreatureLevel, nullptr, false);
    m_numMinions = 1;
    const auto passive = m_summonedCreature->GetPassiveDisplayData(m_summonedCreatureLevel);
    std::tie(m_summonedCreature_Secondary, m_summonedCreatureLevel_Secondary) =
        UnitDetailsStatEntryList::GetUnitDetailsFromSummonDisplayData(Find<SummonDisplayData>(passive.Get()));
    if (m_summonedCreature_Secondary) {
      CreateMinionView(*m_summonedCreature_Secondary, m_summonedCreatureLevel_Secondary, nullptr, true);
      m_numMinions = 2;
    }
  }
  const auto* building = Find<SummonBuildingDisplayData>(data.Get());
  if (building) m_summonedTower = BuildingManager::Get().FindTowerData(building->TowerTemplateID);
  if (m_summonedTower) {
    ShowMinion(m_summonedTower->GetInspectionIcon(), m_summonedTower->DisplayName, m_summonedTower->Description,
               building->UnitLevel);
    m_statsList->InitMinionTower(*m_summonedTower, m_displayingTower.Get(), nullptr);
    ++m_numMinions;
  }

  m_statsList->InitWithTowerData(tower, m_displayingTower.Get(), {});
  if (!m_onlyShowingUpgradeable) m_statsList->EnableOnlyFromSameSource(nullptr);
  m_statsList->Sort();
}

}  // namespace qorv
