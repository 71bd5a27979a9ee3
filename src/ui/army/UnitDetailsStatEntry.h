// One value in the details of a unit or tower: icon, name, the value itself, what it becomes at the next level, and a
// button that explains it. UnitDetailsStatEntryList makes and fills them.
#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "foundation/math/FixedValue.h"
#include "foundation/types/Enums.h"

namespace qorv {

class Animator;
class Label;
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

  // Without a title it has that of the value.
  static UnitDetailsStatEntry* CreateStatEntry(UnitDetailsUI* a_parentUI, SceneObject* a_parent,
                                               Enums::StatBlockType a_statType, Enums::StatBlockSource a_statSource,
                                               const Ref<LocalizationText>& a_overrideLabel);
  void Init(UnitDetailsUI* a_parent, Enums::StatBlockType a_statType, Enums::StatBlockSource a_source,
            const Ref<LocalizationText>& a_overrideText);
  void SetIcon(int32_t a_tid);

  // Values that are neither floats nor percentages lose their fraction. Whether there is an upgrade is decided here: a
  // next value of 0, or an equal one, is none. The additional value is the second number of texts that have one.
  void SetCurrentValue(const Ref<LocalizationText>& a_overrideLocText, FixedValue a_currentValue,
                       FixedValue a_upgradeValue, FixedValue a_crystalModValue, bool a_isFloat, bool a_isPerc,
                       FixedValue a_addtionalValue = FixedValue::ZERO);
  void SetUpgradeValue(FixedValue a_value);  // when it is known later than the others
  void SetShowingUpgrade(bool a_value);
  void AnimateUpgrade();
  void SetTooltipMadlibs(Ref<MadlibBlock> a_block);

  Enums::StatBlockType StatType() const { return m_statType; }
  int32_t Priority() const;  // 0 for a value that the settings lack
  bool hasUpgrade() const { return m_hasUpgrade; }

  // Called by name.
  void Animator_UpdateCurrentValue();
  void OnTooltipClicked();

  void OnEnabled() override;

  Enums::StatBlockSource Source = Enums::StatBlockSource::Unit;

 private:
  void ShowValues(FixedValue a_baseValue, FixedValue a_moddedValue);
  Routine CountUpCR(FixedValue a_start, FixedValue a_final, float a_duration);

  // Set in the tree.
  Ref<SceneObject> m_infoPoint;  // where its explanation opens
  Ref<LocalizedText> m_normalValueText;
  Ref<LocalizedText> m_moddedValueText;  // raised or lowered by crystals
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
  const StatInfo* m_statInfo = nullptr;  // of the settings, which outlive every screen; may be none
  Ref<MadlibBlock> m_toolTipMadlibs;
  FixedValue m_placeholderBaseValue;
  FixedValue m_placeholderCrystalBonusValue;
  UnitDetailsUI* m_parent = nullptr;  // the screen on which it stands
};

}  // namespace qorv
