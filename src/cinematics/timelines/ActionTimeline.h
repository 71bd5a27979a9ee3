// Timelines as content authors them: a set of named ones, each with key frames, each of those with the actions that
// begin at its time. They are shared and never change; what runs is a context (ActionTimelineExecutionContext).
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
class KeyFrameAction;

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
  // The first of the class or a derived one.
  template <class T>
  T* FindKeyFrameActionByType() {
    for (auto it = m_editorActions.GetIterator<T>(); it.MoveNextNotNull();) return it.Item();
    return nullptr;
  }

 private:
  // Set in the content.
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
  // The smaller, the more urgent.
  int32_t PriorityLevel() const { return m_nPriorityLevel; }
  bool QueueAction() const { return m_bQueueAction; }
  // Starts at once beside whatever runs.
  bool ForceRunImmediately() const { return m_bForceRunImmediately; }

  // Before anything below is asked for. Later calls do nothing.
  void OnPostLoad();
  const std::vector<Ref<KeyFrame>>& GetKeyFrames() const { return m_sortedKeyFrames; }  // by time
  bool HasKeyFrames() const { return !m_sortedKeyFrames.empty(); }
  float GetLastKeyFrameTime() const { return m_fLastKeyFrameTime; }
  float GetDuration() const;
  KeyFrame* FindKeyFrame(std::string_view a_name) const;

 private:
  // Set in the content.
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
  // The first of that name, ready to be asked; may be none.
  ActionTimeline* Find(std::string_view a_name) const;

 private:
  std::vector<Ref<ActionTimeline>> m_actionList;  // set in the content
};

}  // namespace qorv
