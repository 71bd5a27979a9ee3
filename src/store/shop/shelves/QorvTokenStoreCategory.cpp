/*
 * Fills the shop's token category from the daily offers in the player's PvP data and fetches new
 * ones when their reset time has passed. RequiresRefresh, polled each frame, starts the request;
 * the reply handler stores the offers and reset time in PlayerData, and a later poll returns true
 * so that GetStoreItems builds the items. Because the offers live in PlayerData, a new category
 * object can use them without another request.
 */
#include "store/shop/shelves/QorvTokenStoreCategory.h"

#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "net/ServerActionManager.h"
#include "net/TimeUtility.h"
#include "simulation/economy/currency/QorvCurrencyManager.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/rewards/LootAmounts.h"
#include "simulation/game/SyncedExpirationDate.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"
#include "simulation/world/PvPData.h"
#include "store/shop/shelves/QorvTokenStoreItem.h"

namespace qorv {

QORV_DESCRIBE(QorvTokenStoreCategory) {}

// Returns a time in the past if the player has no offers yet.
static DateTime GetResetTime() {
  const PlayerData* player = PlayerData::Current();
  const bool hasTime = player && player->PvP && player->PvP->DailyRecordResetTime;
  return hasTime ? player->PvP->DailyRecordResetTime->GetExpirationTime() : TimeUtility::EPOCH_START;
}

std::string QorvTokenStoreCategory::displayName() const {
  return New<LocalizationText>("TokenStore", "Title")->Text();
}
// Negative once the reset time has passed, until a later one is stored.
TimeSpan QorvTokenStoreCategory::TimeRemaining() const {
  return GetResetTime() - TimeUtility::Server();
}

bool QorvTokenStoreCategory::RequiresRefresh() {
  if (m_isRefreshing) return false;
  // Tested before the flag, so that a finished refresh is only reported while the offers are
  // current.
  if (GetResetTime() < TimeUtility::Server()) {
    RefreshTokenStoreData();
    return false;
  }
  return std::exchange(m_itemsRefreshed, false);
}

void QorvTokenStoreCategory::RefreshTokenStoreData() {
  // Set before sending, since RequiresRefresh runs every frame and would otherwise send a request
  // each time.
  m_isRefreshing = true;
  // The captured Ref keeps this category alive until the reply, even if the shop has replaced it
  // meanwhile.
  const auto onReply = [self = Ref<QorvTokenStoreCategory>(this)](const QVServiceClient::ServiceResponse* a_reply) {
    if (a_reply && a_reply->StatusCode == 0) self->OnTokenStoreData(*a_reply);
  };
  // If the request fails, the category stays empty until the shop is opened again.
  ServerActionManager::SendVTSRequest("QorvStoreAPI/RequestTokenStoreData", {}, onReply, {.onFail = [] {}});
}

void QorvTokenStoreCategory::OnTokenStoreData(const QVServiceClient::ServiceResponse& a_reply) {
  const PlayerData* player = PlayerData::Current();
  const auto tokens = a_reply.Get<Ref<AvalibleTokensResponse>>();
  if (tokens && player && player->PvP) {
    player->PvP->DailyRecordResetTime = tokens->ServerResetTime;
    player->PvP->m_tokenPurchaseInfo = tokens->TokenPurchaseInfo;
  }
  m_isRefreshing = false;
  m_itemsRefreshed = true;
}

// Returns a template that is owned by BuildingManager or UnitManager.
static ITokenResourceObject* FindTokens(const std::string& a_resourceID) {
  if (BuildingManager::Get().IsTowerResource(a_resourceID)) {
    return BuildingManager::Get().GetResourceTemplate(a_resourceID).Get();
  }
  return UnitManager::Get().GetResourceTemplate(a_resourceID).Get();
}

void QorvTokenStoreCategory::GetStoreItems(std::vector<Ref<QorvStoreItem>>& a_fill) {
  a_fill.clear();
  const PlayerData* player = PlayerData::Current();
  // Leaves the list empty while the offers are out of date or being replaced.
  if (m_isRefreshing || !player || !player->PvP || GetResetTime() < TimeUtility::Server()) return;
  const Ref<Currency> gold(Exchange::GetCurrency(QorvCurrencyConverter::GOLD_BASIC_CURRENCY));
  int32_t index = 0;
  for (const Ref<TokenPurchaseData>& slot : player->PvP->m_tokenPurchaseInfo) {
    ITokenResourceObject* tokens = slot ? FindTokens(slot->TokenResourceID) : nullptr;
    if (tokens) a_fill.push_back(New<QorvTokenStoreItem>(index, gold, tokens, GetResetTime()));
    // Counts skipped slots too, because the index must match the position in m_tokenPurchaseInfo.
    // With offers A, null, B the items get indexes 0 and 2.
    ++index;
  }
}

}  // namespace qorv
