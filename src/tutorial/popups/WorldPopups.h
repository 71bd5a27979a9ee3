// Popups at objects in the world, such as buildings, points of interest and quest prompts. They follow the object when
// the camera moves.
#pragma once

#include "tutorial/popups/PopupAction.h"

namespace qorv {

class QuestPrompt;

class WorldPopupAction : public PopupAction {
  QORV_TYPE(WorldPopupAction, PopupAction)
 public:
  ActionResult CheckResult(GameInstance* a_game) override;

 protected:
  // Parents for the popup: the content of the canvas, and the layer of TutorialManager. Null if they do not exist.
  static SceneObject* Content();
  static SceneObject* Layer();
  // Moves the popup to the current position of its target.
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

// Placed at the first initial deployment zone. m_positionOffset is an offset on the ground.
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

  int32_t m_citizenID = 0;  // below 1: the first citizen who offers a quest

  Ref<QuestPrompt> m_questPrompt;
};

class AttachPopupToWorldMapRegionAction : public WorldPopupAction {
  QORV_TYPE(AttachPopupToWorldMapRegionAction, WorldPopupAction)
 public:
  bool CanStart() override;
  void Start() override;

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
