// Stands over a building that is placed or moved, or a row of walls: keep it here, put it back, turn the row, take the
// whole row, back to the cards. It follows the building.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class BuildingRenderBehavior;
class Button;
class LogSubSystem;
class ScreenRect;

class BuildingMoveUI final : public Component {
  QORV_TYPE(BuildingMoveUI, Component)
 public:
  static LogSubSystem& SubSys;

  BuildingMoveUI();
  ~BuildingMoveUI() override;

  ScreenRect* Transform() const;  // none before it has started
  bool AcceptButtonEnabled() const;
  void SetAcceptButtonEnabled(bool a_enabled);
  bool MoveButtonEnabled() const;
  void SetMoveButtonEnabled(bool a_enabled);
  // Those that are off are hidden.
  bool RemoveButtonEnabled() const;
  void SetRemoveButtonEnabled(bool a_enabled);
  bool SwapButtonEnabled() const;
  void SetSwapButtonEnabled(bool a_enabled);
  bool RotateButtonEnabled() const;
  void SetRotateButtonEnabled(bool a_enabled);
  bool SelectRowButtonEnabled() const;
  void SetSelectRowButtonEnabled(bool a_enabled);

  void AcceptBtnClicked();
  void CancelBtnClicked();  // a moved building goes back, a new one is removed
  void RemoveBtnClicked();
  void RotateBtnClicked();
  void SelectRowBtnClicked();
  void SwapBtnClicked();
  void MoveBtnClicked() {}

  void OnEnabled() override;
  void OnStarted() override;
  void OnLateFrame() override;

 private:
  bool IsStarBuilding() const;
  void Follow();

  // Set in the tree.
  Ref<Button> m_RotateBtn;
  Ref<Button> m_SwapBtn;
  Ref<Button> m_MoveBtn;
  Ref<Button> m_RemoveBtn;
  Ref<Button> m_AcceptBtn;
  Ref<Button> m_SelectRowBtn;
  Ref<SceneObject> m_fits;  // within the button that accepts: shown where the building can stand, for what points there

  Ref<SceneObject> m_BuildingReference;
  Ref<BuildingRenderBehavior> m_BldgData;
  Ref<ScreenRect> m_rectTransform;
};

}  // namespace qorv
