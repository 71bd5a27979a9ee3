// The marketing manager of this game. Sends all events to the offer service. If a response contains an offer, loads the
// catalog again, and the game's own screens show the new offers. Other classes also use it to update the catalog.
#pragma once

#include "analytics/marketing/MarketingManager.h"
#include "foundation/time/DateTime.h"

namespace qorv {

class Culture;
class Item;
class ItemCategory;

class QSMarketingManager final : public MarketingManager {
  QORV_TYPE(QSMarketingManager, MarketingManager)
 public:
  static constexpr const char* FORCED_CATALOG_UPDATE = "ForcedCatalogUpdate";
  static constexpr int32_t CATALOG_REUPDATE_TIME = 120;  // seconds
  static constexpr int32_t COMMON_ARTIFACT_NUM = 10;

  // The names of events. The comments describe their arguments.
  static constexpr const char* DMHI_LOGIN = "Login";
  static constexpr const char* DMHI_TOWNLEVEL = "TownLevel";        // the new level
  static constexpr const char* DMHI_UNITACQUIRED = "UnitAcquired";  // template id of the unit or tower
  static constexpr const char* DMHI_PVPLEVEL = "PvPBand";           // the new band
  static constexpr const char* DMHI_MAPCOMPLETE = "MapComplete";    // the map's name
  static constexpr const char* DMHI_TEN_COMMON_ARTIFACTS = "TenCommonArtifacts";
  static constexpr const char* DMHI_BOOSTER = "Booster";            // template id of the booster
  static constexpr const char* DMHI_TOKENUPGRADE = "TokenUpgrade";  // template id, the new level

  static QSMarketingManager* Instance();  // null if another class is used as the marketing manager
  static Component* CreateSingleton();

  bool PostLoginEvent() override { return PostEvent(DMHI_LOGIN); }
  // Must be called when a login service was linked to the account.
  static void LogRegistrationWithAppsFlyer(const std::string& a_service);
  void SetUserPaid() { MarkPaid(); }

  void UpdateCatalog();  // also shows new offers
  // Loads the catalog from the server. Unless a_forceUpdate is true, does nothing if the last update was started less
  // than two minutes ago and has not failed. a_statusCallback may be null. Its argument is true if the catalog is
  // available.
  void CatalogUpdate(bool a_forceUpdate, std::function<void(bool)> a_statusCallback);
  void ForceCatalogUpdateDelayed();
  void CatalogClearLastUpdateTime() { m_lastCatalogUpdateTime.reset(); }
  void OnLocaleChanged(const Culture& a_culture, const std::string& a_isoCode);

  static std::vector<Ref<ItemCategory>> CatalogGetItemCatagories();
  static Item* CatalogGetItemBySKU(const std::string& a_sku);  // may be null
  static bool CatalogIsLoaded();
  static bool CatalogDoesCatagoryExist(const std::string& a_name);
  static void CatalogGetAllItems(std::vector<Ref<Item>>& a_list);  // ordered by category; null for unknown SKUs
  static std::string GetItemCategory(const std::string& a_sku);
  static bool CatalogIsItemTimed(const Item* a_item);
  static bool CatalogIsItemOnSale(const Item* a_item);

  // Replaces "{0}", "{1}" and so on by the arguments. Returns nullopt if the number of placeholders differs from that
  // of the arguments. A name without placeholders is returned unchanged.
  static std::optional<std::string> GetDMEventName(const std::string& a_name, const std::vector<Value>& a_args);

  bool RewardWindowOpen() const { return m_RewardRevealWindowOpenCount > 0; }
  void RewardWindowDestroyed();
  void AfterInterstitialPopLootReveal() {}

  void OnFrame() override;
  void OnDestroyed() override;

 protected:
  bool CanPromptToRateTheApp() const override;
  AdEventType GetEventType(const std::string& /*a_eventName*/) const override { return AdEventType::DMEvent; }
  IRateAppUI* OpenCustomRateTheAppUI(int32_t a_tid) override;
  void OpenShopToSKU(const std::string& a_sku) override;
  void ReapplySoundOptions() override {}

 private:
  static bool IsQuiet();

  // In Clock::Real() time, which does not follow changes of the device's clock.
  std::optional<double> m_lastCatalogUpdateTime;
  int32_t m_RewardRevealWindowOpenCount = 0;
  std::string m_lastCatalogUpdateLocale;
  bool m_updatingCatalog = false;  // true while it is loaded for new offers
  std::optional<double> m_lastCheck;
};

}  // namespace qorv
