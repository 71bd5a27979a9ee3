// Panel above the selected building outside of the town editor. Its buttons open the details, start a move, or select
// the whole row of walls.
#pragma once

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"

namespace qorv {

class BuildingRenderBehavior;
class Button;
class LogSubSystem;
class ScreenRect;

class BuildingSelectedUI final : public Component {
  QORV_TYPE(BuildingSelectedUI, Component)
 public:
  static LogSubSystem& SubSys;

  BuildingSelectedUI();
  ~BuildingSelectedUI() override;

  void OnManageBtnClicked();
  void OnMoveButtonClicked();
  void OnLineSelectBtnClicked();

  void OnEnabled() override;
  void OnStarted() override;
  void OnLateFrame() override;

 private:
  void ShowButtons();
  void Follow();
  Routine UncoverCR();

  // Set by the .tree file.
  Ref<Button> m_ManageBtn;
  Ref<Button> m_MoveBtn;
  Ref<Button> m_LineSelectBtn;

  Ref<SceneObject> m_buildingReference;
  Ref<BuildingRenderBehavior> m_bldgData;
  bool m_isMultiWall = false;
  Ref<ScreenRect> m_rectTransform;
};

}  // namespace qorv
