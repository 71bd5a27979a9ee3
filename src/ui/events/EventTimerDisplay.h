// Counts down to the end of a live event, on a button or another screen. Of those that its subclass accepts it follows
// the one that ends first, then the next; without any it is hidden.
#pragma once

#include <vector>

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"
#include "foundation/events/Event.h"
#include "foundation/time/TimeSpan.h"

namespace qorv {

class Label;
class LocalizedText;
class QorvEventInstance;

class EventTimerDisplay : public Component {
  QORV_TYPE(EventTimerDisplay, Component)
 public:
  static Event<> OnFoundEvent;  // a timer follows an event: others may find one, too

  ~EventTimerDisplay() override;

  QorvEventInstance* ActiveEvent() const;  // may be none
  bool IsInitialized() const { return m_initialized; }
  bool IsTimerActive() const;

  // Below 0 when a_x ends earlier.
  static int Compare(const Ref<QorvEventInstance>& a_x, const Ref<QorvEventInstance>& a_y);

  void OnStarted() override;
  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  EventTimerDisplay();
  virtual bool EventMeetsRequirements(const QorvEventInstance& a_event) const = 0;
  virtual void EventEnteredGracePeriod();
  virtual void ShowTimer(bool a_show);
  virtual void OnFoundActiveEvent() {}

  // Under way, and not one that is only announced.
  static bool IsUnderWay(const QorvEventInstance& a_event);

 private:
  Routine InitializeCR();
  Ref<QorvEventInstance> FindFirst() const;
  void SearchForEvents();
  void OnEventsSynced();
  void OnTimerFoundEvent();
  Routine UpdateTimerCR(Ref<QorvEventInstance> a_event);

  // Set in the tree.
  Ref<SceneObject> m_container;
  Ref<LocalizedText> m_timeText;
  Ref<LocalizedText> m_nameText;

  bool m_initialized = false;  // there is a player
  Ref<QorvEventInstance> m_eventForTimer;
  RoutineHandle m_timerCR;
};

// On the button that leads to the events.
class EventButtonTimer final : public EventTimerDisplay {
  QORV_TYPE(EventButtonTimer, EventTimerDisplay)
 protected:
  bool EventMeetsRequirements(const QorvEventInstance& a_event) const override { return IsUnderWay(a_event); }
};

// On what leads to the fights against other players: events with a leaderboard.
class PVPButtonEventTimer final : public EventTimerDisplay {
  QORV_TYPE(PVPButtonEventTimer, EventTimerDisplay)
 public:
  PVPButtonEventTimer();
  ~PVPButtonEventTimer() override;

 protected:
  bool EventMeetsRequirements(const QorvEventInstance& a_event) const override;
  void OnFoundActiveEvent() override;

 private:
  Ref<Label> m_leaderboardCapacityTxt;  // set in the tree; may be none
};

}  // namespace qorv
