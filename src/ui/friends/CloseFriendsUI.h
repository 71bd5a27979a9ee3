// The section of close friends on the friends screen: a few places, for each a view with its own bar of medals, and the
// bar over all of them. It shows the record that the friends screen has loaded, and loads it anew after each change.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"
#include "foundation/events/Event.h"
#include "foundation/math/Vectors.h"
#include "services/friends/CloseFriendsDisplayData.h"

namespace qorv {

class Animator;
class Button;
class CloseFriendSlotView;
class CloseFriendsAchievementListView;
class CloseFriendsRewardProgressPanel;
class Label;
class PlayerProfileDetailsUI;
class SafeTemplate;

class CloseFriendsUI final : public Component {
  QORV_TYPE(CloseFriendsUI, Component)
 public:
  CloseFriendsUI();
  ~CloseFriendsUI() override;

  Event<> del_cfDataUpdated;  // another record is shown

  // a_enabled: the player may invite.
  void Init(Ref<CloseFriendsDisplayData> a_data, bool a_enabled);
  void UpdateView();  // loads the record anew
  void EnableEditMode(bool a_isEditing);
  void TriggerIntroAnimation();  // in a lesson only
  const Ref<SceneObject>& ContentGO() const { return m_mainContent; }
  CloseFriendsDisplayData* Data() const { return m_closeFriendsData.Get(); }  // may be none
  bool IsInEditMode() const { return m_isInEditMode; }

  // --- What its views ask for ---
  void OnInviteButtonClicked(int32_t a_slotIndex);
  void OnCancelPendingInviteButtonClicked(const std::string& a_inviteID);
  void OnRemoveClicked(const std::string& a_handleID);
  void ShowPlayerDetails(IAuthUser* a_user);
  void ShowSlotProgressDetails(const SlotDisplayData& a_slot);
  // One at a time. The slot -1 is the bar over all friends. a_showsPreview: the safe is there before its content.
  void Collect(int32_t a_slotIndex, int32_t a_breakpointIndex, const Ref<SafeTemplate>& a_safe, Vector3 a_from,
               bool a_showsPreview, const std::function<void()>& a_onCollected);

  // --- Its controls ---
  void OnInviteViaEmailClicked();
  void OnInviteViaSMSClicked();
  void OnInviteViaFacebookClicked();
  void OnCloseInviteChoicesClicked();
  void CollectGlobalRewardClicked();

  void InitSlotsForIntro();
  void TriggerCloseFriendSlotIntroAnimation(int32_t a_slotIndex);

  void OnCreated() override;
  void OnEnabled() override;
  void OnDestroyed() override;

 private:
  void ShowData(Ref<CloseFriendsDisplayData> a_data);
  void UpdateGlobalProgress();
  void UpdateSlotViews();
  void Invite(const char* a_channel);
  void OnRemoveViewed();  // whose profile is open
  void OnChanged();

  // Set in the tree.
  Ref<SceneObject> m_mainContent;
  Ref<Label> m_globalProgressText;
  int32_t m_closeFriendSlotEntryTID = 0;
  Ref<SceneObject> m_entryParent;
  Ref<CloseFriendsAchievementListView> m_slotAchievementDetails;
  Ref<SceneObject> m_inviteChoicesGO;
  Ref<SceneObject> m_loadingSpinner;
  int32_t m_closeFriendsRewardProgressPanelTID = 0;
  Ref<SceneObject> m_closeFriendsRewardProgressPanelParent;
  Ref<Button> m_globalCollectButton;
  Ref<Animator> m_introAnimator;

  Ref<CloseFriendsDisplayData> m_closeFriendsData;
  bool m_closeFriendsEnabled = false;
  bool m_isInEditMode = false;
  bool m_isCollecting = false;
  int32_t m_load = 0;      // only the newest record is shown
  int32_t m_slotNum = -1;  // for which somebody is invited
  std::vector<Ref<CloseFriendSlotView>> m_friendSlots;
  std::vector<Ref<CloseFriendsRewardProgressPanel>> m_closeFriendsRewardProgressPanels;
  Ref<PlayerProfileDetailsUI> m_playerInfoDetails;
  std::string m_viewedUser;  // the id of who is shown in it
};

// Beside the animation that shows the section in a lesson; the screen is above it.
class CloseFriendsSectionAnimationHelper final : public Component {
  QORV_TYPE(CloseFriendsSectionAnimationHelper, Component)
 public:
  void Animator_InitSlotsForIntro();
  void Animator_TriggerCloseFriendSlotIntroAnimation(int32_t a_slotIndex);
};

}  // namespace qorv
