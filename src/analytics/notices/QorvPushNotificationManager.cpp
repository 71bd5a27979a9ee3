#include "analytics/notices/QorvPushNotificationManager.h"

#include <algorithm>

#include "analytics/links/DeepLinkDataManager.h"
#include "analytics/notices/PNNotificationTime.h"
#include "analytics/notices/QVClientPN.h"
#include "analytics/notices/QorvPushNotificationDataManager.h"
#include "client/input/InputManager.h"
#include "client/start/QorvSimClient.h"
#include "engine/scene/SceneObject.h"
#include "engine/storage/Preferences.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"
#include "net/Account.h"
#include "net/ServerActionManager.h"
#include "net/TimeUtility.h"
#include "net/server_actions/PlayerActions.h"
#include "services/login/LoginClient.h"
#include "services/login/LoginIDs.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/rules/GameEventParticipant.h"
#include "simulation/game/Current.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/ports/ClientPort.h"
#include "simulation/world/events/QorvEventData.h"
#include "ui/base/Screens.h"

namespace qorv {

QORV_DESCRIBE(QorvPushNotificationManager) {}

static LogSubSystem& SubSys() {
  static LogSubSystem& channel = LogSubSystem::Create("QorvPushNotificationManager", LogLevel::All);
  return channel;
}

static PlayerInfoData* Info() {
  const QorvSimClient* client = QorvSimClient::Instance();
  return client && client->PlayerDataContainer ? client->PlayerDataContainer->Info.Get() : nullptr;
}

QorvPushNotificationManager::QorvPushNotificationManager() = default;
QorvPushNotificationManager::~QorvPushNotificationManager() = default;

void QorvPushNotificationManager::OnCreated() {
  MonoSingleton::OnCreated();
  CancelAllLocalNotifications();
  Account::OnChanged.Add(this, [this] { Register(false); });
}

// --- Registration ---

void QorvPushNotificationManager::Register(bool /*a_showMessageBox*/) {
  if (m_clientPNStarted && m_account == LoginIDs::CID()) return;
  m_account = LoginIDs::CID();
  try {
    RegisterInternal();
  } catch (const std::exception& error) {
    log::Final(SubSys().Warning() + "Cannot schedule local notifications: " + error.what());
  }
}

static void MarkRequested(bool a_isRequested) {
  PlayerInfoData* info = Info();
  if (info) info->RequestedPN = a_isRequested;
  const auto action = New<MarkRequestedPNAction>();
  action->Requested = a_isRequested;
  ServerActionManager::SendAction(action);
}

void QorvPushNotificationManager::RegisterInternal() {
  QVClientPN& device = QVClientPN::Get();
  if (!std::exchange(m_hasSubscribed, true)) {
    device.OnRegistered.Add(this, &Self::RegisterHandler);
    device.OnUnRegistered.Add(this, &Self::OnUnRegistered);
    device.OnHandleNotification.Add(this, &Self::OnHandleNotification);
  }
  m_clientPNStarted = true;
  if (Info() && !Info()->RequestedPN) MarkRequested(true);
  if (device.Token().empty()) {
    device.Owner().SetName(QVClientPN::OBJECT_NAME);
    device.Register();
  } else {
    RegisterHandler();
  }
}

void QorvPushNotificationManager::Unregister() {
  if (!std::exchange(m_clientPNStarted, false)) return;
  try {
    Preferences::Delete(PN_DECLINED_PLAYER_PREFS);
    Preferences::Save();
    MarkRequested(false);
    QVClientPN::Get().Unregister();
  } catch (const std::exception& error) {
    log::Final(SubSys().Warning() + "Cannot cancel local notifications: " + error.what());
  }
}

void QorvPushNotificationManager::RegisterHandler() {
  LoginClient::Get().RegisterPushToken(QVClientPN::Get().Token());
}
void QorvPushNotificationManager::OnUnRegistered(const std::string& /*a_token*/) {
  LoginClient::Get().UnregisterPushToken();
}

void QorvPushNotificationManager::SetCanRequestFlag() {
  PlayerInfoData* info = Info();
  if (!info || info->CanRequestPN) return;
  info->CanRequestPN = true;
  ServerActionManager::SendAction(New<MarkCanRequestPNAction>());
}

// --- Leaving and returning ---

void QorvPushNotificationManager::OnFocus(bool a_focused) {
  if (!m_clientPNStarted) return;
  a_focused ? CancelAllLocalNotifications() : ScheduleAllNotifications();
}

PNMessageTemplate* QorvPushNotificationManager::GetPNTemplate(NotificationType a_type) const {
  return m_clientPNStarted ? QorvPushNotificationDataManager::Get().GetNotificationDataTemplate(a_type) : nullptr;
}

void QorvPushNotificationManager::ScheduleAllNotifications() {
  m_scheduleData.clear();
  GameEventParticipant participant(Current::Game());
  const auto gather = [&](NotificationType a_type, const auto& a_time) {
    PNMessageTemplate* message = GetPNTemplate(a_type);
    if (!message || !message->CanSendPN(Info(), participant)) return;
    const int32_t seconds = a_time(*message);
    if (seconds > 0) m_scheduleData.push_back({message, seconds, int64_t{seconds} + message->GetLifetime()});
  };
  const auto usual = [](const PNMessageTemplate& a_message) { return a_message.GetTimeToSend(); };
  using Type = NotificationType;
  for (const Type type : {Type::Inactivity, Type::SafeReady, Type::NoSafeUnlocking, Type::DefenseRewardReady,
                          Type::DefenseRewardSlotsFull}) {
    gather(type, usual);
  }
  for (int32_t index = 0; index < 3; ++index) {
    gather(Type::NewMeteor,
           [index](const PNMessageTemplate& a_message) { return a_message.GetTimeToSendMeteor(index); });
  }
  for (const Type type : {Type::EventStart, Type::EventGracePeriodStart, Type::EventGracePeriodEnd,
                          Type::GuildSafeBegun, Type::GuildSafeEnd, Type::DonationRequestReady}) {
    gather(type, usual);
  }
  PrioritizeAndSchedulePNs();
}

int QorvPushNotificationManager::PNSorter::Compare(const PNScheduleData& a_x, const PNScheduleData& a_y) const {
  if (m_prioritizeTime && a_x.SecondsToSend != a_y.SecondsToSend) return a_x.SecondsToSend < a_y.SecondsToSend ? -1 : 1;
  const int32_t first = a_x.PNMessageTemplate->m_priority, second = a_y.PNMessageTemplate->m_priority;
  return first < second ? -1 : first > second ? 1 : 0;
}

// Goes through the times at which a notification may be sent, and uses each one for the notification that is due first.
// After a time at which none was due, the one with the highest priority is chosen instead, and sent when it is due.
void QorvPushNotificationManager::PrioritizeAndSchedulePNs() {
  const PushNotificationSettingsTemplate* settings = QorvPushNotificationDataManager::Settings();
  if (!settings) return;
  if (settings->m_secondsBetweenDelivery <= 0) {
    log::Final(SubSys().Error() + "No local notifications are scheduled: the interval between them is 0.");
    return;
  }
  const auto isBefore = [this](const PNScheduleData& a_x, const PNScheduleData& a_y) {
    return m_pnSorter.Compare(a_x, a_y) < 0;
  };
  m_pnSorter.SetPrioritizeTime(true);
  std::ranges::stable_sort(m_scheduleData, isBefore);

  const int64_t horizon = int64_t{settings->m_hoursBeforeSnoozePNs} * SECONDS_PER_HOUR;
  int64_t offset = settings->m_secondsBeforeFirstDelivery;  // seconds from now
  DateTime clock = TimeUtility::LocalTimezone();            // only used to check the hour of the day
  const auto moveBy = [&](int64_t a_seconds) {
    offset += a_seconds;
    clock += TimeSpan(a_seconds * TimeSpan::c_ticksPerSecond);
  };
  bool wasIdle = false;
  while (!m_scheduleData.empty()) {
    const DateTime start = clock.Date() + TimeSpan::FromHours(settings->m_deliveryWindowStartTime);
    const DateTime end = clock.Date() + TimeSpan::FromHours(settings->m_deliveryWindowEndTime);
    if (clock < start) {
      moveBy(static_cast<int64_t>((start - clock).TotalSeconds()));
      wasIdle = false;
    } else if (clock > end) {
      const int64_t night =
          (24 - settings->m_deliveryWindowEndTime + settings->m_deliveryWindowStartTime) * SECONDS_PER_HOUR;
      moveBy(night - static_cast<int64_t>((clock - end).TotalSeconds()));
      wasIdle = false;
    }
    // After an idle time, notifications are sent when they are due, so none is too late.
    if (!wasIdle) std::erase_if(m_scheduleData, [&](const auto& a_entry) { return a_entry.SecondsToExpiry <= offset; });
    m_pnSorter.SetPrioritizeTime(!wasIdle);
    auto chosen = m_scheduleData.end();
    for (auto entry = m_scheduleData.begin(); entry != m_scheduleData.end(); ++entry) {
      const bool isDue = entry->SecondsToSend <= offset;
      if (isDue && (chosen == m_scheduleData.end() || isBefore(*entry, *chosen))) chosen = entry;
    }
    const bool isIdle = chosen == m_scheduleData.end();
    if (!isIdle) {
      if (wasIdle) moveBy(chosen->SecondsToSend - offset);
      if (offset > horizon) return;
      ScheduleLocalNotification(static_cast<int32_t>(offset), chosen->PNMessageTemplate.Get());
      m_scheduleData.erase(chosen);
    } else if (offset > horizon) {
      return;  // the remaining ones are due even later
    }
    wasIdle = isIdle;
    moveBy(settings->m_secondsBetweenDelivery);
  }
}

// --- Single notifications ---

static const QorvEventInstance* ComingEvent() {
  const PlayerData* player = PlayerData::Current();
  if (!player || !player->QorvEventData) return nullptr;
  const auto& events = player->QorvEventData->m_events;
  const auto found =
      std::ranges::find_if(events, [](const auto& a_event) { return PNEventStartTime::IsComing(*a_event); });
  return found == events.end() ? nullptr : found->Get();
}
MadlibBlock QorvPushNotificationManager::GetMadLibsForMessage(const PNMessageTemplate& a_message) {
  MadlibBlock words;
  const QorvEventInstance* event = a_message.m_notifType == NotificationType::EventStart ? ComingEvent() : nullptr;
  if (event && event->Template()->TitleText) words.AddArg("NAME_EVENT", event->Template()->TitleText->Text());
  return words;
}

void QorvPushNotificationManager::ScheduleLocalNotification(int32_t a_secondsToNotification,
                                                            PNMessageTemplate* a_message) {
  if (!a_message) return;
  const std::string text =
      a_message->m_messageText ? a_message->m_messageText->GetStringWithFormat(GetMadLibsForMessage(*a_message)) : "";
  const std::string title = a_message->m_titleText ? a_message->m_titleText->Text() : "";
  const DeepLinkDataTemplate* link = DeepLinkDataManager::Get().GetDeepLinkDataTemplate(a_message->m_deepLinkID);
  ScheduleLocalNotification(a_secondsToNotification, static_cast<int32_t>(a_message->m_notifType), title, text,
                            link ? link->GenerateDeepLinkPN(*a_message) : "");
}

void QorvPushNotificationManager::ScheduleLocalNotification(int32_t a_secondsToNotification, int32_t a_timerID,
                                                            const std::string& a_title, const std::string& a_data,
                                                            const std::string& a_deepLink) {
  CancelLocalNotification(a_timerID);
  const bool isOverridden = QorvSimClient::CSREnabled() && CSRScheduleReturnTime >= 1;
  QVClientPN::Get().CreateLocalNotification(
      a_title, a_data, isOverridden ? CSRScheduleReturnTime : a_secondsToNotification, a_timerID, a_deepLink);
}

void QorvPushNotificationManager::CancelLocalNotification(int32_t a_timerID) {
  if (QVClientPN* device = QVClientPN::Instance()) device->CancelLocalNotification(a_timerID);
}
void QorvPushNotificationManager::CancelAllLocalNotifications() {
  for (int32_t id = 0; id <= static_cast<int32_t>(NotificationType::GuildRequestApproved); ++id) {
    CancelLocalNotification(id);
  }
}

// --- Tapped notifications ---

void QorvPushNotificationManager::OnHandleNotification(const PushNotificationArgs& a_args) {
  const std::string link = a_args["additionalData"].value_or("");
  if (!link.empty()) Start(WaitToProcessDeepLinkCR(link));
}

Routine QorvPushNotificationManager::WaitToProcessDeepLinkCR(std::string a_deepLink) {
  co_await While([] { return !QorvSimClient::Instance() || !QorvSimClient::Instance()->ReadyToShow; });
  // The destination could open behind other screens. Closes those that the player had left open, and waits until the
  // rest is closed, such as message boxes that need an answer.
  if (!Screens::IsPlayerBusy()) {
    co_await While([] { return ClientPort::Get().IsShowingRewards(); });
    if (Screens::IsAnyOpen()) InputManager::Get().CloseFocusStack();
  }
  co_await While([] { return Screens::IsPlayerBusy() || Screens::IsAnyOpen(); });
  if (QorvSimClient* client = QorvSimClient::Instance()) client->ProcessDeepLinkURL("game://" + a_deepLink);
}

}  // namespace qorv
