// Shows one slot for a close friend: empty, with a pending invitation, or with a friend, the medals that both players
// have earned, and a reward to collect.
#pragma once

#include <string>
#include <vector>

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"
#include "services/friends/CloseFriendsDisplayData.h"
#include "simulation/world/events/RewardProgressBarTemplate.h"

namespace qorv {

class Animator;
class Button;
class CloseFriendsUI;
class FadeGroup;
class Label;
class LocalizationText;
class Picture;
class SafeTemplate;
class Sprite;
class Visual;

class CloseFriendMedalEntry final : public Component {
  QORV_TYPE(CloseFriendMedalEntry, Component)
 public:
  CloseFriendMedalEntry();
  ~CloseFriendMedalEntry() override;
  void SetMedalImage(const Ref<Sprite>& a_picture);
  void SetAlpha(float a_alpha);

 private:
  Ref<FadeGroup> m_canvasGroup;  // may be null
  Ref<Picture> m_medalImage;
};

class CloseFriendSlotView final : public Component {
  QORV_TYPE(CloseFriendSlotView, Component)
 public:
  CloseFriendSlotView();
  ~CloseFriendSlotView() override;

  int32_t slotIndex = 0;

  void Init(CloseFriendsUI* a_parent) { m_parent = a_parent; }
  // a_data is null if the slot is empty. a_enabled: players can be invited to an empty slot.
  void UpdateView(Ref<SlotDisplayData> a_data, bool a_enabled);
  void ShowRemove(bool a_show);
  void InitForAnimation();
  void TriggerIntroAnimation();

  // --- Buttons ---
  void OnInviteButtonClicked();
  void OnCancelInviteClicked();
  void OnInfoButtonClicked();
  void OnViewBreakpointRewardClicked();
  void OnCollectBreakpointRewardClicked();
  void OnShowPlayerDetails();
  void OnRemoveClicked();

  // --- Animations ---
  void PlayRewardAvailableAnim();
  void PlayGainMedalAnim();
  void PlayGainLegendMedalAnim();

  void OnEnabled() override;

 private:
  using Breakpoints = std::vector<Ref<RewardProgressBarTemplate::RewardBreakpoint>>;

  void ShowMedals();
  void SetupState(Enums::CloseFriendSlotState a_state);
  void GetIcon(const std::string& a_handleID);
  Ref<SafeTemplate> RewardOf(int32_t a_breakpoint) const;  // null if there is no reward
  void StartRoutines();
  Routine UpdateExpireTime();
  Routine RewardAvailableCR();
  Routine TriggerCR(const char* a_trigger);

  // Set by the .tree file.
  Ref<Animator> m_animator;
  Ref<Button> m_removeButton;
  Ref<Visual> m_expireText;
  Ref<Button> m_inviteButton;
  Ref<Picture> m_playerIcon;
  Ref<Label> m_playerNameText;
  Ref<SceneObject> m_currentProgressGO;
  Ref<Picture> m_currentProgressFill;
  Ref<Picture> m_currentProgressRewardIcon;
  int32_t m_medalEntryTID = 0;
  Ref<SceneObject> m_medalEntryParent;
  Ref<Sprite> m_standardMedalSprite;
  Ref<Sprite> m_golddMedalSprite;
  Ref<LocalizationText> m_confirmRemoveCloseFriendPromptLT;
  Ref<LocalizationText> m_friendsListFullLT;
  Ref<Button> m_collectButton;
  Ref<Picture> m_collectSafeImage;
  Ref<SceneObject> m_inviteStateGO;
  Ref<SceneObject> m_pendingStateGO;
  Ref<SceneObject> m_filledStateGO;
  Ref<SceneObject> m_collectStateGO;

  CloseFriendsUI* m_parent = nullptr;  // a parent in the scene, so it outlives this object
  Ref<SlotDisplayData> m_data;         // null if the slot is empty
  int32_t m_currentBreakpoint = -1;    // the next one to reach; -1 if all are reached
  int32_t m_breakpointIndexAwaitingCollection = -1;
  std::string m_currentUserIconHandle;
  RoutineHandle m_expiry;
  std::vector<Ref<CloseFriendMedalEntry>> m_medals;
};

}  // namespace qorv
