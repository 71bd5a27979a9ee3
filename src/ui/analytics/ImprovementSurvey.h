// Asks the player at two points of his way over the map what could be better, and rewards him for an answer. Whoever
// declines is not asked again at that point.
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

  static void CheckDisplaySurvey();  // on each return to a region
  void Init(bool a_firstTime);

  void OnInputUpdated();
  void OnSubmitClicked();
  void OnDeclineClicked() { BackButtonClicked(); }

  void OnEnabled() override;

 protected:
  void FinishClose() override;

 private:
  void SetRewardCurrency();

  // Set in the tree.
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
