#include "ui/crystals/CrystalInventoryEntry.h"

#include <utility>

#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/player/CitizenData.h"
#include "simulation/units/UnitTemplate.h"
#include "ui/base/UIUtils.h"
#include "ui/crystals/CrystalDragger.h"
#include "ui/crystals/CrystalInventoryPanel.h"
#include "ui/crystals/CrystalServices.h"
#include "ui/events/MeteorMeltdownEventDetailsPanel.h"

namespace qorv {

QORV_DESCRIBE(CrystalInventoryEntry) {
  QORV_FIELDS(m_highlightObject, m_checkmarkObject, m_darkenObject, m_crystalDragger, m_containerTransform, m_animator);
  QORV_METHODS(OnCrystalSelected, Animator_TriggerRecycleCurrencyShower, Animator_OnRecycleAnimationComplete);
}

CrystalInventoryEntry::CrystalInventoryEntry() = default;
CrystalInventoryEntry::~CrystalInventoryEntry() = default;

void CrystalInventoryEntry::RefreshView(CrystalInstance* a_data, bool a_selectedForSell,
                                        CrystalInventoryPanel* a_parent) {
  Refresh(a_data);
  m_parent = a_parent;
  if (m_crystalDragger) m_crystalDragger->Init(this, a_parent->DragParent());
  if (IsSellMode()) {
    SelectSlotForSell(a_selectedForSell);
  } else {
    SelectSlot(a_parent->CurrentlySelectedCrystalData());
  }
  HighlightSlot();
}

// If the cell is removed during its recycling animation, the callback is called nevertheless.
void CrystalInventoryEntry::Clear() {
  CrystalEntry::Clear();
  m_parent = nullptr;
  Animator_OnRecycleAnimationComplete();
}

bool CrystalInventoryEntry::IsSellMode() const {
  return m_parent && m_parent->IsSellMode();
}

void CrystalInventoryEntry::SelectSlot(const CrystalInstance* a_currentlySelected) {
  const int32_t column = m_parent->EquipSlotSelected();
  UIUtils::SetActive(m_checkmarkObject, false);
  UIUtils::SetActive(m_darkenObject, column != -1 && column != m_data->AttributeData->Slot);
  UIUtils::SetActive(m_highlightObject, m_data.Get() == a_currentlySelected);
}

void CrystalInventoryEntry::SelectSlotForSell(bool a_sell) {
  const bool isMarked = a_sell && IsSellMode();
  UIUtils::SetActive(m_darkenObject, false);
  UIUtils::SetActive(m_highlightObject, isMarked);
  UIUtils::SetActive(m_checkmarkObject, isMarked);
}

void CrystalInventoryEntry::HighlightSlot() {
  const CrystalAttributeData& attributes = *m_data->AttributeData;
  const int32_t column = m_parent->EquipSlotSelected();
  const CitizenData* unit = m_parent->CurrentlySelectedCitizen();
  const bool isOfOtherFaction = unit && unit->Template() && attributes.Faction != Enums::FACTION::GENERIC &&
                                attributes.Faction != unit->Template()->Faction;
  const bool fits = (column == -1 || column == attributes.Slot) && !isOfOtherFaction;
  UIUtils::SetActive(m_darkenObject, !fits && !IsSellMode());
}

void CrystalInventoryEntry::OnCrystalSelected() {
  if (!m_parent || !m_data) return;
  if (!IsSellMode()) {
    if (m_data.Get() == m_parent->CurrentlySelectedCrystalData()) return m_parent->UnselectCrystal();
    CrystalServices::MarkAsViewed(*m_data, CrystalServices::Inventory());
    UIUtils::SetActive(m_newObject, false);
  }
  m_parent->CrystalSelected(this);
}

void CrystalInventoryEntry::PlayRevealAnim() {
  UIUtils::SetTrigger(m_animator, "tShowInstant");
}

void CrystalInventoryEntry::PlayRecycleAnim(bool a_triggerCurrencyShower, std::function<void()> a_completeCallback) {
  m_showCurrencyShowerOnRecycle = a_triggerCurrencyShower;
  if (!m_animator) {
    if (a_completeCallback) a_completeCallback();
    return;
  }
  m_animationCallback = std::move(a_completeCallback);
  m_animator->Trigger("tShowRecycle");
}
void CrystalInventoryEntry::Animator_TriggerRecycleCurrencyShower() {
  MeteorMeltdownEventDetailsPanel* event = m_parent ? m_parent->EventParent() : nullptr;
  if (event && m_data && m_showCurrencyShowerOnRecycle) {
    event->GenerateCurrencyShower(Owner().Position(), m_data->AttributeData->Rarity);
  }
}
void CrystalInventoryEntry::Animator_OnRecycleAnimationComplete() {
  if (const auto callback = std::exchange(m_animationCallback, nullptr)) callback();
}

}  // namespace qorv
