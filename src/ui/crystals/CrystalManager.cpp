#include "ui/crystals/CrystalManager.h"

#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/crystals/CrystalLevelDataManager.h"
#include "simulation/economy/crystals/CrystalSlotData.h"
#include "simulation/economy/safes/CostTableData.h"
#include "simulation/economy/safes/PayThroughManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/boxes/ConfirmUI.h"
#include "ui/base/loading/LoadingPopupUI.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"

namespace qorv {

QORV_DESCRIBE(CrystalManager) {}

CrystalManager::CrystalManager() = default;
CrystalManager::~CrystalManager() = default;

CostTableAddress CrystalManager::GetRemoveCostTableAddress(Enums::RARITY a_rarity) {
  const CostTableAddress address = CoreManager::Ensure<CrystalLevelDataManager>().GetRemoveCostTableAddresss(a_rarity);
  const PlayerData* player = PlayerData::Current();
  return player && player->CostTableData ? player->CostTableData->GetCostTableAddress(address) : address;
}

void CrystalManager::RequestEquipCrystal(CrystalInstance* a_crystalInstance, CrystalSlotData* a_unitSlotData,
                                         Callback a_callback, std::function<void()> a_failedCallback) {
  m_equippingCrystalCallback = a_callback;
  m_equippingCrystal = a_crystalInstance;
  m_equippingUnitSlotData = a_unitSlotData;
  if (!a_crystalInstance || a_crystalInstance->Owner() || !a_unitSlotData ||
      !a_unitSlotData->IsValid(a_crystalInstance)) {
    return a_callback(false);
  }

  const CrystalInstance* displaced = a_unitSlotData->GetCrystalInSlot(a_crystalInstance->AttributeData->SlotIndex());
  if (!displaced) return RequestEquipCrystalConfirmed(Enums::RTYPE::NONE, 0);
  const CostTableAddress price = GetRemoveCostTableAddress(displaced->AttributeData->Rarity);
  if (price.Cost() < 1) return RequestEquipCrystalConfirmed(price.CostType(), price.Cost());
  if (price.CostType() == Enums::RTYPE::NONE) return a_callback(false);

  // A live event may change the price while the prompt is open.
  const auto isOutdated = [cost = price.Cost(), rarity = displaced->AttributeData->Rarity] {
    return GetRemoveCostTableAddress(rarity).Cost() != cost;
  };
  ConfirmUI* box = ConfirmUI::CreateConfirmUICurrencyPayThrough(
      GameSettings::Screens().CrystalSlotAlreadyEquippedText(), ConfirmUI::ConfirmType::Remove, price.CostType(),
      price.Cost(), price.HasPayThroughMinimum(),
      [this, isOutdated](PayThroughTemplate& a_template, int32_t a_primary, int32_t a_secondary) {
        if (isOutdated()) return m_equippingCrystalCallback(false);
        RequestPayThroughEquipCrystalConfirmed(a_template, a_primary, a_secondary);
      },
      [this, isOutdated](Enums::RTYPE a_type, int32_t a_amount) {
        if (isOutdated()) return m_equippingCrystalCallback(false);
        RequestEquipCrystalConfirmed(a_type, a_amount);
      },
      std::move(a_failedCallback), "CrystalUnequip");
  // CrystalDragger needs a callback to put the dragged crystal back.
  if (box) box->CancelsOnBack = true;
}

static int32_t IndexInInventory(const Ref<CrystalInstance>& a_crystal) {
  const PlayerData* player = PlayerData::Current();
  return player ? player->Info->CrystalInventory->GetIndexOfCrystal(a_crystal.Get()) : -1;
}

void CrystalManager::RequestEquipCrystalConfirmed(Enums::RTYPE a_costType, int32_t a_costAmount) {
  const int32_t index = IndexInInventory(m_equippingCrystal);
  if (index == -1) return m_equippingCrystalCallback(false);
  FinalizeEquipCrystal(index, a_costType, a_costAmount, nullptr, 0, a_costAmount, true);
}

void CrystalManager::RequestPayThroughEquipCrystalConfirmed(PayThroughTemplate& a_payThroughTemplate,
                                                            int32_t a_primaryAmount, int32_t a_secondaryAmount) {
  const int32_t index = IndexInInventory(m_equippingCrystal);
  const CrystalInstance* displaced =
      m_equippingUnitSlotData->GetCrystalInSlot(m_equippingCrystal->AttributeData->SlotIndex());
  if (index == -1 || !displaced) return m_equippingCrystalCallback(false);
  const CostTableAddress price = GetRemoveCostTableAddress(displaced->AttributeData->Rarity);
  FinalizeEquipCrystal(index, price.CostType(), a_primaryAmount, &a_payThroughTemplate, a_secondaryAmount, price.Cost(),
                       price.HasPayThroughMinimum());
}

void CrystalManager::FinalizeEquipCrystal(int32_t a_inventoryIndex, Enums::RTYPE a_primaryType, int32_t a_primaryAmount,
                                          Ref<PayThroughTemplate> a_payThroughTemplate, int32_t a_secondaryAmount,
                                          int32_t a_totalPrimaryCost, bool a_hasPayThroughMinimum) {
  LoadingPopupUI::ShowLoadingPopup();
  const int32_t slot = m_equippingCrystal->AttributeData->SlotIndex();
  const auto onAnswer = [callback = m_equippingCrystalCallback](bool a_success) {
    LoadingPopupUI::HideLoadingPopup();
    if (a_success) {
      if (WorldRegionTownNameHUDUI* topBar = Screens::TopBar()) topBar->UpdateSAFEIndicators(false, true);
    }
    callback(a_success);
  };
  m_equippingUnitSlotData->RequestEquipCrystal(a_inventoryIndex, a_primaryType, a_primaryAmount,
                                               std::move(a_payThroughTemplate), a_secondaryAmount, a_totalPrimaryCost,
                                               a_hasPayThroughMinimum, slot, onAnswer);
}

}  // namespace qorv
