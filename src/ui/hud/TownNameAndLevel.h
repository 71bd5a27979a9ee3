// The plate in the top bar with the town's name, its level and experience, and the player's rank. Leads the player
// through a level-up: animation, summary, reward.
#pragma once

#include <functional>
#include <string>

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"
#include "foundation/events/Event.h"
#include "foundation/math/Vectors.h"
#include "localisation/LocalizationText.h"
#include "simulation/economy/progression/Experience.h"
#include "ui/base/ClickBlock.h"

namespace qorv {

class Animator;
class Button;
class Canvas;
class FadeGroup;
class Label;
class LocalizedText;
class LootTableRewards;
class MoveToTargetController;
class Picture;
class QorvProgressBar;
class RankIconPanel;
class Sprite;
class TownLevelUpDetailsUI;

class TownNameAndLevel final : public Component {
  QORV_TYPE(TownNameAndLevel, Component)
 public:
  Event<TownLevelUpDetailsUI*> del_levelingComplete;

  // --- What it shows ---
  void DisplayTownName(const std::string& a_name);
  void SyncDisplayToPlayerTownName();
  void RefreshPlayerPvPDisplay();
  void SetRankPanelActive(bool a_active);
  void SetELOPanelActive(bool a_active);
  void SetXPBarActive(bool a_active);
  void TurnOnNameplate(bool a_active);
  void SetRank(int32_t a_rank);
  void SetRankToLocalPlayer();
  void SetElo(int32_t a_elo);
  void SetLevel(int32_t a_level);
  void DirectUpdateLevelNumber(int32_t a_nLevel);
  void SetLevelNumber();        // of the town that is shown
  void SetPlayerLevelNumber();  // of the player's own
  void CheckXPAndLevel();
  void UpdatePanel();
  void UpdateXPAndLevel(const Experience::ChangedEventArgs& a_args);
  void DirectUpdateXPBar(const Experience& a_exp, bool a_animate);
  void DirectUpdateXPBar(int32_t a_expPoints, int32_t a_expLevel, bool a_animate);
  void ShowDelayedXPUpdates(int32_t a_amount, bool a_animate);
  void ShowDelayedXPUpdates(bool a_emitChange, int32_t a_totalAmount, bool a_animate);
  SceneObject* GetAttractionPoint() const;  // where experience flies to
  Vector3 GetXPTextPosition() const;
  int32_t CurrentTextValue() const { return m_lastSeenXPPoints; }
  Ref<Sprite> GetEloIcon() const;
  void EnablePlayerInfoBtn(bool a_enable);
  void TurnOffLevelUpButton();
  void UpdateLevelUpButton();
  void Overlay(bool a_show, bool a_fade, bool overrideTutorial, std::function<void()> a_onOverlayComplete);
  void HideCanvas();

  // --- The level-up ---
  void SetLevelupRewards(const Ref<LootTableRewards>& a_rewards);
  void OnPlayerReloaded();
  void ForgetLevelUp();
  void DisplayLevelUpRewards();
  bool TownLevelUpShowing() const { return m_townLevelUpBegun; }
  bool TownLevelingUp() const { return m_townLeveledUp; }
  const Ref<TownLevelUpDetailsUI>& LevelupSummary() const { return m_levelupSummary; }
  bool LevelUpRewardsReceived() const { return m_levelUpRewards != nullptr; }

  // Called by name.
  void OpenTownRewards();
  void OnLevelUpButtonClicked();
  void Animator_UpdateLevelText();
  void Animator_UpdateLevelComplete();
  void Animator_CenterNewTownLevelGraphics();
  void Animator_MoveNewTownLevelGraphicsToCurrentTownLevel();

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void ShowName(const std::string& a_name);  // empty: the default one
  Routine AnimateBarCR();
  Routine ShowLevelUpButtonCR();
  void SetButtonsInteractive(bool a_interactive);
  void ShowNewExperience(int32_t a_gain, bool a_animate);
  void EmitXPChange(int32_t a_amt);
  void CatchUp();  // with what came while a window was open

  void OnLevelUp();
  void AnimateNextLevel();
  static Routine LevelUpCR(Ref<TownNameAndLevel> a_self);
  void CompleteLevelUp();
  void OnLevelUpSummaryClosed(TownLevelUpDetailsUI* a_summary);
  void CloseLevelUpSummary();
  bool HasNextLevel() const;  // not when the server has refused it
  void RewardReady(bool a_show);

  // Set in the tree.
  Ref<Animator> m_TownNameAnimator;
  Ref<Label> m_TownNameTextField;
  Ref<MoveToTargetController> m_NextLevelMoveController;
  Ref<SceneObject> m_nameBackground;
  Ref<RankIconPanel> m_rank;
  Ref<LocalizedText> m_eloText;
  Ref<Picture> m_eloIcon;
  Ref<SceneObject> m_additionParent;
  int32_t m_additionTemplateTID = 0;
  Ref<SceneObject> m_ELOPanel;
  Ref<Button> m_townRewardsButton;
  Ref<Button> m_levelUpButton;
  Ref<Animator> m_LevelUpButtonAnimator;
  Ref<Canvas> m_TownLevelUpCanvas;
  Ref<FadeGroup> m_TownLevelUpCanvasGroup;
  float m_levelUpDelay = 0.5f;
  Ref<Component> m_playerInfoButton;
  int32_t m_TownLevelUpSummaryTID = 0;
  Ref<SceneObject> m_fillAnimationObject;
  Ref<LocalizationText> m_defaultTownName;
  Ref<QorvProgressBar> m_mainXPBar;
  Ref<Label> m_LevelTextField;
  Ref<Label> m_NextLevelTextField;
  Ref<QorvProgressBar> m_worldXpBar;
  Ref<Label> m_worldTownLevelText;
  Ref<QorvProgressBar> m_regionXPBar;
  Ref<Label> m_regionTownLevelText;

  Ref<Experience> m_newExperience;  // after the last change; shown at once, or when it has flown in
  Ref<TownLevelUpDetailsUI> m_levelupSummary;
  bool m_townLeveledUp = false;     // its animation is still to come
  bool m_townLevelUpBegun = false;  // from the button up to the summary
  RoutineHandle m_levelUpCR;
  bool m_isAnimated = false;  // by the animation of the level-up
  int32_t m_nextLevelNum = -1;
  int32_t m_lastSeenXPPoints = -1;
  int32_t m_lastSeenXPLevel = -1;
  bool m_triggerFullAnimation = false;
  bool m_previousCanLevel = false;
  Ref<LootTableRewards> m_levelUpRewards;
  ClickBlock m_clickBlock;  // from the tap until the summary
  bool m_waitingOnRewards = false;
};

// On the animated object: passes the animation's calls on.
class TownNameAnimatorFunctions final : public Component {
  QORV_TYPE(TownNameAnimatorFunctions, Component)
 public:
  // Called by name.
  void Animator_UpdateLevelText();
  void Animator_UpdateLevelComplete();
  void Animator_CenterNewTownLevelGraphics();
  void Animator_MoveNewTownLevelGraphicsToCurrentTownLevel();

 private:
  // Set in the tree.
  Ref<TownNameAndLevel> m_townNameAndLevelRef;
};

}  // namespace qorv
