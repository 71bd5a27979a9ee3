// Popups on what stands in the world, below the screens: a building, a point of the map, a citizen's quest. They stay
// on it while the camera moves.
#pragma once

#include "tutorial/popups/PopupAction.h"

namespace qorv {

class QuestPrompt;

class WorldPopupAction : public PopupAction {
  QORV_TYPE(WorldPopupAction, PopupAction)
 public:
  ActionResult CheckResult(GameInstance* a_game) override;

 protected:
  // On the canvas content, or on the tutorial's own layer; none without it.
  static SceneObject* Content();
  static SceneObject* Layer();
  // Where it is to be now.
  virtual void UpdatePopup() = 0;
  void PlaceAt(Vector3 a_worldPosition);
};

class AttachPopupToBuildingAction : public WorldPopupAction {
  QORV_TYPE(AttachPopupToBuildingAction, WorldPopupAction)
 public:
  bool CanStart() override;
  void Start() override;

 private:
  void UpdatePopup() override { PlaceAt(m_target); }

  int32_t m_BldgTID = 0;

  Vector3 m_target;
};

// Where the first units may be deployed. The offset is one on the ground.
class AttachPopupToDeploymentZone : public WorldPopupAction {
  QORV_TYPE(AttachPopupToDeploymentZone, WorldPopupAction)
 public:
  bool CanStart() override;
  void Start() override;

 protected:
  void UpdatePopup() override { PlaceAt(m_target); }

  Vector3 m_target;
};

class AttachPopupToPOINodeAction : public WorldPopupAction {
  QORV_TYPE(AttachPopupToPOINodeAction, WorldPopupAction)
 public:
  bool CanStart() override;
  void Start() override;

 private:
  void UpdatePopup() override;

  int32_t m_poiID = 0;
};

class AttachPopupToQuestPromptAction : public WorldPopupAction {
  QORV_TYPE(AttachPopupToQuestPromptAction, WorldPopupAction)
 public:
  AttachPopupToQuestPromptAction();
  ~AttachPopupToQuestPromptAction() override;

  bool CanStart() override;
  void Start() override;
  void CleanUp() override;

 private:
  void UpdatePopup() override;

  int32_t m_citizenID = 0;  // below 1: the first who offers one

  Ref<QuestPrompt> m_questPrompt;
};

// It follows the map only while the camera is led.
class AttachPopupToWorldMapRegionAction : public WorldPopupAction {
  QORV_TYPE(AttachPopupToWorldMapRegionAction, WorldPopupAction)
 public:
  bool CanStart() override;
  void Start() override;
  ActionResult CheckResult(GameInstance* a_game) override;

 private:
  void UpdatePopup() override;

  int32_t m_regionID = 0;
};

class PlacePopupAtWorldPosAction : public WorldPopupAction {
  QORV_TYPE(PlacePopupAtWorldPosAction, WorldPopupAction)
 public:
  void Start() override;

 private:
  void UpdatePopup() override;

  Vector3 m_worldPos;
};

}  // namespace qorv
