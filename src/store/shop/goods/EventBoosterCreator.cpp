/*
 * Requests a live event booster from the game server and unlocks it in the player's event data
 * when the reply names a known booster. MakeRequest serves both the first purchase and a repeat,
 * so both apply the same checks. m_boosterID is used for the availability check and the display,
 * while the booster that is unlocked comes from the reply.
 */
#include "store/shop/goods/EventBoosterCreator.h"

#include "foundation/ids/HashAlgorithms.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/player/PlayerData.h"
#include "simulation/world/events/QorvEventBoosterManager.h"
#include "simulation/world/events/QorvEventData.h"
#include "store/shop/goods/StoreMessages.h"

namespace qorv {

QORV_DESCRIBE(EventBoosterCreator) {
  type.Implements<IItemDisplayProvider>();
  QORV_FIELDS(m_boosterID);
}

// The product SKU is hashed before it is moved into the name, so these two steps must keep their
// order.
void EventBoosterCreator::SetNewData(int32_t a_boosterID, std::string a_productSKU, std::string a_bundleSKU) {
  m_tid = static_cast<int32_t>(CreateTID(a_productSKU));
  SetName(std::move(a_productSKU));
  m_boosterID = a_boosterID;
  m_bundleSKU = std::move(a_bundleSKU);
  m_openImmediate = true;
}
uint32_t EventBoosterCreator::CreateTID(const std::string& a_sku) {
  return HashAlgorithms::DJBHash(a_sku);
}

// Without a player or event data the answer is false, and the later parts of the condition are not
// evaluated on null.
bool EventBoosterCreator::CanCreate() const {
  const PlayerData* player = PlayerData::Current();
  return player && player->QorvEventData && player->QorvEventData->CanUseBooster(m_boosterID);
}

StoreGrant::Request EventBoosterCreator::MakeRequest() const {
  const auto message = New<PurchaseEventBoosterMessage>();
  message->HandleID = QorvUserManager::LocalPlayerHandleID();
  message->ItemID = Name();
  const auto read = [](const StoreGrant::Reply& a_reply) -> std::optional<StoreGrant::Loot> {
    const auto response = a_reply.Get<Ref<PurchaseEventBoosterResponse>>();
    // A missing response and an unknown booster id both end as null, so the single test below
    // covers both cases.
    const Ref<QorvEventBooster> booster =
        response ? QorvEventBoosterManager::Get().GetQorvEventBoosterTemplate(response->BoosterID) : nullptr;
    if (!booster) return std::nullopt;
    // The captured reference keeps the template for the later call. The player is looked up when
    // apply runs, not when the reply is read.
    const auto apply = [booster](const Ref<PurchaseInfo>&) {
      PlayerData::Current()->QorvEventData->UnlockBoosterForEvent(*booster);
    };
    // The list is empty but not null, because LootBundle does not count a null list and would
    // never be complete.
    return StoreGrant::Loot{New<LootTableRewards>(), -1, apply};
  };
  return {"QorvStoreAPI/RqCrEvBo", "", message, read};
}

Ref<Object> EventBoosterCreator::CreateProductImmediate(const StoreCreateParams& a_params) {
  StoreGrant::RequestGoods(*this, a_params, MakeRequest());
  return nullptr;
}
void EventBoosterCreator::RequestAgain(const OwedProduct& a_product, const Ref<LootBundle>& a_bundle) {
  StoreGrant::RequestAgain(*this, a_product, a_bundle, MakeRequest());
}
std::optional<ItemDisplayData> EventBoosterCreator::GetItemDisplayData() const {
  const Ref<QorvEventBooster> booster = QorvEventBoosterManager::Get().GetQorvEventBoosterTemplate(m_boosterID);
  if (!booster) return std::nullopt;
  // A booster without a display name gets an empty title. The category is not given here and stays
  // NONE.
  return ItemDisplayData{booster->m_iconTID, booster->m_displayName ? booster->m_displayName->Text() : ""};
}

Ref<SVCCreator> EventBoosterCreator::CreateSVCCreator() const {
  const auto record = Named<SVCEventBoosterCreator>(Name());
  record->m_boosterID = m_boosterID;
  return record;
}

}  // namespace qorv
