/*
 * Drives a timeline through a run: fires the actions of its key frames and runs the incomplete
 * ones again until they are complete. Start resets the state; each Update first runs the buffered
 * actions, then moves the clock and fires the key frames that are due. A blocking action in
 * m_actionBuffer holds the clock by means of m_bActive and m_heldAt. Actions receive the context
 * and may stop it or request a jump, so the loops check the state after running them. A run ends
 * through Update or Stop, which both call the callback and then remove the extended data.
 */
#include "cinematics/timelines/ActionTimelineExecutionContext.h"

#include <algorithm>
#include <cmath>

#include "foundation/ids/HashAlgorithms.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/rules/EventParticipant.h"

namespace qorv {

QORV_DESCRIBE(ActionTimelineExtendedContextData) {}
QORV_DESCRIBE(ActionTimelineExecutionContext) {}

int32_t ActionTimelineExtendedContextData::GenerateID(std::string_view a_ID) {
  // Names and numbers share one map, so a name whose hash equals a number in use replaces the data
  // stored there.
  return a_ID.empty() ? 0 : static_cast<int32_t>(HashAlgorithms::MakeStringID(a_ID));
}

ActionTimelineExecutionContext::ActionTimelineExecutionContext(SceneObject* a_sourceObject,
                                                               Ref<ActionTimeline> a_timeline)
    : m_sourceObject(a_sourceObject), m_timeline(std::move(a_timeline)) {
  if (!m_timeline) return;
  m_timeline->OnPostLoad();
  size_t count = 0;
  for (const Ref<KeyFrame>& keyFrame : m_timeline->GetKeyFrames()) {
    keyFrame->Initialize(m_timeline.Get());
    // Added even for a key frame without actions, so that the indices match GetKeyFrames. The
    // actions are copied because the timeline is shared, while each context resets and runs its
    // own.
    std::vector<Ref<KeyFrameAction>>& copies = m_runtimeKeyFrameActions.emplace_back();
    for (auto it = keyFrame->ActionTemplates().GetIterator<KeyFrameAction>(); it.MoveNextNotNull();) {
      Ref<KeyFrameAction> copy = it.Item()->ShallowClone();
      if (!copy) continue;
      copy->InitializeAction(m_sourceObject, keyFrame.Get());
      copies.push_back(std::move(copy));
    }
    count += copies.size();
  }
  m_actionBuffer.reserve(count);
}

ActionTimelineExecutionContext::~ActionTimelineExecutionContext() {
  // The data may still be referenced elsewhere and must not point to a destroyed context.
  for (const auto& [id, data] : m_extendedData) data->m_owner = nullptr;
}

// --- Running ---

bool ActionTimelineExecutionContext::Start() {
  if (!m_timeline) return false;
  // Drops what actions added in an earlier run. Data from the caller was added without an owner
  // and stays.
  std::erase_if(m_data, [](const Ref<ActionTimelineData>& a_data) { return a_data->HasOwner(); });
  m_actionBuffer.clear();
  for (const auto& copies : m_runtimeKeyFrameActions) {
    for (const Ref<KeyFrameAction>& copy : copies) copy->Reset();
  }
  // Left empty so that the clock begins with the first Update, not here.
  m_fStartTime.reset();
  m_heldAt.reset();
  m_currentActionTime = 0;
  m_nextKeyFrame = 0;
  m_bActive = true;
  // The result is not needed: if the run ends here, the next Update finds nothing left to do and
  // returns true.
  if (m_bAtomic) Update(0);
  return true;
}

void ActionTimelineExecutionContext::Rebase(float a_time) {
  // Chooses the start so that Update computes a_time at this moment: at 20, with 2 s of pauses and
  // a_time 0.5, the start is 17.5, and 20 - 17.5 - 2 = 0.5.
  m_currentActionTime = a_time;
  m_fStartTime = Clock::Game() - m_pauseOffset - a_time;
}

bool ActionTimelineExecutionContext::Update(float a_pauseOffset) {
  if (!m_timeline) return true;
  m_pauseOffset = a_pauseOffset;
  bool isDone = UpdateActionBuffer();
  if (m_bActive) {
    if (m_bAtomic) {
      // Late enough for every key frame: with the last one at 3, a scale of 2 gives 6, and a scale
      // of 0.5 gives 3, where 1.5 would do.
      m_currentActionTime = m_timeline->GetLastKeyFrameTime() * std::max(1.0f, m_fDurationScale);
    } else {
      if (!m_fStartTime) Rebase(m_currentActionTime);
      const double time = Clock::Game() - *m_fStartTime - m_pauseOffset;
      m_currentActionTime = std::max(m_currentActionTime, static_cast<float>(time));
    }
    // Called even if buffered actions are left, since only blocking ones hold back later key
    // frames.
    const bool haveAllFired = FireKeyFrames();
    isDone = isDone && haveAllFired && m_actionBuffer.empty() && !m_targetKeyFrame;
  }
  if (!isDone) return false;
  // The callback comes before CleanUp, so it can still read the extended data.
  CallDelegate();
  CleanUp();
  return true;
}

// Runs all incomplete actions once, but not those of key frames after a blocking one. Returns true if none is left.
bool ActionTimelineExecutionContext::UpdateActionBuffer() {
  std::optional<size_t> blocked;
  for (size_t i = 0; i < m_actionBuffer.size();) {
    // A copy, since Run may lead to Stop, which clears the buffer.
    const Fired fired = m_actionBuffer[i];
    // If the buffer holds actions of key frames 1, 1 and 2 and the first one blocks, the second
    // still runs and the third waits.
    if (blocked && fired.keyFrame != *blocked) break;
    const bool isComplete = fired.action->Run(*this) == KeyFrameAction::COMPLETE;
    if (i >= m_actionBuffer.size()) return true;  // the action has stopped the run
    if (isComplete) {
      m_actionBuffer.erase(m_actionBuffer.begin() + static_cast<ptrdiff_t>(i));
    } else {
      if (fired.action->Blocking()) blocked = fired.keyFrame;
      ++i;
    }
  }
  // Stop resets m_heldAt, so a stopped run does not become active again here.
  if (m_heldAt && !IsBlockingActionBuffered()) {
    m_bActive = true;
    Rebase(m_timeline->GetKeyFrames()[*m_heldAt]->GetTime());
    m_heldAt.reset();
  }
  return m_actionBuffer.empty();
}

bool ActionTimelineExecutionContext::FireKeyFrames() {
  const std::vector<Ref<KeyFrame>>& keyFrames = m_timeline->GetKeyFrames();
  if (m_targetKeyFrame) {
    // The jump may go forwards or backwards; key frames that it passes over do not fire.
    m_nextKeyFrame = *std::exchange(m_targetKeyFrame, std::nullopt);
    Rebase(keyFrames[m_nextKeyFrame]->GetTime() * m_fDurationScale);
  }
  while (m_nextKeyFrame < keyFrames.size()) {
    const size_t index = m_nextKeyFrame;
    const float time = keyFrames[index]->GetTime() * m_fDurationScale;
    if (time > m_currentActionTime) return false;
    // Advanced before the actions run, so that a Stop called by one of them reaches this key frame
    // too.
    ++m_nextKeyFrame;
    // The comparison above is false for NaN, so without this line such a key frame would fire.
    if (std::isnan(time)) continue;
    ExecuteActions(index);
    // True if an action has stopped the run, false if it has requested a jump, which the next
    // update makes.
    if (!m_bActive || m_targetKeyFrame) return !m_targetKeyFrame;
    if (!IsBlockingActionBuffered()) continue;
    m_bActive = false;
    m_heldAt = index;
    return false;
  }
  return true;
}

void ActionTimelineExecutionContext::ExecuteActions(size_t a_keyFrame) {
  for (const Ref<KeyFrameAction>& action : m_runtimeKeyFrameActions[a_keyFrame]) {
    if (!m_bActive) return;  // an action has stopped the run
    if (action->Run(*this) != KeyFrameAction::INCOMPLETE || !m_bActive) continue;
    // After a jump back, the buffer may hold later key frames: with 0, 2, 2 in it, an action of
    // key frame 1 goes to index 1.
    const auto place = std::ranges::upper_bound(m_actionBuffer, a_keyFrame, {}, &Fired::keyFrame);
    m_actionBuffer.insert(place, {a_keyFrame, action});
  }
}

bool ActionTimelineExecutionContext::IsBlockingActionBuffered() const {
  return std::ranges::any_of(m_actionBuffer, [](const Fired& a_fired) { return a_fired.action->Blocking(); });
}

void ActionTimelineExecutionContext::SetTargetKeyFrame(const KeyFrame* a_keyFrame) {
  // A key frame that is null or not in this timeline therefore only cancels an earlier request.
  m_targetKeyFrame.reset();
  if (!m_timeline) return;
  const std::vector<Ref<KeyFrame>>& keyFrames = m_timeline->GetKeyFrames();
  const auto found = std::ranges::find(keyFrames, a_keyFrame, &Ref<KeyFrame>::Get);
  if (found != keyFrames.end()) m_targetKeyFrame = static_cast<size_t>(found - keyFrames.begin());
}

// Covers the key frames below m_nextKeyFrame, including actions that are already complete. The
// counter is set to 0 before the loop, so a nested or second call does not stop them again.
void ActionTimelineExecutionContext::Stop() {
  // Stop the actions that have fired, beginning with the last key frame.
  for (size_t i = m_bStopAction ? std::exchange(m_nextKeyFrame, 0) : 0; i-- > 0;) {
    for (const Ref<KeyFrameAction>& action : m_runtimeKeyFrameActions[i]) action->Stop(*this);
  }
  m_actionBuffer.clear();
  m_heldAt.reset();
  m_targetKeyFrame.reset();
  m_bActive = false;
  CallDelegate();
  CleanUp();
}

void ActionTimelineExecutionContext::CallDelegate() {
  // Emptied before the call, so that a callback runs only once and one that is set during the call
  // is kept.
  if (const Del callback = std::exchange(m_callback, nullptr)) callback(this, false);
}

// --- Data ---

void ActionTimelineExecutionContext::AddData(Ref<ActionTimelineData> a_pData, const KeyFrameAction* a_pOwner) {
  if (!a_pData) return;
  a_pData->SetOwner(a_pOwner);
  m_data.push_back(std::move(a_pData));
}
void ActionTimelineExecutionContext::RemoveData(const ActionTimelineData* a_pData) {
  const auto found = std::ranges::find(m_data, a_pData, &Ref<ActionTimelineData>::Get);
  if (found != m_data.end()) m_data.erase(found);
}
bool ActionTimelineExecutionContext::RemoveDataByType(const TypeInfo& a_type) {
  const auto found =
      std::ranges::find_if(m_data, [&](const Ref<ActionTimelineData>& a_data) { return &a_data->Type() == &a_type; });
  if (found == m_data.end()) return false;
  m_data.erase(found);
  return true;
}

void ActionTimelineExecutionContext::AddExtendedData(int32_t a_ID, Ref<ActionTimelineExtendedContextData> a_data) {
  if (!a_data) return;
  a_data->m_owner = this;
  a_data->ID = a_ID;
  m_extendedData[a_ID] = std::move(a_data);
}
void ActionTimelineExecutionContext::AddExtendedData(std::string_view a_ID,
                                                     Ref<ActionTimelineExtendedContextData> a_data) {
  AddExtendedData(ActionTimelineExtendedContextData::GenerateID(a_ID), std::move(a_data));
}
void ActionTimelineExecutionContext::ClearExtendedData() {
  for (const auto& [id, data] : m_extendedData) data->Clear();
}
void ActionTimelineExecutionContext::CleanUp() {
  // Comes before the owners are reset, so that Clear can still use Owner(). The list m_data is not
  // changed.
  ClearExtendedData();
  for (const auto& [id, data] : m_extendedData) data->m_owner = nullptr;
  m_extendedData.clear();
}

Ref<ServerShared::EventParticipant> EventParticipantUtil::GetOrCreateParticipant(
    const ActionTimelineExecutionContext& a_context) {
  const auto* data = a_context.GetDataByType<EventParticipantCommandData>();
  // An entry without a participant is treated like a missing one.
  return data && data->Participant ? data->Participant : New<ServerShared::EventParticipant>();
}

}  // namespace qorv
