#include "ui/crystals/CrystalInspectionUnitPanel.h"

#include <utility>

#include "engine/animation/Animator.h"
#include "engine/content/ContentCheck.h"
#include "engine/screen/CellLayout.h"
#include "engine/screen/Picture.h"
#include "engine/screen/Visual.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalPropertyModifier.h"
#include "simulation/player/CitizenData.h"
#include "simulation/units/UnitTemplate.h"
#include "ui/base/UIRenderTextureCamera.h"
#include "ui/base/UIUtils.h"
#include "ui/crystals/CrystalInspectionStatEntry.h"
#include "ui/crystals/CrystalServices.h"

namespace qorv {

QORV_DESCRIBE(CrystalInspectionUnitPanel) {
  QORV_FIELDS(m_3dPortrait, m_animator, m_efficiencyFillImage, m_unitName, m_crystalStatEntryTID, m_statEntryParent,
              m_placeholderStatImages, m_animateEfficiencyTime);
  type.Method("Animator_OnFinishClose", &Self::Animator_OnFinishClose).With(New<AwaitedCall>());
}

CrystalInspectionUnitPanel::CrystalInspectionUnitPanel() = default;
CrystalInspectionUnitPanel::~CrystalInspectionUnitPanel() = default;

void CrystalInspectionUnitPanel::Init(CitizenData* a_citizen, CrystalInstance* a_crystal) {
  if (m_citizenData.Get() != a_citizen) m_unitLoaded = false;
  m_citizenData = a_citizen;
  m_crystalInstance = a_crystal;
  UIUtils::SetMadlibArgs(m_unitName, "TEXT", a_citizen->DisplayName(), true);
  SetEfficiencyBarValue(CrystalServices::GetEfficiency(*a_citizen));
  CreateStatEntries();
}
void CrystalInspectionUnitPanel::SetEfficiencyBarValue(float a_value) {
  m_previousEfficiency = a_value;
  CrystalServices::ShowEfficiency(m_efficiencyFillImage, a_value);
}

// Omits modifiers that are locked or that the unit cannot use, and duplicates of the primary one.
void CrystalInspectionUnitPanel::CreateStatEntries() {
  DestroyStatEntries();
  const UnitTemplate* unit = m_citizenData->Template();
  if (!unit || !m_statEntryParent) return;
  SceneObject* parent = &m_statEntryParent->Owner();
  CrystalInstance& crystal = *m_crystalInstance;
  Ref<CrystalPropertyModifier> primary;
  if (unit->CanUseCrystalPrimaryModifier(crystal)) {
    auto* row = CrystalInspectionStatEntry::CreatePrimaryEntry(m_crystalStatEntryTID, parent, &crystal,
                                                               m_citizenData.Get(), true);
    if (!row) return;
    primary = crystal.GetPrimaryPropertyModifier();
    m_statEntries.push_back(row);
  }
  for (int32_t i = 0; i < CrystalAttributeData::MAX_SECONDARY_STATS; ++i) {
    if (!unit->CanUseCrystalSecondaryModifier(crystal, i) || crystal.Level < crystal.GetSecondaryUnlockLevel(i))
      continue;
    const Ref<CrystalPropertyModifier> secondary = crystal.GetSecondaryPropertyModifier(i);
    const bool isKnown = secondary && primary && secondary->ModifierType() == primary->ModifierType() &&
                         secondary->Category() == primary->Category();
    if (!secondary || isKnown) continue;
    auto* row = CrystalInspectionStatEntry::CreateSecondaryEntry(m_crystalStatEntryTID, parent, &crystal,
                                                                 m_citizenData.Get(), i, false, true);
    if (row) m_statEntries.push_back(row);
  }
  for (size_t i = 0; i < m_placeholderStatImages.size(); ++i) {
    UIUtils::SetEnabled(m_placeholderStatImages[i], i >= m_statEntries.size());
  }
}
void CrystalInspectionUnitPanel::DestroyStatEntries() {
  for (const Ref<CrystalInspectionStatEntry>& row : m_statEntries) {
    if (row) Destroy(&row->Owner());
  }
  m_statEntries.clear();
}
CrystalInspectionStatEntry* CrystalInspectionUnitPanel::PrimaryStatBlock() const {
  return m_statEntries.empty() ? nullptr : m_statEntries[0].Get();
}

// --- Upgrade animation ---

void CrystalInspectionUnitPanel::AnimateUpgrade(bool a_success) {
  Start(AnimateUpgradeCR(a_success));
}
Routine CrystalInspectionUnitPanel::AnimateUpgradeCR(bool a_success) {
  if (m_3dPortrait && !std::exchange(m_unitLoaded, true)) {
    UIUtils::SetActive(m_3dPortrait, false);
    co_await NextFrame();
    UIUtils::SetActive(m_3dPortrait, true);
    if (UIRenderTextureCamera* camera = UIRenderTextureCamera::Instance()) {
      camera->SetupUnitView(m_citizenData->Template(), false, false, false);
    }
  }
  co_await NextFrame();
  UIRenderTextureCamera* camera = UIRenderTextureCamera::Instance();
  if (a_success && camera) camera->SetBool("Celebrate", true, false);
}

void CrystalInspectionUnitPanel::UpdateStats() {
  m_efficiencyCR.Stop();
  m_efficiencyCR = Start(AnimateEfficiencyCR());
  CreateStatEntries();
}
Routine CrystalInspectionUnitPanel::AnimateEfficiencyCR() {
  const float start = m_previousEfficiency;
  const float end = CrystalServices::GetEfficiency(*m_citizenData);
  if (start == end) co_return;
  for (float time = 0; time < m_animateEfficiencyTime; time += Clock::Step()) {
    SetEfficiencyBarValue(SmoothStep(start, end, time / m_animateEfficiencyTime));
    co_await NextFrame();
  }
  SetEfficiencyBarValue(end);
}

void CrystalInspectionUnitPanel::Close() {
  UIUtils::SetTrigger(m_animator, "tExit");
}
void CrystalInspectionUnitPanel::Animator_OnFinishClose() {
  Destroy(&Owner());
}
void CrystalInspectionUnitPanel::OnDestroyed() {
  DestroyStatEntries();
}

}  // namespace qorv
