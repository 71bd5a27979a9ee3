// Something that happens at a key frame of a timeline, for example a move of the camera, a speech bubble or a sound.
// The content defines actions as templates. ActionTimelineExecutionContext copies them and calls Run in every update
// until they are complete.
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

  // If true, the timeline waits until the action is complete.
  virtual bool Blocking() const { return false; }
  // Returns a copy with the authored fields. All other fields have their initial values.
  virtual Ref<KeyFrameAction> ShallowClone() const;
  // Called again in every update while it returns INCOMPLETE.
  virtual ActionStatus Run(ActionTimelineExecutionContext& /*a_context*/) { return COMPLETE; }
  virtual void Stop(ActionTimelineExecutionContext& /*a_context*/) {}  // called when the run is cancelled
  virtual float GetDuration() const { return 0; }
  virtual void Reset() {}  // called when the timeline starts, before any action runs
  virtual void PreloadAssets() {}
  virtual void UnloadAssets() {}
  // Called once for each copy. a_owner is the object with the ActionTimelineBehavior.
  virtual void InitializeAction(SceneObject* /*a_owner*/, KeyFrame* a_parent) { m_parent = a_parent; }

  KeyFrame* Parent() const { return m_parent; }
  std::string KeyFrameName() const;  // empty before InitializeAction, like ActionName
  std::string ActionName() const;    // the name of the timeline

 private:
  KeyFrame* m_parent = nullptr;
};
QORV_ENUM(KeyFrameAction::ActionStatus)

// Chooses one of several actions, depending on the participant that was passed to StartAction.
class KeyFrameActionBank : public KeyFrameAction {
  QORV_TYPE(KeyFrameActionBank, KeyFrameAction)
 public:
  virtual Ref<KeyFrameAction> GetAction(ServerShared::EventParticipant& a_participant) = 0;

  // A bank cannot be used directly in a key frame.
  Ref<KeyFrameAction> ShallowClone() const override { return nullptr; }
  ActionStatus Run(ActionTimelineExecutionContext& a_context) override;
};

// Data of a run. It is added by the caller that starts the timeline, or by an action, to keep its state between
// updates.
class ActionTimelineData : public Object {
  QORV_TYPE(ActionTimelineData, Object)
 public:
  // Also returns true if a_action is null.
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

// Passed to the timelines that animate an actor.
class CinematicsAnimationData final : public ActionTimelineData {
  QORV_TYPE(CinematicsAnimationData, ActionTimelineData)
 public:
  explicit CinematicsAnimationData(bool a_loops) : LoopAnimation(a_loops) {}

  bool LoopAnimation;
};

}  // namespace qorv
