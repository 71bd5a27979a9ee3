/*
 * Sells currencies through the game server and takes them back on a refund. In both directions the
 * type and amount booked for the player come from the server's response, not from the request.
 * Purchases go through StoreGrant's request handling, while a refund sends its message directly
 * and handles the reply itself.
 */
#include "store/shop/goods/QorvCurrencyCreator.h"

#include "foundation/types/Describe.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/economy/currency/QorvCurrencyManager.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/ports/ClientPort.h"
#include "store/shop/goods/QorvStoreCreator.h"
#include "store/shop/goods/StoreMessages.h"
#include "ui/base/GameSettings.h"
#include "ui/hud/ResourceSettings.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"

namespace qorv {

QORV_DESCRIBE(QorvCurrencyCreator) {
  type.Implements<IItemDisplayProvider>();
}

StoreGrant::Request QorvCurrencyCreator::MakeRequest() const {
  const auto message = New<PurchaseCurrencyMessage>();
  message->ItemID = Name();
  const auto read = [](const StoreGrant::Reply& a_reply) -> std::optional<StoreGrant::Loot> {
    const auto response = a_reply.Get<Ref<PurchaseCurrencyResponse>>();
    if (!response) return std::nullopt;
    // Keeps the whole response, because the amount is added only when apply runs.
    const auto apply = [response](const Ref<PurchaseInfo>& a_info) {
      PlayerData::Current()->Info->IncrementResource(response->CurrencyType, response->Amount, a_info.Get());
    };
    const auto rewards = New<LootTableRewards>();
    // Describes the same type and amount that apply adds, for the report of the purchased loot.
    rewards->Rewards.push_back(New<ResourceReward>(response->CurrencyType, response->Amount));
    return StoreGrant::Loot{rewards, -1, apply};
  };
  return {"QorvStoreAPI/RqCRC", "QorvStoreAPI/RqCRCG", message, read};
}

Ref<Object> QorvCurrencyCreator::CreateProduct(const StoreCreateParams& a_params) {
  // The returned currency only identifies what was bought. The player's balance changes later,
  // when the reply is applied.
  const Ref<Currency> currency(Exchange::GetCurrency(Name()));
  StoreGrant::RequestGoods(*this, a_params, MakeRequest());
  return currency;
}

void QorvCurrencyCreator::RequestAgain(const OwedProduct& a_product, const Ref<LootBundle>& a_bundle) {
  StoreGrant::RequestAgain(*this, a_product, a_bundle, MakeRequest());
}

void QorvCurrencyCreator::Refund(int32_t a_quantity, const std::string& a_transRefNum, LedgerReason a_reason) {
  // Created before sending and captured by the callback, so that the subtraction is booked with
  // the quantity, reference and reason of this refund.
  const Ref<PurchaseInfo> info = Info(a_quantity, a_transRefNum, a_reason);
  const auto message = New<PurchaseCurrencyMessage>();
  message->ItemID = Name();
  message->TransactionRef = a_transRefNum;
  message->Quantity = a_quantity;
  message->CurrencyType = QorvCurrencyConverter::GetResourceTypeForCurrencyName(Name());
  message->HandleID = QorvUserManager::LocalPlayerHandleID();
  StoreGrant::Send("QorvStoreAPI/RqRFC", "a_msg", message, [info](const StoreGrant::Reply* a_reply) {
    if (!a_reply) ClientPort::Get().ReloadWhenIdle();  // the server may have subtracted the amount
    // HandleErrorResponse returns true on success, so a missing reply or a status other than 0
    // ends here. The code below may therefore dereference a_reply. The player is checked as well,
    // because the data may be gone by the time the reply arrives.
    if (!QorvStoreCreator::HandleErrorResponse(a_reply) || !PlayerData::Current()) return;
    const auto response = a_reply->Get<Ref<PurchaseCurrencyResponse>>();
    if (!response) return;
    // Subtracts what the server reports, which does not have to equal a_quantity.
    PlayerData::Current()->Info->DecrementResource(response->CurrencyType, response->Amount, info.Get());
  });
}

std::optional<ItemDisplayData> QorvCurrencyCreator::GetItemDisplayData() const {
  const Currency* currency = Exchange::GetCurrency(Name());
  if (!currency) return std::nullopt;
  ItemDisplayData data{0, currency->Name(), ItemDisplayData::Category::RESOURCE};
  // The icon is requested only while the HUD exists. Otherwise the image stays 0, but the title
  // and category are still returned.
  if (WorldRegionTownNameHUDUI::HasInstance()) {
    const Enums::RTYPE type = QorvCurrencyConverter::GetResourceTypeForCurrencyName(Name());
    data.Image = GameSettings::Resources().GetResourceIcon(type, true);
  }
  return data;
}

}  // namespace qorv
