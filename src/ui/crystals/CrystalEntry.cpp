#include "ui/crystals/CrystalEntry.h"

#include "engine/scene/SceneObject.h"
#include "engine/screen/Picture.h"
#include "engine/screen/Visual.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/crystals/CrystalPropertyModifier.h"
#include "simulation/economy/crystals/CrystalSlotData.h"
#include "simulation/economy/safes/CostTableManager.h"
#include "simulation/player/CitizenData.h"
#include "ui/army/TokenSettings.h"
#include "ui/base/GameSettings.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/base/loading/LoadingPopupUI.h"
#include "ui/crystals/CrystalInventoryUI.h"
#include "ui/crystals/CrystalManager.h"
#include "ui/crystals/CrystalServices.h"
#include "ui/crystals/CrystalSettings.h"
#include "ui/crystals/CrystalUnequipActionHandler.h"

namespace qorv {

QORV_DESCRIBE(CrystalEntry) {
  QORV_FIELDS(m_primaryIcon, m_levelBackground, m_levelText, m_crystalSlotImage, m_crystalImage, m_setImage,
              m_setTintCitizen, m_showRarityBackground, m_rarityBackground, m_removeCostGO, m_removeCostText,
              m_removeCostIcon, m_newObject, m_maxValueText);
}

CrystalEntry::CrystalEntry() : m_maxValueText(New<LocalizationText>("Numbers", "MaxValueIndicator")) {}
CrystalEntry::~CrystalEntry() = default;

CrystalInstance* CrystalEntry::Data() const {
  return m_data.Get();
}

void CrystalEntry::Refresh(CrystalInstance* a_crystal) {
  m_data = a_crystal;
  Init(a_crystal);
  const CrystalSettings& settings = GameSettings::Crystals();
  const CrystalAttributeData& attributes = *a_crystal->AttributeData;
  if (m_crystalSlotImage) m_crystalSlotImage->SetSprite(settings.GetIconForCrystalBG(attributes.Slot));
  if (m_crystalImage) m_crystalImage->SetSprite(settings.GetIconForCrystal(attributes.Slot, attributes.Faction));
  UIUtils::SetActive(m_rarityBackground, m_showRarityBackground);

  const Ref<CrystalPropertyModifier> primary = a_crystal->GetPrimaryPropertyModifier();
  SpriteDisplayData::UpdateImage(m_primaryIcon,
                                 settings.GetIconForCrystalModifier(primary->ModifierType(), primary->Category()));
  if (m_setImage) m_setImage->SetSprite(settings.GetIconForCrystalSet(attributes.SetIndex, false));
  CrystalServices::Tint(m_setImage, Color(m_setTintCitizen));
  UIUtils::SetActive(m_setImage, attributes.SetIndex != -1);
  CrystalServices::ShowLevel(m_levelText, *a_crystal, m_maxValueText);
  CrystalServices::Tint(m_levelBackground, GameSettings::Tokens().GetRarityColorTint(attributes.Rarity));

  ShowRemoveCost(false);
  UIUtils::SetActive(m_newObject, a_crystal->IsNew());
}

void CrystalEntry::Clear() {
  TokenView::Clear();
  m_data = nullptr;
}

void CrystalEntry::ShowRemoveCost(bool a_show) {
  if (a_show && m_data) {
    const CostTableAddress price = GetRemoveCostTableAddress(m_data.Get());
    m_shownRemoveCost = price.Cost();
    UIUtils::SetMadlibArgs(m_removeCostText, "NUM", m_shownRemoveCost, true);
    SpriteDisplayData::UpdateImage(m_removeCostIcon, CrystalServices::ResourceIcon(price.CostType(), true));
  }
  UIUtils::SetActive(m_removeCostGO, a_show && m_shownRemoveCost > 0);
}
CostTableAddress CrystalEntry::GetRemoveCostTableAddress(const CrystalInstance* a_crystal) {
  return CrystalManager::GetRemoveCostTableAddress(a_crystal->AttributeData->Rarity);
}

void CrystalEntry::RequestRemove(std::function<void(bool)> a_callback) {
  const CrystalInventory* inventory = CrystalServices::Inventory();
  if (inventory && !inventory->IsCrystalSlotAvalible()) {
    CrystalServices::ShowInventoryFullMessage();
    return a_callback(false);
  }
  const Ref<CitizenData> owner{m_data ? m_data->Owner() : nullptr};
  if (!owner || !inventory || !owner->CrystalSlotData) return a_callback(false);
  if (GetRemoveCostTableAddress(m_data.Get()).Cost() > m_shownRemoveCost) return a_callback(false);

  LoadingPopupUI::ShowLoadingPopup();
  New<CrystalUnequipActionHandler>(m_data)->Start([owner, callback = std::move(a_callback)](bool a_success) {
    CrystalInventoryUI* screen = CrystalInventoryUI::Instance();
    if (a_success && screen) screen->CrystalRemovedFromUnit(owner.Get());
    LoadingPopupUI::HideLoadingPopup();
    callback(a_success);
  });
}

}  // namespace qorv
