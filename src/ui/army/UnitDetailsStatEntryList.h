// The rows of values in UnitDetailsUI: those of a unit or tower, of its power, and of its minions. The screen refills
// the list whenever something changes, and shows the rows of one tab.
//
// Implemented in UnitDetailsStatEntryList.cpp (rows, units and towers), PowerStatEntries.cpp and MinionStatEntries.cpp.
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/math/FixedValue.h"
#include "foundation/types/Enums.h"

namespace qorv {

class CitizenData;
class CombatDisplayDataContainer;
class CrystalModificationContainer;
class CrystalModificationContainerView;
class DamageBoostData;
class DefenseTowerUnitData;
class LocalizationText;
class ScalableDisplayData;
class SceneObject;
class SlowMovespeedDisplayData;
class SpecificSoundGroup;
class SummonDisplayData;
class SummonScalableDisplayData;
class TowerDataTemplate;
class UnitDetailsStatEntry;
class UnitDetailsUI;
class UnitTemplate;

class UnitDetailsStatEntryList {
 public:
  using StatBlockType = Enums::StatBlockType;
  using StatBlockSource = Enums::StatBlockSource;
  using Text = Ref<LocalizationText>;
  using View = CrystalModificationContainerView;

  UnitDetailsStatEntryList();
  ~UnitDetailsStatEntryList();

  void SetUIAndParent(UnitDetailsUI* a_parentUI, SceneObject* a_entryParent);
  void SetCurrentStatSource(StatBlockSource a_source) { m_currStatSource = a_source; }

  // --- Rows ---
  const std::vector<Ref<UnitDetailsStatEntry>>& Entries() const { return m_statEntries; }
  UnitDetailsStatEntry* GetStatEntry(StatBlockType a_type, StatBlockSource a_source) const;  // may return null
  // Returns the existing row, with its title unchanged, if there is one.
  UnitDetailsStatEntry* CreateStatEntry(StatBlockType a_type, StatBlockSource a_source, const Text& a_title = nullptr);
  void EnableOnlyFromSameSource(SceneObject* a_newParent);  // null: keeps their parent
  void EnableOnlyUpgradable(SceneObject* a_newParent);
  void ShowingNextUpgradeStatsChanged(bool a_showing);
  void Sort();
  void AnimateUpgrade(const std::vector<Ref<SpecificSoundGroup>>& a_sounds);
  void DestroyEntries();

  // --- Units and towers. If they are not owned, the values of level 1 ---
  void InitWithCitizenData(const CitizenData* a_citizen, const UnitTemplate& a_unit, const View& a_baseView,
                           const DamageBoostData* a_damageBoosts);
  void InitWithTowerData(const TowerDataTemplate& a_template, const DefenseTowerUnitData* a_tower,
                         const View& a_baseView);
  void CreateUnitSummonNumStatEntry(const UnitTemplate& a_unit, const CitizenData* a_citizen);
  static Text GetTargetTypes(const TowerDataTemplate& a_tower);

  // --- Powers: first the current values, then those of the next level if the unit is owned ---
  void InitWithCitizenDataCreateEntries(const UnitTemplate& a_unit, const CombatDisplayDataContainer* a_power,
                                        const CombatDisplayDataContainer* a_nextPower,
                                        CrystalModificationContainer* a_crystals);
  void CreateCombatPowerEntries(const CitizenData* a_citizen, const UnitTemplate& a_unit,
                                const CombatDisplayDataContainer* a_power, CrystalModificationContainer* a_crystals);

  // --- Minions ---
  void InitMinionUnit(const UnitTemplate& a_unit, int32_t a_level, const View& a_view, const View& a_nextView,
                      StatBlockSource a_source);
  void InitMinionTower(const TowerDataTemplate& a_summoned, const DefenseTowerUnitData* a_summoner,
                       CrystalModificationContainer* a_crystals);
  // Each returns null and -1 if there is no unit.
  static std::pair<Ref<UnitTemplate>, int32_t> GetUnitDetailsFromSummonDisplayData(const SummonDisplayData* a_summon);
  static std::pair<Ref<UnitTemplate>, int32_t> GetUnitDetailsFromSummonDisplayData(
      const SummonScalableDisplayData* a_summon);
  static int32_t GetDPS(const UnitTemplate& a_unit, int32_t a_damage);
  static int32_t GetDPS(const TowerDataTemplate& a_tower, int32_t a_damage);

 private:
  enum class Format { Whole, Fraction, Percent };
  // The content of one row. If next is 0, no upgrade is displayed.
  struct Figures {
    FixedValue value{};
    FixedValue next{};
    FixedValue crystals{};  // their part of the value
    Text text{};            // null: only the number
    Format format = Format::Whole;
    FixedValue second{};
  };
  // For values that do not change at the next level.
  static Figures ConstantFigures(FixedValue a_value, Text a_text = nullptr, Format a_format = Format::Whole);

  // Without a_title, the row has the title of its type.
  UnitDetailsStatEntry* Show(StatBlockType a_type, StatBlockSource a_source, const Figures& a_figures,
                             const Text& a_title = nullptr);
  void ShowSlow(const SlowMovespeedDisplayData& a_slow);
  void SetNext(StatBlockType a_type, FixedValue a_value);  // sets the next value of a row of the power
  void ShowScalableSummon(const SummonScalableDisplayData& a_summon, CrystalModificationContainer* a_crystals);
  void SetNextScalableSummon(const SummonScalableDisplayData& a_summon, CrystalModificationContainer* a_crystals);
  void SetNextMaxScale(const ScalableDisplayData& a_entry);

  struct MinionAttack;
  void ShowMinionAttack(const MinionAttack& a_attack);
  void ShowMinionInterval(FixedValue a_interval, const View& a_view, StatBlockSource a_source);
  void ShowMinionRange(FixedValue a_tiles, const View& a_view, StatBlockSource a_source);

  std::vector<Ref<UnitDetailsStatEntry>> m_statEntries;
  UnitDetailsUI* m_parentUI = nullptr;  // owns this list
  Ref<SceneObject> m_entryParent;
  StatBlockSource m_currStatSource = StatBlockSource::Unit;
};

}  // namespace qorv
