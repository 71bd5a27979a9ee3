// Timelines as defined by the content: a set contains named timelines, a timeline contains key frames, and a key frame
// contains the actions that start at its time. They are shared and never change. ActionTimelineExecutionContext runs a
// timeline.
//
//   {"type": "ActionTimelineSet", "id": 7, "m_actionList": [{
//     "m_sName": "PlayCinematic",
//     "m_keyFrames": [{"m_fTime": 0.5, "m_editorActions": [{"type": "CinematicEndAction"}]}]}]}
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/content/TemplateObject.h"
#include "serialization/formats/SerializedList.h"

namespace qorv {

class ActionTimeline;

class KeyFrame final : public Object {
  QORV_TYPE(KeyFrame, Object)
 public:
  KeyFrame();

  ActionTimeline* Parent() const { return m_parent; }
  void Initialize(ActionTimeline* a_parent) { m_parent = a_parent; }
  const std::string& GetName() const { return m_sName; }
  float GetTime() const { return m_fTime; }  // seconds from the start of the timeline
  float GetDuration();
  SerializedList& ActionTemplates() { return m_editorActions; }
  // Returns the first action of type T or a derived class, or null.
  template <class T>
  T* FindKeyFrameActionByType() {
    for (auto it = m_editorActions.GetIterator<T>(); it.MoveNextNotNull();) return it.Item();
    return nullptr;
  }

 private:
  // Set by the content.
  std::string m_sName;
  float m_fTime = 0;
  SerializedList m_editorActions;

  ActionTimeline* m_parent = nullptr;
};

class ActionTimeline final : public Object {
  QORV_TYPE(ActionTimeline, Object)
 public:
  ActionTimeline();

  const std::string& GetName() const { return m_sName; }
  // A smaller value means a higher priority.
  int32_t PriorityLevel() const { return m_nPriorityLevel; }
  bool QueueAction() const { return m_bQueueAction; }
  // If true, the timeline starts in the next update, in parallel with any others.
  bool ForceRunImmediately() const { return m_bForceRunImmediately; }

  // Must be called before the functions below. Further calls do nothing.
  void OnPostLoad();
  const std::vector<Ref<KeyFrame>>& GetKeyFrames() const { return m_sortedKeyFrames; }  // sorted by time
  bool HasKeyFrames() const { return !m_sortedKeyFrames.empty(); }
  float GetLastKeyFrameTime() const { return m_fLastKeyFrameTime; }
  float GetDuration() const;
  KeyFrame* FindKeyFrame(std::string_view a_name) const;

 private:
  // Set by the content.
  std::string m_sName;
  int32_t m_nPriorityLevel = 0;
  bool m_bQueueAction = false;
  bool m_bForceRunImmediately = false;
  SerializedList m_keyFrames;

  std::vector<Ref<KeyFrame>> m_sortedKeyFrames;
  float m_fLastKeyFrameTime = 0;
};

class ActionTimelineSet final : public TemplateObject {
  QORV_TYPE(ActionTimelineSet, TemplateObject)
 public:
  const std::vector<Ref<ActionTimeline>>& ActionList() const { return m_actionList; }
  void AddActionTimeline(Ref<ActionTimeline> a_timeline) { m_actionList.push_back(std::move(a_timeline)); }
  // Returns the first timeline with this name, or null. OnPostLoad has been called for it.
  ActionTimeline* Find(std::string_view a_name) const;

 private:
  std::vector<Ref<ActionTimeline>> m_actionList;  // set by the content
};

}  // namespace qorv
