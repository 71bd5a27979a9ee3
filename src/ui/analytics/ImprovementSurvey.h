// Asks the player at two stages of the game what could be improved, and gives a reward for the answer. A player who
// declines is not asked again at the same stage.
#pragma once

#include "ui/base/QorvBaseUI.h"

namespace qorv {

class Button;
class LocalizationText;
class LocalizedText;
class Picture;
class QorvInputField;
class SceneObject;

class ImprovementSurvey final : public QorvBaseUI {
  QORV_TYPE(ImprovementSurvey, QorvBaseUI)
 public:
  ImprovementSurvey();
  ~ImprovementSurvey() override;

  static void CheckDisplaySurvey();  // called on each return to the region map
  void Init(bool a_firstTime);

  void OnInputUpdated();
  void OnSubmitClicked();
  void OnDeclineClicked() { BackButtonClicked(); }

  void OnEnabled() override;

 protected:
  void FinishClose() override;

 private:
  void SetRewardCurrency();

  // Set by the .tree file.
  Ref<Button> m_submitButton;
  Ref<SceneObject> m_spinner;
  Ref<QorvInputField> m_inputField;
  Ref<SceneObject> m_rewardGO;
  Ref<Picture> m_rewardCurrencyIcon;
  Ref<LocalizedText> m_rewardCurrencyAmount;
  Ref<LocalizedText> m_descriptionText;
  Ref<LocalizationText> m_questionTextFirstTime;
  Ref<LocalizationText> m_questionTextSecondTime;
};

}  // namespace qorv
