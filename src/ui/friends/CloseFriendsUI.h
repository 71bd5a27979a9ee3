// The close friends section of FriendsUI: up to four slots, each with its own progress bar, and a shared progress bar.
// FriendsUI passes in the data. After each change, the section reloads it from the server.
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

  Event<> del_cfDataUpdated;  // raised after new data is displayed

  // a_enabled: the player may invite close friends.
  void Init(Ref<CloseFriendsDisplayData> a_data, bool a_enabled);
  void UpdateView();  // reloads the data from the server
  void EnableEditMode(bool a_isEditing);
  void TriggerIntroAnimation();  // does nothing outside a tutorial
  const Ref<SceneObject>& ContentGO() const { return m_mainContent; }
  CloseFriendsDisplayData* Data() const { return m_closeFriendsData.Get(); }  // may be null
  bool IsInEditMode() const { return m_isInEditMode; }

  // --- Called by the slots and rewards ---
  void OnInviteButtonClicked(int32_t a_slotIndex);
  void OnCancelPendingInviteButtonClicked(const std::string& a_inviteID);
  void OnRemoveClicked(const std::string& a_handleID);
  void ShowPlayerDetails(IAuthUser* a_user);
  void ShowSlotProgressDetails(const SlotDisplayData& a_slot);
  // Collects a reward. Ignored while another one is being collected. a_slotIndex is -1 for the shared progress bar.
  // a_showsPreview: opens the safe's screen before the server responds. a_onCollected is not called on failure.
  void Collect(int32_t a_slotIndex, int32_t a_breakpointIndex, const Ref<SafeTemplate>& a_safe, Vector3 a_from,
               bool a_showsPreview, const std::function<void()>& a_onCollected);

  // --- Controls ---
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
  void ShowCompletedFriendships(const CloseFriendsDisplayData& a_before);
  Routine ShowCompletedCR(std::string a_name);
  void UpdateGlobalProgress();
  void UpdateSlotViews();
  void Invite(const char* a_channel);
  void OnRemoveViewed();  // removes the player whose profile is open
  void OnChanged();

  // Set by the .tree file.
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
  int32_t m_load = 0;      // number of the latest request; responses to earlier ones are ignored
  int32_t m_slotNum = -1;  // the slot of the next invitation
  std::vector<Ref<CloseFriendSlotView>> m_friendSlots;
  std::vector<Ref<CloseFriendsRewardProgressPanel>> m_closeFriendsRewardProgressPanels;
  Ref<PlayerProfileDetailsUI> m_playerInfoDetails;
  std::string m_viewedUser;  // id of the player in m_playerInfoDetails
};

// Forwards animation events to the CloseFriendsUI above it. Belongs on the object of the animation that introduces the
// section in a tutorial.
class CloseFriendsSectionAnimationHelper final : public Component {
  QORV_TYPE(CloseFriendsSectionAnimationHelper, Component)
 public:
  void Animator_InitSlotsForIntro();
  void Animator_TriggerCloseFriendSlotIntroAnimation(int32_t a_slotIndex);
};

}  // namespace qorv
