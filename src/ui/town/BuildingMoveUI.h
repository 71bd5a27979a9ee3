// Panel above a building, or a row of walls, that is being placed or moved. Its buttons accept or cancel the move,
// rotate the row, select the whole row, or remove the building from the town. The panel follows the building.
#pragma once

#include <optional>

#include "engine/scene/Component.h"
#include "foundation/math/IntVector2.h"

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

  ScreenRect* Transform() const;  // null before OnStarted
  bool AcceptButtonEnabled() const;
  void SetAcceptButtonEnabled(bool a_enabled);
  bool MoveButtonEnabled() const;
  void SetMoveButtonEnabled(bool a_enabled);
  // Disabling one of these buttons also hides it.
  bool RemoveButtonEnabled() const;
  void SetRemoveButtonEnabled(bool a_enabled);
  bool SwapButtonEnabled() const;
  void SetSwapButtonEnabled(bool a_enabled);
  bool RotateButtonEnabled() const;
  void SetRotateButtonEnabled(bool a_enabled);
  bool SelectRowButtonEnabled() const;
  void SetSelectRowButtonEnabled(bool a_enabled);

  void AcceptBtnClicked();
  void CancelBtnClicked();  // returns a moved building to its old place, and removes a new one
  void RemoveBtnClicked();
  void ReturnToCards();  // removes the building because it does not fit, and shows a message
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

  // Set by the .tree file.
  Ref<Button> m_RotateBtn;
  Ref<Button> m_SwapBtn;
  Ref<Button> m_MoveBtn;
  Ref<Button> m_RemoveBtn;
  Ref<Button> m_AcceptBtn;
  Ref<Button> m_SelectRowBtn;
  Ref<SceneObject> m_fits;  // the tick, active while the building fits here; tutorials check it and point to it

  Ref<SceneObject> m_BuildingReference;
  Ref<BuildingRenderBehavior> m_BldgData;
  Ref<ScreenRect> m_rectTransform;
  std::optional<IntVector2> m_checkedTile;  // the building's tile when UncoverSelectedBuilding was called
};

}  // namespace qorv
