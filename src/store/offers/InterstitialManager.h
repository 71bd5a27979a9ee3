// Shows web pages above the game, one after another, such as news and offers of the order service. Links on a page can
// buy an item for real money, open the shop, or open other apps. OnAllInterstitialsClosed is always raised at the end.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "engine/routines/Routine.h"
#include "foundation/events/Event.h"
#include "platform/instances/Singleton.h"
#include "store/purchases/Purchasing.h"
#include "ui/web/WebViewWrapper.h"

namespace qorv {

class InterstitialManager final : public MonoSingleton<InterstitialManager> {
  QORV_TYPE(InterstitialManager, MonoSingleton<InterstitialManager>)
 public:
  using Continue = std::function<void()>;

  bool DestroyGameObjectOnQuit() const override { return true; }

  Event<> OnInterstitialClosed;               // raised after each closed page
  Event<> OnAllInterstitialsClosed;           // raised at the end
  Event<const std::string&> OnOpenShopEvent;  // argument: SKU
  // Raised when a purchase that was started by a page has finished. One of the listeners must call the second argument
  // to continue.
  static Event<const Purchasing::Response*, const Continue&> OnStorePurchase;

  // Returns false and does nothing if the list is empty or a page is incomplete.
  bool DisplayInterstitials(const std::vector<Ref<WebViewWrapper::WebViewData>>& a_webViewDataList,
                            bool a_updateCatalog);
  bool IsPlaying() const { return m_isPlaying; }
  Ref<WebViewWrapper> CurrentInterstitial() const;  // may be null
  void CloseCurrentInterstitial();
  void CloseAllInterstitials();
  void HideCurrentInterstitial();
  void AllInterstitialsComplete();

 private:
  void OnLoadComplete(WebViewWrapper* a_page);
  void OnViewClosed(WebViewWrapper* a_page);
  void OnReceivedMessage(WebViewWrapper* a_page, const WebViewMessage& a_message);
  void Release(WebViewWrapper& a_page);
  void ReleaseAll();
  void CompletePage();
  void LoadPage();

  void PurchaseStoreItem(const std::string& a_sku);
  void OpenStoreItem(const std::string& a_sku);
  Routine WaitForCatalog();
  Routine PurchaseStoreItemCR(std::string a_sku);
  Routine OpenStoreItemCR(std::string a_sku);
  void OnPurchased(const Purchasing::Response& a_response);

  std::vector<Ref<WebViewWrapper>> m_interstitials;
  int32_t m_currentIndex = 0;
  bool m_isPlaying = false;
  bool m_closingAll = false;
  bool m_isPurchasing = false;     // also true while the shop is opened; links to other items are ignored meanwhile
  bool m_updatingCatalog = false;  // true until the first link has waited for the new catalog
};

}  // namespace qorv
