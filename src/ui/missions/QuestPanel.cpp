#include "ui/missions/QuestPanel.h"

#include "client/NotBuilt.h"
#include "client/combat/UnitOffsetSettings.h"
#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScrollView.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "simulation/economy/missions/QuestManager.h"
#include "simulation/units/CitizenInstance.h"

namespace qorv {

QORV_DESCRIBE(QuestPanel) {
  type.Add("m_animator", &Self::m_animator);
  type.Add("m_nameField", &Self::m_nameField);
  type.Add("m_stars", &Self::m_stars);
  type.Add("m_descriptionScrollRect", &Self::m_descriptionScrollRect);
  type.Add("m_descriptionText", &Self::m_descriptionText);
  type.Add("m_buttonText", &Self::m_buttonText);
  type.Add("m_unitAttachPoint", &Self::m_unitAttachPoint);
  type.Add("m_secondaryUnitAttachPoint", &Self::m_secondaryUnitAttachPoint);
  type.Add("m_crateImage", &Self::m_crateImage);
  type.Add("m_closeButton", &Self::m_closeButton);
  type.Add("m_continueButton", &Self::m_continueButton);
  type.Add("m_collectLT", &Self::m_collectLT);
  type.Add("m_startLT", &Self::m_startLT);
}
QuestPanel::QuestPanel() = default;
QuestPanel::~QuestPanel() = default;
void QuestPanel::SetupPanel(CitizenInstance* /*a_citizen*/, QuestTemplate* /*a_questTemplate*/) {
  NotBuilt("QuestPanel::SetupPanel");
}
void QuestPanel::StartButtonClicked() {
  NotBuilt("QuestPanel::StartButtonClicked");
}
void QuestPanel::CloseButtonClicked() {
  NotBuilt("QuestPanel::CloseButtonClicked");
}
void QuestPanel::CloseUI(bool /*a_force*/) {
  NotBuilt("QuestPanel::CloseUI");
}
void QuestPanel::Close() {
  NotBuilt("QuestPanel::Close");
}

}  // namespace qorv
