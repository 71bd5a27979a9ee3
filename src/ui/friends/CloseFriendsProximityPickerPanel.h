// Lists friends and guild members who are not close friends yet, for inviting players nearby. Not opened by any screen,
// because the game cannot detect players nearby yet.
#pragma once

#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "services/friends/CloseFriendsDisplayData.h"

namespace qorv {

class Button;
class CloseFriendsProximityPickerPanel;
class CloseFriendsUI;
class FadeGroup;
class Label;
class LocalizationText;
class Picture;
class QorvGuildMemberInfo;
class Visual;

class CloseFriendsProximityPanel final : public Component {
  QORV_TYPE(CloseFriendsProximityPanel, Component)
 public:
  CloseFriendsProximityPanel();
  ~CloseFriendsProximityPanel() override;

  void Init(CloseFriendsProximityPickerPanel* a_picker) { m_picker = a_picker; }
  void UpdateView(const InterfaceRef<IPlatformUserProfile>& a_user);
  void UpdateView(const Ref<QorvGuildMemberInfo>& a_member);
  void SetNormal();
  void SetBusy();
  void SetSearching();
  void OnInviteClicked();

 private:
  void ShowName(const std::string& a_name);
  void LoadPicture();
  void SetState(const Ref<LocalizationText>& a_caption, bool a_isUsable, float a_opacity, bool a_isSearching);

  // Set by the .tree file.
  Ref<FadeGroup> m_canvasGroup;
  Ref<Label> m_playerNameText;
  Ref<Picture> m_playerIcon;
  Ref<Button> m_inviteButton;
  Ref<Visual> m_inviteButtonText;
  Ref<SceneObject> m_searchingTextGO;
  Ref<LocalizationText> m_inviteLT;
  Ref<LocalizationText> m_busyLT;

  CloseFriendsProximityPickerPanel* m_picker = nullptr;
  InterfaceRef<IPlatformUserProfile> m_user;
  Ref<QorvGuildMemberInfo> m_guildUser;
};

class CloseFriendsProximityPickerPanel final : public Component {
  QORV_TYPE(CloseFriendsProximityPickerPanel, Component)
 public:
  CloseFriendsProximityPickerPanel();
  ~CloseFriendsProximityPickerPanel() override;

  void UpdateView(std::vector<Ref<SlotDisplayData>> a_slots, int32_t a_slotIndex);
  void InviteViaProximity(CloseFriendsProximityPanel* a_panel);
  void OnRequestAccepted();
  void OnRequestFailed();
  void OnCloseButtonClicked();

  void OnStarted() override;
  void OnCreated() override;

 private:
  void OnFriendsLoaded(const PlatformUsers& a_friends);
  void UpdateList();
  bool IsCloseFriend(const std::string& a_id) const;

  // Set by the .tree file.
  Ref<CloseFriendsUI> m_parentUI;
  int32_t m_closeFriendsProximityPanelTID = 0;
  Ref<SceneObject> m_closeFriendsProximityPanelParent;
  Ref<SceneObject> m_spinner;

  int32_t m_slotNum = -1;
  bool m_hasSlots = false;
  bool m_friendsLoaded = false;
  bool m_searching = false;
  std::vector<Ref<SlotDisplayData>> m_closeFriendsSlots;
  PlatformUsers m_friends;
  std::vector<Ref<CloseFriendsProximityPanel>> m_proximityPanels;
};

}  // namespace qorv
