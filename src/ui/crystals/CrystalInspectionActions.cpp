// Part of CrystalInspectionUI: selling, recycling, buying, equipping and removing the crystal.
#include <utility>

#include "assets/AssetCacher.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/crystals/CrystalSlotAttributes.h"
#include "simulation/economy/crystals/CrystalSlotData.h"
#include "simulation/economy/currency/ResourceCollection.h"
#include "simulation/economy/safes/DustStoreData.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "store/shop/QorvStoreManager.h"
#include "store/shop/shelves/QorvDustStoreCrystalSlotItem.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/base/loading/LoadingPopupUI.h"
#include "ui/crystals/CrystalInspectionUI.h"
#include "ui/crystals/CrystalInventoryEntry.h"
#include "ui/crystals/CrystalServices.h"
#include "ui/crystals/CrystalSetBonusPopup.h"
#include "ui/crystals/CrystalUnequipActionHandler.h"
#include "ui/crystals/EquippedCrystalsPanel.h"
#include "ui/events/MeteorMeltdownEventDetailsPanel.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"

namespace qorv {

// --- Selling ---

void CrystalInspectionUI::OnSellCrystalClicked() {
  if (!m_crystalInstance) return;
  if (m_sellButton) SetResourceShowerPosition(m_sellButton->Owner().Position());
  QorvPlatformMessageBox* box = QorvPlatformMessageBox::ConfirmCancel(
      nullptr, GameSettings::Screens().SellCrystalText(), [self = Ref<CrystalInspectionUI>(this)] {
        if (self) self->ConfirmSell();
      });
  if (box) box->SetSellCurrency(ResourceData(Enums::RTYPE::DUST, m_crystalInstance->GetCurrencySellValue()));
}

void CrystalInspectionUI::ConfirmSell() {
  PlayerData* player = PlayerData::Current();
  CrystalInventory* inventory = CrystalServices::Inventory();
  if (!player || !inventory) return;
  const int32_t amount = m_crystalInstance->GetCurrencySellValue();
  if (inventory->SellCrystal(inventory->GetIndexOfCrystal(m_crystalInstance.Get()), *player->Info)) {
    WorldRegionTownNameHUDUI* topBar = Screens::TopBar();
    if (topBar) topBar->GenerateResourceShower(m_resourceShowerPosition, Enums::RTYPE::DUST, amount);
    del_CrystalSold.Raise(this);
  }
  Destroy();
}

// --- Recycling for an event ---

void CrystalInspectionUI::OnRecycleCrystalClicked() {
  if (!m_crystalInstance || !m_eventParent) return;
  if (!CanRecycle()) return UIUtils::SetInteractive(m_recycleButton, false);  // the event has ended since
  if (m_sellButton) SetResourceShowerPosition(m_sellButton->Owner().Position());
  const auto arguments = New<MadlibBlock>();
  arguments->AddArg("NAME", m_eventParent->GetMarketCurrencyName());
  QorvPlatformMessageBox* box = QorvPlatformMessageBox::ConfirmCancel(
      nullptr, GameSettings::Screens().RecycleCrystalText(),
      [self = Ref<CrystalInspectionUI>(this)] {
        if (self) self->ConfirmRecycle();
      },
      nullptr, arguments);
  if (box) box->SetSellCurrency(m_eventValue, SpriteDisplayData::GetIcon(m_eventCurrencyIcon));
}

void CrystalInspectionUI::ConfirmRecycle() {
  CrystalInventory* inventory = CrystalServices::Inventory();
  if (!inventory || !m_eventParent) return;
  if (m_eventParent->RecycleArtifact(inventory->GetIndexOfCrystal(m_crystalInstance.Get()), inventory)) {
    if (Entry) {
      // This screen has been destroyed by then, but listeners still read the crystal from it.
      Entry->PlayRecycleAnim(true, [self = Ref<CrystalInspectionUI>(this)] { self.Peek()->CompleteRecycling(); });
    } else {
      m_eventParent->GenerateCurrencyShower(m_resourceShowerPosition, m_eventValue);
      CompleteRecycling();
    }
  }
  Destroy();
}
void CrystalInspectionUI::CompleteRecycling() {
  del_CrystalSold.Raise(this);
}

// --- Equipping ---

void CrystalInspectionUI::OnEquipCrystalClicked() {
  OnEquipCrystal.Raise(m_crystalInstance.Get());
}
void CrystalInspectionUI::OnCrystalEquipped(bool a_success) {
  if (a_success) Destroy();
}

void CrystalInspectionUI::EquipCrystal(std::function<void()> a_callback, std::function<void()> a_failedCallback) {
  if (m_requestingEquip) return a_failedCallback();
  if (m_crystalInstance && !HasOwner() && m_slots) {
    m_requestingEquip = true;
    LoadingPopupUI::ShowLoadingPopup();
    const Ref<CrystalInspectionUI> self = this;
    const auto onAnswer = [self, callback = std::move(a_callback)](bool a_success) {
      if (self) self->m_requestingEquip = false;
      if (self && a_success) self->SetAsViewed();
      callback();
      LoadingPopupUI::HideLoadingPopup();
    };
    const auto onFail = [self, callback = std::move(a_failedCallback)] {
      if (self) self->m_requestingEquip = false;
      LoadingPopupUI::HideLoadingPopup();
      callback();
    };
    return m_slots->RequestEquipCrystal(m_crystalInstance.Get(), onAnswer, onFail);
  }
  if (m_crystalInstance && !HasOwner()) del_CrystalEquipedViaOwner.Raise(m_crystalInstance.Get());
  a_failedCallback();
}

void CrystalInspectionUI::SetAsViewed() {
  if (m_crystalInstance) CrystalServices::MarkAsViewed(*m_crystalInstance, m_inventoryData.Get());
}

// --- Unequipping ---

bool CrystalInspectionUI::CanUnequipCrystal() {
  UIUtils::SetActive(m_unequipButton, HasOwner());
  const CrystalInventory* inventory = CrystalServices::Inventory();
  return !inventory || inventory->IsCrystalSlotAvalible();
}

void CrystalInspectionUI::OnUnequipCrystalClicked() {
  if (!CanUnequipCrystal()) return CrystalServices::ShowInventoryFullMessage();
  if (m_requestingUnequip || !HasOwner() || !GetOwner()->CrystalSlotData) return;
  const int32_t shown = m_shownRemoveCost;
  ShowRemoveCost();
  if (m_shownRemoveCost > shown) return;  // a live event has ended; the player must confirm the new price
  m_requestingUnequip = true;
  LoadingPopupUI::ShowLoadingPopup();
  New<CrystalUnequipActionHandler>(m_crystalInstance)->Start([self = Ref<CrystalInspectionUI>(this)](bool a_success) {
    if (self) self->OnCrystalUnequipped(a_success);
    LoadingPopupUI::HideLoadingPopup();
  });
}

void CrystalInspectionUI::OnCrystalUnequipped(bool a_success) {
  m_requestingUnequip = false;
  if (m_slots) return m_slots->FinalizeUnequipCrystal(m_crystalInstance.Get(), a_success);
  if (a_success) m_inspectingCitizen = nullptr;
  SetOwner(GetOwner());
  UpdateView(m_crystalInstance.Get(), m_panelPosition);
  del_CrystalUnequiped.Raise(m_crystalInstance.Get());
}

// --- Set bonus and purchase ---

void CrystalInspectionUI::OnClickedSetBonus() {
  const DustStoreCrystalSlotData* slot = m_dustCrystalItem ? m_dustCrystalItem->m_crystalSlotData.Get() : nullptr;
  if (!m_crystalInstance && !(slot && slot->m_setIDData)) return;
  auto* popup =
      AssetCacher::Get().InstantiateComponent<CrystalSetBonusPopup>(m_setBonusPopupTID, m_setBonusPopupParent.Get());
  if (!popup) return;
  if (m_crystalInstance) {
    popup->Init(m_crystalInstance.Get());
  } else {
    popup->Init(slot->m_setIDData.Get());
  }
}

void CrystalInspectionUI::OnBuyCrystalClicked() {
  if (!m_buyCallback) return;
  const auto buy = m_buyCallback;
  buy();
  // No purchase starts if the item is no longer available.
  UIUtils::SetActive(m_clickBlocker, QorvStoreManager::Get().IsQueueActive());
}

}  // namespace qorv
