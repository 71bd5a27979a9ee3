// The panel of UnitDetailsUI for an exhausted unit. It displays the remaining time and has a button that cleanses the
// unit for TP.
#pragma once

#include "engine/scene/Component.h"
#include "foundation/time/TimeSpan.h"

namespace qorv {

class Button;
class LocalizationText;
class LocalizedText;
class UnitDetailsUI;

class InspectionCleansePanelUI final : public Component {
  QORV_TYPE(InspectionCleansePanelUI, Component)
 public:
  InspectionCleansePanelUI();
  ~InspectionCleansePanelUI() override;

  void Init(UnitDetailsUI* a_parent);
  void SetCleanseCost(int32_t a_cost);
  void SetTimeLeftText(TimeSpan a_timeLeft);
  void SetCleanseButtonInteractive(bool a_interactive);
  void EmitCantAffordCleansePrompt();

  // Called by name from .tree and .graph files.
  void OnClickedCleanse();

 private:
  // Set by the .tree file.
  Ref<LocalizedText> m_radiatedCleanseCostText;
  Ref<LocalizedText> m_radiatedTimeLeft;
  Ref<Button> m_cleanseButton;

  Ref<LocalizationText> m_cantAffordCleanseLT;
  UnitDetailsUI* m_parent = nullptr;
};

}  // namespace qorv
