#include "ui/army/UnitDetailsStatEntryList.h"

#include <algorithm>

#include "client/sound/SoundGroup.h"
#include "foundation/collections/StableSort.h"
#include "foundation/text/Numbers.h"
#include "localisation/MadlibBlock.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/units/TowerDataTemplate.h"
#include "ui/army/DamageBoostData.h"
#include "ui/army/StatFigures.h"
#include "ui/army/UnitDetailsStatEntry.h"
#include "ui/army/UnitDetailsUI.h"
#include "ui/base/UIUtils.h"

namespace qorv {

using namespace StatFigures;
using enum Enums::StatBlockType;

static constexpr auto c_unit = Enums::StatBlockSource::Unit;

UnitDetailsStatEntryList::UnitDetailsStatEntryList() = default;
UnitDetailsStatEntryList::~UnitDetailsStatEntryList() = default;

void UnitDetailsStatEntryList::SetUIAndParent(UnitDetailsUI* a_parentUI, SceneObject* a_entryParent) {
  m_parentUI = a_parentUI;
  m_entryParent = a_entryParent;
}

// --- Rows ---

UnitDetailsStatEntry* UnitDetailsStatEntryList::GetStatEntry(StatBlockType a_type, StatBlockSource a_source) const {
  const auto found = std::ranges::find_if(m_statEntries, [&](const Ref<UnitDetailsStatEntry>& a_entry) {
    return a_entry->StatType() == a_type && a_entry->Source == a_source;
  });
  return found == m_statEntries.end() ? nullptr : found->Get();
}

UnitDetailsStatEntry* UnitDetailsStatEntryList::CreateStatEntry(StatBlockType a_type, StatBlockSource a_source,
                                                                const Text& a_title) {
  if (UnitDetailsStatEntry* known = GetStatEntry(a_type, a_source)) return known;
  auto* entry = UnitDetailsStatEntry::CreateStatEntry(m_parentUI, m_entryParent.Get(), a_type, a_source, a_title);
  if (!entry) return nullptr;
  entry->Owner().SetActive(a_source == m_currStatSource);
  m_statEntries.emplace_back(entry);
  return entry;
}

UnitDetailsStatEntry* UnitDetailsStatEntryList::Show(StatBlockType a_type, StatBlockSource a_source,
                                                     const Figures& a_figures, const Text& a_title) {
  UnitDetailsStatEntry* entry = CreateStatEntry(a_type, a_source, a_title);
  if (!entry) return nullptr;
  entry->SetCurrentValue(a_figures.text, a_figures.value, a_figures.next, a_figures.crystals,
                         a_figures.format != Format::Whole, a_figures.format == Format::Percent, a_figures.second);
  return entry;
}

UnitDetailsStatEntryList::Figures UnitDetailsStatEntryList::ConstantFigures(FixedValue a_value, Text a_text,
                                                                            Format a_format) {
  return {.value = a_value, .next = a_value, .text = std::move(a_text), .format = a_format};
}

template <class Test>
static void EnableOnly(const std::vector<Ref<UnitDetailsStatEntry>>& a_entries, SceneObject* a_newParent, Test a_test) {
  for (const Ref<UnitDetailsStatEntry>& entry : a_entries) {
    UIUtils::SetActive(entry, a_test(*entry));
    if (a_newParent) entry->Owner().SetParent(a_newParent, Keep::Local);
  }
}
void UnitDetailsStatEntryList::EnableOnlyFromSameSource(SceneObject* a_newParent) {
  EnableOnly(m_statEntries, a_newParent,
             [&](const UnitDetailsStatEntry& a_entry) { return a_entry.Source == m_currStatSource; });
}
void UnitDetailsStatEntryList::EnableOnlyUpgradable(SceneObject* a_newParent) {
  EnableOnly(m_statEntries, a_newParent, [](const UnitDetailsStatEntry& a_entry) { return a_entry.hasUpgrade(); });
}

void UnitDetailsStatEntryList::ShowingNextUpgradeStatsChanged(bool a_showing) {
  for (const Ref<UnitDetailsStatEntry>& entry : m_statEntries) entry->SetShowingUpgrade(a_showing);
}

void UnitDetailsStatEntryList::Sort() {
  StableSort(m_statEntries, [](const Ref<UnitDetailsStatEntry>& a_first, const Ref<UnitDetailsStatEntry>& a_second) {
    return a_first->Priority() - a_second->Priority();
  });
  for (const Ref<UnitDetailsStatEntry>& entry : m_statEntries) entry->Owner().MoveLast();
}

void UnitDetailsStatEntryList::AnimateUpgrade(const std::vector<Ref<SpecificSoundGroup>>& a_sounds) {
  size_t played = 0;
  for (const Ref<UnitDetailsStatEntry>& entry : m_statEntries) {
    if (!entry->hasUpgrade()) continue;
    entry->AnimateUpgrade();
    if (!a_sounds.empty()) a_sounds[played++ % a_sounds.size()]->Play();
  }
}

void UnitDetailsStatEntryList::DestroyEntries() {
  for (const Ref<UnitDetailsStatEntry>& entry : m_statEntries) {
    if (entry) Destroy(&entry->Owner());
  }
  m_statEntries.clear();
}

// --- Units ---

void UnitDetailsStatEntryList::ShowSlow(const SlowMovespeedDisplayData& a_slow) {
  const FixedValue percent = a_slow.SlowAmmount * 100;
  const auto arguments = New<MadlibBlock>();
  arguments->AddArg("AMT", (percent + FixedValue(0.01f)).ToInt());  // 55 % is stored as 54.999
  UnitDetailsStatEntry* entry = Show(Slow, c_unit, ConstantFigures(percent, nullptr, Format::Percent));
  if (entry) entry->SetTooltipMadlibs(arguments);
}

void UnitDetailsStatEntryList::InitWithCitizenData(const CitizenData* a_citizen, const UnitTemplate& a_unit,
                                                   const View& a_baseView, const DamageBoostData* a_damageBoosts) {
  const int32_t level = a_citizen ? a_citizen->Level() : 1;
  const auto attack = a_unit.GetAttackDisplayData(level);
  const auto nextAttack = a_unit.GetAttackDisplayData(level + 1);
  const auto passive = a_unit.GetPassiveDisplayData(level);
  const auto nextPassive = a_unit.GetPassiveDisplayData(level + 1);
  const auto* damage = Find<DamageDisplayData>(attack.Get());
  const auto* nextDamage = Find<DamageDisplayData>(nextAttack.Get());
  const auto* area = Find<AoEDisplayData>(attack.Get());
  const auto* nextArea = Find<AoEDisplayData>(nextAttack.Get());
  const auto* chain = dynamic_cast<const ChainDisplayData*>(area);
  const FixedValue interval = AttackInterval(a_unit);
  const View withoutCrystals;
  const View& crystals = a_citizen ? a_baseView : withoutCrystals;

  const FixedValue health(a_citizen ? a_citizen->BaseMaxHP() : a_unit.GetMaxHealth(1));
  const FixedValue moreHealth(crystals.GetIntDifference(ModifierType::Health));
  Show(Health, c_unit,
       {.value = health + moreHealth,
        .next = FixedValue(a_unit.GetMaxHealth(level + 1)) + moreHealth,
        .crystals = moreHealth});

  if (chain && chain->MaxJumps > 0) {
    const auto* nextChain = dynamic_cast<const ChainDisplayData*>(nextArea);
    const int32_t next = nextChain ? nextChain->MaxJumps : chain->MaxJumps;
    Show(NumTargets, c_unit, {.value = FixedValue(chain->MaxJumps), .next = FixedValue(next)});
  }

  const FixedValue moreSpeed = crystals.GetFixedValueDifference(ModifierType::MoveSpeed);
  const FixedValue speed =
      moreSpeed == FixedValue::ZERO ? a_unit.MoveSpeed : crystals.GetFixedModifiedValue(ModifierType::MoveSpeed);
  Figures figures = ConstantFigures(Tiles(speed), TileCount(speed, true), Format::Fraction);
  figures.crystals = TilesOfDifference(moreSpeed);
  Show(Speed, c_unit, figures);

  const FixedValue ownRange = crystals.GetFixedModifiedValue(ModifierType::AttackRange);
  const FixedValue range = ownRange > FixedValue::ZERO ? ownRange : a_unit.MaxAttackRange;
  figures = ConstantFigures(Tiles(range), Texts().TilesStat(), Format::Fraction);
  figures.crystals = TilesOfDifference(crystals.GetFixedValueDifference(ModifierType::AttackRange));
  Show(Range, c_unit, figures);

  if (interval > FixedValue::ZERO) {
    Show(RateOfFire, c_unit, ConstantFigures(interval, Texts().NumSecs(), Format::Fraction));
  }

  const int32_t moreDamage = crystals.GetIntDifference(ModifierType::Damage);
  const int32_t modifiedDamage = crystals.GetIntModifiedValue(ModifierType::Damage);
  const Text damageText = ManyTargets(a_unit.NumAttackTargets);
  const FixedValue targets = ManyTargetsNumber(a_unit.NumAttackTargets);
  const int32_t damageThen = nextDamage ? nextDamage->Damage : damage ? damage->Damage : 0;
  if (damage) {
    Show(area && !chain ? AOEDamage : Damage, c_unit,
         {.value = FixedValue(moreDamage != 0 ? modifiedDamage : damage->Damage),
          .next = FixedValue(damageThen + moreDamage),
          .crystals = FixedValue(moreDamage),
          .text = damageText,
          .second = targets});
  }

  const auto* boost = Find<DamageTypeMultiplierDisplayData>(attack.Get());
  const auto* slow = Find<SlowMovespeedDisplayData>(attack.Get());
  if (boost && a_damageBoosts) {
    const auto* boosted = a_damageBoosts->GetBoostData(boost->ModifierCategory);
    const auto arguments = New<MadlibBlock>();
    arguments->AddArg("AMT", "x" + ToText(boost->Modifier));
    if (boosted && boosted->BoostStatText()) arguments->AddArg("TARGET", boosted->BoostStatText()->Text());
    UnitDetailsStatEntry* entry = Show(DamageBoost, c_unit, {.text = boosted ? boosted->BoostStatText() : nullptr});
    if (entry) entry->SetTooltipMadlibs(arguments);
  } else if (slow) {
    ShowSlow(*slow);
  }

  if (area) {
    const FixedValue moreArea = crystals.GetFixedValueDifference(ModifierType::AreaRange);
    const FixedValue moreTiles = chain ? FixedValue::ZERO : Tiles(moreArea);
    const FixedValue radius = Tiles(area->Radius) + moreTiles;
    Show(chain ? DamageJumpRange : DamageRadius, c_unit,
         {.value = radius,
          .next = Tiles((nextArea ? nextArea : area)->Radius) + moreTiles,
          .crystals = moreTiles,
          .text = TileCount(radius, false),
          .format = Format::Fraction});
  }

  if (const auto* stun = Find<StunnedDisplayData>(attack.Get())) {
    const int32_t seconds = WholeSecondsOfTicks(FixedValue::Truncate(stun->Duration));
    Show(Stun, c_unit, ConstantFigures(FixedValue(seconds), Texts().NumSecs()));
  }

  if (damage && interval > FixedValue::ZERO) {
    const int32_t plain = PerSecond(damage->Damage, interval);
    const FixedValue moreInterval = crystals.GetFixedValueDifference(ModifierType::Cooldown);
    const bool isModified = moreDamage != 0 || moreInterval != FixedValue::ZERO;
    // If crystals reduce the interval to 0 or less, they are ignored here.
    const FixedValue modifiedInterval = interval + moreInterval;
    const int32_t now =
        isModified && modifiedInterval > FixedValue::ZERO ? PerSecond(modifiedDamage, modifiedInterval) : plain;
    Show(DPS, c_unit,
         {.value = FixedValue(now),
          .next = FixedValue(PerSecond(damageThen, interval)),  // without crystals
          .crystals = FixedValue(now - plain),
          .text = damageText,
          .second = targets});
  }

  const auto* around = Find<DamageDisplayData>(passive.Get());
  if (around && Find<AoEDisplayData>(passive.Get())) {
    const auto* aroundThen = Find<DamageDisplayData>(nextPassive.Get());
    Show(AddAOE, c_unit,
         {.value = FixedValue(around->Damage), .next = FixedValue((aroundThen ? aroundThen : around)->Damage)});
  }
  Show(Targets, c_unit, {.text = a_unit.TargetText});
}

void UnitDetailsStatEntryList::CreateUnitSummonNumStatEntry(const UnitTemplate& a_unit, const CitizenData* a_citizen) {
  static constexpr int32_t c_summoners[] = {2, 13, 19, 26};
  if (std::ranges::find(c_summoners, a_unit.UnitTemplateID) == std::end(c_summoners)) return;
  const auto passive = a_unit.GetPassiveDisplayData(a_citizen ? a_citizen->Level() : 1);
  const auto* summon = Find<SummonDisplayData>(passive.Get());
  if (summon) Show(SummonNum, c_unit, ConstantFigures(FixedValue(summon->MaxUnits)));
}

// --- Towers ---

namespace {

struct TowerDamage {
  int32_t now;
  int32_t next;
};

TowerDamage DamageOf(const TowerDataTemplate& a_tower, int32_t a_level, const CombatDisplayDataContainer* a_data,
                     const CombatDisplayDataContainer* a_nextData) {
  TowerDamage damage{a_tower.GetDamageForLevel(a_level), a_tower.GetDamageForLevel(a_level + 1)};
  if (const auto* overTime = Find<DoTDisplayData>(a_data)) {
    const auto* then = Find<DoTDisplayData>(a_nextData);
    if (!then) then = overTime;
    damage = {overTime->Damage * overTime->NumTicks(), then->Damage * then->NumTicks()};
  }
  const auto* hit = Find<DamageDisplayData>(a_data);
  if (hit && damage.now == 0) {
    const auto* then = Find<DamageDisplayData>(a_nextData);
    damage = {hit->Damage, (then ? then : hit)->Damage};
  }
  return damage;
}

bool HitsBuildings(const AoEDisplayData* a_area) {
  return a_area && (int32_t(a_area->TargetType) & int32_t(Enums::EffectTargetFilter::AllBuildings)) != 0;
}

}  // namespace

void UnitDetailsStatEntryList::InitWithTowerData(const TowerDataTemplate& a_template,
                                                 const DefenseTowerUnitData* a_tower, const View& a_baseView) {
  // Ids of towers that are displayed without the rate of their summons.
  static constexpr int32_t c_withoutSummonRate[] = {1015, 1017};
  static constexpr int32_t c_damageOfOrbs = 1025;

  const int32_t level = a_tower ? a_tower->Level : 1;
  const auto data = a_template.GetDisplayDataForLevel(level);
  const auto nextData = a_template.GetDisplayDataForLevel(level + 1);
  const auto* summon = Find<SummonDisplayData>(data.Get());
  const auto* area = Find<AoEDisplayData>(data.Get());
  const auto* chain = dynamic_cast<const ChainDisplayData*>(area);
  const auto* stun = Find<StunnedDisplayData>(data.Get());
  const TowerDamage damage = DamageOf(a_template, level, data.Get(), nextData.Get());
  const FixedValue interval = a_template.m_cooldown;
  const FixedValue moreInterval = a_baseView.GetFixedValueDifference(ModifierType::Cooldown);
  const int32_t moreDamage = a_baseView.GetIntDifference(ModifierType::Damage);

  const int32_t moreHealth = a_baseView.GetIntDifference(ModifierType::Health);
  const int32_t health =
      moreHealth != 0 ? a_baseView.GetIntModifiedValue(ModifierType::Health) : a_template.GetHealthForLevel(level);
  Show(Health, c_unit,
       {.value = FixedValue(health),
        .next = FixedValue(a_template.GetHealthForLevel(level + 1)),
        .crystals = FixedValue(moreHealth)});

  if (chain && chain->MaxJumps > 0) Show(NumTargets, c_unit, ConstantFigures(FixedValue(chain->MaxJumps)));

  if (summon ? damage.now >= 1 : interval > FixedValue::ZERO) {
    const bool isModified = moreInterval != FixedValue::ZERO;
    Figures figures =
        ConstantFigures(interval, isModified ? Texts().RateOfFireText() : Texts().NumSecs(), Format::Fraction);
    figures.second = moreInterval;
    Show(RateOfFire, c_unit, figures);
  }

  const Text damageText = ManyTargets(a_template.m_numTargets);
  const FixedValue targets = ManyTargetsNumber(a_template.m_numTargets);
  if (damage.now + moreDamage >= 1) {
    const bool isAround = (area || Find<DoTDisplayData>(data.Get())) && !chain;
    const int32_t now = moreDamage != 0 ? a_baseView.GetIntModifiedValue(ModifierType::Damage) : damage.now;
    const bool hasOrbs = a_template.TemplateID == c_damageOfOrbs;
    Show(isAround ? AOEDamage : Damage, c_unit,
         {.value = FixedValue(now),
          .next = FixedValue(damage.next),
          .crystals = FixedValue(moreDamage),
          .text = damageText,
          .second = targets},
         hasOrbs ? Texts().InspectionAlienOrbDMGStatBlock() : nullptr);
  }

  const FixedValue modifiedInterval = interval + moreInterval;
  if (damage.now >= 1 && interval > FixedValue::ZERO && modifiedInterval > FixedValue::ZERO) {
    const FixedValue plain = static_cast<float>(damage.now) / interval.ToFloat();
    const bool isModified = moreDamage != 0 || moreInterval != FixedValue::ZERO;
    const FixedValue now = isModified ? FixedValue(PerSecond(damage.now + moreDamage, modifiedInterval)) : plain;
    if (plain > FixedValue::ZERO) {
      Show(DPS, c_unit,
           {.value = now,
            .next = static_cast<float>(damage.next) / interval.ToFloat(),
            .crystals = now - plain,
            .text = damageText,
            .second = targets});
    }
  }

  if (const auto* slow = Find<SlowMovespeedDisplayData>(data.Get())) ShowSlow(*slow);
  Show(Targets, c_unit, {.text = a_template.m_targetText});

  if (!stun && !Find<PeriodicDisplayData>(data.Get()) && a_template.m_displayAttackRange != -1) {
    const FixedValue tiles(a_template.m_displayAttackRange);
    Show(Range, c_unit, ConstantFigures(tiles, TileCount(tiles, false)));
  }
  if (area && a_template.m_showRadiusText) {
    const FixedValue tiles(Tiles(area->Radius).ToInt());
    Show(chain ? DamageJumpRange : Radius, c_unit, ConstantFigures(tiles, TileCount(tiles, false), Format::Fraction));
  }
  if (stun) Show(Stun, c_unit, ConstantFigures(SecondsOfTicks(stun->Duration), nullptr, Format::Fraction));

  const bool tellsRate = std::ranges::find(c_withoutSummonRate, a_template.TemplateID) == std::end(c_withoutSummonRate);
  if (summon && tellsRate) {
    if (const auto* deaths = dynamic_cast<const SummonDeathDisplayData*>(summon)) {
      const Text text = HitsBuildings(area) ? Texts().UnitManagementNumBuildings() : Texts().UnitManagementNumUnits();
      Show(SummonRate, c_unit, ConstantFigures(FixedValue(deaths->NumDeaths), text, Format::Fraction));
    } else if (summon->SummonDelay != 0) {
      const FixedValue seconds = summon->SummonDelay == 1 ? FixedValue::ONE : SecondsOfTicks(summon->SummonDelay);
      Show(SummonRate, c_unit, ConstantFigures(seconds, Texts().NumSecs(), Format::Fraction));
    } else {
      Show(SummonRate, c_unit, ConstantFigures(FixedValue::ZERO, Texts().Instant(), Format::Fraction));
    }
  }
  if (summon && summon->MaxUnits > 0) Show(SummonNum, c_unit, ConstantFigures(FixedValue(summon->MaxUnits)));

  if (const auto* shield = Find<ShieldDisplayData>(data.Get())) {
    Show(ShieldHP, c_unit, ConstantFigures(shield->ShieldHealthPercent * 100, nullptr, Format::Percent));
    Show(ShieldRefresh, c_unit, ConstantFigures(FixedValue(WholeSecondsOfTicks(shield->ShieldRefresh))));
  }
  if (a_template.m_structureCount >= 1)
    Show(StructureNum, c_unit, ConstantFigures(FixedValue(a_template.m_structureCount)));
}

UnitDetailsStatEntryList::Text UnitDetailsStatEntryList::GetTargetTypes(const TowerDataTemplate& a_tower) {
  const Text& own = a_tower.m_targetText;
  if (own && own->Key() && !own->Text().empty()) return own;
  return Texts().GetMovementTypeString(a_tower.m_targetTypes);
}

}  // namespace qorv
