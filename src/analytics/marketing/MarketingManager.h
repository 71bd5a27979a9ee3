// Reports events of the game to the offer service, and shows web pages with offers, the daily news and the prompt to
// rate the game. Also records whether the player has paid with real money. QSMarketingManager contains the parts that
// are specific to this game.
//
// PostEvent only stores the name of a trigger, such as "TokenUpgrade_5_12". CheckForDMOffers sends all stored triggers;
// it is also called automatically every 30 seconds. While it waits for responses, no further triggers are sent.
// Responses after the timeout still count.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "engine/routines/Routine.h"
#include "foundation/events/Event.h"
#include "foundation/types/Value.h"
#include "platform/instances/Singleton.h"
#include "platform/ports/ServiceManagers.h"
#include "store/purchases/Purchasing.h"
#include "ui/web/WebViewWrapper.h"

namespace qorv {

class LocalizationText;
class LogSubSystem;
class RequirementList;
enum class ReachabilityStatus;

class MarketingManager : public MonoSingleton<MarketingManager>, public IMarketingManager {
  QORV_TYPE(MarketingManager, MonoSingleton<MarketingManager>)
 public:
  using Callback = std::function<void()>;

  // The service that receives an event.
  enum class AdEventType : int32_t { Unknown, AppsFlyerEvent, DMEvent, TapjoyEvent };
  // The kinds of web pages to show. The values can be combined.
  enum HouseInterstitial : int32_t { DailyNews = 1, InterstitialOffers = 2 };

  // Implemented by the screen that asks for a rating.
  class IRateAppUI {
    QORV_INTERFACE(IRateAppUI)
    virtual ~IRateAppUI() = default;
    virtual void SetRateTheApp(Callback a_rateTheApp) = 0;  // called when the player agrees
  };

  static constexpr float DEFAULT_DMHI_POSTTRIGGEREVENT_TIMEOUT = 15;  // seconds
  static constexpr const char* LOAD_DMHI = "DMHI";                    // the key for LoadingOverlay
  static LogSubSystem& SubSys;

  MarketingManager();
  ~MarketingManager() override;
  bool DestroyGameObjectOnQuit() const override { return true; }

  void Init() override;
  void SetupAdvertising() override;

  // Returns false if no service has accepted the event.
  bool PostEvent(const std::string& a_eventName, const std::vector<Value>& a_args = {});
  void CheckForDMOffers();

  // ShowAllContent, ShowAllOffers and ShowDailyNews show web pages. a_onFinished is called once, when the last page is
  // closed or if there was none. It may be null.
  void ShowAllContent(Callback a_onFinished);
  void ShowAllOffers(Callback a_onFinished);
  void ShowDailyNews(bool a_forceShow, Callback a_onFinished);
  bool AnyOffersAvailable() const { return !m_interstitialOffers.empty(); }
  void ClearAllOffers() { m_interstitialOffers.clear(); }
  // a_captureHTTP: ordinary links open in the device's browser instead of the page.
  void AddInterstitialOffer(const std::string& a_url, bool a_captureHTTP);
  bool ClearDailyNews();  // marks the news as unread
  void NotifyInterstitialWatchers();

  void PromptToRateTheApp(bool a_forceShow);
  void RecordPurchase(const Purchasing::Response& a_response);  // ignores purchases without real money

  Event<bool> OnAdComplete;
  void DisplayClientRewardedVideoAd(const std::string& a_event);
  void DisplayOfferWall();
  void DisplayVideoAd();

  int32_t CrossPromoConfig() const { return m_crossPromoConfig; }
  int32_t RateTheAppUI() const { return m_rateTheAppUI; }
  const Ref<LocalizationText>& MessagePurchaseFailed() const { return m_messagePurchaseFailed; }
  const Ref<LocalizationText>& MessagePurchasePending() const { return m_messagePurchasePending; }
  const Ref<LocalizationText>& MessagePurchaseSuccess() const { return m_messagePurchaseSuccess; }
  const Ref<LocalizationText>& MessageRateTheApp() const { return m_messageRateTheApp; }

  void OnStarted() override;
  void OnFrame() override;
  void OnFocus(bool a_hasFocus) override;
  void OnDestroyed() override;

 protected:
  virtual bool CanPromptToRateTheApp() const = 0;
  virtual float PostTriggerEventTimeOut() const { return DEFAULT_DMHI_POSTTRIGGEREVENT_TIMEOUT; }
  virtual float PostAllTriggersTimeout() const { return 2 * PostTriggerEventTimeOut(); }
  virtual AdEventType GetEventType(const std::string& a_eventName) const = 0;
  virtual IRateAppUI* OpenCustomRateTheAppUI(int32_t a_tid) = 0;
  virtual void OpenShopToSKU(const std::string& a_sku) = 0;
  virtual void ReapplySoundOptions() = 0;
  virtual bool HasCustomDMHandler(const std::string& /*a_url*/) const { return false; }

  static void MarkPaid();  // for the account that is logged in

 private:
  struct OfferData {
    std::string OfferURL;
    bool CaptureHTTP;
  };

  void PostDMEvent(const std::string& a_eventName, const std::vector<Value>& a_args);
  void OnTriggerAnswered(const std::string* a_url);
  Routine TimeOutPostCR();
  Routine PostAllTriggersCR();

  bool PlayInterstitials(int32_t a_flags);
  static Ref<WebViewWrapper::WebViewData> CreateWebViewData(const std::string& a_url, bool a_captureHTTP);
  void OnAllInterstitialsClosed();
  void CheckDailyNewsFresh();
  void CheckDailyNewsViewed();

  void OpenRating(const std::string& a_package);
  void InitCrossPromo() const;
  void OnPurchaseFromInterstitial(const Purchasing::Response* a_response, const Callback& a_onComplete);
  void OnAdViewStarted();
  void OnAdViewFinished();

  // Set by the .tree file.
  int32_t m_crossPromoConfig = 0;
  Ref<LocalizationText> m_messagePurchaseFailed;
  Ref<LocalizationText> m_messagePurchasePending;
  Ref<LocalizationText> m_messagePurchaseSuccess;
  int32_t m_rateTheAppUI = 0;
  Ref<LocalizationText> m_messageRateTheApp;
  Ref<RequirementList> m_rateTheAppConditions;
  bool m_showDailyNewsEveryDay = false;

  Ref<Component> m_ratingScreen;     // null unless it is open
  std::vector<Callback> m_watchers;  // called when all web pages are closed
  bool m_adViewStarted = false;
  bool m_catalogUpdateRequired = false;  // true if there was a new offer since the last web pages
  bool m_dailyNewsReady = false;
  bool m_lostFocus = false;
  bool m_postingDMTriggers = false;
  int32_t m_numPendingDMTriggerResults = 0;
  std::vector<std::string> m_dmTriggerEvents;
  std::vector<OfferData> m_interstitialOffers;
};
QORV_ENUM(MarketingManager::AdEventType)

}  // namespace qorv
