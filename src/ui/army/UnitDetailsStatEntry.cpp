#include "ui/army/UnitDetailsStatEntry.h"

#include "assets/AssetCacher.h"
#include "engine/animation/Animator.h"
#include "engine/content/ContentCheck.h"
#include "engine/routines/Routine.h"
#include "engine/screen/Picture.h"
#include "foundation/math/MathUtility.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "localisation/MadlibBlock.h"
#include "ui/army/StatBlockData.h"
#include "ui/army/UnitDetailsUI.h"
#include "ui/army/UnitStatDetailsUI.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/flow/OpenScreen.h"

namespace qorv {

QORV_DESCRIBE(UnitDetailsStatEntry) {
  QORV_FIELDS(m_infoPoint, m_normalValueText, m_moddedValueText, m_unusableValueText, m_notUpgradedValueText,
              m_upgradeValueText, m_differenceText, m_icon, m_labelText, m_animator, m_isUnuseable);
  type.Method("Animator_UpdateCurrentValue", &Self::Animator_UpdateCurrentValue).With(New<AwaitedCall>());
  QORV_METHODS(OnTooltipClicked);
}

static constexpr const char* c_number = LocSettings::GENERIC_NUMBER_MADLIB;
static constexpr const char* c_secondNumber = "NUM2";
static constexpr float c_countUp = 0.5f;  // seconds

UnitDetailsStatEntry::UnitDetailsStatEntry() = default;
UnitDetailsStatEntry::~UnitDetailsStatEntry() = default;

UnitDetailsStatEntry* UnitDetailsStatEntry::CreateStatEntry(UnitDetailsUI* a_parentUI, SceneObject* a_parent,
                                                            Enums::StatBlockType a_statType,
                                                            Enums::StatBlockSource a_statSource,
                                                            const Ref<LocalizationText>& a_overrideLabel) {
  const int32_t row = GameSettings::Screens().UnitDetailsStatEntryTID();
  auto* entry = AssetCacher::Get().InstantiateComponent<UnitDetailsStatEntry>(row);
  if (!entry) return nullptr;
  entry->Owner().SetParent(a_parent, Keep::Local);
  entry->Owner().SetName("StatBlockUI_" + Value(a_statType).ToText());
  entry->Init(a_parentUI, a_statType, a_statSource, a_overrideLabel);
  return entry;
}

void UnitDetailsStatEntry::Init(UnitDetailsUI* a_parent, Enums::StatBlockType a_statType,
                                Enums::StatBlockSource a_source, const Ref<LocalizationText>& a_overrideText) {
  m_parent = a_parent;
  m_statType = a_statType;
  m_statInfo = GameSettings::Stats().GetStatInfo(a_statType);
  if (m_statInfo) SetIcon(m_statInfo->Icon());
  UIUtils::SetText(m_labelText, a_overrideText || !m_statInfo ? a_overrideText : m_statInfo->Title());
  Source = a_source;
}

void UnitDetailsStatEntry::OnEnabled() {
  UIUtils::SetActive(m_differenceText, false);
}

void UnitDetailsStatEntry::SetIcon(int32_t a_tid) {
  SpriteDisplayData::UpdateImage(m_icon, a_tid);
}
void UnitDetailsStatEntry::SetTooltipMadlibs(Ref<MadlibBlock> a_block) {
  m_toolTipMadlibs = std::move(a_block);
}
int32_t UnitDetailsStatEntry::Priority() const {
  return m_statInfo ? m_statInfo->Priority() : 0;
}

// --- Values ---

static void SetNumber(const Ref<LocalizedText>& a_label, const char* a_name, FixedValue a_value) {
  UIUtils::SetMadlibArgs(a_label, a_name, a_value.ToFloat(), true);
}
static FixedValue Floored(FixedValue a_value) {
  return FixedValue(a_value.ToInt());
}

void UnitDetailsStatEntry::SetCurrentValue(const Ref<LocalizationText>& a_overrideLocText, FixedValue a_currentValue,
                                           FixedValue a_upgradeValue, FixedValue a_crystalModValue, bool a_isFloat,
                                           bool a_isPerc, FixedValue a_addtionalValue) {
  m_statIsFloat = a_isFloat;
  m_statIsPercent = a_isPerc;
  const LocSettings& texts = LocSettings::Current();
  Ref<LocalizationText> text = a_overrideLocText;
  if (!text) text = a_isPerc ? texts.GenericPercent() : texts.GenericNumber();
  for (const auto& label :
       {m_moddedValueText, m_unusableValueText, m_normalValueText, m_upgradeValueText, m_notUpgradedValueText}) {
    UIUtils::SetText(label, text);
  }

  const bool keepsFraction = a_isFloat || a_isPerc;
  m_currentFixedValue = keepsFraction ? a_currentValue : Floored(a_currentValue);
  m_currentFixedValue2 = keepsFraction ? a_addtionalValue : Floored(a_addtionalValue);
  const FixedValue next = keepsFraction ? a_upgradeValue : Floored(a_upgradeValue);
  m_placeholderCrystalBonusValue = a_crystalModValue;
  m_isModded = a_crystalModValue != FixedValue::ZERO;
  m_placeholderBaseValue = m_currentFixedValue - a_crystalModValue;

  ShowValues(m_currentFixedValue, m_currentFixedValue);
  SetUpgradeValue(next);
  SetNumber(m_upgradeValueText, c_secondNumber, m_currentFixedValue2);
  m_hasUpgrade = next != FixedValue::ZERO && m_currentFixedValue != next;
  UIUtils::SetBool(m_animator, "HasUpgrade", m_hasUpgrade);
}

void UnitDetailsStatEntry::ShowValues(FixedValue a_baseValue, FixedValue a_moddedValue) {
  const bool hasSecond = m_currentFixedValue2 != FixedValue::ZERO;
  SetNumber(m_moddedValueText, c_number, a_moddedValue);
  for (const auto& label : {m_unusableValueText, m_normalValueText, m_notUpgradedValueText}) {
    SetNumber(label, c_number, a_baseValue);
  }
  if (hasSecond) {
    for (const auto& label : {m_moddedValueText, m_unusableValueText, m_normalValueText, m_notUpgradedValueText}) {
      SetNumber(label, c_secondNumber, m_currentFixedValue2);
    }
  }
  UIUtils::SetEnabled(m_unusableValueText, m_isUnuseable);
  UIUtils::SetEnabled(m_moddedValueText, !m_isUnuseable && m_isModded);
  UIUtils::SetEnabled(m_normalValueText, !m_isUnuseable && !m_isModded);
}

void UnitDetailsStatEntry::SetUpgradeValue(FixedValue a_value) {
  m_upgradeFixedValue = a_value;
  SetNumber(m_upgradeValueText, c_number, a_value);
}

void UnitDetailsStatEntry::SetShowingUpgrade(bool a_value) {
  UIUtils::SetBool(m_animator, "HasUpgrade", m_hasUpgrade);
  UIUtils::SetBool(m_animator, "ShowingUpgrade", a_value);
}
void UnitDetailsStatEntry::AnimateUpgrade() {
  if (m_hasUpgrade) UIUtils::SetTrigger(m_animator, "Upgrade");
}

// --- Level-up animation ---

void UnitDetailsStatEntry::Animator_UpdateCurrentValue() {
  SetNumber(m_differenceText, c_number, m_upgradeFixedValue - m_currentFixedValue);
  StopAll();
  Start(CountUpCR(m_currentFixedValue, m_upgradeFixedValue, c_countUp));
}

Routine UnitDetailsStatEntry::CountUpCR(FixedValue a_start, FixedValue a_final, float a_duration) {
  const FixedValue way = a_final - a_start;
  float elapsed = 0;
  while (elapsed < a_duration) {
    elapsed += Clock::Step();
    if (elapsed >= a_duration) break;
    FixedValue shown = a_start + way * FixedValue(MathUtility::EaseInOutCubic(elapsed, 0.0f, 1.0f, a_duration));
    if (!m_statIsFloat) shown = Floored(shown);
    ShowValues(shown, shown);
    co_await NextFrame();
  }
  ShowValues(a_final, a_final);
}

// --- Explanation ---

void UnitDetailsStatEntry::OnTooltipClicked() {
  if (m_parent && !m_parent->ButtonsClicksEnabled()) return;
  auto* details = m_statInfo ? OpenScreen<UnitStatDetailsUI>(&QorvUISettings::UnitStatDetailsUITID) : nullptr;
  if (!details) return;
  details->Init(*m_statInfo, Source, m_toolTipMadlibs, m_placeholderBaseValue, m_placeholderCrystalBonusValue);
  if (m_infoPoint) details->Owner().SetPosition(m_infoPoint->Position());
}

}  // namespace qorv
