// On the details of an exhausted unit: how long it still rests, and the button that cleanses it for TP.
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

  // Called by name.
  void OnClickedCleanse();

 private:
  // Set in the tree.
  Ref<LocalizedText> m_radiatedCleanseCostText;
  Ref<LocalizedText> m_radiatedTimeLeft;
  Ref<Button> m_cleanseButton;

  Ref<LocalizationText> m_cantAffordCleanseLT;
  UnitDetailsUI* m_parent = nullptr;
};

}  // namespace qorv
