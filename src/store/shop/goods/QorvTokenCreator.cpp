#include "store/shop/goods/QorvTokenCreator.h"

#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/economy/currency/Currency.h"
#include "simulation/economy/missions/TellMissions.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"
#include "store/shop/goods/GrantToPlayer.h"
#include "store/shop/goods/StoreMessages.h"

namespace qorv {

QORV_DESCRIBE(QorvTokenCreator) {
  type.Implements<IItemDisplayProvider, ITokenDisplayProvider>();
}

StoreGrant::Request QorvTokenCreator::MakeRequest() const {
  const auto message = New<PurchaseTokenMessage>();
  message->HandleID = QorvUserManager::LocalPlayerHandleID();
  message->ResourceID = Name();
  const auto read = [](const StoreGrant::Reply& a_reply) -> std::optional<StoreGrant::Loot> {
    const auto response = a_reply.Get<Ref<PurchaseTokenResponse>>();
    const auto rewards = response ? GrantToPlayer::CreateTokenRewards(response->ResourceID, response->Amount) : nullptr;
    if (!rewards) return std::nullopt;
    const auto apply = [rewards](const Ref<PurchaseInfo>& a_info) {
      GrantToPlayer::Rewards(*rewards, a_info);
      TellMissions({TownOfPlayer()}, ToldTo::Missions);
    };
    return StoreGrant::Loot{rewards, -1, apply};
  };
  return {"QorvStoreAPI/RqCT", "QorvStoreAPI/RqCTG", message, read};
}

Ref<Object> QorvTokenCreator::CreateProduct(const StoreCreateParams& a_params) {
  const Ref<Currency> currency(Exchange::GetCurrency(Name()));
  StoreGrant::RequestGoods(*this, a_params, MakeRequest());
  return currency;
}
void QorvTokenCreator::RequestAgain(const OwedProduct& a_product, const Ref<LootBundle>& a_bundle) {
  StoreGrant::RequestAgain(*this, a_product, a_bundle, MakeRequest());
}

// --- Display data ---

namespace {

struct TokenDisplayData {
  int32_t id = -1;
  int32_t icon = 0;
  std::string title;
  Enums::RARITY rarity = Enums::RARITY::COMMON;
  Enums::FACTION faction = Enums::FACTION::GENERIC;
};

std::optional<TokenDisplayData> FindDisplayData(const std::string& a_resourceID) {
  if (const auto tower = BuildingManager::Get().GetResourceTemplate(a_resourceID)) {
    return TokenDisplayData{tower->TemplateID, tower->GetInspectionIcon(), tower->ResourceTitle(), tower->m_rarity,
                            tower->m_faction};
  }
  const auto unit = UnitManager::Get().GetResourceTemplate(a_resourceID);
  if (!unit) return std::nullopt;
  return TokenDisplayData{unit->UnitTemplateID, unit->GetIconTID(), unit->ResourceTitle(), unit->Rarity, unit->Faction};
}

}  // namespace

std::optional<ItemDisplayData> QorvTokenCreator::GetItemDisplayData() const {
  const std::optional<TokenDisplayData> data = FindDisplayData(Name());
  if (!data) return std::nullopt;
  return ItemDisplayData{data->icon, data->title, ItemDisplayData::Category::TOKEN};
}
int32_t QorvTokenCreator::GetItemTemplateID() const {
  return FindDisplayData(Name()).value_or(TokenDisplayData()).id;
}
Enums::RARITY QorvTokenCreator::DisplayRarity() const {
  return FindDisplayData(Name()).value_or(TokenDisplayData()).rarity;
}
Enums::FACTION QorvTokenCreator::Faction() const {
  return FindDisplayData(Name()).value_or(TokenDisplayData()).faction;
}

}  // namespace qorv
