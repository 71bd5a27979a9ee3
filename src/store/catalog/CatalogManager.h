// Starts the store after the login, and reloads the catalog when the account or the language changes. Regularly checks
// for interrupted purchases. If such a purchase was made by another account on this device, asks the player whether to
// accept it.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/routines/Routine.h"
#include "foundation/events/Event.h"
#include "platform/instances/Singleton.h"
#include "platform/ports/ServiceManagers.h"

namespace qorv {

struct Culture;
class Item;
class LocalizationText;

class CatalogManager : public MonoSingleton<CatalogManager>, public ICatalogManager {
  QORV_TYPE(CatalogManager, MonoSingleton<CatalogManager>)
 public:
  CatalogManager();
  ~CatalogManager() override;
  bool DestroyGameObjectOnQuit() const override { return false; }

  Event<> OnLoaded;                                   // raised each time the catalog was loaded
  bool IsAvailable() const { return m_isAvailable; }  // true after the catalog was loaded for the first time
  bool IsLoading() const { return m_isLoading; }      // screens with offers wait while this is true
  bool IsStoreStarted() const { return m_isStoreStarted; }
  // Initializes the player's balances and opens the store. Must be called after the login, when the data managers
  // exist.
  void StartStore() override;
  void LoadCatalogAsync();  // loads a new catalog; does nothing before the store was started
  void StopLoadAsync();
  void Fill();

  // Template ids by SKU. The getters return 0 if the SKU is unknown.
  int32_t TemplateIDFromBundleSKU(const std::string& a_sku) const;
  void TemplateIDFromBundleSKU(const std::string& a_sku, int32_t a_templateID);
  int32_t TemplateIDFromProductSKU(const std::string& a_sku) const;
  void TemplateIDFromProductSKU(const std::string& a_sku, int32_t a_templateID);

  // Remembers that the player has declined the purchase, until he requests it himself, another player signs in, or the
  // program ends.
  void RejectPendingPurchase(const Item& a_item);
  // Returns true if the player will be asked. a_callback receives the answer.
  bool OnPendingPurchasePrompt(Item& a_purchasedItem, bool a_explicitRequest,
                               const std::function<void(bool)>& a_callback);
  LocalizationText* MessagePendingPurchase() const;

  void OnStarted() override;

 protected:
  virtual bool CanShowPendingPurchase() const = 0;
  virtual bool CanProcessPendingPurchase() const { return true; }
  virtual void BuildCategories() = 0;
  virtual void LoadSkuTemplateIDs() = 0;
  // Called when the store is opened for the first time and after each change of the account.
  virtual void OnStoreOpened() {}

 private:
  Routine StartStoreCR();
  Routine LoadCatalogCR();
  Routine CheckPendingPurchasesCR();
  Routine AskPlayerCR(Ref<Item> a_item, std::function<void(bool)> a_callback);
  void OnLocaleChanged(const Culture& a_culture, const std::string& a_isoCode);
  void OnAccountChanged();

  float m_pendingPurchaseCheckTime = 300;  // seconds; 0: check only once
  Ref<LocalizationText> m_messagePendingPurchase;
  std::map<std::string, int32_t> m_bundleSkuTemplateIDs;
  std::map<std::string, int32_t> m_productSkuTemplateIDs;
  std::string m_rejectedPendingPurchasesPID;
  std::vector<std::string> m_rejectedPendingPurchaseSKUs;
  RoutineHandle m_loading;
  bool m_isAvailable = false;
  bool m_isLoading = false;
  bool m_isStoreStarted = false;
};

}  // namespace qorv
