// Plays timelines by name, by default one at a time: a timeline replaces a running one with a lower priority; otherwise
// it is queued. Used by stages, and by actors that have their own animations.
//
//   behavior->ResetDefaultSet(a_cinematicID);
//   behavior->StartAction({.m_actionName = "PlayCinematic"});
//
// ActionTimelineScheduler updates the behaviors for at most 3 ms per frame. The remaining ones are the first in the
// next frame. Their clocks follow the game clock, so their actions are delayed but not slowed down.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "cinematics/timelines/ActionTimelineExecutionContext.h"
#include "engine/scene/Component.h"

namespace qorv {

class ActionTimelineScheduler;
class LogSubSystem;

struct ActionTimelineParamData {
  std::string m_actionName;
  Ref<ServerShared::EventParticipant> m_participant = nullptr;
  Ref<ActionTimelineData> m_data = nullptr;
};

class ActionTimelineBehavior : public Component {
  QORV_TYPE(ActionTimelineBehavior, Component)
 public:
  using Context = ActionTimelineExecutionContext;
  static LogSubSystem& SubSys;
  static Ref<ActionTimelineScheduler> Scheduler;  // null until the first behavior is enabled

  ActionTimelineBehavior();
  ~ActionTimelineBehavior() override;

  // --- Sets of timelines. If a set cannot be loaded, the functions do nothing ---
  void Initialize();  // called automatically; does nothing if already initialized
  int32_t DefaultSetID() const { return m_defaultSetID; }
  void SetDefaultSetID(int32_t a_setID);
  void ResetDefaultSet(int32_t a_newDefaultSetID);
  void PushSet(int32_t a_setID);  // its timelines are found before those of the other sets
  void PopSet();                  // keeps the last remaining set
  void PreloadAssetsForActiveSets();
  void UnloadAssetsForActiveSets();
  virtual int32_t GetDefaultSetIDOverride() const { return -1; }

  // --- Running timelines ---
  void StartAction(const ActionTimelineParamData& a_actionData, Context::Del a_onActionCompletedFn = nullptr);
  // If a_bQueueContext is false, the timeline is dropped if m_nMaxActions timelines of the same or a higher priority
  // are running.
  bool StartAction(Ref<Context> a_context, bool a_bQueueContext);
  Context* GetAction(const std::string& a_actionName) const;
  void Stop(Context& a_context, bool a_bStopContext);
  void Stop();  // stops everything, including timelines that have just ended, so that their music stops as well
  void SetRuntimePause(bool a_paused) { m_runTimePause = a_paused; }
  bool IsRunningAction() const { return !m_currentContextList.empty(); }
  bool HasActionsQueued() const { return !m_queuedContextList.empty(); }
  bool IsRunningMaxActions() const;
  const std::vector<Ref<Context>>& GetCurrentActions() const { return m_currentContextList; }

  void RunUpdate();

  void OnEnabled() override;
  void OnDisabled() override;
  void OnStarted() override { Initialize(); }
  void OnDestroyed() override;
  void OnQuit() override;

 private:
  friend class ActionTimelineScheduler;
  using RuntimeActionSetData = std::map<std::string, Ref<Context>, std::less<>>;
  enum class Turn { None, Comes, Last };

  void PrepareSet(int32_t a_setID);
  Context* GetLowerPriorityContext(Context& a_context) const;
  bool IsIdle(const Context& a_context) const;
  void StartNextContext();
  void RemoveEnded();
  Routine UpdateCR();

  // Set by the content.
  int32_t m_defaultSetID = 0;
  int32_t m_nMaxActions = 1;
  bool m_bBypassScheduler = false;

  std::map<int32_t, RuntimeActionSetData> m_runtimeActionSets;
  std::vector<int32_t> m_activeSets;  // the last one is searched first
  bool m_initialized = false;
  std::vector<Ref<Context>> m_currentContextList;
  std::vector<Ref<Context>> m_queuedContextList;  // the first one is started next
  // Contexts that have ended or were stopped. The next update removes them from the lists above.
  std::vector<Ref<Context>> m_currentReaperList;
  std::vector<Ref<Context>> m_queuedReaperList;
  bool m_runTimePause = false;
  float m_pauseOffset = 0;
  Turn m_turn = Turn::None;
};

class QorvActionTimelineBehavior final : public ActionTimelineBehavior {
  QORV_TYPE(QorvActionTimelineBehavior, ActionTimelineBehavior)
};

class ActionTimelineScheduler final : public Component {
  QORV_TYPE(ActionTimelineScheduler, Component)
 public:
  static constexpr double MAX_UPDATE_TIME = 0.003;  // seconds of real time per frame

  void RegisterBehavior(ActionTimelineBehavior* a_behavior);
  void UnregisterBehavior(ActionTimelineBehavior* a_behavior);
  static bool IsRegistered(const ActionTimelineBehavior& a_behavior);
  size_t Count() const { return m_processQueue.size(); }

  void OnFrame() override;
  void OnQuit() override { m_processQueue.clear(); }

 private:
  std::vector<Ref<ActionTimelineBehavior>> m_processQueue;  // a ring that begins at m_front
  size_t m_front = 0;
};

// The parent of an actor on a stage. The stage moves this object, while the actor's own animations move the actor.
class ActorWrapper final : public Component {
  QORV_TYPE(ActorWrapper, Component)
 public:
  ActionTimelineBehavior* ActorBehavior() const { return m_actorBehavior.Get(); }
  void SetActorBehavior(ActionTimelineBehavior* a_behavior) { m_actorBehavior = a_behavior; }

 private:
  Ref<ActionTimelineBehavior> m_actorBehavior;
};

}  // namespace qorv
