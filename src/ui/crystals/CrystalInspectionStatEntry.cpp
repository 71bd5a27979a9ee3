#include "ui/crystals/CrystalInspectionStatEntry.h"

#include "client/NotBuilt.h"
#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Picture.h"
#include "engine/screen/Visual.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalPropertyModifier.h"
#include "simulation/player/CitizenData.h"

namespace qorv {

QORV_DESCRIBE(CrystalInspectionStatEntry) {
  type.Add("m_lockedAnchor", &Self::m_lockedAnchor);
  type.Add("m_unlockedAnchor", &Self::m_unlockedAnchor);
  type.Add("m_normalValueText", &Self::m_normalValueText);
  type.Add("m_moddedValueText", &Self::m_moddedValueText);
  type.Add("m_unusableValueText", &Self::m_unusableValueText);
  type.Add("m_upgradeValueText", &Self::m_upgradeValueText);
  type.Add("m_differenceText", &Self::m_differenceText);
  type.Add("m_lockedLevelPlateBG", &Self::m_lockedLevelPlateBG);
  type.Add("m_lockedLevelText", &Self::m_lockedLevelText);
  type.Add("m_icon", &Self::m_icon);
  type.Add("m_labelText", &Self::m_labelText);
  type.Add("m_animator", &Self::m_animator);
  type.Method("Animator_UpdateCurrentValue", &Self::Animator_UpdateCurrentValue);
}

CrystalInspectionStatEntry::CrystalInspectionStatEntry() = default;
CrystalInspectionStatEntry::~CrystalInspectionStatEntry() = default;
CrystalInspectionStatEntry* CrystalInspectionStatEntry::CreatePrimaryEntry(int32_t /*a_tid*/, SceneObject* /*a_parent*/,
                                                                           CrystalInstance* /*a_crystal*/,
                                                                           CitizenData* /*a_citizen*/,
                                                                           bool /*a_showTotal*/) {
  NotBuilt("CrystalInspectionStatEntry::CreatePrimaryEntry");
}
CrystalInspectionStatEntry* CrystalInspectionStatEntry::CreatePrimaryEntry(int32_t /*a_tid*/, SceneObject* /*a_parent*/,
                                                                           CrystalPropertyModifier* /*a_modifier*/,
                                                                           CitizenData* /*a_citizen*/,
                                                                           bool /*a_showTotal*/) {
  NotBuilt("CrystalInspectionStatEntry::CreatePrimaryEntry");
}
CrystalInspectionStatEntry* CrystalInspectionStatEntry::CreateSecondaryEntry(
    int32_t /*a_tid*/, SceneObject* /*a_parent*/, CrystalInstance* /*a_crystal*/, CitizenData* /*a_citizen*/,
    int32_t /*a_index*/, bool /*a_wasLocked*/, bool /*a_showTotal*/) {
  NotBuilt("CrystalInspectionStatEntry::CreateSecondaryEntry");
}
void CrystalInspectionStatEntry::Initialize(CrystalPropertyModifier& /*a_current*/, CrystalPropertyModifier* /*a_next*/,
                                            CitizenData* /*a_citizen*/, CrystalInstance* /*a_crystal*/,
                                            bool /*a_wasLocked*/, int32_t /*a_statIndex*/, bool /*a_showTotal*/) {
  NotBuilt("CrystalInspectionStatEntry::Initialize");
}
void CrystalInspectionStatEntry::SetCurrentValue(LocalizationText* /*a_overrideText*/, FixedValue /*a_current*/,
                                                 FixedValue /*a_upgrade*/, bool /*a_isFloat*/, bool /*a_isPercent*/) {
  NotBuilt("CrystalInspectionStatEntry::SetCurrentValue");
}
void CrystalInspectionStatEntry::SetCurrentValueText(FixedValue /*a_value*/) {
  NotBuilt("CrystalInspectionStatEntry::SetCurrentValueText");
}
void CrystalInspectionStatEntry::SetUpgradeValueText(FixedValue /*a_value*/) {
  NotBuilt("CrystalInspectionStatEntry::SetUpgradeValueText");
}
void CrystalInspectionStatEntry::SetDifferenceValue() {
  NotBuilt("CrystalInspectionStatEntry::SetDifferenceValue");
}
void CrystalInspectionStatEntry::SetStatType(Enums::StatBlockType /*a_type*/) {
  NotBuilt("CrystalInspectionStatEntry::SetStatType");
}
void CrystalInspectionStatEntry::SetIcon(int32_t /*a_tid*/) {
  NotBuilt("CrystalInspectionStatEntry::SetIcon");
}
void CrystalInspectionStatEntry::SetLocalizedLabel(LocalizationText* /*a_text*/) {
  NotBuilt("CrystalInspectionStatEntry::SetLocalizedLabel");
}
void CrystalInspectionStatEntry::ShowLocked(Enums::RARITY /*a_rarity*/, int32_t /*a_level*/) {
  NotBuilt("CrystalInspectionStatEntry::ShowLocked");
}
FixedValue CrystalInspectionStatEntry::GetModValue(const CrystalPropertyModifier& /*a_modifier*/) {
  NotBuilt("CrystalInspectionStatEntry::GetModValue");
}
void CrystalInspectionStatEntry::AnimateUpgrade() {
  NotBuilt("CrystalInspectionStatEntry::AnimateUpgrade");
}
void CrystalInspectionStatEntry::AnimatePreUnlock() {
  NotBuilt("CrystalInspectionStatEntry::AnimatePreUnlock");
}
void CrystalInspectionStatEntry::AnimateUnlockFailed() {
  NotBuilt("CrystalInspectionStatEntry::AnimateUnlockFailed");
}
void CrystalInspectionStatEntry::AnimateUnlock() {
  NotBuilt("CrystalInspectionStatEntry::AnimateUnlock");
}
void CrystalInspectionStatEntry::SetShowingUpgrade(bool /*a_showing*/) {
  NotBuilt("CrystalInspectionStatEntry::SetShowingUpgrade");
}
void CrystalInspectionStatEntry::PulsePrimaryStatIcon() {
  NotBuilt("CrystalInspectionStatEntry::PulsePrimaryStatIcon");
}
void CrystalInspectionStatEntry::MoveUpgradeValueToPosition(SceneObject* /*a_tempParent*/, float /*a_duration*/,
                                                            std::function<void()> /*a_finish*/) {
  NotBuilt("CrystalInspectionStatEntry::MoveUpgradeValueToPosition");
}
void CrystalInspectionStatEntry::Animator_UpdateCurrentValue() {
  NotBuilt("CrystalInspectionStatEntry::Animator_UpdateCurrentValue");
}
void CrystalInspectionStatEntry::InitializeUnit(CrystalPropertyModifier& /*a_current*/,
                                                CrystalPropertyModifier* /*a_next*/, CitizenData* /*a_citizen*/,
                                                CrystalInstance* /*a_crystal*/, bool /*a_showTotal*/) {
  NotBuilt("CrystalInspectionStatEntry::InitializeUnit");
}
void CrystalInspectionStatEntry::InitializeCombatPower(CrystalPropertyModifier& /*a_current*/,
                                                       CrystalPropertyModifier* /*a_next*/, CitizenData* /*a_citizen*/,
                                                       CrystalInstance* /*a_crystal*/, bool /*a_showTotal*/) {
  NotBuilt("CrystalInspectionStatEntry::InitializeCombatPower");
}
void CrystalInspectionStatEntry::InitializeMinion(CrystalPropertyModifier& /*a_current*/,
                                                  CrystalPropertyModifier* /*a_next*/, CitizenData* /*a_citizen*/,
                                                  CrystalInstance* /*a_crystal*/, bool /*a_showTotal*/) {
  NotBuilt("CrystalInspectionStatEntry::InitializeMinion");
}
void CrystalInspectionStatEntry::FillDefaultText(CrystalPropertyModifier& /*a_current*/,
                                                 CrystalPropertyModifier* /*a_next*/) {
  NotBuilt("CrystalInspectionStatEntry::FillDefaultText");
}
void CrystalInspectionStatEntry::ShowWhole(const CrystalModificationContainerView& /*a_view*/,
                                           Enums::CrystalModifierType /*a_type*/) {
  NotBuilt("CrystalInspectionStatEntry::ShowWhole");
}
void CrystalInspectionStatEntry::ShowTiles(const CrystalModificationContainerView& /*a_view*/,
                                           Enums::CrystalModifierType /*a_type*/) {
  NotBuilt("CrystalInspectionStatEntry::ShowTiles");
}
void CrystalInspectionStatEntry::ShowSpeed(const CrystalModificationContainerView& /*a_view*/) {
  NotBuilt("CrystalInspectionStatEntry::ShowSpeed");
}
void CrystalInspectionStatEntry::SetValueText(const Ref<Visual>& /*a_text*/, FixedValue /*a_value*/) const {
  NotBuilt("CrystalInspectionStatEntry::SetValueText");
}
Routine CrystalInspectionStatEntry::CountUpCR(FixedValue /*a_start*/, FixedValue /*a_final*/, float /*a_duration*/) {
  NotBuilt("CrystalInspectionStatEntry::CountUpCR");
}
Routine CrystalInspectionStatEntry::MoveValueCR(Ref<SceneObject> /*a_tempParent*/, float /*a_duration*/,
                                                std::function<void()> /*a_finish*/) {
  NotBuilt("CrystalInspectionStatEntry::MoveValueCR");
}

}  // namespace qorv
