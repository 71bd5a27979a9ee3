// Effects on what the player sees of his town and the map, and on values that a tutorial sets: the camera flies, a
// citizen stands still to be tapped, a unit takes its seat, the next tutorial waits for its turn.
#pragma once

#include "foundation/math/Vectors.h"
#include "simulation/economy/rules/Result.h"

namespace qorv {

class TutorialSequence;

class ZoomCameraResult : public ServerShared::Result {
  QORV_TYPE(ZoomCameraResult, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  Vector3 m_zoomTarget;
  float m_zoomStartDistance = 0;
  float m_zoomEndDistance = 0;
  float m_zoomDuration = 0;  // seconds
};

// Not while a map is open.
class StopCitizenResult : public ServerShared::Result {
  QORV_TYPE(StopCitizenResult, ServerShared::Result)
 public:
  StopCitizenResult() = default;
  StopCitizenResult(int32_t a_citID, bool a_turnTowardsCamera)
      : m_citID(a_citID), m_turnTowardsCamera(a_turnTowardsCamera) {}
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  int32_t m_citID = 0;
  bool m_turnTowardsCamera = false;
};

// Puts down the building that is being moved; where it cannot stand, it goes back.
class PlaceSelectedBuildingRes : public ServerShared::Result {
  QORV_TYPE(PlaceSelectedBuildingRes, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;
};

class RefreshQuestsResult : public ServerShared::Result {
  QORV_TYPE(RefreshQuestsResult, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;
};

// The map takes no taps while it is pressed.
class SetMapButtonPressedRes : public ServerShared::Result {
  QORV_TYPE(SetMapButtonPressedRes, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  bool m_pressed = false;
};
class SetRegionLockStateResult : public ServerShared::Result {
  QORV_TYPE(SetRegionLockStateResult, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  bool m_locked = false;
  int32_t m_regionID = 0;
};

// These two are not told to the server.
class SetPlayerToTutorialPvPBandResult : public ServerShared::Result {
  QORV_TYPE(SetPlayerToTutorialPvPBandResult, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  int32_t m_bandLevel = 0;
  int32_t m_VictoryPts = 0;
};
class SetUnitInSlotRes : public ServerShared::Result {
  QORV_TYPE(SetUnitInSlotRes, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  int32_t m_unitID = 0;
  int32_t m_slotID = 0;
};

// From now on the player may be asked whether the game may send him notices.
class SetCanRequestPNFlag : public ServerShared::Result {
  QORV_TYPE(SetCanRequestPNFlag, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;
};

// Unless the player has done it already.
class QueueTutorialResult : public ServerShared::Result {
  QORV_TYPE(QueueTutorialResult, ServerShared::Result)
 public:
  QueueTutorialResult();
  ~QueueTutorialResult() override;
  bool TestConditions(ServerShared::EventParticipant& a_participant) override;  // loads it, too
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  int32_t m_tutorialID = 0;  // the template id

  Ref<TutorialSequence> m_tutorial;
};

}  // namespace qorv
