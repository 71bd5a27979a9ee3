// Plays timelines by their names, one at a time: a more urgent one takes the place of a less urgent one, others wait.
// On a stage, and on actors that have animations of their own.
//
//   behavior->ResetDefaultSet(a_cinematicID);
//   behavior->StartAction({.m_actionName = "PlayCinematic"});
//
// All of them together spend at most 3 ms of a frame (ActionTimelineScheduler); those that did not have their turn go
// first in the next one. Their clocks follow the game's, so they only fire later.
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
  static Ref<ActionTimelineScheduler> Scheduler;  // none before the first behaviour is shown

  ActionTimelineBehavior();
  ~ActionTimelineBehavior() override;

  // --- Sets of timelines. One that does not load changes nothing ---
  void Initialize();  // once; comes by itself
  int32_t DefaultSetID() const { return m_defaultSetID; }
  void SetDefaultSetID(int32_t a_setID);
  void ResetDefaultSet(int32_t a_newDefaultSetID);
  void PushSet(int32_t a_setID);  // its names are found first
  void PopSet();                  // never the last one
  void PreloadAssetsForActiveSets();
  void UnloadAssetsForActiveSets();
  virtual int32_t GetDefaultSetIDOverride() const { return -1; }

  // --- What runs ---
  void StartAction(const ActionTimelineParamData& a_actionData, Context::Del a_onActionCompletedFn = nullptr);
  // Without queueing it is dropped when something as urgent runs.
  bool StartAction(Ref<Context> a_context, bool a_bQueueContext);
  Context* GetAction(const std::string& a_actionName) const;
  void Stop(Context& a_context, bool a_bStopContext);
  void Stop();  // all of it, also what has just ended: its music ends, too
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

  // Set in the content.
  int32_t m_defaultSetID = 0;
  int32_t m_nMaxActions = 1;
  bool m_bBypassScheduler = false;

  std::map<int32_t, RuntimeActionSetData> m_runtimeActionSets;
  std::vector<int32_t> m_activeSets;  // the last one is on top
  bool m_initialized = false;
  std::vector<Ref<Context>> m_currentContextList;
  std::vector<Ref<Context>> m_queuedContextList;  // the first one is next
  // Ended or stopped since the last update, in which they leave the lists.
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
  static constexpr double MAX_UPDATE_TIME = 0.003;  // seconds of real time in each frame

  void RegisterBehavior(ActionTimelineBehavior* a_behavior);
  void UnregisterBehavior(ActionTimelineBehavior* a_behavior);
  static bool IsRegistered(const ActionTimelineBehavior& a_behavior);
  size_t Count() const { return m_processQueue.size(); }

  void OnFrame() override;
  void OnQuit() override { m_processQueue.clear(); }

 private:
  std::vector<Ref<ActionTimelineBehavior>> m_processQueue;  // a ring
  size_t m_front = 0;
};

// Holds an actor of a stage, so that it can be placed while its animations move it.
class ActorWrapper final : public Component {
  QORV_TYPE(ActorWrapper, Component)
 public:
  ActionTimelineBehavior* ActorBehavior() const { return m_actorBehavior.Get(); }
  void SetActorBehavior(ActionTimelineBehavior* a_behavior) { m_actorBehavior = a_behavior; }

 private:
  Ref<ActionTimelineBehavior> m_actorBehavior;
};

}  // namespace qorv
