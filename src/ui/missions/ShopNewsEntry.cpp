#include "ui/missions/ShopNewsEntry.h"

#include <algorithm>

#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "simulation/economy/rewards/LootManager.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/GameDataContainer.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"
#include "store/catalog/Item.h"
#include "store/offers/DMOfferManager.h"
#include "store/offers/DMOfferSettings.h"
#include "store/purchases/Factory.h"
#include "store/shop/goods/IItemDisplayProvider.h"
#include "ui/army/TokenSettings.h"
#include "ui/base/GameSettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/missions/NewspaperUI.h"

namespace qorv {

QORV_DESCRIBE_ENUM(ShopNewsEntry::EntryType) {
  type.In<ShopNewsEntry>();
  QORV_MEMBERS(ShopNewsEntry::EntryType, DM, Default);
}
QORV_DESCRIBE(ShopNewsEntry) {
  QORV_FIELDS(m_type, m_itemImg, m_coverImage, m_itemTitle, m_timeLeft);
}

ShopNewsEntry::ShopNewsEntry() = default;
ShopNewsEntry::~ShopNewsEntry() = default;

void ShopNewsEntry::OnEnabled() {
  m_timeCR.Stop();
  if (m_displayingItem) m_timeCR = Start(UpdateTimeCR());
}

bool ShopNewsEntry::Init() {
  return m_type == EntryType::Default || (m_type == EntryType::DM && SetupDMs());
}

static float SecondsLeft(const Item& a_item) {
  return DMOfferManager::CalculateTimeRemaining(a_item.expireTime) -
         static_cast<float>(DMOfferManager::CSRDMTimeAdjustment().TotalSeconds());
}

bool ShopNewsEntry::SetupDMs() {
  m_displayingItem = nullptr;
  if (!NewspaperUI::HasDMOffers()) return false;
  // The catalog still contains expired offers.
  const std::vector<Ref<Item>> offers = NewspaperUI::GetActiveDMs();
  const auto offer = std::ranges::find_if(offers, [](const Ref<Item>& a_item) {
    return a_item && (a_item->expireTime.empty() || SecondsLeft(*a_item) > 0);
  });
  if (offer == offers.end()) return false;
  m_displayingItem = *offer;

  const Ref<TemplateObject> asset = GameSettings::Game().DMOfferSettings();
  if (const auto* settings = dynamic_cast<const DMOfferSettings*>(asset.Get())) {
    LocalizationText* title = settings->GetDMOfferTitleFromSku(m_displayingItem->sku);
    UIUtils::SetText(m_itemTitle, title ? title : settings->MultiOfferBoosterTitle());
  }
  const auto* goods =
      m_displayingItem->products.empty()
          ? nullptr
          : Factory::ItemFactory().GetCreator<IItemDisplayProvider>(m_displayingItem->products[0].itemId);
  if (goods) {
    SpriteDisplayData::UpdateImage(m_itemImg, GetOfferSDD(*goods));
    if (m_coverImage) m_coverImage->SetColor(GameSettings::Tokens().GetRarityColorTint(goods->DisplayRarity()));
  }
  OnEnabled();
  return true;
}

// Returns the icon of the first unit or tower that the safe always contains.
static int32_t IconFromSafe(int32_t a_safeID) {
  const SafeTemplate* safe = SafeManager::Find(a_safeID);
  int32_t icon = 0;
  for (size_t i = 0; safe && icon <= 0 && i < safe->LootTableIDs.size(); ++i) {
    const LootTableTemplate* table = LootManager::Find(safe->LootTableIDs[i]->m_lootTableID);
    if (!table) continue;
    const Ref<UnitTemplate> unit = UnitManager::Get().FindUnit(table->GetCitizenId());
    const Ref<TowerDataTemplate> tower = BuildingManager::Get().FindTowerData(table->GetTowerId());
    if (unit) {
      icon = unit->GetIconTID();
    } else if (tower) {
      icon = tower->GetInspectionIcon();
    }
  }
  return icon;
}

int32_t ShopNewsEntry::GetOfferSDD(const IItemDisplayProvider& a_displayProvider) {
  const bool isSafe = a_displayProvider.ShopViewCategory() == QorvStoreItem::ShopViewCategory::Safe;
  const int32_t icon = isSafe ? IconFromSafe(a_displayProvider.GetItemTemplateID()) : 0;
  const std::optional<ItemDisplayData> display = a_displayProvider.GetItemDisplayData();
  return icon > 0 || !display ? icon : display->Image;
}

Routine ShopNewsEntry::UpdateTimeCR() {
  while (!m_displayingItem->expireTime.empty() && SecondsLeft(*m_displayingItem) > 0) {
    UpdateTime(SecondsLeft(*m_displayingItem));
    co_await RealSeconds(1);
  }
  m_timeCR = {};
  if (!m_displayingItem->expireTime.empty() && RefreshPanel) RefreshPanel(this);
}
void ShopNewsEntry::UpdateTime(float a_timeRemaining) {
  LocSettings::Current().FormatWithTime(m_timeLeft, a_timeRemaining);
}

void ShopNewsEntry::OnClicked() {
  if (TownHUDUI* town = Screens::TownHUD()) {
    town->OpenShop(QorvShopCategory::CategoryType::Featured, "Newspaper");
  }
  if (ClosePanel) ClosePanel("Shop");
}

}  // namespace qorv
