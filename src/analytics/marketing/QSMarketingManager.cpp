#include "analytics/marketing/QSMarketingManager.h"

#include <algorithm>

#include "analytics/attribution/AppsFlyerMarketing.h"
#include "assets/AssetCacher.h"
#include "client/input/InputManager.h"
#include "engine/content/Content.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "localisation/QVLocale.h"
#include "platform/tasks/Runnable.h"
#include "services/login/LoginIDs.h"
#include "simulation/game/SystemStatus.h"
#include "simulation/player/PlayerData.h"
#include "store/catalog/Catalog.h"
#include "store/catalog/Item.h"
#include "store/offers/DMOfferManager.h"
#include "tutorial/TutorialManager.h"
#include "ui/analytics/RateTheGame.h"
#include "ui/base/MainUICanvas.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/offers/DMOfferUI.h"
#include "ui/shop/ShopShelf.h"

namespace qorv {

QORV_DESCRIBE(QSMarketingManager) {
  QORV_METHODS(CreateSingleton);
}

QSMarketingManager* QSMarketingManager::Instance() {
  return dynamic_cast<QSMarketingManager*>(MarketingManager::Instance());
}

Component* QSMarketingManager::CreateSingleton() {
  constexpr const char* c_tree = "Game/Marketing";
  const Ref<SceneObject> authored = Content::Load<SceneObject>(c_tree);
  auto* manager = authored ? SceneObject::Clone(*authored)->Get<QSMarketingManager>() : nullptr;
  if (!manager) throw std::logic_error(std::string("There is no marketing manager at ") + c_tree);
  return manager;
}

void QSMarketingManager::OnDestroyed() {
  Runnable::Stop(FORCED_CATALOG_UPDATE);
  MarketingManager::OnDestroyed();
}

void QSMarketingManager::LogRegistrationWithAppsFlyer(const std::string& a_service) {
  const QVClientMarketing* marketing = QVClientMarketing::Instance();
  if (auto* attribution = marketing ? marketing->GetMarketingObject<AppsFlyerMarketing>() : nullptr) {
    attribution->PostRichEvent("af_complete_registration", {{"af_registration_method", a_service}});
  }
}

// --- New offers ---

// Returns true if the player would not be disturbed. DMOfferManager has its own conditions for showing offers.
bool QSMarketingManager::IsQuiet() {
  if (!TutorialManager::IsTrained() || TutorialManager::ActiveTutorial()) return false;
  const PlayerData* player = PlayerData::Current();
  const bool isOn = player && player->SystemStatus && player->SystemStatus->m_dmOffersEnabled;
  if (DMOfferUI::InstanceOpen() || !isOn || !DMOfferManager::IsHomeOrOnMap()) return false;
  return !InputManager::HasInstance() || !InputManager::Instance()->IsUIBlockingWorldInteraction();
}

void QSMarketingManager::OnFrame() {
  MarketingManager::OnFrame();
  if (!AnyOffersAvailable()) return;
  const double now = Clock::Real();
  if ((m_lastCheck && now - *m_lastCheck <= 1) || !IsQuiet()) return;
  m_lastCheck = now;
  ClearAllOffers();
  UpdateCatalog();
}

static void ShowOffers() {
  if (DMOfferManager* offers = DMOfferManager::Instance()) offers->CheckAndShowDMOffers();
}
void QSMarketingManager::UpdateCatalog() {
  if (std::exchange(m_updatingCatalog, true)) return ShowOffers();
  CatalogUpdate(true, [self = Ref(this)](bool a_isSuccessful) {
    if (self) self->m_updatingCatalog = false;
    if (a_isSuccessful) ShowOffers();
  });
}

// --- Catalog ---

void QSMarketingManager::CatalogUpdate(bool a_forceUpdate, std::function<void(bool)> a_statusCallback) {
  const double now = Clock::Real();
  if (m_lastCatalogUpdateTime && now - *m_lastCatalogUpdateTime <= CATALOG_REUPDATE_TIME && !a_forceUpdate) {
    if (a_statusCallback) a_statusCallback(true);
    return;
  }
  m_lastCatalogUpdateTime = now;
  const auto onDone = [self = Ref(this), a_statusCallback = std::move(a_statusCallback)](bool a_isSuccessful) {
    if (self && !a_isSuccessful) self->CatalogClearLastUpdateTime();
    if (a_statusCallback) a_statusCallback(a_isSuccessful);
  };
  Catalog::Get().UpdateFromServer(LoginIDs::CID(), onDone);
  m_lastCatalogUpdateLocale = QVLocale::Get().IsoCode();
}

static Routine ForceUpdateCR(Ref<QSMarketingManager> a_self) {
  co_await Seconds(5);
  if (a_self) a_self->CatalogUpdate(true, nullptr);
}
void QSMarketingManager::ForceCatalogUpdateDelayed() {
  Runnable::Cancel(FORCED_CATALOG_UPDATE);
  Runnable::Run(ForceUpdateCR(this), FORCED_CATALOG_UPDATE);
}

void QSMarketingManager::OnLocaleChanged(const Culture& /*a_culture*/, const std::string& a_isoCode) {
  if (m_lastCatalogUpdateLocale == a_isoCode) return;
  m_lastCatalogUpdateLocale = a_isoCode;
  CatalogUpdate(true, nullptr);
}

std::vector<Ref<ItemCategory>> QSMarketingManager::CatalogGetItemCatagories() {
  return Catalog::Get().GetCategories();
}
Item* QSMarketingManager::CatalogGetItemBySKU(const std::string& a_sku) {
  return Catalog::Get().GetItem(a_sku);
}
bool QSMarketingManager::CatalogIsLoaded() {
  return Catalog::Get().IsCatalogLoaded();
}
bool QSMarketingManager::CatalogDoesCatagoryExist(const std::string& a_name) {
  const auto isThat = [&](const Ref<ItemCategory>& a_category) { return a_category->name == a_name; };
  return std::ranges::any_of(CatalogGetItemCatagories(), isThat);
}
void QSMarketingManager::CatalogGetAllItems(std::vector<Ref<Item>>& a_list) {
  for (const Ref<ItemCategory>& category : CatalogGetItemCatagories()) {
    for (const std::string& sku : category->skus) a_list.emplace_back(CatalogGetItemBySKU(sku));
  }
}
std::string QSMarketingManager::GetItemCategory(const std::string& a_sku) {
  for (const Ref<ItemCategory>& category : CatalogGetItemCatagories()) {
    if (std::ranges::count(category->skus, a_sku) > 0) return category->name;
  }
  return {};
}
bool QSMarketingManager::CatalogIsItemTimed(const Item* a_item) {
  return a_item && !a_item->expireTime.empty();
}
bool QSMarketingManager::CatalogIsItemOnSale(const Item* a_item) {
  return a_item && a_item->sale < a_item->cost;
}

std::optional<std::string> QSMarketingManager::GetDMEventName(const std::string& a_name,
                                                              const std::vector<Value>& a_args) {
  const auto places = static_cast<size_t>(std::ranges::count(a_name, '{'));
  if (places == 0) return a_name;
  if (places != a_args.size()) return std::nullopt;
  std::string text = a_name;
  for (size_t i = 0; i < a_args.size(); ++i) {
    const std::string place = "{" + std::to_string(i) + "}";
    const size_t at = text.find(place);
    if (at != std::string::npos) text.replace(at, place.size(), a_args[i].ToText());
  }
  return text;
}

// --- Screens ---

bool QSMarketingManager::CanPromptToRateTheApp() const {
  return RateTheGame::ShouldShow();
}

MarketingManager::IRateAppUI* QSMarketingManager::OpenCustomRateTheAppUI(int32_t a_tid) {
  const MainUICanvas* canvas = MainUICanvas::Instance();
  const Ref<SceneObject> authored = canvas ? AssetCacher::Get().CacheAsset(a_tid) : nullptr;
  if (!authored) return nullptr;
  SceneObject* screen = SceneObject::Clone(*authored, &canvas->OffsetTransform()->Owner());
  return screen->Get<RateTheGame>();
}

void QSMarketingManager::OpenShopToSKU(const std::string& a_sku) {
  TownHUDUI* town = TownHUDUI::HasInstance() ? TownHUDUI::Instance() : nullptr;
  if (town && !a_sku.empty()) town->OpenShop(ShopShelf::Featured, "DMOffer");
}

void QSMarketingManager::RewardWindowDestroyed() {
  if (--m_RewardRevealWindowOpenCount <= 0) NotifyInterstitialWatchers();
}

}  // namespace qorv
