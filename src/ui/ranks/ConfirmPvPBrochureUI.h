// Shown before an attack on another player: the player's rank, whether a victory can bring a safe, and the current
// event. Displays the free slots of LocksmithPanel, and returns them to it when it closes.
#pragma once

#include "client/input/IQorvUIFocus.h"
#include "engine/scene/Component.h"

namespace qorv {

class Animator;
class EventLeaderboardRewardPanel;
class EventTimerDisplay;
class LocalizationText;
class LocalizedText;
class Routine;
class SegmentedLeaderboardLoader;

class ConfirmPvPBrochureUI final : public Component, public IQorvUIFocus {
  QORV_TYPE(ConfirmPvPBrochureUI, Component)
 public:
  ConfirmPvPBrochureUI();
  ~ConfirmPvPBrochureUI() override;

  void OnGoClicked();
  void CloseUI(bool a_force) override;
  void AttackTutorialPOI();

  void OnStarted() override;
  void OnDestroyed() override;

 private:
  void Leave();
  void ShowStanding();
  void ShowSafes();
  static void GiveSlotsBack();
  Routine ShowEventCR();

  // Set by the .tree file.
  Ref<Animator> m_animator;
  Ref<LocalizedText> m_playerNameText;
  Ref<LocalizedText> m_eloText;
  Ref<SceneObject> m_safeSlotParent;
  Ref<SceneObject> m_rankParent;
  Ref<LocalizedText> m_winLossValueText;
  Ref<LocalizedText> m_streakValueText;
  Ref<SceneObject> m_notificationObject;
  Ref<SceneObject> m_safeRewardImage;
  Ref<SceneObject> m_noSafeImage;
  Ref<LocalizedText> m_rewardDescriptionText;
  Ref<LocalizedText> m_eventTitleText;
  Ref<EventTimerDisplay> m_eventTimerDisplay;
  Ref<SegmentedLeaderboardLoader> m_leaderboardLoader;
  Ref<EventLeaderboardRewardPanel> m_eventRewardPanel;
  Ref<LocalizationText> m_rewardAvailableText;
  Ref<LocalizationText> m_noRewardAvailableText;
  Ref<LocalizationText> m_winStreakLT;
  Ref<LocalizationText> m_lossStreakLT;
  Ref<LocalizationText> m_noStreakLT;
};

}  // namespace qorv
