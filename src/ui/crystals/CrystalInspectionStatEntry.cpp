#include "ui/crystals/CrystalInspectionStatEntry.h"

#include <utility>

#include "assets/AssetCacher.h"
#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Picture.h"
#include "engine/screen/Visual.h"
#include "foundation/math/MathUtility.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "simulation/combat/recording/InputRecorder.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalPropertyModifier.h"
#include "simulation/player/CitizenData.h"
#include "simulation/units/UnitTemplate.h"
#include "ui/army/StatBlockData.h"
#include "ui/army/TokenSettings.h"
#include "ui/base/GameSettings.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/crystals/CrystalServices.h"
#include "ui/crystals/CrystalSettings.h"
#include "ui/crystals/CrystalStatTotal.h"

namespace qorv {

QORV_DESCRIBE(CrystalInspectionStatEntry) {
  QORV_FIELDS(m_lockedAnchor, m_unlockedAnchor, m_normalValueText, m_moddedValueText, m_unusableValueText,
              m_upgradeValueText, m_differenceText, m_lockedLevelPlateBG, m_lockedLevelText, m_icon, m_labelText,
              m_animator);
  QORV_METHODS(Animator_UpdateCurrentValue);
}

CrystalInspectionStatEntry::CrystalInspectionStatEntry() = default;
CrystalInspectionStatEntry::~CrystalInspectionStatEntry() = default;

// --- Creating rows ---

CrystalInspectionStatEntry* CrystalInspectionStatEntry::Make(int32_t a_tid, SceneObject* a_parent) {
  return AssetCacher::Get().InstantiateComponent<CrystalInspectionStatEntry>(a_tid, a_parent);
}

CrystalInspectionStatEntry* CrystalInspectionStatEntry::CreatePrimaryEntry(int32_t a_tid, SceneObject* a_parent,
                                                                           CrystalInstance* a_crystal,
                                                                           CitizenData* a_citizen, bool a_showTotal) {
  if (!a_crystal) return nullptr;
  const Ref<CrystalPropertyModifier> current = a_crystal->GetPrimaryPropertyModifier();
  const Ref<CrystalPropertyModifier> next = a_crystal->GetNextLevelPrimaryPropertyModifier();
  CrystalInspectionStatEntry* row = current ? Make(a_tid, a_parent) : nullptr;
  if (row) row->Initialize(*current, next.Get(), a_citizen, a_crystal, false, -1, a_showTotal);
  return row;
}

CrystalInspectionStatEntry* CrystalInspectionStatEntry::CreatePrimaryEntry(int32_t a_tid, SceneObject* a_parent,
                                                                           CrystalPropertyModifier* a_modifier,
                                                                           CitizenData* a_citizen, bool a_showTotal) {
  CrystalInspectionStatEntry* row = a_modifier ? Make(a_tid, a_parent) : nullptr;
  if (row) row->Initialize(*a_modifier, a_modifier, a_citizen, nullptr, false, -1, a_showTotal);
  return row;
}

CrystalInspectionStatEntry* CrystalInspectionStatEntry::CreateSecondaryEntry(int32_t a_tid, SceneObject* a_parent,
                                                                             CrystalInstance* a_crystal,
                                                                             CitizenData* a_citizen, int32_t a_index,
                                                                             bool a_wasLocked, bool a_showTotal) {
  if (!a_crystal || !a_crystal->IsSecondaryPropertyModiferValidAtIndex(a_index)) return nullptr;
  const Ref<CrystalPropertyModifier> current = a_crystal->GetSecondaryPropertyModifier(a_index);
  CrystalInspectionStatEntry* row = current ? Make(a_tid, a_parent) : nullptr;
  if (row) row->Initialize(*current, current.Get(), a_citizen, a_crystal, a_wasLocked, a_index, a_showTotal);
  return row;
}

// --- Content ---

void CrystalInspectionStatEntry::Initialize(const CrystalPropertyModifier& a_current,
                                            const CrystalPropertyModifier* a_next, CitizenData* a_citizen,
                                            CrystalInstance* a_crystal, bool a_wasLocked, int32_t a_statIndex,
                                            bool a_showTotal) {
  const bool isPrimary = a_statIndex == -1;
  const bool canGrow = a_crystal && !a_crystal->IsMaxLevel();
  const int32_t unlockLevel = isPrimary || !a_crystal ? -1 : a_crystal->GetSecondaryUnlockLevel(a_statIndex);
  const bool isLocked = canGrow && a_crystal->Level < unlockLevel;
  NextLevelUnlocks = isLocked && a_crystal->Level + 1 < unlockLevel;
  m_hasUpgrade = isPrimary ? canGrow : NextLevelUnlocks;
  UIUtils::SetBool(m_animator, "HasUpgrade", m_hasUpgrade);

  SetLocalizedLabel(a_current.DisplayName().Get());
  SetIcon(GameSettings::Crystals().GetIconForCrystalModifier(a_current.ModifierType(), a_current.Category()));
  const UnitTemplate* unit = a_citizen ? a_citizen->Template() : nullptr;
  m_isUnuseable = unit && a_crystal &&
                  !(isPrimary ? unit->CanUseCrystalPrimaryModifier(*a_crystal)
                              : unit->CanUseCrystalSecondaryModifier(*a_crystal, a_statIndex));

  CrystalStatTotal total = CrystalStatTotal::Unfit();
  if (a_citizen && a_showTotal) total = CrystalStatTotal::Find(a_current, *a_citizen);
  if (total.Result == CrystalStatTotal::Outcome::Known) {
    ShowTotal(total, a_current);
  } else if (total.Result == CrystalStatTotal::Outcome::Unfit &&
             a_current.Category() != Enums::CrystalModifierCategory::NONE) {
    ShowValue(a_current, a_next);
  }

  if (isLocked) {
    ShowLocked(a_crystal->AttributeData->Rarity, unlockLevel);
  } else {
    UIUtils::SetActive(m_lockedAnchor, false);
  }
  if (a_wasLocked) AnimateUnlock();
}

void CrystalInspectionStatEntry::ShowValue(const CrystalPropertyModifier& a_current,
                                           const CrystalPropertyModifier* a_next) {
  const FixedValue current = GetModValue(a_current);
  const FixedValue next = a_next ? GetModValue(*a_next) : current;
  SetCurrentValue(nullptr, current, next, m_statIsFloat, m_statIsPercent);
}

// Modifiers of the unit itself keep the title of the value. All others show the name of the modifier.
void CrystalInspectionStatEntry::ShowTotal(const CrystalStatTotal& a_total, const CrystalPropertyModifier& a_current) {
  SetStatType(a_total.Stat);
  m_isModded = a_total.IsModded;
  LocalizationText* text = a_total.Text ? a_total.Text : LocSettings::Current().GenericNumber();
  SetCurrentValue(text, a_total.Value, a_total.Value, a_total.IsDecimal, false);
  if (a_current.Category() != Enums::CrystalModifierCategory::Instance) {
    SetLocalizedLabel(a_current.DisplayName().Get());
  }
}

FixedValue CrystalInspectionStatEntry::GetModValue(const CrystalPropertyModifier& a_modifier) {
  m_statIsFloat = m_statIsPercent = false;
  const FixedValue value = a_modifier.Value();
  if (a_modifier.Operator() == Enums::CrystalModifierOperator::Flat) {
    if (a_modifier.ModifierType() == Enums::CrystalModifierType::Cooldown) {
      m_statIsFloat = true;
      return value / InputRecorder::COMBAT_FRAME_RATE;
    }
    m_statIsFloat = a_modifier.GetValueType() == Enums::CrystalPropertyValueType::Int;
    return value;
  }
  // Corrects rounding errors of fixed-point numbers: 35 % may be stored as 0.34998.
  m_statIsFloat = m_statIsPercent = true;
  const int32_t hundredths = (value * FixedValue(10000)).ToInt();
  const int32_t rest = hundredths % 100;
  const int32_t gap = rest == 49 || rest == 99 ? 1 : rest == -49 || rest == -99 ? -1 : 0;
  return FixedValue(hundredths + gap) / FixedValue(100);
}

void CrystalInspectionStatEntry::SetCurrentValue(LocalizationText* a_overrideText, FixedValue a_current,
                                                 FixedValue a_upgrade, bool a_isFloat, bool a_isPercent) {
  const LocSettings& texts = LocSettings::Current();
  const Ref<LocalizationText> gain{a_isPercent ? texts.PlusGenericPercent() : texts.PlusGenericNumber()};
  const Ref<LocalizationText> text = a_overrideText ? Ref(a_overrideText) : gain;
  UIUtils::SetText(m_differenceText, gain);
  for (const Ref<Visual>& label : {m_moddedValueText, m_unusableValueText, m_normalValueText, m_upgradeValueText}) {
    UIUtils::SetText(label, text);
  }
  m_currentFixedValue = a_current;
  m_upgradeFixedValue = a_upgrade;
  m_statIsFloat = a_isFloat;
  m_statIsPercent = a_isPercent;
  SetCurrentValueText(a_current);
  SetUpgradeValueText(a_upgrade);
}

void CrystalInspectionStatEntry::WriteValue(const Ref<Visual>& a_text, FixedValue a_value) const {
  const float number = m_statIsFloat || m_statIsPercent ? a_value.ToFloat() : static_cast<float>(a_value.ToInt());
  UIUtils::SetMadlibArgs(a_text, "NUM", number, true);
}
void CrystalInspectionStatEntry::SetCurrentValueText(FixedValue a_value) {
  WriteValue(m_moddedValueText, a_value);
  WriteValue(m_unusableValueText, a_value);
  WriteValue(m_normalValueText, a_value);
  UIUtils::SetEnabled(m_unusableValueText, m_isUnuseable);
  UIUtils::SetEnabled(m_moddedValueText, !m_isUnuseable && m_isModded);
  UIUtils::SetEnabled(m_normalValueText, !m_isUnuseable && !m_isModded);
}
void CrystalInspectionStatEntry::SetUpgradeValueText(FixedValue a_value) {
  WriteValue(m_upgradeValueText, a_value);
}
FixedValue CrystalInspectionStatEntry::GainOfNextLevel() const {
  return m_upgradeFixedValue - m_currentFixedValue;
}
void CrystalInspectionStatEntry::SetDifferenceValue(FixedValue a_difference) {
  WriteValue(m_differenceText, a_difference);
  UIUtils::SetEnabled(m_differenceText, a_difference != FixedValue());  // modifiers that are still locked gain nothing
}

void CrystalInspectionStatEntry::SetStatType(Enums::StatBlockType a_type) {
  const StatInfo* info = GameSettings::Stats().GetStatInfo(a_type);
  if (!info) return;
  SetIcon(info->GetIcon());
  SetLocalizedLabel(info->Title().Get());
}
void CrystalInspectionStatEntry::SetIcon(int32_t a_tid) {
  SpriteDisplayData::UpdateImage(m_icon, a_tid);
}
void CrystalInspectionStatEntry::SetLocalizedLabel(LocalizationText* a_text) {
  UIUtils::SetText(m_labelText, a_text);
}

void CrystalInspectionStatEntry::ShowLocked(Enums::RARITY a_rarity, int32_t a_level) {
  UIUtils::SetActive(m_unlockedAnchor, false);
  UIUtils::SetActive(m_lockedAnchor, true);
  CrystalServices::Tint(m_lockedLevelPlateBG, GameSettings::Tokens().GetRarityColorTint(a_rarity));
  UIUtils::SetMadlibArgs(m_lockedLevelText, "LEVEL", a_level, true);
}

// --- Animations ---

void CrystalInspectionStatEntry::AnimateUpgrade() {
  if (m_hasUpgrade) UIUtils::SetTrigger(m_animator, "Upgrade");
}
void CrystalInspectionStatEntry::AnimatePreUnlock() {
  UIUtils::SetTrigger(m_animator, "MightUnlock");
}
void CrystalInspectionStatEntry::AnimateUnlockFailed() {
  UIUtils::SetTrigger(m_animator, "UnlockFailed");
}
void CrystalInspectionStatEntry::AnimateUnlock() {
  UIUtils::SetTrigger(m_animator, "Unlock");
}
void CrystalInspectionStatEntry::SetShowingUpgrade(bool a_showing) {
  UIUtils::SetBool(m_animator, "ShowingUpgrade", a_showing);
}
void CrystalInspectionStatEntry::PulsePrimaryStatIcon() {
  UIUtils::SetTrigger(m_animator, "PulsePrimaryIcon");
}

void CrystalInspectionStatEntry::Animator_UpdateCurrentValue() {
  SetDifferenceValue(GainOfNextLevel());
  StopAll();
  RestoreValueParent();
  Start(CountUpCR(m_currentFixedValue, m_upgradeFixedValue, 0.5f));
}

Routine CrystalInspectionStatEntry::CountUpCR(FixedValue a_start, FixedValue a_final, float a_duration) {
  const auto isWhole = [](FixedValue a_value) { return a_value == FixedValue(a_value.ToInt()); };
  // If both are whole numbers, the values in between are displayed as whole numbers, too.
  const bool areWhole = isWhole(a_start) && isWhole(a_final);
  for (float time = 0; time < a_duration;) {
    time += Clock::Step();
    const FixedValue share(MathUtility::EaseInOutCubic(time, 0.0f, 1.0f, a_duration));
    const FixedValue value = a_start + (a_final - a_start) * share;
    SetCurrentValueText(areWhole ? FixedValue(value.ToInt()) : value);
    co_await NextFrame();
  }
  SetCurrentValueText(a_final);
}

void CrystalInspectionStatEntry::MoveUpgradeValueToPosition(FixedValue a_gain, SceneObject* a_tempParent,
                                                            float a_duration, std::function<void()> a_finish) {
  if (!m_differenceText) return;
  SetDifferenceValue(a_gain);
  m_moveRoutine = Start(MoveValueCR(a_tempParent, a_duration, std::move(a_finish)));
}
void CrystalInspectionStatEntry::EndMove() {
  m_moveRoutine.Stop();
  RestoreValueParent();
}
void CrystalInspectionStatEntry::RestoreValueParent() {
  const Ref<SceneObject> home = std::exchange(m_valueHome, nullptr);
  if (!home || !m_differenceText) return;
  SceneObject& text = m_differenceText->Owner();
  text.SetActive(false);
  text.SetParent(home.Get(), Keep::Local);
  text.SetLocalPosition({});
  text.SetLocalRotation({});
  UIUtils::SetEnabled(m_animator, true);
}
Routine CrystalInspectionStatEntry::MoveValueCR(Ref<SceneObject> a_tempParent, float a_duration,
                                                std::function<void()> a_finish) {
  const Ref<SceneObject> text = &m_differenceText->Owner();
  m_valueHome = text->Parent();
  UIUtils::SetParentWorldPositionStays(text, a_tempParent);
  UIUtils::SetEnabled(m_animator, false);
  text->SetActive(true);
  text->SetLocalRotation({});
  const Vector3 start = text->LocalPosition();
  for (float time = 0; time < a_duration;) {
    time += Clock::Step();
    const float share = time / a_duration;
    text->SetLocalPosition({SmoothStep(start.x, 0, share), SmoothStep(start.y, 0, share), 0});
    co_await NextFrame();
  }
  RestoreValueParent();
  if (a_finish) a_finish();
}

// Destroys the number if it is moving and therefore belongs to another object.
void CrystalInspectionStatEntry::OnDestroyed() {
  if (m_differenceText && !m_differenceText->Owner().IsInside(&Owner())) Destroy(&m_differenceText->Owner());
}

}  // namespace qorv
