/*
 * Sells the crystal of one dust store slot, of which only a few properties are known before the
 * purchase. The constructor derives title, template and price from the slot data and the
 * generator, and Buy sends slot, option and price to the server and pays once the reply confirms
 * the sale. The slot data stays with the item for display, while the purchase count to be changed
 * is looked up in the player's current data.
 */
#include "store/shop/shelves/QorvDustStoreCrystalSlotItem.h"

#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "simulation/economy/crystals/CrystalAttributeManager.h"
#include "simulation/economy/crystals/CrystalSetManager.h"
#include "simulation/economy/crystals/CrystalSlotAttributes.h"
#include "simulation/economy/currency/QorvCurrencyManager.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/economy/safes/DustStoreData.h"
#include "simulation/player/PlayerData.h"
#include "store/shop/goods/StoreMessages.h"
#include "ui/army/TokenSettings.h"
#include "ui/base/GameSettings.h"

namespace qorv {

QORV_DESCRIBE(QorvDustStoreCrystalSlotItem) {}

// Creates a placeholder without slot data: title and description are empty, and RefreshDisplayCost
// leaves the cost alone.
QorvDustStoreCrystalSlotItem::QorvDustStoreCrystalSlotItem() = default;
QorvDustStoreCrystalSlotItem::~QorvDustStoreCrystalSlotItem() = default;

// Properties that are not revealed are replaced by the values that GetCrystalDisplayName leaves
// out.
static std::string NameOf(const DustStoreCrystalSlotData& a_slot) {
  return QorvDustStoreCrystalSlotItem::GetCrystalDisplayName(
      a_slot.m_rarityData ? a_slot.m_rarityData->m_rarity : Enums::RARITY::NONE,
      a_slot.m_factionData ? a_slot.m_factionData->m_faction : Enums::FACTION::GENERIC,
      a_slot.m_setIDData ? a_slot.m_setIDData->m_setID : -1);
}

// a_slotData must not be null. It is moved into m_crystalSlotData first, and m_title, declared
// later, is built from that member.
QorvDustStoreCrystalSlotItem::QorvDustStoreCrystalSlotItem(const Terms& a_terms,
                                                           Ref<DustStoreCrystalSlotData> a_slotData,
                                                           const ClientGeneratorInformation& a_generator)
    : DustStoreSlotItem(a_terms), m_crystalSlotData(std::move(a_slotData)), m_title(NameOf(*m_crystalSlotData)) {
  m_itemType = QorvCurrencyManager::DustStoreCrystalSlotType();
  m_templateID = static_cast<uint32_t>(a_generator.GeneratorID);
  // The base constructor cannot reach this override, so the price is set here, once the slot data
  // is in place.
  QorvDustStoreCrystalSlotItem::RefreshDisplayCost();
}

std::string QorvDustStoreCrystalSlotItem::GetCrystalDisplayName(Enums::RARITY a_rarity, Enums::FACTION a_faction,
                                                                int32_t a_setID) {
  const TokenSettings& looks = GameSettings::Tokens();
  const CrystalSetTemplate* set = a_setID >= 0 ? CrystalSetManager::Find(a_setID) : nullptr;
  std::string name;
  // Each part brings its own trailing space: rarity Epic, faction Tech and set -1 give "Epic " and
  // "Tech ", followed by the word for the crystal. A set that isn't found is left out as well.
  for (LocalizationText* part : {a_rarity == Enums::RARITY::NONE ? nullptr : looks.GetTextForRarity(a_rarity),
                                 a_faction == Enums::FACTION::GENERIC ? nullptr : looks.GetTextForFaction(a_faction),
                                 set ? set->DisplayName.Get() : nullptr}) {
    if (part) name += part->Text() + " ";
  }
  LocalizationText* word = LocSettings::Current().ArtifactStore();
  return word ? name + word->Text() : name;
}

std::string QorvDustStoreCrystalSlotItem::Description() const {
  const DustStoreCrystalSlotData* slot = m_crystalSlotData.Get();
  if (!slot) return "";
  // The parts follow each other without separators and are not localized: slot 2 with only set 5
  // known gives "Slot:2SetID:5".
  std::string text = "Slot:" + std::to_string(slot->m_crystalSlotID);
  if (slot->m_rarityData) text += "Rarity:" + Value(slot->m_rarityData->m_rarity).ToText();
  if (slot->m_factionData) text += "Faction:" + Value(slot->m_factionData->m_faction).ToText();
  if (slot->m_setIDData) text += "SetID:" + std::to_string(slot->m_setIDData->m_setID);
  if (slot->m_primaryModNameData) text += "PrimMod:" + slot->m_primaryModNameData->m_primaryModName;
  return text;
}

void QorvDustStoreCrystalSlotItem::RefreshDisplayCost() {
  if (m_crystalSlotData) m_cost = m_crystalSlotData->m_cost;
}

const int32_t* QorvDustStoreCrystalSlotItem::PurchaseCount() const {
  return m_crystalSlotData ? &m_crystalSlotData->m_purchaseCount : nullptr;
}
// A daily refresh replaces the player's DustStoreData, after which m_crystalSlotData belongs to
// the old offers. The counter is therefore looked up again by slot index. It is null if the slot
// no longer exists; a player must be loaded.
int32_t* QorvDustStoreCrystalSlotItem::CurrentPurchaseCount() const {
  const Ref<DustStoreData>& today = PlayerData::Current()->DustStoreData;
  DustStoreCrystalSlotData* slot = today ? today->GetCrystalSlotData(SlotIndex()) : nullptr;
  return slot ? &slot->m_purchaseCount : nullptr;
}

bool QorvDustStoreCrystalSlotItem::Buy(Callback a_callback) {
  const auto message = New<PurchaseDustStoreCrystalMessage>();
  message->CrystalSlotIndex = SlotIndex();
  message->CrystalSlotOptionIndex = Conditions().optionIndex;
  message->ResourceType = m_resourceType;
  message->PurchaseCost = Cost().ToInt32();
  // Pays the same amount that was sent, even if the displayed cost changes before the reply. A
  // reply without the expected response costs nothing and returns no rewards.
  const auto take = [this, cost = message->PurchaseCost](const Reply& a_reply, PurchaseInfo& a_info) {
    const auto sold = a_reply.Get<Ref<PurchaseDustStoreCrystalResponse>>();
    if (sold) Pay(cost, a_info);
    return sold ? sold->LootRewards : nullptr;
  };
  return SendPurchase(
      {.action = "QorvStoreAPI/RequestPurchaseDustStoreCrystalSlotItem", .message = message, .take = take},
      std::move(a_callback));
}

}  // namespace qorv
