// A row of UnitDetailsUI with one value of a unit or tower: icon, name, current value, value at the next level, and a
// button that opens an explanation. Created and filled by UnitDetailsStatEntryList.
#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "foundation/math/FixedValue.h"
#include "foundation/types/Enums.h"

namespace qorv {

class Animator;
class LocalizationText;
class LocalizedText;
class MadlibBlock;
class Picture;
class UnitDetailsUI;
struct StatInfo;

class UnitDetailsStatEntry final : public Component {
  QORV_TYPE(UnitDetailsStatEntry, Component)
 public:
  UnitDetailsStatEntry();
  ~UnitDetailsStatEntry() override;

  // If a_overrideLabel is null, the row has the title of a_statType.
  static UnitDetailsStatEntry* CreateStatEntry(UnitDetailsUI* a_parentUI, SceneObject* a_parent,
                                               Enums::StatBlockType a_statType, Enums::StatBlockSource a_statSource,
                                               const Ref<LocalizationText>& a_overrideLabel);
  void Init(UnitDetailsUI* a_parent, Enums::StatBlockType a_statType, Enums::StatBlockSource a_source,
            const Ref<LocalizationText>& a_overrideText);
  void SetIcon(int32_t a_tid);

  // The values are truncated to whole numbers unless a_isFloat or a_isPerc is true. a_upgradeValue is the value at the
  // next level; 0 or the current value means that there is no upgrade. a_addtionalValue is the second number of texts
  // that have two.
  void SetCurrentValue(const Ref<LocalizationText>& a_overrideLocText, FixedValue a_currentValue,
                       FixedValue a_upgradeValue, FixedValue a_crystalModValue, bool a_isFloat, bool a_isPerc,
                       FixedValue a_addtionalValue = FixedValue::ZERO);
  void SetUpgradeValue(FixedValue a_value);  // for next values that are calculated after SetCurrentValue()
  void SetShowingUpgrade(bool a_value);
  void AnimateUpgrade();
  void SetTooltipMadlibs(Ref<MadlibBlock> a_block);

  Enums::StatBlockType StatType() const { return m_statType; }
  int32_t Priority() const;  // 0 if StatBlockData has no entry
  bool hasUpgrade() const { return m_hasUpgrade; }

  // Called by name from .tree and .graph files.
  void Animator_UpdateCurrentValue();
  void OnTooltipClicked();

  void OnEnabled() override;

  Enums::StatBlockSource Source = Enums::StatBlockSource::Unit;

 private:
  void ShowValues(FixedValue a_baseValue, FixedValue a_moddedValue);
  Routine CountUpCR(FixedValue a_start, FixedValue a_final, float a_duration);

  // Set by the .tree file.
  Ref<SceneObject> m_infoPoint;  // where UnitStatDetailsUI opens
  Ref<LocalizedText> m_normalValueText;
  Ref<LocalizedText> m_moddedValueText;  // used if crystals change the value
  Ref<LocalizedText> m_unusableValueText;
  Ref<LocalizedText> m_notUpgradedValueText;
  Ref<LocalizedText> m_upgradeValueText;
  Ref<LocalizedText> m_differenceText;
  Ref<Picture> m_icon;
  Ref<LocalizedText> m_labelText;
  Ref<Animator> m_animator;
  bool m_isUnuseable = false;

  bool m_hasUpgrade = false;
  bool m_isModded = false;
  FixedValue m_currentFixedValue;
  FixedValue m_currentFixedValue2;
  bool m_statIsFloat = false;
  bool m_statIsPercent = false;
  FixedValue m_upgradeFixedValue;
  Enums::StatBlockType m_statType = Enums::StatBlockType::None;
  const StatInfo* m_statInfo = nullptr;  // owned by StatBlockData, which outlives all screens; may be null
  Ref<MadlibBlock> m_toolTipMadlibs;
  FixedValue m_placeholderBaseValue;
  FixedValue m_placeholderCrystalBonusValue;
  UnitDetailsUI* m_parent = nullptr;  // the screen that contains this row
};

}  // namespace qorv
