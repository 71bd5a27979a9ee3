// The summary of a level-up: the new level, a comment by the mascot, a tile for each gain, and finally the safe with
// the rewards. Opened by TownNameAndLevel.
//
// The full sequence (m_fullSequence, not used by the content) opens the town editor below this screen, because the
// animations of some tiles continue there.
#pragma once

#include <vector>

#include "client/input/IQorvUIFocus.h"
#include "engine/routines/Routine.h"
#include "foundation/events/Event.h"
#include "foundation/math/Vectors.h"
#include "foundation/types/Enums.h"
#include "ui/town/RewardReveal.h"

namespace qorv {

class CellLayout;
class FitToContent;
class Label;
class LocalizationText;
class Picture;
class RowLayout;
class SafeTemplate;
class ScreenRect;
class SpecificSoundGroup;
class TownDataTemplate;
class TownEditHUDUI;

class TownLevelUpDetailsUI final : public RewardReveal, public IQorvUIFocus {
  QORV_TYPE(TownLevelUpDetailsUI, RewardReveal)
 public:
  TownLevelUpDetailsUI();
  ~TownLevelUpDetailsUI() override;

  Event<TownLevelUpDetailsUI*> del_summaryClosed;

  void OnContinueClicked();
  void OnRewardReady(bool a_shown);
  void CloseUI();
  void CloseUI(bool a_force) override;  // the back key acts like the continue button

  // Called by animation clips.
  void OnExitComplete();
  void Animator_CollectSafeReward();
  void Animator_TriggerDidiVO();
  // Show a button of the town HUD above this screen, pulse it, and move it back.
  void Animator_ShowArsenalButton();
  void Animator_HideArsenalButton();
  void Animator_ShowGuildButton();
  void Animator_TriggerGuildButtonPulse();
  void Animator_HideGuildButton();
  void Animator_ShowBuildButton();
  void Animator_TriggerBuildButtonPulse();
  void Animator_HideBuildButton();
  void Animator_ShowMapButton();
  void Animator_TriggerMapButtonPulse();
  void Animator_HideMapButton();

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  void OnAllRevealed() override;

 private:
  void AddTokens(const TownDataTemplate& a_level);
  void AddToken(int32_t a_icon, const Ref<LocalizationText>& a_name, Enums::RARITY a_rarity);
  void AddGains(int32_t a_level);
  void PlaceTile(SceneObject& a_tile);
  void ShowSafe(int32_t a_safeID);
  void FitGrid();
  void OpenEditorBeneath();
  void ShowEditor();
  Routine FitSpeechCR();
  Routine LeaveWithoutSafeCR();

  // Set by the .tree file.
  Ref<Animator> m_animator;
  Ref<SceneObject> m_continueButton;
  Ref<Label> m_DidiText;
  Ref<RowLayout> m_DidiHLG;
  Ref<ScreenRect> m_DidiSpeechBubbleRect;
  Ref<FitToContent> m_DidiCSF;
  Ref<Label> m_LevelValue;
  Ref<CellLayout> m_rewardGrid;  // only in the full sequence
  Vector2 m_subSixTileGridSize;
  Vector2 m_subSixTileGridSpacing;
  Vector2 m_sixTileGridSize;
  Vector2 m_sixTileGridSpacing;
  Vector2 m_sevenTileGridSize;
  Vector2 m_sevenTileGridSpacing;
  Ref<SceneObject> m_tokenTemplateGO;
  Ref<SceneObject> m_newTownsRewardGO;
  Ref<LocalizedText> m_newTownsRewardText;
  Ref<SceneObject> m_accessToGuildRewardGO;
  Ref<SceneObject> m_accessToCloseFriendsRewardGO;
  Ref<SceneObject> m_safeRewardGO;
  Ref<Picture> m_safeIcon;
  Ref<LocalizedText> m_safeName;
  std::vector<Vector2> m_rewardAnchorPositions;  // positions of the first tiles; all further ones use the last position
  std::vector<Ref<LocalizationText>> m_didiLines;  // by level, from level 2 on
  std::vector<Ref<SpecificSoundGroup>> m_didiLinesAudio;
  bool m_fullSequence = false;

  int32_t m_tileCount = 0;
  bool m_inputRecieved = false;
  Ref<SafeTemplate> m_safeRewarded;
  Ref<TownEditHUDUI> m_editor;  // null if this screen did not open the editor
};

// For the tiles of the summary and of the editor: forwards the calls of their animation clips.
class LevelUpSummaryAnimationHelper final : public Component {
  QORV_TYPE(LevelUpSummaryAnimationHelper, Component)
 public:
  void AnimateNextReward();  // of the RewardReveal that contains the tile

  void OnStarted() override;

 private:
  template <auto Method>
  void CallMethod() {
    if (m_UI) (m_UI.Get()->*Method)();
  }
  // Calls a method of m_townEditHUDUI. If it is null, pulses the editor's button in the town HUD.
  template <auto Method>
  void CallEditorMethod();

  // Set by the .tree file.
  Ref<TownLevelUpDetailsUI> m_UI;  // null: the nearest one among the parents
  Ref<TownEditHUDUI> m_townEditHUDUI;
};

}  // namespace qorv
