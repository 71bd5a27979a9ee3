/*
 * Displays the efficiency of a unit's crystals as a colored bar with a text, and passes clicks on
 * the arsenal button to UnitDetailsUI. SetFill() turns the efficiency into a rating, which selects
 * color and text, while the bar's length follows the efficiency itself. Until Init() has set the
 * parent, clicks are ignored.
 */
#include "ui/crystals/InspectionUIArtifactPanel.h"

#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/screen/Picture.h"
#include "engine/screen/Visual.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/CitizenData.h"
#include "ui/army/UnitDetailsUI.h"
#include "ui/base/GameSettings.h"
#include "ui/base/UIUtils.h"
#include "ui/crystals/CrystalServices.h"
#include "ui/crystals/CrystalSettings.h"

namespace qorv {

QORV_DESCRIBE(InspectionUIArtifactPanel) {
  QORV_FIELDS(m_arsenalButton, m_efficiencyFill, m_efficiencyText);
  QORV_METHODS(OnArtifactArsenalButtonClicked, OnDisabledArtifactArsenalButtonClicked);
}

InspectionUIArtifactPanel::InspectionUIArtifactPanel() = default;
InspectionUIArtifactPanel::~InspectionUIArtifactPanel() = default;

void InspectionUIArtifactPanel::Init(UnitDetailsUI* a_parent) {
  m_parent = a_parent;
}
void InspectionUIArtifactPanel::SetArsenalButtonInteractive(bool a_interactive) {
  UIUtils::SetInteractive(m_arsenalButton, a_interactive);
}

void InspectionUIArtifactPanel::SetFill(GameInstance* /*a_game*/, CitizenData* a_citizenData) {
  const float efficiency = CrystalServices::GetEfficiency(*a_citizenData);
  const int32_t rating = CrystalServices::GetRating(efficiency);
  const Color color(GameSettings::Crystals().GetColorForEfficencyRating(rating));
  if (m_efficiencyFill) {
    // An older animation would go on writing its own fill amounts over the new ones.
    m_fillCR.Stop();
    m_efficiencyFill->SetColor(color);
    // A visible bar glides to the new value from wherever it stands; a hidden one gets it
    // directly.
    if (Owner().Shown()) {
      m_fillCR = Start(FillCR(efficiency));
    } else {
      m_efficiencyFill->SetFillAmount(efficiency);
    }
  }
  UIUtils::SetText(m_efficiencyText, GameSettings::Crystals().GetTextForEfficencyRating(rating));
  CrystalServices::Tint(m_efficiencyText, color);
}

// Moves the bar at constant speed. From 0.2 to 0.8, after 0.125 of the 0.25 seconds, it stands at
// 0.2 + 0.6 * 0.5 = 0.5.
Routine InspectionUIArtifactPanel::FillCR(float a_efficiency) {
  constexpr float c_seconds = 0.25f;
  const float start = m_efficiencyFill->FillAmount();
  for (float elapsed = Clock::Step(); elapsed < c_seconds; elapsed += Clock::Step()) {
    m_efficiencyFill->SetFillAmount(start + (a_efficiency - start) * elapsed / c_seconds);
    co_await NextFrame();
  }
  // The loop ends without having drawn the full value, so it is set here.
  m_efficiencyFill->SetFillAmount(a_efficiency);
}

void InspectionUIArtifactPanel::OnArtifactArsenalButtonClicked() {
  if (m_parent) m_parent->OnArtifactArsenalButtonClicked();
}
void InspectionUIArtifactPanel::OnDisabledArtifactArsenalButtonClicked() {
  if (m_parent) m_parent->OnDisabledArtifactArsenalButtonClicked(&m_arsenalButton->Owner());
}

}  // namespace qorv
