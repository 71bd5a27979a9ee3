#include "ui/crystals/CrystalInventoryUI.h"

#include <fmt/format.h>
#include <utility>

#include "client/sound/SoundGroup.h"
#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/screen/CellLayout.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Label.h"
#include "engine/screen/Toggle.h"
#include "engine/screen/Visual.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "net/ServerActionManager.h"
#include "net/VTSServerTime.h"
#include "net/server_actions/CrystalActions.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/crystals/CrystalSlotData.h"
#include "simulation/game/Current.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "ui/army/ArsenalUI.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/base/layout/ScrollRectUtils.h"
#include "ui/crystals/CrystalDragger.h"
#include "ui/crystals/CrystalInspectionUI.h"
#include "ui/crystals/CrystalInventoryEntry.h"
#include "ui/crystals/CrystalInventoryPanel.h"
#include "ui/crystals/CrystalInventoryUnitPanel.h"
#include "ui/crystals/CrystalManager.h"
#include "ui/crystals/CrystalServices.h"
#include "ui/crystals/EquippedCrystalEntry.h"
#include "ui/shop/QorvShopUI.h"

namespace qorv {

QORV_DESCRIBE(CrystalInventoryUI) {
  QORV_FIELDS(m_unitPanel, m_crystalInventoryPanel, m_quantityText, m_smallColumnCount, m_sellColumnCount,
              m_layoutGroup, m_smallTransformParent, m_sellTransformParent, m_bottomButtonsBG, m_smartFilterToggle,
              m_smartFilterToggleTextOutline, m_smartButtonCheckmarkObject, m_sellButtonToggle, m_sellButtonTextOutline,
              m_sellButtonCheckmarkObject, m_sellButtonObject, m_failedToEquipText, m_toggleTextOutlineColorGreen,
              m_toggleTextOutlineColorBrown, m_sortSellPanelObject, m_sortSellAnimator, m_crystalEquipAnimTime,
              m_equipFinalScale, m_equipSwooshSound, m_equipDropSound, m_closeButton);
  QORV_METHODS(OnSmartFilter, OnSellMode);
}

Event<bool> CrystalInventoryUI::OnCrystalEquipCallback;

CrystalInventoryUI::CrystalInventoryUI() = default;
CrystalInventoryUI::~CrystalInventoryUI() = default;

void CrystalInventoryUI::Init(ArsenalUI* a_parent, CitizenData* a_citizenData) {
  m_parent = a_parent;
  if (m_initialized) {
    SortUnitToTop(a_citizenData);
  } else {
    m_initialCitizenData = a_citizenData;
  }
}

void CrystalInventoryUI::OnCreated() {
  s_instance = this;
}

// OnStartCrystalDrag is raised for both kinds of drags, so both listeners are called. Only the first one has an effect.
void CrystalInventoryUI::OnStarted() {
  using Self = CrystalInventoryUI;
  CrystalInventoryPanel::OnUnequippedViewOpened.Add(this, &Self::OnUnequippedViewOpened);
  CrystalInventoryUnitPanel::OnEquipSlotSelected.Add(this, &Self::OnEquippedSlotSelected);
  CrystalDragger::OnStartCrystalDrag.Add(this, &Self::OnStartCrystalDrag);
  CrystalDragger::OnEndCrystalDrag.Add(this, &Self::OnEndCrystalDrag);
  CrystalDragger::OnStartCrystalDrag.Add(this, &Self::OnStartUnequipCrystalDrag);
  CrystalUnequipDragger::OnEndUnequipCrystalDrag.Add(this, &Self::OnEndUnequipCrystalDrag);
  CrystalInspectionUI::OnShowCrystalInspection.Add(this, &Self::OnShowCrystalInspection);
  CrystalInspectionUI::del_CrystalUnequiped.Add(this, &Self::OnCrystalRemovedFromUnitInDetails);
  UnitAndEquippedCrystalsEntry::OnCitizenDetailsOpened.Add(this, &Self::OnCitizenDetailsOpened);
  QorvShopUI::OnStoreClose.Add(this, &Self::Refresh);

  BlockClicks(false);
  m_unitPanel->Init(this, m_initialCitizenData.Get());
  m_crystalInventoryPanel->Init(this);
  m_smartFilter = IsSmartFilter();
  if (m_smartFilterToggle) m_smartFilterToggle->SetQuietly(m_smartFilter);
  ShowSwitches();
  m_initialCitizenData = nullptr;
  m_initialized = true;
  RefreshCount();
}

// Units may have levelled up on another tab.
void CrystalInventoryUI::OnEnabled() {
  if (m_initialized) m_unitPanel->Refresh(false);
}

void CrystalInventoryUI::OnDisabled() {
  m_crystalInventoryPanel->MarkAllCrystalsViewed();
  ReturnPictureToCell();
  m_crystalInventoryPanel->UnselectCrystal();
  m_unitPanel->UnselectSlot();
  if (Current::Game()) Refresh();
}

void CrystalInventoryUI::Refresh() {
  m_unitPanel->Refresh(false);
  m_crystalInventoryPanel->Refresh();
}

void CrystalInventoryUI::OnDestroyed() {
  if (s_instance == this) s_instance = nullptr;
}

// --- State for the panels ---

bool CrystalInventoryUI::IsSmartFilter() const {
  if (m_initialized) return m_smartFilter;
  const PlayerData* player = PlayerData::Current();
  return player && player->Info->UseSmartFilter;
}
Button* CrystalInventoryUI::CloseButton() const {
  return m_parent ? m_parent->CloseButton().Get() : nullptr;
}
int32_t CrystalInventoryUI::EquipSlotSelected() const {
  return m_unitPanel->ColumnHighlighted();
}
CitizenData* CrystalInventoryUI::CurrentlySelectedCitizen() const {
  return m_unitPanel->CitizenBarSelected();
}
CrystalInstance* CrystalInventoryUI::UnequippedSelectedCrystal() const {
  return m_crystalInventoryPanel->CurrentlySelectedCrystalData();
}
int32_t CrystalInventoryUI::UnequippedSlotSelected() const {
  const CrystalInstance* crystal = UnequippedSelectedCrystal();
  return crystal ? crystal->AttributeData->Slot : CrystalInventoryUnitPanel::INVALID_SLOT;
}
CrystalInstance* CrystalInventoryUI::InventoryDraggingCrystal() const {
  return m_inventoryDraggingCrystal.Get();
}
CrystalInstance* CrystalInventoryUI::InventorySelectedCrystal() const {
  CrystalInstance* selected = UnequippedSelectedCrystal();
  return selected ? selected : InventoryDraggingCrystal();
}

void CrystalInventoryUI::BlockClicks(bool a_block) {
  if (m_parent) m_parent->SetClickBlockerActive(a_block);
}

// --- Controls ---

void CrystalInventoryUI::RefreshCount() {
  const CrystalInventory* inventory = CrystalServices::Inventory();
  if (!m_quantityText || !inventory) return;
  const int32_t count = inventory->CrystalCount();
  m_quantityText->SetText(fmt::format("{}/{}", count, inventory->GetCurrentCapacity()));
  UIUtils::SetActive(m_sellButtonObject, count > 0);
  UIUtils::SetActive(m_smartFilterToggle, count > 0);
  UIUtils::SetActive(m_bottomButtonsBG, count > 0);
  ShowSortSellPanel(count > 0);
}
void CrystalInventoryUI::ShowSortSellPanel(bool a_show) {
  UIUtils::SetActive(m_sortSellPanelObject, a_show);
}

void CrystalInventoryUI::ShowSwitches() {
  const auto show = [this](const Ref<SceneObject>& a_mark, const Ref<Shadow>& a_outline, bool a_isOn) {
    UIUtils::SetActive(a_mark, a_isOn);
    if (a_outline) a_outline->SetColor(a_isOn ? m_toggleTextOutlineColorBrown : m_toggleTextOutlineColorGreen);
  };
  show(m_smartButtonCheckmarkObject, m_smartFilterToggleTextOutline, m_smartFilter);
  show(m_sellButtonCheckmarkObject, m_sellButtonTextOutline, m_sellMode);
}

void CrystalInventoryUI::OnSmartFilter(bool a_filter) {
  m_smartFilter = a_filter;
  PlayerData* player = PlayerData::Current();
  if (player && player->Info->UseSmartFilter != a_filter) {
    player->Info->UseSmartFilter = a_filter;
    if (ServerActionManager::HasInstance() && VTSServerTime::HasInstance()) {
      const auto action = New<SetUseSmartFilter>();
      action->UseSmartFilter = a_filter;
      ServerActionManager::SendAction(action);
    }
  }
  ShowSwitches();
  m_unitPanel->UpdateFilter();
  m_crystalInventoryPanel->SortInventory();
}

void CrystalInventoryUI::OnSellMode(bool a_sellMode) {
  m_sellMode = a_sellMode;
  const Ref<SceneObject>& parent = a_sellMode ? m_sellTransformParent : m_smallTransformParent;
  if (parent) m_crystalInventoryPanel->Owner().SetParent(parent.Get(), Keep::Local);
  if (m_layoutGroup) m_layoutGroup->SetFixed(CellCount::Columns, a_sellMode ? m_sellColumnCount : m_smallColumnCount);
  UIUtils::SetActive(m_unitPanel, !a_sellMode);
  m_unitPanel->UnselectSlots(false, CrystalInventoryUnitPanel::INVALID_SLOT);
  m_crystalInventoryPanel->UnselectCrystal();
  m_crystalInventoryPanel->InitForSell(a_sellMode);
  m_crystalInventoryPanel->HighlightSlots();  // the unit is still selected
  ShowSwitches();
}
// Turning the toggle off calls OnSellMode(false).
void CrystalInventoryUI::CloseSellScreen() {
  if (m_sellMode && m_sellButtonToggle) m_sellButtonToggle->SetOn(false);
}
void CrystalInventoryUI::LeaveSellMode() {
  CloseSellScreen();
  if (m_sellMode) OnSellMode(false);
}

void CrystalInventoryUI::AnimateCrystalReveal() {
  m_crystalInventoryPanel->PlaySpawnAnimations();
}
void CrystalInventoryUI::SortUnitToTop(CitizenData* a_unit) {
  if (!a_unit) return;
  m_unitPanel->Init(this, a_unit);
  m_crystalInventoryPanel->HighlightSlots();
}

// --- Selections in one panel that affect the other ---

void CrystalInventoryUI::OnUnequippedViewOpened(CrystalInspectionUI* a_view) {
  const int32_t slot = a_view->CrystalInstance()->AttributeData->Slot;
  if (slot == m_unitPanel->ColumnHighlighted()) {
    InspectSelectedSlot(*a_view);
  } else {
    m_unitPanel->UnselectSlots(false, slot);
    m_unitPanel->SlotSelected(slot, false);
  }
  m_unitPanel->UpdateFilter();
  m_unitPanel->UpdateHighlight();
  if (!m_smartFilter) return;
  m_pulseSortIconsCR.Stop();
  m_pulseSortIconsCR = Start(PulseSortIconsCR());
}
void CrystalInventoryUI::InspectSelectedSlot(CrystalInspectionUI& a_view) {
  CitizenData* unit = m_unitPanel->CitizenBarSelected();
  if (unit) a_view.UpdateInspectionCitizenAndSlot(unit, a_view.CrystalInstance()->AttributeData->Slot);
}
Routine CrystalInventoryUI::PulseSortIconsCR() {
  co_await Seconds(0.5f);
  if (CrystalInspectionUI* view = m_crystalInventoryPanel->CrystalActionsUI()) view->PulsePrimaryStatIcon();
  m_unitPanel->PulsePrimarySortIcons();
}

void CrystalInventoryUI::OnEquippedSlotSelected(int32_t /*a_previous*/, int32_t a_slot) {
  m_crystalInventoryPanel->HighlightSlots();
  CrystalInspectionUI* view = m_crystalInventoryPanel->CrystalActionsUI();
  if (!view) return;
  if (a_slot != view->CrystalInstance()->AttributeData->Slot) {
    m_crystalInventoryPanel->UnselectCrystal();
  } else {
    InspectSelectedSlot(*view);
  }
}

void CrystalInventoryUI::InventoryDetailWindowClosed() {
  if (!m_unitPanel->CrystalActionsUI() && !m_unitPanel->CitizenBarSelected()) {
    m_unitPanel->UnselectSlots(false, CrystalInventoryUnitPanel::INVALID_SLOT);
  }
  m_unitPanel->HighlightPortraits();
}
void CrystalInventoryUI::UnitsDetailWindowClosed() {
  if (!m_crystalInventoryPanel->CrystalActionsUI()) m_crystalInventoryPanel->HighlightSlots();
}
void CrystalInventoryUI::UnselectEquipButton() {
  m_crystalInventoryPanel->UnselectEquipButton();
}
void CrystalInventoryUI::OnCitizenDetailsOpened() {
  m_crystalInventoryPanel->UnselectCrystal();
}

void CrystalInventoryUI::OnShowCrystalInspection(bool a_show) {
  m_crystalInspectionsOpen += a_show ? 1 : -1;
  if (a_show || m_crystalInspectionsOpen == 0) UIUtils::SetBool(m_sortSellAnimator, "bShow", !a_show);
}

// --- Changes of the inventory ---

void CrystalInventoryUI::OnCrystalRemovedFromUnitInDetails(CrystalInstance* /*a_crystal*/) {
  if (m_crystalInventoryPanel->Owner().Shown()) m_crystalInventoryPanel->Refresh();
}
void CrystalInventoryUI::CrystalRemovedFromUnit(CitizenData* a_owner) {
  m_unitPanel->UnselectSlots(false, CrystalInventoryUnitPanel::INVALID_SLOT);
  m_crystalInventoryPanel->HighlightSlots();
  m_unitPanel->UnselectSlot();
  if (a_owner) {
    m_unitPanel->RefreshUnit(a_owner);
  } else {
    m_unitPanel->Refresh(true);
  }
  m_crystalInventoryPanel->Refresh();
  RefreshCount();
}
void CrystalInventoryUI::CrystalSold() {
  m_unitPanel->UnselectSlots(false, CrystalInventoryUnitPanel::INVALID_SLOT);
  m_unitPanel->Refresh(true);
}

// --- Equipping with the button of CrystalInspectionUI ---

void CrystalInventoryUI::EquipCrystal(CrystalInstance* a_crystal) {
  CitizenData* unit = m_unitPanel->CitizenBarSelected();
  if (m_unitPanel->ColumnHighlighted() == CrystalInventoryUnitPanel::INVALID_SLOT || !unit) return;
  m_currentEquippingCrystal = a_crystal;
  const Ref<CrystalInventoryUI> self = this;
  CrystalManager::Get().RequestEquipCrystal(
      a_crystal, unit->CrystalSlotData.Get(),
      [self](bool a_success) {
        if (self) self->OnEquippedCrystal(a_success);
      },
      nullptr);
}

void CrystalInventoryUI::OnEquippedCrystal(bool a_success) {
  if (!a_success) {
    QorvPlatformMessageBox::QorvOK(m_failedToEquipText);
    return OnCrystalEquipCallback.Raise(false);
  }
  const CrystalInventoryEntry* entry = m_crystalInventoryPanel->CurrentlySelectedCrystal();
  if (entry && entry->ContainerTransform() && m_unitPanel->CurrentlySelectedCrystalUI() && Owner().Shown()) {
    m_equipCR = Start(AnimateEquipCR());
  } else {
    CompleteEquipCrystal(Ref<CrystalInstance>(std::move(m_currentEquippingCrystal)).Get(), false);
  }
}

Routine CrystalInventoryUI::AnimateEquipCR() {
  m_flyingEntry = m_crystalInventoryPanel->CurrentlySelectedCrystal();
  const Ref<SceneObject> picture = m_flyingEntry->ContainerTransform();
  m_flyingHome = picture->Parent();
  m_flyingOrder = picture->Order();
  UIUtils::SetEnabled(m_flyingEntry->GetAnimator(), false);
  const Vector3 start = m_flyingEntry->Owner().Position();
  const Vector3 way = m_unitPanel->CurrentlySelectedCrystalUI()->Owner().Position() - start;
  picture->SetParent(&Owner(), Keep::Local);
  BlockClicks(true);
  if (m_equipSwooshSound) m_equipSwooshSound->Play(this);

  for (float time = 0; time < m_crystalEquipAnimTime; time += Clock::Step()) {
    picture->SetPosition(ScrollRectUtils::EaseInCubic(time, start, way, m_crystalEquipAnimTime));
    const float scale = 1 + (m_equipFinalScale - 1) * time / m_crystalEquipAnimTime;
    picture->SetLocalScale({scale, scale, 1});
    co_await NextFrame();
  }
  if (m_equipDropSound) m_equipDropSound->Play(this);
  ReturnPictureToCell();
  CompleteEquipCrystal(Ref<CrystalInstance>(std::move(m_currentEquippingCrystal)).Get(), true);
}

// Returns the moving picture to its cell, which will display another crystal.
void CrystalInventoryUI::ReturnPictureToCell() {
  if (!m_flyingEntry) return;
  const Ref<SceneObject>& picture = m_flyingEntry->ContainerTransform();
  picture->SetParent(m_flyingHome.Get(), Keep::Local);
  picture->SetOrder(m_flyingOrder);
  picture->SetLocalPosition({});
  picture->SetLocalScale(Vector3::One);
  UIUtils::SetEnabled(m_flyingEntry->GetAnimator(), true);
  m_flyingEntry = nullptr;
  BlockClicks(false);
}

void CrystalInventoryUI::CompleteEquipCrystal(CrystalInstance* a_crystal, bool a_playEquipFX) {
  BlockClicks(false);
  EquippedCrystalEntry* slot = m_unitPanel->CurrentlySelectedCrystalUI();
  if (a_playEquipFX && slot) slot->PlayEquipFX();
  m_crystalInventoryPanel->RemoveCrystalFromInventory(a_crystal);
  m_crystalInventoryPanel->UnselectCrystal();
  m_unitPanel->UnselectSlot();
  m_unitPanel->Refresh(false);
  m_crystalInventoryPanel->Refresh();
  OnCrystalEquipCallback.Raise(true);
}

// --- Drags ---

void CrystalInventoryUI::BeginDrag(CrystalInstance* a_crystal) {
  m_inventoryDraggingCrystal = a_crystal;
  BlockClicks(true);
  m_crystalInventoryPanel->UnselectCrystal();
  m_unitPanel->UnselectSlots(true, CrystalInventoryUnitPanel::INVALID_SLOT);
  m_crystalInventoryPanel->HighlightSlots();
}
void CrystalInventoryUI::OnStartCrystalDrag(CrystalInstance* a_crystal) {
  if (m_inventoryDraggingCrystal) return;
  BeginDrag(a_crystal);
  m_unitPanel->UpdateDragInventoryView();
  m_crystalInventoryPanel->LockScrollRect(true);
}
void CrystalInventoryUI::OnStartUnequipCrystalDrag(CrystalInstance* a_crystal) {
  if (m_inventoryDraggingCrystal) return;
  BeginDrag(a_crystal);
  m_crystalInventoryPanel->LockScrollRect(true);
}

void CrystalInventoryUI::FinishDrag() {
  m_inventoryDraggingCrystal = nullptr;
  m_unitPanel->UpdateDragInventoryView();
  m_unitPanel->UpdateHighlight();
  BlockClicks(false);
  m_crystalInventoryPanel->LockScrollRect(false);
}
void CrystalInventoryUI::OnEndCrystalDrag(CrystalInstance* a_crystal, bool a_success) {
  if (!m_inventoryDraggingCrystal) return;
  const Ref<CrystalInstance> crystal = a_crystal;
  FinishDrag();
  if (!a_success) return;
  if (m_equipDropSound) m_equipDropSound->Play(this);
  CompleteEquipCrystal(crystal.Get(), false);
}
void CrystalInventoryUI::OnEndUnequipCrystalDrag(CrystalInstance* /*a_crystal*/, bool /*a_success*/) {
  if (!m_inventoryDraggingCrystal) return;
  FinishDrag();
  m_crystalInventoryPanel->Refresh();
}

}  // namespace qorv
