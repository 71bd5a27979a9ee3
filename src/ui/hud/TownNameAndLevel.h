// The plate in the top bar with the town's name, level and experience, and the player's rank. It also controls the
// level-up of the town: animation, summary and reward.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"
#include "foundation/events/Event.h"
#include "foundation/math/Vectors.h"
#include "localisation/LocalizationText.h"
#include "simulation/economy/progression/Experience.h"
#include "ui/base/ClickBlock.h"
#include "ui/hud/BarHold.h"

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
class SafeTemplate;
class Sprite;
class TownLevelUpDetailsUI;

class TownNameAndLevel final : public Component {
  QORV_TYPE(TownNameAndLevel, Component)
 public:
  Event<TownLevelUpDetailsUI*> del_levelingComplete;

  // --- Content ---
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
  void SetLevelNumber();        // of the displayed town
  void SetPlayerLevelNumber();  // of the player's own town
  void CheckXPAndLevel();
  void UpdatePanel();
  void UpdateXPAndLevel(const Experience::ChangedEventArgs& a_args);
  void DirectUpdateXPBar(const Experience& a_exp, bool a_animate);
  void DirectUpdateXPBar(int32_t a_expPoints, int32_t a_expLevel, bool a_animate);
  void ShowDelayedXPUpdates(int32_t a_amount, bool a_animate);
  void ShowDelayedXPUpdates(bool a_emitChange, int32_t a_totalAmount, bool a_animate);
  SceneObject* GetAttractionPoint() const;  // the target of flying experience
  Vector3 GetXPTextPosition() const;
  int32_t CurrentTextValue() const { return m_lastSeenXPPoints; }
  Ref<Sprite> GetEloIcon() const;
  void EnablePlayerInfoBtn(bool a_enable);
  void TurnOffLevelUpButton();
  void UpdateLevelUpButton();
  void Overlay(bool a_show, bool a_fade, bool overrideTutorial, std::function<void()> a_onOverlayComplete);
  void HideCanvas();

  // --- Level-up ---
  void SetLevelupRewards(const Ref<LootTableRewards>& a_rewards);
  void OnPlayerReloaded();
  void CancelLevelUp();
  void DisplayLevelUpRewards();
  bool TownLevelUpShowing() const { return m_townLevelUpBegun; }
  bool TownLevelingUp() const { return m_townLeveledUp; }
  const Ref<TownLevelUpDetailsUI>& LevelupSummary() const { return m_levelupSummary; }
  bool LevelUpRewardsReceived() const { return m_levelUpRewards != nullptr; }

  // Called by name from .tree and .graph files.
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
  void ShowName(const std::string& a_name);  // empty: displays the default name
  Routine AnimateBarCR();
  Routine ShowLevelUpButtonCR();
  void SetButtonsInteractive(bool a_interactive);
  void ShowNewExperience(int32_t a_gain, bool a_animate);
  void EmitXPChange(int32_t a_amt);
  void CatchUp();  // displays changes that arrived while a popup was open

  void OnLevelUp();
  void AnimateNextLevel();
  static Routine LevelUpCR(Ref<TownNameAndLevel> a_self);
  void CompleteLevelUp();
  void OnLevelUpSummaryClosed(TownLevelUpDetailsUI* a_summary);
  void CloseLevelUpSummary();
  bool HasNextLevel() const;  // false if the server has refused the level-up
  void RewardReady(bool a_show);
  void OpenCrate(const Ref<LootTableRewards>& a_rewards, const Ref<SafeTemplate>& a_safe);
  void ForgetLateCrates();

  // Set by the .tree file.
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

  Ref<Experience> m_newExperience;  // after the last change; may not be displayed yet
  Ref<TownLevelUpDetailsUI> m_levelupSummary;
  bool m_townLeveledUp = false;     // the animation has not been played yet
  bool m_townLevelUpBegun = false;  // from the tap on the button until the summary
  RoutineHandle m_levelUpCR;
  bool m_isAnimated = false;  // the level-up animation is playing
  int32_t m_nextLevelNum = -1;
  int32_t m_lastSeenXPPoints = -1;
  int32_t m_lastSeenXPLevel = -1;
  bool m_triggerFullAnimation = false;
  bool m_previousCanLevel = false;
  Ref<LootTableRewards> m_levelUpRewards;  // received before the summary has requested them
  BarHold m_heldBars;                      // held from then on, so that the gains count when the crate opens
  ClickBlock m_clickBlock;                 // from the tap on the button until the summary
  // Crates that were requested before the server has responded, oldest first.
  struct AwaitedCrate {
    Ref<SafeTemplate> safe;
    Ref<TownLevelUpDetailsUI> summary;  // null if it has closed
  };
  std::vector<AwaitedCrate> m_waitingOnRewards;
};

// Forwards calls from the animation of another object to TownNameAndLevel.
class TownNameAnimatorFunctions final : public Component {
  QORV_TYPE(TownNameAnimatorFunctions, Component)
 public:
  // Called by name from .tree and .graph files.
  void Animator_UpdateLevelText();
  void Animator_UpdateLevelComplete();
  void Animator_CenterNewTownLevelGraphics();
  void Animator_MoveNewTownLevelGraphicsToCurrentTownLevel();

 private:
  // Set by the .tree file.
  Ref<TownNameAndLevel> m_townNameAndLevelRef;
};

}  // namespace qorv
