// Lets players without a guild browse and search guilds, join one, request to join, list the members, or create a
// guild. Opened by TownHUDUI.
#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "services/guild/GuildManager.h"
#include "ui/base/QorvBaseUI.h"

namespace qorv {

class Button;
class GuildInfoView;
class GuildMemberLeaderboardView;
class Label;
class LocalizationText;
class QorvInputField;
class ScrollView;

class GuildSearchUI final : public QorvBaseUI {
  QORV_TYPE(GuildSearchUI, QorvBaseUI)
 public:
  static constexpr size_t MAX_GUILD_ENTRIES = 10;
  using Guilds = GuildManager::Guilds;

  // Sorts by number of members, then by name. Guilds that the player has requested to join come last.
  struct GuildInfoSorter {
    const Guilds& requested;
    int Compare(const Ref<QorvGuildInfo>& a_left, const Ref<QorvGuildInfo>& a_right) const;
  };

  GuildSearchUI();
  ~GuildSearchUI() override;

  void Init();  // does nothing when called again
  void PlayRevealAnim(bool a_play);
  // True after the first guilds are displayed, and if there are none.
  bool LoadingComplete() const { return m_loadingComplete; }

  // --- Buttons ---
  void GetNextBrowsePage();
  void OnSearchClicked();
  void OnRefreshSearchClicked() { OnSearchClicked(); }
  void OnClearSearchClicked();
  void OnCreateButton();
  void OnDisabledCreateButton();  // displays the reason
  void OnFriendsPanelButton();
  void OnMailboxPanelButton();
  void CloseButtonClicked(bool a_playExitAnim);
  void BackButtonClicked() override { CloseButtonClicked(true); }

  // --- Called by the guild cards ---
  void OnJoinGuild(GuildInfoView& a_card);
  void OnShowGuildDetails(GuildInfo* a_guild);

  void OnStarted() override;
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  bool IsAlive() const { return Running() && !IsClosing(); }
  void BrowsePage();
  void SetWaiting(bool a_isWaiting);
  void LoadRequestedGuilds();
  void OnGuildPageLoaded(const Guilds& a_guilds);
  void OnGuildPageFailed(const Ref<LocalizationText>& a_why);
  void UpdateUI();
  void OnGuildInfoUpdated();
  Routine FollowGuildCR();
  Ref<GuildInfoView> CreateRecord();
  bool IsRequested(const QorvGuildInfo& a_guild) const;

  void RequestMembership(const Ref<QorvGuildInfo>& a_guild);
  void OnMembershipRequested(const Ref<QorvGuildInfo>& a_guild);
  void Join(const Ref<QorvGuildInfo>& a_guild);
  // a_members: the current members of the guild; null if they could not be loaded.
  void OnJoinFailed(const std::string& a_guildID, const Ref<LocalizationText>& a_why,
                    const GuildManager::Members* a_members);
  void ReloadGuild(const std::string& a_guildID);
  void SetJoiningGuild(bool a_joining);
  void OnFirstGuildUpdate();
  void OnFirstGuildError() { OnFirstGuildResponse(); }
  void OnFirstGuildResponse();

  // Set by the .tree file.
  Ref<Label> m_guildsTabTitleText;
  Ref<Label> m_friendsTabTitleText;
  Ref<Label> m_mailboxTabTitleText;
  Ref<SceneObject> m_listAttachObj;
  Ref<SceneObject> m_noGuildsFoundPrompt;
  Ref<Label> m_noGuildsFoundText;
  Ref<SceneObject> m_waitingSign;  // shown until the latest page or search result arrives
  Ref<GuildMemberLeaderboardView> m_guildMemberLeaderboardView;
  Ref<QorvInputField> m_searchInput;
  Ref<Button> m_createButton;
  Ref<SceneObject> m_MailboxNotification;
  Ref<SceneObject> m_friendsNotif;
  Ref<LocalizationText> m_friendsTabTitleLT;
  Ref<LocalizationText> m_mailboxTabTitleLT;
  Ref<LocalizationText> m_GuildApplicationSentTitleLT;
  Ref<LocalizationText> m_needToBeHigherLevelLT;
  int32_t m_GuildListRecordViewTID = 0;
  int32_t m_createGuildDetailsTID = 0;
  bool m_initOnStart = true;
  Ref<SceneObject> m_openSafeGO;

  Guilds m_requestedGuildEntries;  // guilds that the player has requested to join
  Guilds m_normalGuildEntries;     // the last page or search result
  Guilds m_allGuildEntries;
  std::vector<Ref<GuildInfoView>> m_createdEntries;
  Ref<ScrollView> m_scrollRect;
  int32_t m_currentGuildPage = -1;
  int32_t m_fetch = 0;  // number of the latest request; responses to earlier ones are ignored
  bool initTriggered = false;
  bool m_loadingComplete = false;
  bool m_joiningGuild = false;
  bool m_isMember = false;  // whether the player was in a guild when the list was updated
};

}  // namespace qorv
