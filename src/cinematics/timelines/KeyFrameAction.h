// One thing that happens at a moment of a timeline: a camera moves, somebody speaks, a sound plays. Content authors
// them as templates; each run of a timeline has copies of its own (ActionTimelineExecutionContext) and asks them once
// in every update how far they are.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/Ref.h"

namespace qorv {

class ActionTimelineExecutionContext;
class KeyFrame;
class SceneObject;
namespace ServerShared {
class EventParticipant;
}

class KeyFrameAction : public Object {
  QORV_TYPE(KeyFrameAction, Object)
 public:
  enum class ActionStatus : int32_t { UNSTARTED = -1, INCOMPLETE, COMPLETE };
  using enum ActionStatus;

  // While it is not complete its timeline stands still.
  virtual bool Blocking() const { return false; }
  // A new one with the authored fields; what belongs to a run is as in a new one.
  virtual Ref<KeyFrameAction> ShallowClone() const;
  // Called again in each update as long as it gives INCOMPLETE.
  virtual ActionStatus Run(ActionTimelineExecutionContext& /*a_context*/) { return COMPLETE; }
  virtual void Stop(ActionTimelineExecutionContext& /*a_context*/) {}  // the run was broken off
  virtual float GetDuration() const { return 0; }
  virtual void Reset() {}  // before each run
  virtual void PreloadAssets() {}
  virtual void UnloadAssets() {}
  // Once for a copy. The owner has the timelines' behaviour.
  virtual void InitializeAction(SceneObject* /*a_owner*/, KeyFrame* a_parent) { m_parent = a_parent; }

  KeyFrame* Parent() const { return m_parent; }
  std::string KeyFrameName() const;  // these two are empty when it has not been told
  std::string ActionName() const;    // of the timeline

 private:
  KeyFrame* m_parent = nullptr;
};
QORV_ENUM(KeyFrameAction::ActionStatus)

// Chooses among several by what the starter of the timeline knows.
class KeyFrameActionBank : public KeyFrameAction {
  QORV_TYPE(KeyFrameActionBank, KeyFrameAction)
 public:
  virtual Ref<KeyFrameAction> GetAction(ServerShared::EventParticipant& a_participant) = 0;

  Ref<KeyFrameAction> ShallowClone() const override { return nullptr; }  // so it cannot stand in a key frame
  ActionStatus Run(ActionTimelineExecutionContext& a_context) override;
};

// What a run carries: from who started it, or from one of its actions, which finds its own again in the next update.
class ActionTimelineData : public Object {
  QORV_TYPE(ActionTimelineData, Object)
 public:
  // Without an action everybody's counts.
  bool IsOwner(const KeyFrameAction* a_action) const { return !a_action || a_action == m_pOwner; }
  bool HasOwner() const { return m_pOwner != nullptr; }
  void SetOwner(const KeyFrameAction* a_action) { m_pOwner = a_action; }

 private:
  const KeyFrameAction* m_pOwner = nullptr;
};

class EventParticipantCommandData final : public ActionTimelineData {
  QORV_TYPE(EventParticipantCommandData, ActionTimelineData)
 public:
  explicit EventParticipantCommandData(Ref<ServerShared::EventParticipant> a_participant);
  ~EventParticipantCommandData() override;

  Ref<ServerShared::EventParticipant> Participant;
};

// For the animations of an actor.
class CinematicsAnimationData final : public ActionTimelineData {
  QORV_TYPE(CinematicsAnimationData, ActionTimelineData)
 public:
  explicit CinematicsAnimationData(bool a_loops) : LoopAnimation(a_loops) {}

  bool LoopAnimation;
};

}  // namespace qorv
