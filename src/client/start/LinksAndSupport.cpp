// The part of QorvSimClient for links, invitations, ratings and customer support.
#include <fmt/format.h>

#include "analytics/attribution/AppsFlyerData.h"
#include "analytics/attribution/AppsFlyerManager.h"
#include "analytics/links/DeepLinkSettings.h"
#include "analytics/marketing/QSMarketingManager.h"
#include "client/start/QorvSimClient.h"
#include "client/start/StartupStages.h"
#include "console/CSRManager.h"
#include "console/CustomerSupportManager.h"
#include "engine/device/Device.h"
#include "engine/net/Url.h"
#include "engine/storage/Preferences.h"
#include "foundation/logging/Log.h"
#include "foundation/text/Fill.h"
#include "foundation/text/String_Extension.h"
#include "foundation/time/Clock.h"
#include "localisation/LocalizationText.h"
#include "serialization/json/SerializerBridge.h"
#include "services/friends/CloseFriendsManager.h"
#include "services/friends/QorvUserManager.h"
#include "services/login/LoginTypes.h"
#include "services/login/providers/FacebookSocial.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/rules/GameEventParticipant.h"
#include "simulation/economy/rules/ResultList.h"
#include "simulation/player/PlayerData.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"

namespace qorv {

// --- Invitations ---

void QorvSimClient::OnConversionDataReceived(const std::string& a_data) {
  try {
    ProcessConversionData(AppsFlyerInstallData::Parse(a_data));
  } catch (const JsonError& error) {
    log::Final(SubSys.Error() + "Cannot read the attribution data: " + error.what());
  }
}

void QorvSimClient::ProcessConversionData(const AppsFlyerInstallData& a_data) {
  if (a_data.CustomField1().empty() || !PlayerDataContainer || !PlayerDataContainer->IsNew) return;
  // Each installation reports its invitation only once, even if the player starts several games.
  constexpr const char* c_invitation = "InvitationHandedOn";
  if (Preferences::Get(c_invitation, 0) != 0) return;
  Preferences::Set(c_invitation, 1);
  Preferences::Save();
  QVServiceClient::Request("QorvExternalMessagingAPI/NotifyGameDownload",
                           {{"a_inviterPlayerId", Value(a_data.CustomField1())},
                            {"a_receiverPlayerId", Value(QorvUserManager::LocalPlayerHandleID())}},
                           nullptr);
  CloseFriendsManager::Get().AcceptCloseFriendInvite(a_data.CustomField1(), a_data.CustomField2(), nullptr, nullptr);
}

// --- Deep links ---

static std::string FindLink(const AppsFlyerLaunchData& a_launch) {
  const auto text = [&a_launch](const char* a_name) { return a_launch.FullObject[a_name].AsText().value_or(""); };
  for (const std::string& link : {a_launch.DeepLinkLocation(), text("link")}) {
    if (!link.empty()) return link;
  }
  const bool isLink = a_launch.FullObject["af_deeplink"].AsBool().value_or(false);
  return isLink ? Fill("{0}://{1}{2}", text("scheme"), text("host"), text("path")) : "";
}

void QorvSimClient::ProcessAnyDeepLinks() {
  if (!std::exchange(m_justOpened, false)) return;
  const AppsFlyerLaunchData* launch = AppsFlyerManager::Get().GetLaunchData();
  if (!launch || !launch->FullObject.IsObject()) return;
  const std::string link = FindLink(*launch);
  if (!link.empty()) ProcessDeepLinkURL(link);
}

// Handles links such as "game://shop/17", which contain a destination and an optional id.
void QorvSimClient::ProcessDeepLinkURL(const std::string& a_url) {
  std::vector<std::string_view> parts = String_Extension::Split(a_url, "/");
  std::erase(parts, "");
  if (parts.size() < 2 || !m_deepLinkSettings) return;
  const auto participant = New<GameEventParticipant>(Game());
  if (parts.size() > 2) participant->AddData(New<IdData>(std::string(parts[2])));
  ServerShared::ResultList* results = m_deepLinkSettings->GetResultsForDestination(std::string(parts[1]));
  if (results) results->RunResults(*participant);
}

// --- Sharing ---

void QorvSimClient::SendSMS(const std::string& a_mobileNum, const std::string& a_message) {
  // Links contain "&", which must be escaped.
  Device::OpenLink(Fill("sms:{0}?body={1}", a_mobileNum, EscapeEmailURL(a_message)));
}
void QorvSimClient::SendEmail(const std::string& a_recipient, const std::string& a_subject,
                              const std::string& a_message) {
  Device::OpenLink(
      Fill("mailto:{0}?subject={1}&body={2}", a_recipient, EscapeEmailURL(a_subject), EscapeEmailURL(a_message)));
}
std::string QorvSimClient::EscapeEmailURL(const std::string& a_url) {
  std::string text;
  for (const char letter : EscapeUrl(a_url)) letter == '+' ? text += "%20" : text += letter;
  return text;
}
// Does nothing if the player is not signed in to Facebook.
void QorvSimClient::SendFBAppRequest(const std::string& a_message, const std::string& a_title, InviteFilter a_types) {
  FacebookSDK& facebook = FacebookSDK::Get();
  if (facebook.UserId().empty()) return;
  facebook.Send({a_message, a_title, {}, FacebookSocial::Filters(a_types)}, [](const FacebookSDK::Result&) {});
}

// --- Ratings and customer support ---

static Routine ShowRateTheGameCR(float a_waitTime) {
  co_await Seconds(a_waitTime);
  if (QSMarketingManager* marketing = QSMarketingManager::Instance()) marketing->PromptToRateTheApp(false);
}
void QorvSimClient::RateTheGame(float a_waitSeconds) {
  Start(ShowRateTheGameCR(a_waitSeconds));
}
void QorvSimClient::OpenCSTicket() {
  CustomerSupportManager& support = CustomerSupportManager::Get();
  if (support.IsOpen()) return;
  support.OnClose.Add(this, &QorvSimClient::OnClosedCSTicket);
  if (!support.CreateSupportTicket()) OnClosedCSTicket(true);  // OnClose will not be raised
}
void QorvSimClient::OnClosedCSTicket(bool a_errorOccurred) {
  CustomerSupportManager::Get().OnClose.Remove(this, &QorvSimClient::OnClosedCSTicket);
  if (a_errorOccurred) QorvPlatformMessageBox::QorvOK(New<LocalizationText>("Login", "CannotOpenTicket"));
}
void QorvSimClient::ToggleCSRCommandWindow() {
  if (CSRManager::HasInstance()) CSRManager::Instance()->ToggleCSRMenu();
}

// Measures both JSON readers with the player's data.
std::string QorvSimClient::TestJSON() {
  if (PlayerDataJSON.empty()) return "PlayerDataJSON is null";
  constexpr int c_passes = 20;
  std::string lines;
  const auto measure = [&lines](const char* a_name, const auto& a_decode) {
    const double start = Clock::Real();
    for (int i = 0; i < c_passes; ++i) a_decode();
    lines += fmt::format("JSON parse ({}) avg : {}ms\n", a_name, (Clock::Real() - start) * 1000 / c_passes);
  };
  for (int pass = 0; pass < c_passes; ++pass) {
    measure("new", [this] { StartupStages::DecodePlayerData(PlayerDataJSON); });
    measure("old", [this] { SerializerBridge::FromJson(PlayerDataJSON); });
  }
  return lines;
}

}  // namespace qorv
