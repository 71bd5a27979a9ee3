// The panel of the arsenal that is visible while units are exhausted. It displays the remaining time and has a button
// that cleanses all units for TP.
#pragma once

#include <string>

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"
#include "foundation/types/Enums.h"

namespace qorv {

class Animator;
class ArsenalUI;
class Button;
class Label;
class LocalizationText;
class Picture;

class CleanseRadiationPanelUI final : public Component {
  QORV_TYPE(CleanseRadiationPanelUI, Component)
 public:
  CleanseRadiationPanelUI();
  ~CleanseRadiationPanelUI() override;

  void Init(ArsenalUI* a_arsenal) { m_parent = a_arsenal; }
  void Show(bool a_show);
  void SetButtonInteractive(bool a_interactive);
  void SetCostText(const std::string& a_text);
  void SetTimeText(const std::string& a_text);
  std::string TimeText() const;
  void EmitCantAffordCleansePrompt();

  void OnCleanseConfirmButtonClicked(Enums::RTYPE a_costType, int32_t a_amountPaid);
  void OnCleanseAllDeclined();

  // Called by name from .tree and .graph files.
  void OnCleanseAllClicked();

 private:
  Routine ActivateClearRadsPanelNextFrame();

  // Set by the .tree file.
  Ref<Animator> m_animator;
  Ref<Button> m_clearAllRadiationButton;
  Ref<Picture> m_clearAllRadiationCostIcon;  // not used
  Ref<Label> m_clearAllRadiationCostText;
  Ref<Label> m_clearAllTimeUntilRefreshText;
  Ref<LocalizationText> m_cleanseAllPromptLT;

  Ref<LocalizationText> m_cantAffordCleanseLT;
  ArsenalUI* m_parent = nullptr;
};

}  // namespace qorv
