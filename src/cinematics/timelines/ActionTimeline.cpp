/*
 * Puts the key frames of a timeline in time order and answers queries about names and durations.
 * OnPostLoad copies the serialized list into m_sortedKeyFrames, from which GetDuration and
 * FindKeyFrame read, so it must run first. ActionTimelineSet::Find calls it for the timeline that
 * it returns.
 */
#include "cinematics/timelines/ActionTimeline.h"

#include <algorithm>
#include <cmath>

#include "cinematics/timelines/KeyFrameAction.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(KeyFrame) {
  QORV_FIELDS(m_sName, m_fTime, m_editorActions);
}
QORV_DESCRIBE(ActionTimeline) {
  QORV_FIELDS(m_sName, m_nPriorityLevel, m_bQueueAction, m_bForceRunImmediately, m_keyFrames);
}
QORV_DESCRIBE(ActionTimelineSet) {
  QORV_FIELDS(m_actionList);
}

KeyFrame::KeyFrame() : m_editorActions(KeyFrameAction::StaticType()) {}

float KeyFrame::GetDuration() {
  float duration = 0;
  for (auto it = m_editorActions.GetIterator<KeyFrameAction>(); it.MoveNextNotNull();) {
    duration += it.Item()->GetDuration();
  }
  return duration;
}

ActionTimeline::ActionTimeline() : m_keyFrames(KeyFrame::StaticType()) {}

void ActionTimeline::OnPostLoad() {
  if (HasKeyFrames()) return;
  for (auto it = m_keyFrames.GetIterator<KeyFrame>(); it.MoveNextNotNull();) m_sortedKeyFrames.push_back(it.Item());
  // Key frames whose time is not a number come first.
  std::ranges::stable_sort(m_sortedKeyFrames, [](const Ref<KeyFrame>& a_left, const Ref<KeyFrame>& a_right) {
    // NaN needs its own rule: with a plain left < right it would be equivalent to every time,
    // which is not a valid order for a sort.
    const float left = a_left->GetTime();
    const float right = a_right->GetTime();
    return std::isnan(left) ? !std::isnan(right) : left < right;
  });
  // fmax ignores NaN, so the value is 0 if no key frame has a valid time.
  if (HasKeyFrames()) m_fLastKeyFrameTime = std::fmax(0.0f, m_sortedKeyFrames.back()->GetTime());
}

float ActionTimeline::GetDuration() const {
  // Adds up the actions as if they ran one after another: a last key frame at 2 s and actions of 1
  // s and 3 s give 6 s.
  float duration = m_fLastKeyFrameTime;
  for (const Ref<KeyFrame>& keyFrame : m_sortedKeyFrames) duration += keyFrame->GetDuration();
  return duration;
}

KeyFrame* ActionTimeline::FindKeyFrame(std::string_view a_name) const {
  const auto found = std::ranges::find(m_sortedKeyFrames, a_name, &KeyFrame::GetName);
  return found == m_sortedKeyFrames.end() ? nullptr : found->Get();
}

ActionTimeline* ActionTimelineSet::Find(std::string_view a_name) const {
  for (const Ref<ActionTimeline>& timeline : m_actionList) {
    if (!timeline || timeline->GetName() != a_name) continue;
    timeline->OnPostLoad();
    return timeline.Get();
  }
  return nullptr;
}

}  // namespace qorv
