#include "ui/crystals/CrystalInventoryEntry.h"

#include "client/NotBuilt.h"
#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"
#include "foundation/types/Describe.h"
#include "ui/crystals/CrystalDragger.h"
#include "ui/crystals/CrystalInventoryPanel.h"

namespace qorv {

QORV_DESCRIBE(CrystalInventoryEntry) {
  type.Add("m_highlightObject", &Self::m_highlightObject);
  type.Add("m_checkmarkObject", &Self::m_checkmarkObject);
  type.Add("m_darkenObject", &Self::m_darkenObject);
  type.Add("m_crystalDragger", &Self::m_crystalDragger);
  type.Add("m_containerTransform", &Self::m_containerTransform);
  type.Add("m_animator", &Self::m_animator);
  type.Method("OnCrystalSelected", &Self::OnCrystalSelected);
  type.Method("Animator_TriggerRecycleCurrencyShower", &Self::Animator_TriggerRecycleCurrencyShower);
  type.Method("Animator_OnRecycleAnimationComplete", &Self::Animator_OnRecycleAnimationComplete);
}

CrystalInventoryEntry::CrystalInventoryEntry() = default;
CrystalInventoryEntry::~CrystalInventoryEntry() = default;
void CrystalInventoryEntry::RefreshView(CrystalInstance* /*a_data*/, bool /*a_selectedForSell*/,
                                        CrystalInventoryPanel* /*a_parent*/) {
  NotBuilt("CrystalInventoryEntry::RefreshView");
}
void CrystalInventoryEntry::Clear() {
  NotBuilt("CrystalInventoryEntry::Clear");
}
bool CrystalInventoryEntry::IsSellMode() const {
  NotBuilt("CrystalInventoryEntry::IsSellMode");
}
void CrystalInventoryEntry::SelectSlot(const CrystalInstance* /*a_currentlySelected*/) {
  NotBuilt("CrystalInventoryEntry::SelectSlot");
}
void CrystalInventoryEntry::SelectSlotForSell(bool /*a_sell*/) {
  NotBuilt("CrystalInventoryEntry::SelectSlotForSell");
}
void CrystalInventoryEntry::HighlightSlot() {
  NotBuilt("CrystalInventoryEntry::HighlightSlot");
}
void CrystalInventoryEntry::PlayRevealAnim() {
  NotBuilt("CrystalInventoryEntry::PlayRevealAnim");
}
void CrystalInventoryEntry::PlayRecycleAnim(bool /*a_triggerCurrencyShower*/,
                                            std::function<void()> /*a_completeCallback*/) {
  NotBuilt("CrystalInventoryEntry::PlayRecycleAnim");
}
void CrystalInventoryEntry::OnCrystalSelected() {
  NotBuilt("CrystalInventoryEntry::OnCrystalSelected");
}
void CrystalInventoryEntry::Animator_TriggerRecycleCurrencyShower() {
  NotBuilt("CrystalInventoryEntry::Animator_TriggerRecycleCurrencyShower");
}
void CrystalInventoryEntry::Animator_OnRecycleAnimationComplete() {
  NotBuilt("CrystalInventoryEntry::Animator_OnRecycleAnimationComplete");
}

}  // namespace qorv
