/*
 * Keeps one reusable context for each named timeline of a set and moves it from a queue to a
 * running list and out again. StartAction finds the context by name, gives it data and a callback
 * and queues it; nothing is started before the next RunUpdate. RunUpdate removes what has ended,
 * then starts waiting contexts, then updates the running ones. Contexts that end or are stopped
 * are only noted in the reaper lists until RemoveEnded takes them out. The scheduler gives the
 * registered behaviors their updates in turn, while one with m_bBypassScheduler uses its own
 * routine.
 */
#include "cinematics/timelines/ActionTimelineBehavior.h"

#include <algorithm>

#include "assets/AssetCacher.h"
#include "engine/routines/Routine.h"
#include "engine/scene/SceneObject.h"
#include "foundation/logging/Log.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(ActionTimelineBehavior) {
  QORV_FIELDS(m_defaultSetID, m_nMaxActions, m_bBypassScheduler);
}
QORV_DESCRIBE(QorvActionTimelineBehavior) {}
QORV_DESCRIBE(ActionTimelineScheduler) {}
QORV_DESCRIBE(ActorWrapper) {}

LogSubSystem& ActionTimelineBehavior::SubSys = LogSubSystem::Create("ActionTimelineBehavior", LogLevel::All);
Ref<ActionTimelineScheduler> ActionTimelineBehavior::Scheduler;

ActionTimelineBehavior::ActionTimelineBehavior() = default;
ActionTimelineBehavior::~ActionTimelineBehavior() = default;

template <class T>
static bool Contains(const std::vector<Ref<T>>& a_list, const T& a_item) {
  return std::ranges::any_of(a_list, [&](const Ref<T>& a_held) { return a_held == &a_item; });
}

// --- Sets of timelines ---

static Ref<ActionTimelineSet> LoadSet(int32_t a_setID) {
  return a_setID == 0 ? nullptr : AssetCacher::Get().CacheAsset<ActionTimelineSet>(a_setID);
}

void ActionTimelineBehavior::Initialize() {
  if (m_initialized) return;
  const int32_t other = GetDefaultSetIDOverride();
  if (other > 0 && AssetFactory::Get().IsAssetAvailable(other)) m_defaultSetID = other;
  // m_initialized stays false if the set cannot be loaded, so a later call tries again.
  if (!LoadSet(m_defaultSetID)) return;
  m_activeSets = {m_defaultSetID};
  PrepareSet(m_defaultSetID);
  m_initialized = true;
}

void ActionTimelineBehavior::PrepareSet(int32_t a_setID) {
  // A set that is already known keeps its contexts, since some of them may be running.
  const auto [place, isNew] = m_runtimeActionSets.try_emplace(a_setID);
  const Ref<ActionTimelineSet> set = isNew ? LoadSet(a_setID) : nullptr;
  if (!set) return;
  for (const Ref<ActionTimeline>& timeline : set->ActionList()) {
    // If a name occurs twice, the first timeline wins, as in ActionTimelineSet::Find.
    if (!timeline || timeline->GetName().empty() || place->second.contains(timeline->GetName())) continue;
    place->second[timeline->GetName()] = New<Context>(&Owner(), timeline);
  }
}

void ActionTimelineBehavior::SetDefaultSetID(int32_t a_setID) {
  if (LoadSet(a_setID)) m_defaultSetID = a_setID;
}
void ActionTimelineBehavior::ResetDefaultSet(int32_t a_newDefaultSetID) {
  if (!LoadSet(a_newDefaultSetID)) return;
  // Otherwise Initialize would return at once. It replaces m_activeSets, so pushed sets are no
  // longer searched, but their contexts are kept and running ones go on.
  m_initialized = false;
  m_defaultSetID = a_newDefaultSetID;
  RemoveEnded();
  Initialize();
}
void ActionTimelineBehavior::PushSet(int32_t a_setID) {
  if (!LoadSet(a_setID)) return;
  m_activeSets.push_back(a_setID);
  PrepareSet(a_setID);
}
void ActionTimelineBehavior::PopSet() {
  if (m_activeSets.size() > 1) m_activeSets.pop_back();
}

