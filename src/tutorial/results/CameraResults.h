// Effects that move the camera, part the clouds or bring the player home.
#pragma once

#include "foundation/math/Vectors.h"
#include "simulation/economy/rules/Result.h"
#include "tutorial/staging/Clouds.h"

namespace qorv {

// The first one of that kind in the town that is shown. Not while a map is open, as with the citizen.
class MoveCameraToBuildingRes : public ServerShared::Result {
  QORV_TYPE(MoveCameraToBuildingRes, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  int32_t m_templateID = 0;
  Vector3 m_offset;
};
class MoveCameraToCitizenResult : public ServerShared::Result {
  QORV_TYPE(MoveCameraToCitizenResult, ServerShared::Result)
 public:
  MoveCameraToCitizenResult() = default;
  MoveCameraToCitizenResult(int32_t a_citID, Vector3 a_offset) : m_citID(a_citID), m_offset(a_offset) {}
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  int32_t m_citID = 0;
  Vector3 m_offset;
};
// The first citizen who offers a quest; he waits there.
class MoveCameraToAndStopQuestCitResult : public ServerShared::Result {
  QORV_TYPE(MoveCameraToAndStopQuestCitResult, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  Vector3 m_offset;
};
class MoveCameraToPositionResult : public ServerShared::Result {
  QORV_TYPE(MoveCameraToPositionResult, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  Vector3 m_position;
  float m_distance = 0;  // up to 0: that of the settings
  float m_duration = 0;  // seconds; below 0: that of the settings
};

class PlayCloudsResult : public ServerShared::Result {
  QORV_TYPE(PlayCloudsResult, ServerShared::Result)
 public:
  using CloudAnimation = Clouds::Animation;
  using CameraZoom = Clouds::Zoom;
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  CloudAnimation m_animType = CloudAnimation::AWAY;
  CameraZoom m_zoomType = CameraZoom::IN;
};

// The home town is made anew, also when it is shown already.
class ReturnHomeRes : public ServerShared::Result {
  QORV_TYPE(ReturnHomeRes, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;
};

}  // namespace qorv
