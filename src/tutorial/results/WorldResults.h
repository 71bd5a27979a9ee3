// Results that change the town, the maps or the player's data for a tutorial, for example by stopping a citizen or
// placing a unit in a slot. QueueTutorialResult starts another tutorial.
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

// Fails while a map is open.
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

// Places the building that is being moved. If it cannot be placed there, it returns to its old position or, if it is
// new, is removed.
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

// Disables input on the maps if m_pressed is true, otherwise enables it.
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

// Ends the cooldown of the unit's power in the current fight. Replays are not affected: they do not check cooldowns.
class EndPowerCooldownResult : public ServerShared::Result {
  QORV_TYPE(EndPowerCooldownResult, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  int32_t m_unitID = 0;
};

// Only changes local data. The server is not informed.
class SetPlayerToTutorialPvPBandResult : public ServerShared::Result {
  QORV_TYPE(SetPlayerToTutorialPvPBandResult, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  int32_t m_bandLevel = 0;
  int32_t m_VictoryPts = 0;
};
// Has no effect if the player does not have the unit.
class SetUnitInSlotRes : public ServerShared::Result {
  QORV_TYPE(SetUnitInSlotRes, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  int32_t m_unitID = 0;
  int32_t m_slotID = 0;
};

// Allows the game to ask the player for permission to send push notifications.
class SetCanRequestPNFlag : public ServerShared::Result {
  QORV_TYPE(SetCanRequestPNFlag, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;
};

// Queues a tutorial unless the player has completed it.
class QueueTutorialResult : public ServerShared::Result {
  QORV_TYPE(QueueTutorialResult, ServerShared::Result)
 public:
  QueueTutorialResult();
  ~QueueTutorialResult() override;
  bool TestConditions(ServerShared::EventParticipant& a_participant) override;  // also loads the tutorial
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  int32_t m_tutorialID = 0;  // the asset id of the TutorialSequence, not its ID()

  Ref<TutorialSequence> m_tutorial;
};

}  // namespace qorv
