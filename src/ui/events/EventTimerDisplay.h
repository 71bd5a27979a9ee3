// Shows the remaining time of a live event on a button or another part of a screen. Of the events that the derived
// class accepts, it shows the one that ends first. It is hidden if there is none.
#pragma once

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
  static Event<> OnFoundEvent;  // raised when a timer has found its event; timers without an event then search again

  ~EventTimerDisplay() override;

  QorvEventInstance* ActiveEvent() const;  // may be null
  bool IsInitialized() const { return m_initialized; }
  bool IsTimerActive() const;

  // Returns a negative number if a_x ends earlier.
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

  // True for active events, but not for announced ones.
  static bool IsUnderWay(const QorvEventInstance& a_event);

 private:
  Routine InitializeCR();
  Ref<QorvEventInstance> FindFirst() const;
  void SearchForEvents();
  void OnEventsSynced();
  void OnTimerFoundEvent();
  Routine UpdateTimerCR(Ref<QorvEventInstance> a_event);

  // Set by the .tree file.
  Ref<SceneObject> m_container;
  Ref<LocalizedText> m_timeText;
  Ref<LocalizedText> m_nameText;

  bool m_initialized = false;  // true once the player data is loaded
  Ref<QorvEventInstance> m_eventForTimer;
  RoutineHandle m_timerCR;
};

// For the button that opens the events screen.
class EventButtonTimer final : public EventTimerDisplay {
  QORV_TYPE(EventButtonTimer, EventTimerDisplay)
 protected:
  bool EventMeetsRequirements(const QorvEventInstance& a_event) const override { return IsUnderWay(a_event); }
};

// For ConfirmPvPBrochureUI, which leads to fights against players: shows events with a leaderboard.
class PVPButtonEventTimer final : public EventTimerDisplay {
  QORV_TYPE(PVPButtonEventTimer, EventTimerDisplay)
 public:
  PVPButtonEventTimer();
  ~PVPButtonEventTimer() override;

 protected:
  bool EventMeetsRequirements(const QorvEventInstance& a_event) const override;
  void OnFoundActiveEvent() override;

 private:
  Ref<Label> m_leaderboardCapacityTxt;  // set by the .tree file; may be null
};

}  // namespace qorv
