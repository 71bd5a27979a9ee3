// Results that move the camera, show or hide the clouds, or return to the player's town.
#pragma once

#include "foundation/math/Vectors.h"
#include "simulation/economy/rules/Result.h"
#include "tutorial/staging/Clouds.h"

namespace qorv {

// Moves to the first building with this template id in the town that is shown. Fails while a map is open, like
// MoveCameraToCitizenResult.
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
// Moves to the first citizen who offers a quest, and stops him there.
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
  float m_distance = 0;  // 0 or less: the default of the camera settings
  float m_duration = 0;  // seconds; below 0: the default of the camera settings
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

// Returns to the player's town, which is loaded again even if it is already shown. Leaves the scouting phase and
// tutorial fights; fails during other fights.
class ReturnHomeRes : public ServerShared::Result {
  QORV_TYPE(ReturnHomeRes, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;
};

}  // namespace qorv
