// The panel of UnitDetailsUI with the rating of the unit's crystals, and a button that opens the crystal inventory.
#pragma once

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"

namespace qorv {

class Button;
class CitizenData;
class GameInstance;
class Picture;
class UnitDetailsUI;
class Visual;

class InspectionUIArtifactPanel final : public Component {
  QORV_TYPE(InspectionUIArtifactPanel, Component)
 public:
  InspectionUIArtifactPanel();
  ~InspectionUIArtifactPanel() override;

  void Init(UnitDetailsUI* a_parent);
  void SetArsenalButtonInteractive(bool a_interactive);
  void SetFill(GameInstance* a_game, CitizenData* a_citizenData);

  // Called by name from .tree and .graph files.
  void OnArtifactArsenalButtonClicked();
  void OnDisabledArtifactArsenalButtonClicked();

 private:
  Routine FillCR(float a_efficiency);

  // Set by the .tree file.
  Ref<Button> m_arsenalButton;
  Ref<Picture> m_efficiencyFill;
  Ref<Visual> m_efficiencyText;

  UnitDetailsUI* m_parent = nullptr;
  RoutineHandle m_fillCR;
};

}  // namespace qorv