template <class Function>
static void ForEachAction(const ActionTimelineExecutionContext& a_context, Function a_function) {
  // The context has one list of actions for each key frame, so the index fits both.
  for (size_t i = 0; i < a_context.Action()->GetKeyFrames().size(); ++i) {
    for (const Ref<KeyFrameAction>& action : a_context.RuntimeKeyFrameActions(i)) a_function(*action);
  }
}
void ActionTimelineBehavior::PreloadAssetsForActiveSets() {
  for (auto set = m_activeSets.rbegin(); set != m_activeSets.rend(); ++set) {
    for (const auto& [name, context] : m_runtimeActionSets[*set]) {
      ForEachAction(*context, [](KeyFrameAction& a_action) { a_action.PreloadAssets(); });
    }
  }
}
void ActionTimelineBehavior::UnloadAssetsForActiveSets() {
  for (auto set = m_activeSets.rbegin(); set != m_activeSets.rend(); ++set) {
    for (const auto& [name, context] : m_runtimeActionSets[*set]) {
      ForEachAction(*context, [](KeyFrameAction& a_action) { a_action.UnloadAssets(); });
    }
  }
}

// --- Running timelines ---

ActionTimelineExecutionContext* ActionTimelineBehavior::GetAction(const std::string& a_actionName) const {
  for (auto set = m_activeSets.rbegin(); set != m_activeSets.rend(); ++set) {
    const auto prepared = m_runtimeActionSets.find(*set);
    if (prepared == m_runtimeActionSets.end()) return nullptr;
    const auto found = prepared->second.find(a_actionName);
    if (found != prepared->second.end()) return found->second.Get();
  }
  return nullptr;
}

bool ActionTimelineBehavior::IsIdle(const Context& a_context) const {
  // A context in a reaper list counts as idle, although it is still in the other list until
  // RemoveEnded is called.
  const bool runs = Contains(m_currentContextList, a_context) && !Contains(m_currentReaperList, a_context);
  const bool waits = Contains(m_queuedContextList, a_context) && !Contains(m_queuedReaperList, a_context);
  return !runs && !waits;
}

void ActionTimelineBehavior::StartAction(const ActionTimelineParamData& a_actionData,
                                         Context::Del a_onActionCompletedFn) {
  const Ref<Context> context = GetAction(a_actionData.m_actionName);
  if (!context) {
    if (a_onActionCompletedFn) a_onActionCompletedFn(nullptr, true);
    return;
  }
  // Data of an earlier run is dropped, but a context that still runs or waits keeps its data and
  // gets the new data as well.
  if (IsIdle(*context)) context->SetData({});
  if (a_actionData.m_participant) context->AddData(New<EventParticipantCommandData>(a_actionData.m_participant));
  context->AddData(a_actionData.m_data);
  context->SetCallback(std::move(a_onActionCompletedFn));
  StartAction(context, true);
}

bool ActionTimelineBehavior::StartAction(Ref<Context> a_context, bool a_bQueueContext) {
  if (!a_context) return false;
  if (!m_bBypassScheduler && Scheduler) Scheduler->RegisterBehavior(this);
  // The context may still be in the queue if it is started again.
  std::erase(m_queuedReaperList, a_context);
  // A context that is already waiting gets a new place in the queue, not a second one.
  std::erase(m_queuedContextList, a_context);
  // At the front of the queue, RunUpdate starts it even if there is no free place. Of two such
  // requests, the later one is started first.
  if (a_context->Action() && a_context->Action()->ForceRunImmediately()) {
    m_queuedContextList.insert(m_queuedContextList.begin(), std::move(a_context));
    return true;
  }
  if (IsRunningMaxActions()) {
    // With one place, a running context of level 5 and a new one of level 2, the running one is
    // stopped and the new one is queued. If the new one has level 5 too, it waits, or is dropped
    // if a_bQueueContext is false; the result is true even then.
    Context* lowest = GetLowerPriorityContext(*a_context);
    if (lowest != a_context) {
      Stop(*lowest, true);
    } else if (!a_bQueueContext) {
      return true;
    }
  }
  m_queuedContextList.push_back(std::move(a_context));
  return true;
}

