// Runs a timeline: holds its clock, copies of its actions, and data from the caller and the actions. An
// ActionTimelineBehavior has one context for each of its timelines and uses it for every run.
//
// The clock follows the game clock. Each key frame fires once, in the first update that reaches its time. While a
// blocking action is not complete, the clock is stopped at its key frame.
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

// Additional data that is stored under a number or a name until the run ends.
class ActionTimelineExtendedContextData : public Object {
  QORV_TYPE(ActionTimelineExtendedContextData, Object)
 public:
  virtual void Clear() {}
  ActionTimelineExecutionContext* Owner() const { return m_owner; }
  static int32_t GenerateID(std::string_view a_ID);

  int32_t ID = 0;

 private:
  friend class ActionTimelineExecutionContext;
  ActionTimelineExecutionContext* m_owner = nullptr;  // null after the data was removed from its context
};

class ActionTimelineExecutionContext final : public Object {
  QORV_TYPE(ActionTimelineExecutionContext, Object)
 public:
  // Called once when the run ends. If there is no timeline with the requested name, it is called with a null context
  // and a_wasStopped set to true; in all other cases, a_wasStopped is false.
  using Del = std::function<void(ActionTimelineExecutionContext* a_context, bool a_wasStopped)>;

  // a_sourceObject is the object with the ActionTimelineBehavior that owns this context.
  ActionTimelineExecutionContext(SceneObject* a_sourceObject, Ref<ActionTimeline> a_timeline);
  ~ActionTimelineExecutionContext() override;

  ActionTimeline* Action() const { return m_timeline.Get(); }
  SceneObject* SourceObject() const { return m_sourceObject; }
  const std::vector<Ref<KeyFrameAction>>& RuntimeKeyFrameActions(size_t a_keyFrame) const {
    return m_runtimeKeyFrameActions[a_keyFrame];
  }
  void SetCallback(Del a_callback) { m_callback = std::move(a_callback); }

  // --- Running. a_pauseOffset: the total number of seconds for which the behavior has been paused ---
  bool Start();                         // restarts the timeline; returns false if there is none
  bool Update(float a_pauseOffset);     // returns true when the run has ended
  void Stop();                          // cancels the run and stops all actions that have fired (see SetStopValue)
  void Leave() { m_nextKeyFrame = 0; }  // after this, Stop no longer stops the actions that have fired
  bool IsActive() const { return m_bActive; }
  bool IsBlockingActionBuffered() const;
  float CurrentActionTime() const { return m_currentActionTime; }
  void SetTargetKeyFrame(const KeyFrame* a_keyFrame);  // the next update continues there
  void SetDurationScale(float a_scale) { m_fDurationScale = a_scale; }
  void SetStopValue(bool a_stopsActions) { m_bStopAction = a_stopsActions; }
  void SetAtomic(bool a_atomic) { m_bAtomic = a_atomic; }  // runs all key frames in one update

  // --- Data ---
  void AddData(Ref<ActionTimelineData> a_pData, const KeyFrameAction* a_pOwner = nullptr);
  // Returns the first data of type T or a derived class that belongs to a_pOwner, or any data of that type if a_pOwner
  // is null.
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
  // Removes the first data of exactly this class, not of a derived one.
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
  void ClearExtendedData();  // clears the data, but does not remove it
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
  std::vector<std::vector<Ref<KeyFrameAction>>> m_runtimeKeyFrameActions;  // for each key frame of the timeline

  Del m_callback;
  std::vector<Ref<ActionTimelineData>> m_data;
  std::map<int32_t, Ref<ActionTimelineExtendedContextData>> m_extendedData;

  bool m_bActive = true;
  std::optional<double> m_fStartTime;  // the start in Clock::Game() time; if empty, the next update sets it
  float m_pauseOffset = 0;
  float m_currentActionTime = 0;
  size_t m_nextKeyFrame = 0;
  std::optional<size_t> m_heldAt;  // the key frame at which a blocking action has stopped the clock
  std::optional<size_t> m_targetKeyFrame;
  std::vector<Fired> m_actionBuffer;  // incomplete actions, sorted by key frame

  float m_fDurationScale = 1;  // a factor for the times of key frames
  bool m_bStopAction = true;
  bool m_bAtomic = false;
};

class EventParticipantUtil {
 public:
  // Returns the participant that was passed to StartAction, or a new one, which is not stored.
  static Ref<ServerShared::EventParticipant> GetOrCreateParticipant(const ActionTimelineExecutionContext& a_context);
};

}  // namespace qorv
