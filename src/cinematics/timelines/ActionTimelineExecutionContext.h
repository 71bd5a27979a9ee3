// One timeline as it runs: its clock, copies of its actions, and what starter and actions keep with it. A behaviour
// (ActionTimelineBehavior) has one for each of its timelines and uses it for every run.
//
// The clock follows the game's. Each key frame fires once, in the first update that reaches its time. While a blocking
// action is not complete the clock stands still at its key frame.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string_view>
#include <vector>

#include "cinematics/timelines/ActionTimeline.h"
#include "cinematics/timelines/KeyFrameAction.h"

namespace qorv {

class ActionTimelineExecutionContext;

// Kept under a number or a name until the run ends.
class ActionTimelineExtendedContextData : public Object {
  QORV_TYPE(ActionTimelineExtendedContextData, Object)
 public:
  virtual void Clear() {}
  ActionTimelineExecutionContext* Owner() const { return m_owner; }
  static int32_t GenerateID(std::string_view a_ID);

  int32_t ID = 0;

 private:
  friend class ActionTimelineExecutionContext;
  ActionTimelineExecutionContext* m_owner = nullptr;  // none once it was let go
};

class ActionTimelineExecutionContext final : public Object {
  QORV_TYPE(ActionTimelineExecutionContext, Object)
 public:
  // Called once when the run ends. Without a context there was no timeline of that name, and only then a_wasStopped is
  // true.
  using Del = std::function<void(ActionTimelineExecutionContext* a_context, bool a_wasStopped)>;

  // The object has the behaviour, which owns this.
  ActionTimelineExecutionContext(SceneObject* a_sourceObject, Ref<ActionTimeline> a_timeline);
  ~ActionTimelineExecutionContext() override;

  ActionTimeline* Action() const { return m_timeline.Get(); }
  SceneObject* SourceObject() const { return m_sourceObject; }
  const std::vector<Ref<KeyFrameAction>>& RuntimeKeyFrameActions(size_t a_keyFrame) const {
    return m_runtimeKeyFrameActions[a_keyFrame];
  }
  void SetCallback(Del a_callback) { m_callback = std::move(a_callback); }

  // --- The run. a_pauseOffset: seconds for which the behaviour was paused so far ---
  bool Start();                         // anew; false without a timeline
  bool Update(float a_pauseOffset);     // whether it is over
  void Stop();                          // breaks it off, with all that has fired
  void Leave() { m_nextKeyFrame = 0; }  // what has fired is no longer stopped
  bool IsActive() const { return m_bActive; }
  bool IsBlockingActionBuffered() const;
  float CurrentActionTime() const { return m_currentActionTime; }
  void SetTargetKeyFrame(const KeyFrame* a_keyFrame);  // goes on there at the next update
  void SetDurationScale(float a_scale) { m_fDurationScale = a_scale; }
  void SetStopValue(bool a_stopsActions) { m_bStopAction = a_stopsActions; }
  void SetAtomic(bool a_atomic) { m_bAtomic = a_atomic; }  // all of it in one update

  // --- What it carries ---
  void AddData(Ref<ActionTimelineData> a_pData, const KeyFrameAction* a_pOwner = nullptr);
  // The first of the class or a derived one, of that owner or, without one, of anybody.
  template <class T>
  T* GetDataByType(const KeyFrameAction* a_pOwner = nullptr) const {
    for (const Ref<ActionTimelineData>& data : m_data) {
      if (T* found = data->IsOwner(a_pOwner) ? As<T>(data.Get()) : nullptr) return found;
    }
    return nullptr;
  }
  template <class T>
  void GetDataByType(std::vector<T*>& pResults, const KeyFrameAction* a_pOwner = nullptr) const {
    for (const Ref<ActionTimelineData>& data : m_data) {
      if (T* found = data->IsOwner(a_pOwner) ? As<T>(data.Get()) : nullptr) pResults.push_back(found);
    }
  }
  void RemoveData(const ActionTimelineData* a_pData);
  // The first of exactly that class.
  template <class T>
  bool RemoveDataByType() {
    return RemoveDataByType(T::StaticType());
  }
  bool RemoveDataByType(const TypeInfo& a_type);
  const std::vector<Ref<ActionTimelineData>>& GetActionDataList() const { return m_data; }
  void SetData(std::vector<Ref<ActionTimelineData>> a_data) { m_data = std::move(a_data); }

  void AddExtendedData(int32_t a_ID, Ref<ActionTimelineExtendedContextData> a_data);
  void AddExtendedData(std::string_view a_ID, Ref<ActionTimelineExtendedContextData> a_data);
  template <class T>
  T* GetExtendedDataByType(int32_t a_ID) const {
    const auto found = m_extendedData.find(a_ID);
    return found == m_extendedData.end() ? nullptr : As<T>(found->second.Get());
  }
  void ClearExtendedData();  // the entries stay
  void CleanUp();

 private:
  struct Fired {
    size_t keyFrame;
    Ref<KeyFrameAction> action;
  };

  void Rebase(float a_time);
  bool UpdateActionBuffer();
  bool FireKeyFrames();
  void ExecuteActions(size_t a_keyFrame);
  void CallDelegate();

  SceneObject* const m_sourceObject;
  const Ref<ActionTimeline> m_timeline;
  std::vector<std::vector<Ref<KeyFrameAction>>> m_runtimeKeyFrameActions;  // beside the timeline's key frames

  Del m_callback;
  std::vector<Ref<ActionTimelineData>> m_data;
  std::map<int32_t, Ref<ActionTimelineExtendedContextData>> m_extendedData;

  bool m_bActive = true;
  std::optional<double> m_fStartTime;  // where time 0 lies on the game clock; none: the next update finds it
  float m_pauseOffset = 0;
  float m_currentActionTime = 0;
  size_t m_nextKeyFrame = 0;
  std::optional<size_t> m_heldAt;  // the key frame whose blocking actions hold the clock
  std::optional<size_t> m_targetKeyFrame;
  std::vector<Fired> m_actionBuffer;  // what is not complete, by key frame

  float m_fDurationScale = 1;  // of the times of key frames
  bool m_bStopAction = true;
  bool m_bAtomic = false;
};

class EventParticipantUtil {
 public:
  // What the starter handed in, else a new one, which is not kept.
  static Ref<ServerShared::EventParticipant> GetOrCreateParticipant(const ActionTimelineExecutionContext& a_context);
};

}  // namespace qorv
