// Shows a citizen's quest: its story, the citizen and the reward. The player starts the quest or collects its reward
// here. Created by the top bar; the panel destroys itself when it is closed.
#pragma once

#include <vector>

#include "client/input/IQorvUIFocus.h"
#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"
#include "foundation/math/Vectors.h"

namespace qorv {

class Animator;
class CitizenData;
class CitizenInstance;
class Label;
class LocalizationText;
class Picture;
class QuestTemplate;
class ScrollView;
class UnitOffsetSettings;
class UnitTemplate;

class QuestPanel final : public Component, public IQorvUIFocus {
  QORV_TYPE(QuestPanel, Component)
 public:
  QuestPanel();
  ~QuestPanel() override;

  void SetupPanel(CitizenInstance* a_citizen, QuestTemplate* a_questTemplate);
  void StartButtonClicked();
  void CloseButtonClicked();
  void CloseUI(bool a_force) override;
  void Close();
  static bool IsOpen();  // false as soon as Close is called

  static inline bool WaitingForCrateResponse = false;

 private:
  void ShowStars();
  void ShowCitizen(const CitizenData& a_citizen);
  Ref<UnitOffsetSettings> ShowUnit(UnitTemplate& a_unit, const Ref<SceneObject>& a_place, bool a_isCitizen);
  Routine PlayIdleCR(Ref<Animator> a_animator);
  Routine ScrollToTopCR();
  void Collect();
  static void CollectCrate(const Ref<QuestTemplate>& a_quest);
  void StartQuest();
  static Routine StartQuestCR(Ref<QuestPanel> a_panel, Ref<QuestTemplate> a_quest);

  // Set by the .tree file.
  Ref<Animator> m_animator;
  Ref<Label> m_nameField;
  std::vector<Ref<SceneObject>> m_stars;  // three filled stars, then three empty ones
  Ref<ScrollView> m_descriptionScrollRect;
  Ref<Label> m_descriptionText;
  Ref<Label> m_buttonText;
  Ref<SceneObject> m_unitAttachPoint;
  Ref<SceneObject> m_secondaryUnitAttachPoint;
  Ref<Picture> m_crateImage;
  Ref<SceneObject> m_closeButton;
  Ref<SceneObject> m_continueButton;
  Ref<LocalizationText> m_collectLT;
  Ref<LocalizationText> m_startLT;

  Ref<QuestTemplate> m_quest;
  Ref<UnitOffsetSettings> m_secondaryCitizenGO;
  Ref<UnitOffsetSettings> m_citizenGO;
  bool m_isStarting = false;
  bool m_isClosed = false;
};

}  // namespace qorv
