#include "store/shop/QorvDustStoreCrystalSlotItem.h"

#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "simulation/economy/crystals/CrystalSetManager.h"
#include "simulation/economy/safes/DustStoreData.h"
#include "ui/army/TokenSettings.h"
#include "ui/base/GameSettings.h"

namespace qorv {

QORV_DESCRIBE(QorvDustStoreCrystalSlotItem) {}

QorvDustStoreCrystalSlotItem::QorvDustStoreCrystalSlotItem() = default;
QorvDustStoreCrystalSlotItem::~QorvDustStoreCrystalSlotItem() = default;

QorvDustStoreCrystalSlotItem::QorvDustStoreCrystalSlotItem(Ref<DustStoreCrystalSlotData> a_slotData,
                                                           Enums::RTYPE a_resourceType, std::string a_title)
    : m_crystalSlotData(std::move(a_slotData)), m_resourceType(a_resourceType), m_title(std::move(a_title)) {
  m_cost = Decimal(m_crystalSlotData->m_cost);
}

std::string QorvDustStoreCrystalSlotItem::GetCrystalDisplayName(Enums::RARITY a_rarity, Enums::FACTION a_faction,
                                                                int32_t a_setID) {
  const TokenSettings& looks = GameSettings::Tokens();
  const CrystalSetTemplate* set = a_setID >= 0 ? CrystalSetManager::Find(a_setID) : nullptr;
  std::string name;
  for (LocalizationText* part : {a_rarity == Enums::RARITY::NONE ? nullptr : looks.GetTextForRarity(a_rarity),
                                 a_faction == Enums::FACTION::GENERIC ? nullptr : looks.GetTextForFaction(a_faction),
                                 set ? set->DisplayName.Get() : nullptr}) {
    if (part) name += part->Text() + " ";
  }
  LocalizationText* word = GameSettings::Texts().ArtifactStore();
  return word ? name + word->Text() : name;
}

}  // namespace qorv
