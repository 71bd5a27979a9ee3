/*
 * Prices and buys one meteor slot of the dust store. The constructor ties a safe template to the
 * player's slot data and gets a price from DustStoreData, which Buy sends to the server with the
 * slot and option indexes. When the reply arrives, its handler pays that same price and returns
 * the loot. Placeholders made by the default constructor have no template, so their title and
 * description are empty.
 */
#include "store/shop/shelves/QorvDustStoreMeteorSlotItem.h"

#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "simulation/economy/currency/QorvCurrencyManager.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/economy/safes/CrateData.h"
#include "simulation/economy/safes/DustStoreData.h"
#include "simulation/economy/safes/DustStorePriceTableTemplate.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/player/PlayerData.h"
#include "store/shop/QorvStoreManager.h"
#include "store/shop/goods/StoreMessages.h"

namespace qorv {

QORV_DESCRIBE(QorvDustStoreMeteorSlotItem) {}

QorvDustStoreMeteorSlotItem::QorvDustStoreMeteorSlotItem() = default;
QorvDustStoreMeteorSlotItem::~QorvDustStoreMeteorSlotItem() = default;

// a_safeTemplate must not be null, because it is dereferenced for the crate data. That initializer
// reads the member, since the parameter has already been moved from; this works because
// m_safeTemplate is declared before m_optionCrateData.
QorvDustStoreMeteorSlotItem::QorvDustStoreMeteorSlotItem(const Terms& a_terms, Ref<DustStoreMeteorSlotData> a_slotData,
                                                         Ref<SafeTemplate> a_safeTemplate)
    : DustStoreSlotItem(a_terms),
      m_safeTemplate(std::move(a_safeTemplate)),
      m_meteorSlotData(std::move(a_slotData)),
      m_optionCrateData(New<CrateData>(*m_safeTemplate, QorvStoreManager::PlayerPvpRankID())) {
  m_itemType = QorvCurrencyManager::DustStoreMeteorSlotType();
  m_templateID = static_cast<uint32_t>(m_safeTemplate->TemplateID);
  QorvDustStoreMeteorSlotItem::RefreshDisplayCost();
}

static std::string TextOf(const Ref<LocalizationText>& a_text) {
  return a_text ? a_text->Text() : "";
}
std::string QorvDustStoreMeteorSlotItem::Title() const {
  return m_safeTemplate ? TextOf(m_safeTemplate->DisplayName) : "";
}
std::string QorvDustStoreMeteorSlotItem::Description() const {
  return m_optionCrateData && m_optionCrateData->Template ? TextOf(m_optionCrateData->Template->Description) : "";
}

void QorvDustStoreMeteorSlotItem::RefreshDisplayCost() {
  // Placeholders have no template to price, so their m_cost stays as it was.
  if (IsFake()) return;
  m_cost = DustStoreData::ComputeCostForMeteorSlot(*m_safeTemplate, m_resourceType, *Conditions().priceTable);
}

const int32_t* QorvDustStoreMeteorSlotItem::PurchaseCount() const {
  return m_meteorSlotData ? &m_meteorSlotData->m_purchaseCount : nullptr;
}
// Looks up the slot by index in the current data, whereas PurchaseCount reads the slot object this
// item was built with. The two can be different objects once the player's data has been replaced.
int32_t* QorvDustStoreMeteorSlotItem::CurrentPurchaseCount() const {
  const Ref<DustStoreData>& today = PlayerData::Current()->DustStoreData;
  DustStoreMeteorSlotData* slot = today ? today->GetMeteorSlotData(SlotIndex()) : nullptr;
  return slot ? &slot->m_purchaseCount : nullptr;
}

bool QorvDustStoreMeteorSlotItem::Buy(Callback a_callback) {
  const auto message = New<PurchaseDustStoreMeteorMessage>();
  message->MeteorSlotIndex = SlotIndex();
  message->MeteorSlotOptionIndex = Conditions().optionIndex;
  message->SafeID = m_safeTemplate->TemplateID;
  message->ResourceType = m_resourceType;
  message->PurchaseCost = Cost().ToInt32();
  // The cost is copied when the request is made, so a later RefreshDisplayCost cannot change what
  // is paid. Without a response object nothing is paid and the result is null.
  const auto take = [this, cost = message->PurchaseCost](const Reply& a_reply, PurchaseInfo& a_info) {
    const auto sold = a_reply.Get<Ref<PurchaseDustStoreMeteorResponse>>();
    if (sold) Pay(cost, a_info);
    return sold ? sold->LootRewards : nullptr;
  };
  return SendPurchase({.action = "QorvStoreAPI/RequestPurchaseDustStoreMeteorSlotItem",
                       .message = message,
                       .crateID = static_cast<int32_t>(m_templateID),
                       .take = take},
                      std::move(a_callback));
}

}  // namespace qorv
