/*
 * Plays a list of web pages as a queue. DisplayInterstitials wraps each page and loads the first;
 * a loaded page is shown, and when it closes, CompletePage moves m_currentIndex on and loads the
 * next one or ends the run. Links arrive in OnReceivedMessage, which starts a routine to buy the
 * item or open the shop. Both routines share m_isPurchasing as a lock, so a second such link is
 * ignored while the first is handled.
 */
#include "store/offers/InterstitialManager.h"

#include <algorithm>

#include "engine/device/Device.h"
#include "foundation/types/Describe.h"
#include "platform/tasks/Runnable.h"
#include "services/login/LoginIDs.h"
#include "store/catalog/Catalog.h"
#include "store/catalog/Item.h"

namespace qorv {

QORV_DESCRIBE(InterstitialManager) {}

Event<const Purchasing::Response*, const InterstitialManager::Continue&> InterstitialManager::OnStorePurchase;

// --- Pages ---

bool InterstitialManager::DisplayInterstitials(const std::vector<Ref<WebViewWrapper::WebViewData>>& a_webViewDataList,
                                               bool a_updateCatalog) {
  const auto isComplete = [](const Ref<WebViewWrapper::WebViewData>& a_page) { return a_page && a_page->Validate(); };
  // The whole list is checked before anything changes, so a rejected list leaves the pages on
  // screen alone.
  if (a_webViewDataList.empty() || !std::ranges::all_of(a_webViewDataList, isComplete)) return false;
  if (a_updateCatalog) {
    Catalog::Get().UpdateFromServer(LoginIDs::CID(), nullptr);
    m_updatingCatalog = true;
  }
  ReleaseAll();  // remove pages that are still shown
  m_closingAll = false;
  for (const Ref<WebViewWrapper::WebViewData>& data : a_webViewDataList) {
    const auto page = New<WebViewWrapper>();
    page->InitWebView(data);
    page->OnLoadComplete.Add(this, &InterstitialManager::OnLoadComplete);
    page->OnViewClosed.Add(this, &InterstitialManager::OnViewClosed);
    page->OnReceivedMessage.Add(this, &InterstitialManager::OnReceivedMessage);
    m_interstitials.push_back(page);
  }
  m_isPlaying = true;
  m_currentIndex = 0;
  // A failure here ends the run at once, so the index and the handlers must be set before. The
  // result is still true then; the caller learns of the end from OnAllInterstitialsClosed.
  LoadPage();
  return true;
}

Ref<WebViewWrapper> InterstitialManager::CurrentInterstitial() const {
  // An index past the end gives null, which CompletePage takes as the end: with two pages, index 2
  // has no page.
  const auto index = static_cast<size_t>(m_currentIndex);
  return index < m_interstitials.size() ? m_interstitials[index] : nullptr;
}

void InterstitialManager::LoadPage() {
  if (CurrentInterstitial()->LoadWebView()) return;
  ReleaseAll();
  AllInterstitialsComplete();
}

// A page that can't be shown ends the whole run: the pages after it are dropped, not tried.
void InterstitialManager::OnLoadComplete(WebViewWrapper* a_page) {
  if (!a_page->HasError() && a_page->DisplayWebView()) return;
  ReleaseAll();
  AllInterstitialsComplete();
}
void InterstitialManager::OnViewClosed(WebViewWrapper* a_page) {
  // Keeps the page alive while it raises its event, since a listener of OnInterstitialClosed may
  // start a new list and so empty m_interstitials.
  const Ref<WebViewWrapper> page(a_page);
  Release(*page);
  CompletePage();
}

void InterstitialManager::Release(WebViewWrapper& a_page) {
  // The handlers go first, so a close reported during the removal can't reach OnViewClosed and
  // move the index twice.
  a_page.OnLoadComplete.Remove(this, &InterstitialManager::OnLoadComplete);
  a_page.OnViewClosed.Remove(this, &InterstitialManager::OnViewClosed);
  a_page.OnReceivedMessage.Remove(this, &InterstitialManager::OnReceivedMessage);
  a_page.RemoveWebView();
}
void InterstitialManager::ReleaseAll() {
  const std::vector<Ref<WebViewWrapper>> pages = std::exchange(m_interstitials, {});
  for (const Ref<WebViewWrapper>& page : pages) Release(*page);
}

void InterstitialManager::CompletePage() {
  // Raised before the index moves, so listeners still get the closed page from
  // CurrentInterstitial.
  OnInterstitialClosed.Raise();
  ++m_currentIndex;
  if (!CurrentInterstitial()) {
    AllInterstitialsComplete();
  } else if (!m_closingAll) {
    LoadPage();
  }
}

void InterstitialManager::CloseCurrentInterstitial() {
  const Ref<WebViewWrapper> page = CurrentInterstitial();
  if (!page) return;
  Release(*page);
  CompletePage();
}
void InterstitialManager::CloseAllInterstitials() {
  // Stops CompletePage from loading pages that the loop is about to close. The last pass raises
  // OnAllInterstitialsClosed; without a current page, nothing is raised.
  m_closingAll = true;
  while (CurrentInterstitial()) CloseCurrentInterstitial();
}
void InterstitialManager::HideCurrentInterstitial() {
  if (const Ref<WebViewWrapper> page = CurrentInterstitial()) page->HideWebView();
}

void InterstitialManager::AllInterstitialsComplete() {
  // Cleared before the event, so a listener can start a new list without having its state
  // overwritten here.
  m_isPurchasing = false;
  m_isPlaying = false;
  OnAllInterstitialsClosed.Raise();
}

// --- Links ---

void InterstitialManager::OnReceivedMessage(WebViewWrapper* /*a_page*/, const WebViewMessage& a_message) {
  const auto found = a_message.args.find(WebViewWrapper::WEB_ARG_SKU);
  const std::string sku = found == a_message.args.end() ? "" : found->second;
  if (a_message.scheme == WebViewWrapper::WEB_SCHEME_IAP && !sku.empty()) PurchaseStoreItem(sku);
  if (a_message.scheme == WebViewWrapper::WEB_SCHEME_SHOP && !sku.empty()) OpenStoreItem(sku);
  const bool isWeb = a_message.scheme == WebViewWrapper::WEB_HTTP || a_message.scheme == WebViewWrapper::WEB_HTTPS;
  if (isWeb && !a_message.rawMessage.empty()) Device::OpenLink(a_message.rawMessage);
}

void InterstitialManager::PurchaseStoreItem(const std::string& a_sku) {
  if (!std::exchange(m_isPurchasing, true)) Runnable::Run(PurchaseStoreItemCR(a_sku), "PurchaseStoreItem");
}
void InterstitialManager::OpenStoreItem(const std::string& a_sku) {
  if (!std::exchange(m_isPurchasing, true)) Runnable::Run(OpenStoreItemCR(a_sku), "OpenStoreItem");
}

Routine InterstitialManager::WaitForCatalog() {
  if (!std::exchange(m_updatingCatalog, false)) co_return;
  co_await While([] { return !Catalog::Get().IsCatalogLoaded(); });
}

Routine InterstitialManager::PurchaseStoreItemCR(std::string a_sku) {
  const Ref<InterstitialManager> self(this);
  co_await Through(WaitForCatalog());
  const Item* item = Catalog::Get().GetItem(a_sku);
  if (item && item->currency == TenderType::Real) {
    Purchasing::Purchase(a_sku, [self](const Purchasing::Response& a_response) {
      if (self) self->OnPurchased(a_response);
    });
  } else {
    // Unknown items and other currencies lead to the shop. The lock must be released first, or
    // OpenStoreItem would find it set and do nothing.
    m_isPurchasing = false;
    OpenStoreItem(a_sku);
  }
}

Routine InterstitialManager::OpenStoreItemCR(std::string a_sku) {
  co_await Through(WaitForCatalog());
  OnOpenShopEvent.Raise(a_sku);
  CloseAllInterstitials();
}

void InterstitialManager::OnPurchased(const Purchasing::Response& a_response) {
  const Purchasing::Result result = Purchasing::EvaluatePurchase(a_response);
  const bool staysOnPage = result == Purchasing::Result::Canceled || result == Purchasing::Result::Failed;
  HideCurrentInterstitial();
  // The page may have been closed while the player was reading the result.
  const Continue goOn = [self = Ref(this), page = CurrentInterstitial(), staysOnPage] {
    if (!self) return;
    self->m_isPurchasing = false;
    // Without this check, a late answer could close a page that has since taken the place of the
    // one with the link.
    if (!page || self->CurrentInterstitial() != page) return;
    // After a canceled or failed purchase the page is shown again. If that doesn't work it is
    // closed, so the queue doesn't hang on a hidden page.
    if (!staysOnPage || !page->DisplayWebView()) self->CloseCurrentInterstitial();
  };
  OnStorePurchase.Has() ? OnStorePurchase.Raise(&a_response, goOn) : goOn();
}

}  // namespace qorv