// Returns the running context with the lowest priority, or a_context if none has a lower priority than a_context.
ActionTimelineExecutionContext* ActionTimelineBehavior::GetLowerPriorityContext(Context& a_context) const {
  Context* lowest = &a_context;
  for (const Ref<Context>& running : m_currentContextList) {
    if (Contains(m_currentReaperList, *running)) continue;
    if (running->Action()->PriorityLevel() > lowest->Action()->PriorityLevel()) lowest = running.Get();
  }
  return lowest;
}

bool ActionTimelineBehavior::IsRunningMaxActions() const {
  // Contexts in the reaper list no longer take up a place. A negative m_nMaxActions counts as 0,
  // since the cast would turn it into a huge number.
  return m_currentContextList.size() - m_currentReaperList.size() >= static_cast<size_t>(std::max(0, m_nMaxActions));
}

// Ignores contexts that only wait in the queue. If a_bStopContext is false, neither the callback
// nor the Stop of the actions is called.
void ActionTimelineBehavior::Stop(Context& a_context, bool a_bStopContext) {
  if (!Contains(m_currentContextList, a_context) || Contains(m_currentReaperList, a_context)) return;
  // Noted before Stop is called, since the callback may start a timeline and must find this place
  // free.
  m_currentReaperList.emplace_back(&a_context);
  if (a_bStopContext) a_context.Stop();
}

void ActionTimelineBehavior::Stop() {
  // Includes contexts that have already ended: until Leave is called, they still know which key
  // frames have fired, so Stop reaches their actions.
  m_currentReaperList = m_currentContextList;
  m_queuedReaperList = m_queuedContextList;
  // Copied, since callbacks may start other timelines.
  const std::vector<Ref<Context>> running = m_currentReaperList;
  const std::vector<Ref<Context>> waiting = m_queuedReaperList;
  for (const Ref<Context>& context : running) context->Stop();
  for (const Ref<Context>& context : waiting) context->Stop();
}

void ActionTimelineBehavior::RemoveEnded() {
  for (const Ref<Context>& ended : m_currentReaperList) {
    std::erase(m_currentContextList, ended);
    // Must come before the context is started again, because Start and the firing of key frames
    // use the same counter that Leave resets.
    ended->Leave();
  }
  for (const Ref<Context>& ended : m_queuedReaperList) std::erase(m_queuedContextList, ended);
  m_currentReaperList.clear();
  m_queuedReaperList.clear();
}

void ActionTimelineBehavior::StartNextContext() {
  // The queue must not be empty. The context is taken out before Start, because an atomic timeline
  // runs its actions inside Start, and these may change the queue.
  const Ref<Context> next = m_queuedContextList.front();
  m_queuedContextList.erase(m_queuedContextList.begin());
  // A context that was queued again while running is restarted in its old place in the list.
  if (next->Start() && !Contains(m_currentContextList, *next)) m_currentContextList.push_back(next);
}

void ActionTimelineBehavior::RunUpdate() {
  // The contexts subtract this from their clocks: with a start at 7 and a pause from 10 to 12, the
  // time at 12 is 12 - 7 - 2 = 3, the same as at 10.
  if (m_runTimePause) m_pauseOffset += Clock::Step();
  RemoveEnded();
  if (m_runTimePause) return;
  if (!m_bBypassScheduler && !IsRunningAction() && !HasActionsQueued()) {
    if (Scheduler) Scheduler->UnregisterBehavior(this);
    return;
  }
  // The reaper list is empty here, so the size alone tells how many places are taken.
  if (HasActionsQueued() && m_currentContextList.size() < static_cast<size_t>(std::max(0, m_nMaxActions))) {
    StartNextContext();
  }
  if (HasActionsQueued() && m_queuedContextList.front()->Action()->ForceRunImmediately()) StartNextContext();
  // Use an index: actions may call ResetDefaultSet, which removes ended contexts from the list.
  for (size_t i = 0; i < m_currentContextList.size(); ++i) {
    // This reference keeps the context alive if one of its own actions causes it to be removed
    // from the list.
    const Ref<Context> context = m_currentContextList[i];
    if (Contains(m_currentReaperList, *context) || !context->Update(m_pauseOffset)) continue;
    // Checked again, since an action may have stopped its own context during Update.
    if (!Contains(m_currentReaperList, *context)) m_currentReaperList.push_back(context);
  }
}

// --- Lifecycle ---

