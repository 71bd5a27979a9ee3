// Actions that work on any CinematicsStage: moving elements and the camera, playing music and sounds, and ending the
// cinematic.
#pragma once

#include <string>

#include "cinematics/actions/CinematicAction.h"
#include "client/sound/SoundGroup.h"

namespace qorv {

enum class CinematicElementCategory : int32_t;

class CinematicCameraInterpolateAction final : public CinematicAction {
  QORV_TYPE(CinematicCameraInterpolateAction, CinematicAction)
 public:
  CinematicCameraInterpolateAction() { m_blocking = true; }
  ActionStatus Run(ActionTimelineExecutionContext& a_context) override;

 private:
  float m_duration = 0;
  std::string m_transformKey;
  std::string m_easingKey;
};

class CinematicInterpolateElementAction final : public CinematicAction {
  QORV_TYPE(CinematicInterpolateElementAction, CinematicAction)
 public:
  CinematicInterpolateElementAction() { m_blocking = true; }
  ActionStatus Run(ActionTimelineExecutionContext& a_context) override;

 private:
  CinematicElementCategory m_objectCategory{};
  float m_duration = 0;
  // For the camera, this is the target transform, and m_transformKey is ignored, but must not be empty.
  std::string m_elementKey;
  std::string m_transformKey;
  std::string m_easingKey;
};

class CinematicSetPositionAction final : public CinematicAction {
  QORV_TYPE(CinematicSetPositionAction, CinematicAction)
 public:
  ActionStatus Run(ActionTimelineExecutionContext& a_context) override;

 private:
  CinematicElementCategory m_objectCategory{};
  std::string m_objectKey;
  std::string m_transformKey;
};

class CinematicSetScaleAction final : public CinematicAction {
  QORV_TYPE(CinematicSetScaleAction, CinematicAction)
 public:
  ActionStatus Run(ActionTimelineExecutionContext& a_context) override;

 private:
  CinematicElementCategory m_objectCategory{};
  std::string m_objectKey;
  std::string m_transformKey;
};

class CinematicCameraShakeAction final : public CinematicAction {
  QORV_TYPE(CinematicCameraShakeAction, CinematicAction)
 public:
  ActionStatus Run(ActionTimelineExecutionContext& a_context) override;

 private:
  std::string m_cameraAnimation;
};

// Music and sounds stop if the cinematic is skipped or cancelled, but not at its regular end.
class CinematicMusicAction final : public CinematicAction {
  QORV_TYPE(CinematicMusicAction, CinematicAction)
 public:
  ActionStatus Run(ActionTimelineExecutionContext& a_context) override;
  void Stop(ActionTimelineExecutionContext& a_context) override;

 private:
  std::string m_audioName;
};

class CinematicPlaySoundAction final : public CinematicAction {
  QORV_TYPE(CinematicPlaySoundAction, CinematicAction)
 public:
  ActionStatus Run(ActionTimelineExecutionContext& a_context) override;
  void Stop(ActionTimelineExecutionContext& a_context) override;

 private:
  Ref<SpecificSoundGroup> m_soundInfo = New<SpecificSoundGroup>();
  std::string m_transformKey;  // the position of the sound; empty: none
};

class CinematicEndAction final : public CinematicAction {
  QORV_TYPE(CinematicEndAction, CinematicAction)
 public:
  ActionStatus Run(ActionTimelineExecutionContext& a_context) override;
};

}  // namespace qorv
