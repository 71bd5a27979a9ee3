#include "analytics/marketing/MarketingManager.h"

#include "analytics/marketing/MonetizationData.h"
#include "analytics/marketing/PromoManager.h"
#include "client/sound/AudioManager.h"
#include "foundation/logging/Guarded.h"
#include "foundation/logging/Log.h"
#include "foundation/time/Clock.h"
#include "foundation/time/DateTime.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "net/Reachability.h"
#include "platform/device/NativeStore.h"
#include "platform/instances/CoreManagers.h"
#include "platform/ports/SettingsPort.h"
#include "services/login/LoginIDs.h"
#include "simulation/economy/rules/ClientRules.h"
#include "store/catalog/Item.h"
#include "store/offers/DynamicMonetization.h"
#include "store/offers/InterstitialManager.h"
#include "store/offers/News.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/base/loading/LoadingOverlay.h"

namespace qorv {

QORV_DESCRIBE_ENUM(MarketingManager::AdEventType) {
  QORV_MEMBERS(MarketingManager::AdEventType, Unknown, AppsFlyerEvent, DMEvent, TapjoyEvent);
}
QORV_DESCRIBE_INTERFACE(MarketingManager::IRateAppUI) {}
QORV_DESCRIBE(MarketingManager) {
  type.Implements<IMarketingManager>();
  QORV_FIELDS(m_crossPromoConfig, m_messagePurchaseFailed, m_messagePurchasePending, m_messagePurchaseSuccess,
              m_rateTheAppUI, m_messageRateTheApp, m_rateTheAppConditions, m_showDailyNewsEveryDay);
}

LogSubSystem& MarketingManager::SubSys = LogSubSystem::Create("MKTG", LogLevel::All);

MarketingManager::MarketingManager() : m_rateTheAppConditions(New<RequirementList>()) {}
MarketingManager::~MarketingManager() = default;

// --- Lifecycle ---

void MarketingManager::OnStarted() {
  Purchasing::PendingCallback.Add(this, &MarketingManager::RecordPurchase);
  if (ITapjoyManager* ads = CoreManagers::TapjoyManager()) {
    ads->RegisterViewEvents([this] { OnAdViewStarted(); }, [this] { OnAdViewFinished(); },
                            [this](bool a_isDone) { OnAdComplete.Raise(a_isDone); });
  }
  InterstitialManager::OnStorePurchase.Add(this, &MarketingManager::OnPurchaseFromInterstitial);
  if (InterstitialManager* pages = InterstitialManager::Instance()) {
    pages->OnAllInterstitialsClosed.Add(this, &MarketingManager::OnAllInterstitialsClosed);
    pages->OnOpenShopEvent.Add(this, [this](const std::string& a_sku) {
      if (!a_sku.empty()) OpenShopToSKU(a_sku);
    });
  }
}

void MarketingManager::OnDestroyed() {
  if (ITapjoyManager* ads = CoreManagers::TapjoyManager()) ads->UnregisterViewEvents();
  MonoSingleton::OnDestroyed();
}

void MarketingManager::Init() {
  m_dmTriggerEvents.clear();  // they belong to the previous player
  DynamicMonetization::Client::Get().Initialize();
  if (IAppsFlyerManager* attribution = CoreManagers::AppsFlyerManager()) attribution->Register();
}

void MarketingManager::SetupAdvertising() {
  m_dailyNewsReady = false;
  ClearAllOffers();
  if (ITapjoyManager* ads = CoreManagers::TapjoyManager()) ads->Register();
  CheckDailyNewsFresh();
  InitCrossPromo();
  Start(PostAllTriggersCR());
}

void MarketingManager::InitCrossPromo() const {
  if (m_crossPromoConfig != 0) PromoManager::Get().Initialize(m_crossPromoConfig);
}

// --- Events ---

bool MarketingManager::PostEvent(const std::string& a_eventName, const std::vector<Value>& a_args) {
  bool isTaken = false;
  const bool isFine = Guarded(this, "sending a marketing event", [&] {
    const AdEventType type = GetEventType(a_eventName);
    if (type == AdEventType::DMEvent) {
      PostDMEvent(a_eventName, a_args);
      isTaken = true;
    } else if (type == AdEventType::AppsFlyerEvent) {
      IAppsFlyerManager* attribution = CoreManagers::AppsFlyerManager();
      isTaken = attribution && attribution->PostEvent(a_eventName, a_args);
    } else if (type == AdEventType::TapjoyEvent) {
      ITapjoyManager* ads = CoreManagers::TapjoyManager();
      isTaken = ads && ads->PostEvent(a_eventName, a_args);
    }
  });
  return isFine && isTaken;
}

void MarketingManager::PostDMEvent(const std::string& a_eventName, const std::vector<Value>& a_args) {
  std::string trigger = a_eventName;
  for (const Value& argument : a_args) trigger += "_" + argument.ToText();
  m_dmTriggerEvents.push_back(std::move(trigger));
}

void MarketingManager::CheckForDMOffers() {
  if (m_postingDMTriggers || m_dmTriggerEvents.empty()) return;
  m_postingDMTriggers = true;
  const std::vector<std::string> triggers = std::exchange(m_dmTriggerEvents, {});
  m_numPendingDMTriggerResults = static_cast<int32_t>(triggers.size());
  for (const std::string& trigger : triggers) {
    const auto onAnswer = [self = Ref(this)](bool a_success, const std::optional<DynamicMonetization::Offer>& a_offer) {
      if (!self) return;
      const std::string url = a_success && a_offer ? a_offer->URL() : "";
      self->OnTriggerAnswered(a_success && a_offer ? &url : nullptr);
    };
    DynamicMonetization::Client::Get().PostTriggerEvent(trigger, onAnswer);
  }
  Start(TimeOutPostCR());
}

void MarketingManager::OnTriggerAnswered(const std::string* a_url) {
  if (a_url) {
    m_catalogUpdateRequired = true;
    AddInterstitialOffer(*a_url, false);
  }
  if (m_numPendingDMTriggerResults-- == 1) m_postingDMTriggers = false;
}

Routine MarketingManager::TimeOutPostCR() {
  const double start = Clock::Real();
  while (m_postingDMTriggers) {
    if (Clock::Real() - start >= PostTriggerEventTimeOut()) m_postingDMTriggers = false;
    co_await NextFrame();
  }
}

Routine MarketingManager::PostAllTriggersCR() {
  for (;;) {
    co_await RealSeconds(PostAllTriggersTimeout());
    CheckForDMOffers();
  }
}

// --- Web pages ---

void MarketingManager::AddInterstitialOffer(const std::string& a_url, bool a_captureHTTP) {
  m_interstitialOffers.push_back({a_url, a_captureHTTP});
}

Ref<WebViewWrapper::WebViewData> MarketingManager::CreateWebViewData(const std::string& a_url, bool a_captureHTTP) {
  const auto page = New<WebViewWrapper::WebViewData>();
  page->m_url = a_url;
  page->AddDefaultPostData();
  page->AddURLSchemeData(WebViewWrapper::WEB_SCHEME_IAP);
  page->AddURLSchemeData(WebViewWrapper::WEB_SCHEME_SHOP);
  if (a_captureHTTP) {
    page->AddURLSchemeData(WebViewWrapper::WEB_HTTP);
    page->AddURLSchemeData(WebViewWrapper::WEB_HTTPS);
  }
  return page;
}

bool MarketingManager::PlayInterstitials(int32_t a_flags) {
  LoadingOverlay::Push(LOAD_DMHI);
  std::vector<Ref<WebViewWrapper::WebViewData>> pages;
  bool updatesCatalog = false;
  if ((a_flags & InterstitialOffers) != 0 && AnyOffersAvailable()) {
    for (const auto& [url, capturesHTTP] : m_interstitialOffers) {
      if (!HasCustomDMHandler(url)) pages.push_back(CreateWebViewData(url, capturesHTTP));
    }
    updatesCatalog = std::exchange(m_catalogUpdateRequired, false);
    ClearAllOffers();
  }
  if ((a_flags & DailyNews) != 0 && m_dailyNewsReady) {
    pages.push_back(CreateWebViewData(News::GetNewsURL(), true));
    CheckDailyNewsViewed();
  }
  if (!pages.empty() && InterstitialManager::Get().DisplayInterstitials(pages, updatesCatalog)) return true;
  OnAllInterstitialsClosed();
  return false;
}

void MarketingManager::OnAllInterstitialsClosed() {
  LoadingOverlay::Pop(LOAD_DMHI);
  NotifyInterstitialWatchers();
}
void MarketingManager::NotifyInterstitialWatchers() {
  const std::vector<Callback> watchers = std::exchange(m_watchers, {});
  for (const Callback& watcher : watchers) Guarded(this, "a callback for the web pages", watcher);
}

void MarketingManager::ShowAllContent(Callback a_onFinished) {
  PromptToRateTheApp(false);
  if (a_onFinished) m_watchers.push_back(std::move(a_onFinished));
  PlayInterstitials(DailyNews | InterstitialOffers);
}
void MarketingManager::ShowAllOffers(Callback a_onFinished) {
  if (a_onFinished) m_watchers.push_back(std::move(a_onFinished));
  PlayInterstitials(InterstitialOffers);
}
void MarketingManager::ShowDailyNews(bool a_forceShow, Callback a_onFinished) {
  if (a_onFinished) m_watchers.push_back(std::move(a_onFinished));
  a_forceShow ? static_cast<void>(ClearDailyNews()) : CheckDailyNewsFresh();
  PlayInterstitials(DailyNews);
}

// --- Daily news ---

void MarketingManager::CheckDailyNewsFresh() {
  const std::string cid = LoginIDs::CID();
  m_dailyNewsReady = m_dailyNewsReady || (!cid.empty() && News::IsNewsFresh(cid, m_showDailyNewsEveryDay));
}
bool MarketingManager::ClearDailyNews() {
  const std::string cid = LoginIDs::CID();
  if (cid.empty()) return false;
  const bool wasSeen = News::Delete(cid);
  CheckDailyNewsFresh();
  return wasSeen;
}
void MarketingManager::CheckDailyNewsViewed() {
  const std::string cid = LoginIDs::CID();
  if (std::exchange(m_dailyNewsReady, false) && !cid.empty()) News::SaveViewed(cid);
}

// --- Rating ---

void MarketingManager::PromptToRateTheApp(bool a_forceShow) {
  EventParticipant nobody;
  if (!a_forceShow && !(CanPromptToRateTheApp() && m_rateTheAppConditions->TestRequirement(nobody))) return;
  const std::string package = SettingsPort::Item("proj.PackageName");
  if (!m_messageRateTheApp || m_rateTheAppUI == 0 || package.empty()) return;
  Reachability::Check([self = Ref(this), package](ReachabilityStatus a_status) {
    if (self && IsFullConnection(a_status)) self->OpenRating(package);
  });
}

void MarketingManager::OpenRating(const std::string& a_package) {
  if (m_ratingScreen) return;  // requested twice during the check of the network
  IRateAppUI* screen = OpenCustomRateTheAppUI(m_rateTheAppUI);
  if (!screen) throw std::logic_error("Any custom RateTheAppUI must implement MarketingManager.IRateAppUI");
  m_ratingScreen = dynamic_cast<Component*>(screen);
  screen->SetRateTheApp([a_package] { NativeStore::Open(a_package, ""); });
}

// --- Purchases ---

void MarketingManager::RecordPurchase(const Purchasing::Response& a_response) {
  const Item* item = a_response.Item.Get();
  const bool isDone = a_response.State == Purchasing::State::Completed && a_response.ResponseCode == 0;
  if (!isDone || !item || item->currency != TenderType::Real) return;
  if (IAppsFlyerManager* attribution = CoreManagers::AppsFlyerManager()) {
    attribution->PostPurchaseEvent(item->currencyType, item->cost, a_response.Sku);
  }
  MarkPaid();
}

void MarketingManager::MarkPaid() {
  const std::string cid = LoginIDs::CID();
  MonetizationData data = MonetizationData::GetFromCID(cid).value_or(MonetizationData());
  data.SetPaidUser(true);
  data.SetShowAds(false);
  data.SaveToStorage(cid);
}

void MarketingManager::OnPurchaseFromInterstitial(const Purchasing::Response* a_response,
                                                  const Callback& a_onComplete) {
  const auto result = a_response ? Purchasing::EvaluatePurchase(*a_response) : Purchasing::Result::Failed;
  if (result == Purchasing::Result::Success) RecordPurchase(*a_response);
  Ref<LocalizationText> text = m_messagePurchaseFailed;
  if (result == Purchasing::Result::Success) text = m_messagePurchaseSuccess;
  if (result == Purchasing::Result::Pending) text = m_messagePurchasePending;
  QorvPlatformMessageBox* box =
      result == Purchasing::Result::Canceled ? nullptr : QorvPlatformMessageBox::QorvOK(text, a_onComplete);
  if (box) {
    box->SetStaysUntilAnswered(true);  // the page waits for the player's answer
  } else if (a_onComplete) {
    a_onComplete();
  }
}

// --- Advertisements ---

void MarketingManager::DisplayClientRewardedVideoAd(const std::string& a_event) {
  if (ITapjoyManager* ads = CoreManagers::TapjoyManager()) ads->DisplayClientRewardedVideoAd(a_event);
}
void MarketingManager::DisplayOfferWall() {
  if (ITapjoyManager* ads = CoreManagers::TapjoyManager()) ads->DisplayOfferWall();
}
void MarketingManager::DisplayVideoAd() {
  if (ITapjoyManager* ads = CoreManagers::TapjoyManager()) ads->DisplayVideoAd();
}

void MarketingManager::OnAdViewStarted() {
  if (std::exchange(m_adViewStarted, true)) return;
  if (AudioManager* audio = AudioManager::Instance()) {
    audio->SetMuteSound(true);
    audio->SetMuteMusic(true);
  }
}
void MarketingManager::OnAdViewFinished() {
  if (!std::exchange(m_adViewStarted, false)) return;
  ReapplySoundOptions();
  OnAdComplete.Raise(true);
}

// If the player returns from the page of the advertiser, the advertisement counts as finished.
void MarketingManager::OnFocus(bool a_hasFocus) {
  if (!a_hasFocus && m_adViewStarted) m_lostFocus = true;
}
void MarketingManager::OnFrame() {
  if (!m_adViewStarted || !std::exchange(m_lostFocus, false)) return;
  OnAdViewFinished();
}

}  // namespace qorv
