// Schedules push notifications that tell the player what happens in his town while he is away. When he leaves the game,
// computes when each type of notification is due. They are then distributed over the permitted hours of the day, with a
// minimum time between them. When the player returns, all of them are cancelled.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "analytics/notices/PNMessageTemplate.h"
#include "engine/routines/Routine.h"
#include "platform/instances/Singleton.h"

namespace qorv {

class MadlibBlock;
class PushNotificationArgs;

class QorvPushNotificationManager final : public MonoSingleton<QorvPushNotificationManager> {
  QORV_TYPE(QorvPushNotificationManager, MonoSingleton<QorvPushNotificationManager>)
 public:
  static constexpr const char* PN_DECLINED_PLAYER_PREFS = "QorvPNDeclined";
  static constexpr int32_t SECONDS_PER_HOUR = 3600;

  struct PNScheduleData {
    Ref<qorv::PNMessageTemplate> PNMessageTemplate;
    int32_t SecondsToSend = 0;    // from now until it is due
    int64_t SecondsToExpiry = 0;  // from now until its message is no longer true
  };
  class PNSorter {
   public:
    void SetPrioritizeTime(bool a_prioritizeTime) { m_prioritizeTime = a_prioritizeTime; }
    int Compare(const PNScheduleData& a_x, const PNScheduleData& a_y) const;  // below 0: a_x is sent first

   private:
    bool m_prioritizeTime = true;
  };

  QorvPushNotificationManager();
  ~QorvPushNotificationManager() override;
  bool DestroyGameObjectOnQuit() const override { return true; }

  // Nothing is scheduled before this call. Does nothing if the current account is already registered.
  void Register(bool a_showMessageBox);
  void Unregister();
  bool ClientPNStarted() const { return m_clientPNStarted; }
  void SetCanRequestFlag();  // from now on, the player may be asked for permission

  void ScheduleLocalNotification(int32_t a_secondsToNotification, PNMessageTemplate* a_message);
  void CancelLocalNotification(int32_t a_timerID);

  bool CSREnableEditorPN = false;  // not used
  // Set by a console command: seconds until all notifications are sent; 0: when they are due.
  int32_t CSRScheduleReturnTime = 0;

  void OnCreated() override;
  void OnFocus(bool a_focused) override;

 private:
  void RegisterInternal();
  void RegisterHandler();
  void OnUnRegistered(const std::string& a_token);
  void OnHandleNotification(const PushNotificationArgs& a_args);
  Routine WaitToProcessDeepLinkCR(std::string a_deepLink);

  void ScheduleAllNotifications();
  void PrioritizeAndSchedulePNs();
  void ScheduleLocalNotification(int32_t a_secondsToNotification, int32_t a_timerID, const std::string& a_title,
                                 const std::string& a_data, const std::string& a_deepLink);
  void CancelAllLocalNotifications();
  PNMessageTemplate* GetPNTemplate(NotificationType a_type) const;
  static MadlibBlock GetMadLibsForMessage(const PNMessageTemplate& a_message);

  bool m_clientPNStarted = false;
  std::string m_account;  // the account for which the client was started
  bool m_hasSubscribed = false;
  std::vector<PNScheduleData> m_scheduleData;
  PNSorter m_pnSorter;
};

}  // namespace qorv