void ActionTimelineBehavior::OnEnabled() {
  if (!Scheduler) {
    SceneObject* object = SceneObject::New("ActionTimelineScheduler");
    object->SetFlags(ObjectFlags::Hidden | ObjectFlags::NotSavedByEditor | ObjectFlags::NotSavedInBuilds);
    object->KeepAcrossScenes();
    Scheduler = object->Add<ActionTimelineScheduler>();
  }
  if (m_bBypassScheduler) {
    Start(UpdateCR());
  } else if (IsRunningAction() || HasActionsQueued()) {
    // StartAction cannot register a behavior while Scheduler is null, so timelines that were
    // queued by then get their updates through this call.
    Scheduler->RegisterBehavior(this);
  }
}
Routine ActionTimelineBehavior::UpdateCR() {
  for (;;) {
    co_await NextFrame();
    RunUpdate();
  }
}
void ActionTimelineBehavior::OnDisabled() {
  if (!m_bBypassScheduler && Scheduler) Scheduler->UnregisterBehavior(this);
  StopAll();
}
void ActionTimelineBehavior::OnDestroyed() {
  // The contexts are dropped without Stop, so their callbacks are not called here.
  m_currentContextList.clear();
  m_queuedContextList.clear();
  m_currentReaperList.clear();
  m_queuedReaperList.clear();
  m_runtimeActionSets.clear();
}
void ActionTimelineBehavior::OnQuit() {
  Stop();
  RemoveEnded();
  // All behaviors share one scheduler: the first one to quit destroys it, and the others find
  // null.
  if (Scheduler) Destroy(&Scheduler->Owner());
  Scheduler = nullptr;
}

// --- ActionTimelineScheduler ---

void ActionTimelineScheduler::RegisterBehavior(ActionTimelineBehavior* a_behavior) {
  if (!a_behavior) return;
  // The place just before m_front is the end of the ring: [A, B, C] with m_front 1 runs B, C, A.
  // Adding D gives [A, D, B, C] with m_front 2, which runs B, C, A, D.
  if (a_behavior->m_turn == ActionTimelineBehavior::Turn::None) {
    m_processQueue.insert(m_processQueue.begin() + static_cast<ptrdiff_t>(m_front), a_behavior);
    ++m_front;
  }
  a_behavior->m_turn = ActionTimelineBehavior::Turn::Comes;
}
void ActionTimelineScheduler::UnregisterBehavior(ActionTimelineBehavior* a_behavior) {
  // Only marked, because RunUpdate calls this from within OnFrame, where erasing would shift the
  // entries around m_front. OnFrame erases the entry at its next turn unless it has work again.
  if (IsRegistered(*a_behavior)) a_behavior->m_turn = ActionTimelineBehavior::Turn::Last;
}
bool ActionTimelineScheduler::IsRegistered(const ActionTimelineBehavior& a_behavior) {
  return a_behavior.m_turn != ActionTimelineBehavior::Turn::None;
}

void ActionTimelineScheduler::OnFrame() {
  const double start = Clock::Real();
  // Counting down from the initial size gives each behavior at most one turn per frame. The time
  // is checked only between turns, so one long update can exceed the limit.
  for (size_t left = m_processQueue.size(); left > 0 && Clock::Real() - start <= MAX_UPDATE_TIME; --left) {
    if (m_front >= m_processQueue.size()) m_front = 0;
    const Ref<ActionTimelineBehavior> behavior = m_processQueue[m_front];
    using Turn = ActionTimelineBehavior::Turn;
    const bool isNeeded =
        behavior && (behavior->m_turn == Turn::Comes || behavior->IsRunningAction() || behavior->HasActionsQueued());
    if (!isNeeded) {
      if (behavior) behavior->m_turn = Turn::None;
      // m_front now refers to the entry that followed, so it is not advanced.
      m_processQueue.erase(m_processQueue.begin() + static_cast<ptrdiff_t>(m_front));
      continue;
    }
    // The turn and m_front are set before RunUpdate, which may mark this behavior as Last or
    // register others at m_front.
    behavior->m_turn = Turn::Comes;
    ++m_front;
    if (behavior->Owner().Shown()) behavior->RunUpdate();
  }
}

}  // namespace qorv
