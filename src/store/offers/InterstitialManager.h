// Shows web pages over the game, one after another: the news, offers of the order service. Links of a page can buy an
// item for real money, open the shop at one, or lead out of the game. Who starts a play hears when it is over, whatever
// has ended it.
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

  Event<> OnInterstitialClosed;               // after each page that was closed
  Event<> OnAllInterstitialsClosed;           // the play is over
  Event<const std::string&> OnOpenShopEvent;  // with an SKU
  // A purchase that a page has begun is over. The play goes on once somebody calls the second one.
  static Event<const Purchasing::Response*, const Continue&> OnStorePurchase;

  // False when there is nothing to show, or a page is not complete; then nothing happens.
  bool DisplayInterstitials(const std::vector<Ref<WebViewWrapper::WebViewData>>& a_webViewDataList,
                            bool a_updateCatalog);
  bool IsPlaying() const { return m_isPlaying; }
  Ref<WebViewWrapper> CurrentInterstitial() const;  // may be none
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
  bool m_isPurchasing = false;     // or opens the shop: further links do nothing
  bool m_updatingCatalog = false;  // since the play began, and no link has waited for it
};

}  // namespace qorv
