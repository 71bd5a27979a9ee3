// Where a player without a guild finds one: by pages of those that take him, or by the beginning of a name. He joins
// from here, asks to join, looks at the members, or founds a guild of his own. The town HUD opens it.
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

  // Those that the player has asked come last; of the others the ones with the fewest members come first.
  struct GuildInfoSorter {
    const Guilds& requested;
    int Compare(const Ref<QorvGuildInfo>& a_left, const Ref<QorvGuildInfo>& a_right) const;
  };

  GuildSearchUI();
  ~GuildSearchUI() override;

  void Init();  // once
  void PlayRevealAnim(bool a_play);
  bool LoadingComplete() const { return m_loadingComplete; }  // the first guilds are shown, or there are none

  // --- Its buttons ---
  void GetNextBrowsePage();
  void OnSearchClicked();
  void OnRefreshSearchClicked() { OnSearchClicked(); }
  void OnClearSearchClicked();
  void OnCreateButton();
  void OnDisabledCreateButton();  // says why
  void OnFriendsPanelButton();
  void OnMailboxPanelButton();
  void CloseButtonClicked(bool a_playExitAnim);
  void BackButtonClicked() override { CloseButtonClicked(true); }

  // --- What its cards ask for ---
  void OnJoinGuild(GuildInfoView& a_card);
  void OnShowGuildDetails(GuildInfo* a_guild);

  void OnStarted() override;
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  bool IsAlive() const { return Running() && !IsClosing(); }
  void BrowsePage();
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
  void LookAgainAt(const std::string& a_guildID);
  void SetJoiningGuild(bool a_joining);
  void OnFirstGuildUpdate();
  void OnFirstGuildError() { OnFirstGuildResponse(); }
  void OnFirstGuildResponse();

  // Set in the tree.
  Ref<Label> m_guildsTabTitleText;
  Ref<Label> m_friendsTabTitleText;
  Ref<Label> m_mailboxTabTitleText;
  Ref<SceneObject> m_listAttachObj;
  Ref<SceneObject> m_noGuildsFoundPrompt;
  Ref<Label> m_noGuildsFoundText;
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

  Guilds m_requestedGuildEntries;  // which the player has asked
  Guilds m_normalGuildEntries;     // of the last page or search
  Guilds m_allGuildEntries;
  std::vector<Ref<GuildInfoView>> m_createdEntries;
  Ref<ScrollView> m_scrollRect;
  int32_t m_currentGuildPage = -1;
  int32_t m_fetch = 0;  // answers to earlier ones come too late
  bool initTriggered = false;
  bool m_loadingComplete = false;
  bool m_joiningGuild = false;
  bool m_isMember = false;  // when the list was drawn
};

}  // namespace qorv
