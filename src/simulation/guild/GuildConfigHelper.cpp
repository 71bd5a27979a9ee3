#include "simulation/guild/GuildConfigHelper.h"

#include "simulation/economy/currency/QorvCurrencyManager.h"
#include "simulation/economy/currency/ResourceCollection.h"
#include "simulation/game/Current.h"
#include "simulation/guild/GuildConfig.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"

namespace qorv {

static Ref<PurchaseInfo> CreatePurchaseInfo(const char* a_what, Ref<LedgerItemType> a_type) {
  const auto info = New<PurchaseInfo>(LedgerReason::Purchase);
  info->gameDetails = a_what;
  info->itemType = std::move(a_type);
  info->quantity = 1;
  info->transactionReferenceNumber = QorvCurrencyManager::GenerateTransactionID();
  return info;
}

static void Pay(const ResourceData& a_cost, const Ref<PurchaseInfo>& a_info) {
  if (PlayerInfoData* payer = Current::Info())
    payer->DecrementResource(a_cost.ResourceType(), a_cost.Amount(), a_info.Get());
}

void GuildConfigHelper::PurchaseCreateGuild(const GuildConfig& a_config) {
  Pay(a_config.CreateGuildResourceCost(), CreatePurchaseInfo("CreateGuild", QorvCurrencyManager::CreateGuildType()));
}
void GuildConfigHelper::PurchaseChangeGuildBanner(const GuildConfig& a_config) {
  Pay(a_config.ChangeGuildBannerResourceCost(),
      CreatePurchaseInfo("ChangeGuildBanner", QorvCurrencyManager::ChangeGuilBannerType()));
}

Ref<PurchaseInfo> GuildConfigHelper::CreateUsurpGuildMasterPurchaseInfo() {
  return CreatePurchaseInfo("UsurpGuildMaster", QorvCurrencyManager::ChangeGuildMasterType());
}
void GuildConfigHelper::PurchaseUsurpGuildMasterNormal(const GuildConfig& a_config) {
  Pay(a_config.UsurpGuildMasterResourceCost(), CreateUsurpGuildMasterPurchaseInfo());
}
void GuildConfigHelper::PurchaseUsurpGuildMasterPayThrough(const GuildConfig& a_config,
                                                           const PayThroughTemplate& a_template,
                                                           int32_t a_primaryAmount, int32_t a_secondaryAmount) {
  PlayerInfoData* payer = Current::Info();
  if (!payer) return;
  payer->HandlePayThrough(&a_template, a_primaryAmount, a_secondaryAmount,
                          a_config.UsurpGuildMasterResourceCost().Amount(), CreateUsurpGuildMasterPurchaseInfo().Get());
}

}  // namespace qorv
