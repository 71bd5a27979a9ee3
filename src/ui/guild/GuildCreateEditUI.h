// Creates a guild, or edits the player's current one. Which of the two depends on whether the player is in a guild.
// Only officers and the guild master can edit.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "services/guild/GuildInfo.h"
#include "ui/base/QorvBaseUI.h"

namespace qorv {

class Button;
class FadeGroup;
class GlobalSoundGroup;
class GuildBannerPanel;
class Label;
class LocalizationText;
class LogSubSystem;
class Picture;
class QorvInputField;
class QorvPlatformMessageBox;
class Routine;

class GuildCreateEditUI final : public QorvBaseUI {
  QORV_TYPE(GuildCreateEditUI, QorvBaseUI)
 public:
  static LogSubSystem& SubSys;

  GuildCreateEditUI();
  ~GuildCreateEditUI() override;

  std::function<void()> del_OnGuildLeft;  // called after leaving the guild, unless GuildChatView is a parent

  void UpdateView();
  // Does nothing if a_guild is null, because the server has not created it yet.
  void OpenNewGuild(QorvGuildInfo* a_guild);
  void UpdateCreateButtonState();
  void UpdateSaveButtonState();
  // Returns the reason why the player cannot create a guild, or null.
  Ref<LocalizationText> CheckForCreationIssues() const;
  const std::string& LocalPlayerHandleID();

  // --- Buttons ---
  void OnBrowseBannerIconsButtonClicked();
  void OnPreviousGuildTypeButtonClicked() { TurnType(-1); }
  void OnNextGuildTypeButtonClicked() { TurnType(1); }
  void OnPreviousMinEloButtonClicked();
  void OnNextMinEloButtonClicked();
  void OnCreateGuildButtonClicked();
  void OnLeaveGuildButtonClicked();
  void OnSaveChangesButtonClicked();
  void CloseButtonClicked() { BaseClose(true); }

  void OnCreated() override;
  void OnStarted() override;
  void OnDisabled() override;
  void OnDestroyed() override;

 private:
  void SetupCreateView();
  void SetupEditView(const Ref<QorvGuildInfo>& a_guild);
  void ShowTexts(bool a_canEditName, bool a_canEdit, const std::string& a_name, const std::string& a_description,
                 const std::string& a_bulletin);
  void TurnType(int32_t a_by);
  void ShowType();
  void TurnLevel(int32_t a_by);
  void SetLevel(int32_t a_level, bool a_canEdit);
  void OnUpdateGuildIcon(GuildBannerPanel& a_panel);

  void OnGuildCreated();
  void EndCreation();
  Routine WaitForGuildCreationCR();
  void OnSaved();
  void LoadGuildAgain();
  void ShowLatestGuild();
  void OnSaveFailed();
  Ref<LocalizationText> LeaveQuestion() const;
  void Leave();
  void OnLeft(const std::string& a_guildID);
  void OnGuildInfoUpdated();
  void OnGuildInfoRetrieved();
  void OnMembersUpdated();
  Routine FollowGuildCR();

  // Set by the .tree file.
  Ref<Label> m_titleText;
  Ref<Label> m_activeTabTitleText;
  Ref<SceneObject> m_guildChatTabGO;
  Ref<SceneObject> m_guildMembersTabGO;
  Ref<FadeGroup> m_canvasGroup;
  Ref<Label> m_NameText;
  Ref<QorvInputField> m_NameInputField;
  Ref<Label> m_DescriptionText;
  Ref<QorvInputField> m_DescriptionInputField;
  Ref<Label> m_BulletinText;
  Ref<QorvInputField> m_BulletinInputField;
  Ref<GuildBannerPanel> m_GuildBannerIcon;
  Ref<Button> m_ChooseBannerButton;
  Ref<Label> m_TypeText;
  Ref<Button> m_PrevTypeButton;
  Ref<Button> m_NextTypeButton;
  Ref<Label> m_MinimumLevelText;
  Ref<Button> m_PrevMinimumLevelButton;
  Ref<Button> m_NextMinimumLevelButton;
  Ref<Button> m_CreateButton;
  Ref<SceneObject> m_CreateButtonDisabledHitAreaGO;
  Ref<Picture> m_CreateCurrencyIcon;
  Ref<Label> m_CreateCurrencyText;
  Ref<Button> m_LeaveButton;
  Ref<Button> m_SaveButton;
  Ref<SceneObject> m_SaveButtonDisabledHitAreaGO;
  int32_t m_BannerSelectionViewTID = 0;
  int32_t m_numberOfCreationRetries = 3;
  Ref<LocalizationText> m_confirmLeaveGuildLT;
  Ref<LocalizationText> m_confirmLeaveAsMasterLT;
  Ref<LocalizationText> m_confirmLeaveAsLastMemberLT;
  Ref<LocalizationText> m_NeedToBeHigherLevel;
  Ref<LocalizationText> m_CannotAfford;
  Ref<LocalizationText> m_NeedToNameGuild;
  Ref<LocalizationText> m_NeedToProvideADescription;
  Ref<LocalizationText> m_MembersCannotEditGuild;
  Ref<GlobalSoundGroup> m_guildCreationSuccessfulSound;
  Ref<GlobalSoundGroup> m_guildCreationErrorSound;

  int32_t m_maxGuildLevel = 0;
  bool m_creatingGuild = false;
  bool m_isWaitingForAnswer = false;  // true while the loading popup is open
  bool m_hasOpenedGuild = false;      // the guild may be reported more than once
  bool m_guildMemberAtStart = false;
  bool m_guildSaveChangesInProgress = false;
  GuildMemberRole m_shownRole{};
  Ref<QorvGuildInfo> m_shownGuild;              // the fields were filled from it; null while creating a guild
  Ref<QorvPlatformMessageBox> m_leaveQuestion;  // null if the question is not open
  GuildRecruitmentStatus m_currentGuildType = GuildRecruitmentStatus::OPEN;
  int32_t m_currentGuildRecuitmentLevel = -1;
  std::string m_handleID;
};

}  // namespace qorv
