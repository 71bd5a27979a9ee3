// Starts the store after the sign-in, and loads the catalog anew for another account or language. Looks now and then
// for purchases that were interrupted, and asks the player about those that somebody else has made on this device.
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

  Event<> OnLoaded;                                   // each time that the catalog was filled
  bool IsAvailable() const { return m_isAvailable; }  // it was filled once
  bool IsLoading() const { return m_isLoading; }      // screens with offers wait meanwhile
  bool IsStoreStarted() const { return m_isStoreStarted; }
  // After the sign-in, when the data managers are there: the balances begin to count, and the store opens.
  void StartStore() override;
  void LoadCatalogAsync();  // a fresh one; nothing before the store was started
  void StopLoadAsync();
  void Fill();

  // Template ids; 0 for an unknown SKU.
  int32_t TemplateIDFromBundleSKU(const std::string& a_sku) const;
  void TemplateIDFromBundleSKU(const std::string& a_sku, int32_t a_templateID);
  int32_t TemplateIDFromProductSKU(const std::string& a_sku) const;
  void TemplateIDFromProductSKU(const std::string& a_sku, int32_t a_templateID);

  // Of this run of the program: a purchase that he has declined.
  void RejectPendingPurchase(const Item& a_item);
  // True when the player will be asked; his answer goes to the callback.
  bool OnPendingPurchasePrompt(Item& a_purchasedItem, bool a_explicitRequest,
                               const std::function<void(bool)>& a_callback);
  LocalizationText* MessagePendingPurchase() const;

  void OnStarted() override;
  void OnDestroyed() override;

 protected:
  virtual bool CanShowPendingPurchase() const = 0;
  virtual bool CanProcessPendingPurchase() const { return true; }
  virtual void BuildCategories() = 0;
  virtual void LoadSkuTemplateIDs() = 0;
  virtual void OnStoreOpened() {}  // for the first time, and for another account

 private:
  Routine StartStoreCR();
  Routine LoadCatalogCR();
  Routine CheckPendingPurchasesCR();
  Routine AskPlayerCR(Ref<Item> a_item, std::function<void(bool)> a_callback);
  void OnLocaleChanged(const Culture& a_culture, const std::string& a_isoCode);
  void OnAccountCame();

  float m_pendingPurchaseCheckTime = 300;  // seconds; 0: once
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
