// Reminds the player of what happens in his town while he is away. When he leaves the game, each kind of reminder is
// asked when it would be due; they are then laid into the hours of the day in which he wants to hear of them, apart
// from each other. When he is back, none is left.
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
    int32_t SecondsToSend = 0;  // when it would be due
  };
  class PNSorter {
   public:
    void SetPrioritizeTime(bool a_prioritizeTime) { m_prioritizeTime = a_prioritizeTime; }
    int Compare(const PNScheduleData& a_x, const PNScheduleData& a_y) const;  // below 0: the first goes first

   private:
    bool m_prioritizeTime = true;
  };

  QorvPushNotificationManager();
  ~QorvPushNotificationManager() override;
  bool DestroyGameObjectOnQuit() const override { return true; }

  // Without it nothing is scheduled. Does nothing when it was done for this account.
  void Register(bool a_showMessageBox);
  void Unregister();
  bool ClientPNStarted() const { return m_clientPNStarted; }
  void SetCanRequestFlag();  // from now on the player may be asked whether he wants to be told

  void ScheduleLocalNotification(int32_t a_secondsToNotification, PNMessageTemplate* a_message);
  void CancelLocalNotification(int32_t a_timerID);

  // For the console: seconds after which every reminder comes; 0: when it is due.
  bool CSREnableEditorPN = false;
  int32_t CSRScheduleReturnTime = 0;

  void OnCreated() override;
  void OnFocus(bool a_focused) override;
  void OnDestroyed() override;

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
  std::string m_account;  // for which it has
  bool m_hasSubscribed = false;
  std::vector<PNScheduleData> m_scheduleData;
  PNSorter m_pnSorter;
};

}  // namespace qorv
