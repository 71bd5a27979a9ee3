#include "ui/crystals/InspectionUIArtifactPanel.h"

#include "client/NotBuilt.h"
#include "engine/screen/Button.h"
#include "engine/screen/Picture.h"
#include "engine/screen/Visual.h"
#include "foundation/types/Describe.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/CitizenData.h"
#include "ui/army/UnitDetailsUI.h"

namespace qorv {

QORV_DESCRIBE(InspectionUIArtifactPanel) {
  type.Add("m_arsenalButton", &Self::m_arsenalButton);
  type.Add("m_efficiencyFill", &Self::m_efficiencyFill);
  type.Add("m_efficiencyText", &Self::m_efficiencyText);
  type.Method("OnArtifactArsenalButtonClicked", &Self::OnArtifactArsenalButtonClicked);
  type.Method("OnDisabledArtifactArsenalButtonClicked", &Self::OnDisabledArtifactArsenalButtonClicked);
}

InspectionUIArtifactPanel::InspectionUIArtifactPanel() = default;
InspectionUIArtifactPanel::~InspectionUIArtifactPanel() = default;
void InspectionUIArtifactPanel::Init(UnitDetailsUI* /*a_parent*/) {
  NotBuilt("InspectionUIArtifactPanel::Init");
}
void InspectionUIArtifactPanel::SetArsenalButtonInteractive(bool /*a_interactive*/) {
  NotBuilt("InspectionUIArtifactPanel::SetArsenalButtonInteractive");
}
void InspectionUIArtifactPanel::SetFill(GameInstance* /*a_game*/, CitizenData* /*a_citizenData*/) {
  NotBuilt("InspectionUIArtifactPanel::SetFill");
}
void InspectionUIArtifactPanel::OnArtifactArsenalButtonClicked() {
  NotBuilt("InspectionUIArtifactPanel::OnArtifactArsenalButtonClicked");
}
void InspectionUIArtifactPanel::OnDisabledArtifactArsenalButtonClicked() {
  NotBuilt("InspectionUIArtifactPanel::OnDisabledArtifactArsenalButtonClicked");
}
Routine InspectionUIArtifactPanel::FillCR(float /*a_efficiency*/) {
  NotBuilt("InspectionUIArtifactPanel::FillCR");
}

}  // namespace qorv
