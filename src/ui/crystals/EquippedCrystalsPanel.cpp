/*
 * Creates the slot views once, fills them from CrystalSlotData and keeps them in step when
 * crystals are equipped, removed or changed. SetData() redraws the whole row; the other updates
 * look up the one view that belongs to a crystal. An equip request goes to CrystalManager and is
 * drawn when its answer arrives. A removal is handed to CrystalUnequipActionHandler, and the view
 * is emptied in FinalizeUnequipCrystal().
 */
#include "ui/crystals/EquippedCrystalsPanel.h"

#include "assets/AssetCacher.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/PointerEvents.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalSlotData.h"
#include "ui/crystals/CrystalManager.h"
#include "ui/crystals/CrystalServices.h"
#include "ui/crystals/CrystalUnequipActionHandler.h"
#include "ui/crystals/EquippedCrystalDetailsEntry.h"

namespace qorv {

QORV_DESCRIBE(EquippedCrystalsPanel) {
  QORV_FIELDS(m_equippedCrystalDetailsEntryTID, m_crystalViewsParent);
}

EquippedCrystalsPanel::EquippedCrystalsPanel() = default;
EquippedCrystalsPanel::~EquippedCrystalsPanel() = default;

CrystalSlotData* EquippedCrystalsPanel::data() const {
  return m_data.Get();
}

void EquippedCrystalsPanel::CreateCrystalSlots(UICrystalViewClicked a_onCrystalClicked) {
  if (!m_crystalSlots.empty()) return;
  for (int32_t i = 0; i < CrystalSlotData::c_slotCount; ++i) {
    auto* view = AssetCacher::Get().InstantiateComponent<EquippedCrystalDetailsEntry>(m_equippedCrystalDetailsEntryTID,
                                                                                      m_crystalViewsParent.Get());
    if (!view) continue;
    // The callback is copied, not moved, since the next views need it too.
    view->del_CrystalViewClicked.Add(nullptr, a_onCrystalClicked);
    m_crystalSlots.push_back(view);
  }
}

// Returns null for an index out of range, which includes each index before CreateCrystalSlots()
// has run.
EquippedCrystalDetailsEntry* EquippedCrystalsPanel::GetSlot(int32_t m_slotNum) const {
  return m_slotNum >= 0 && m_slotNum < static_cast<int32_t>(m_crystalSlots.size())
             ? m_crystalSlots[static_cast<size_t>(m_slotNum)].Get()
             : nullptr;
}
// SlotIndex() is used as an index from 0, unlike AttributeData->Slot, which SetEmpty() takes as a
// number from 1.
EquippedCrystalDetailsEntry* EquippedCrystalsPanel::ViewOf(const CrystalInstance& a_crystal) const {
  return GetSlot(a_crystal.AttributeData->SlotIndex());
}

void EquippedCrystalsPanel::SetData(Ref<CrystalSlotData> a_data) {
  m_data = std::move(a_data);
  const bool hasReceivedCrystal = CrystalServices::HasReceivedCrystal();
  for (int32_t i = 0; i < CrystalSlotData::c_slotCount; ++i) {
    EquippedCrystalDetailsEntry* view = GetSlot(i);
    if (!view) continue;
    view->SetOpenButtonInteractive(hasReceivedCrystal);
    // The index runs from 0 but empty slots are numbered from 1, so index 0 displays slot 1.
    view->UpdateView(m_data ? m_data->GetCrystalInSlot(i) : nullptr, m_data, i + 1);
  }
}

// Without a manager, a_failedCallback is called at once and a_callback is not. The answer handler
// holds references to the panel and the crystal, as it can outlive this call.
void EquippedCrystalsPanel::RequestEquipCrystal(CrystalInstance* a_crystalInstance,
                                                std::function<void(bool)> a_callback,
                                                std::function<void()> a_failedCallback) {
  CrystalManager* manager = CrystalManager::Instance();
  if (!manager) return a_failedCallback();
  const Ref<EquippedCrystalsPanel> self = this;
  const auto onAnswer = [self, crystal = Ref<CrystalInstance>(a_crystalInstance),
                         callback = std::move(a_callback)](bool a_success) {
    // The slot is drawn before the caller is told, so a_callback already finds the new crystal in
    // it.
    if (self && a_success) self->ShowEquipped(*crystal);
    callback(a_success);
  };
  manager->RequestEquipCrystal(a_crystalInstance, m_data.Get(), onAnswer, std::move(a_failedCallback));
}

void EquippedCrystalsPanel::ShowEquipped(CrystalInstance& a_crystal) {
  if (EquippedCrystalDetailsEntry* view = ViewOf(a_crystal)) {
    // The slot number is used just for empty slots, so -1 will do when there is a crystal.
    view->UpdateView(&a_crystal, m_data, -1);
    Pointers::Select(view->OpenButton());
  }
  CrystalServices::UpdateSafeIndicators();
}

void EquippedCrystalsPanel::RequestUnequipCrystal(CrystalInstance* a_crystalInstance,
                                                  std::function<void(bool)> a_callback) {
  New<CrystalUnequipActionHandler>(a_crystalInstance)->Start(std::move(a_callback));
}

// The slot may display a different crystal by now, for example after a swap. Comparing the
// crystals keeps that one from being wiped.
void EquippedCrystalsPanel::FinalizeUnequipCrystal(CrystalInstance* a_crystalInstance, bool a_success) {
  if (!a_success) return;
  EquippedCrystalDetailsEntry* view = ViewOf(*a_crystalInstance);
  if (view && view->CrystalInstance() == a_crystalInstance) view->SetEmpty(a_crystalInstance->AttributeData->Slot);
  CrystalServices::UpdateSafeIndicators();
}

// Ignores a crystal that its slot does not currently display, so changing an unequipped crystal
// leaves the row as it is.
void EquippedCrystalsPanel::CrystalUpdatedFromDetails(CrystalInstance* a_crystalInstance) {
  EquippedCrystalDetailsEntry* view = ViewOf(*a_crystalInstance);
  if (view && view->CrystalInstance() == a_crystalInstance) view->UpdateView(a_crystalInstance, m_data, -1);
}

}  // namespace qorv
