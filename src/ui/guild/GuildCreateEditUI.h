// Where a guild is founded, and where its master and officers change what it says of itself. It shows one or the other
// by whether the player has a guild.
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

  std::function<void()> del_OnGuildLeft;  // without it the screen goes on with founding one

  void UpdateView();
  void OpenNewGuild(QorvGuildInfo* a_guild);  // none: it is not there yet
  void UpdateCreateButtonState();
  void UpdateSaveButtonState();
  // What keeps the player from founding one; none when nothing does.
  Ref<LocalizationText> CheckForCreationIssues() const;
  const std::string& LocalPlayerHandleID();

  // --- Its buttons ---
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
  void FollowGuildOnSaveButton();
  void OnSaveFailed(const Ref<LocalizationText>& a_why);
  void Leave();
  void OnLeft(const std::string& a_guildID);
  void OnGuildInfoUpdated();
  void OnMembersUpdated();
  Routine FollowGuildCR();

  // Set in the tree.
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
  Ref<LocalizationText> m_NeedToBeHigherLevel;
  Ref<LocalizationText> m_CannotAfford;
  Ref<LocalizationText> m_NeedToNameGuild;
  Ref<LocalizationText> m_NeedToProvideADescription;
  Ref<LocalizationText> m_MembersCannotEditGuild;
  Ref<GlobalSoundGroup> m_guildCreationSuccessfulSound;
  Ref<GlobalSoundGroup> m_guildCreationErrorSound;

  int32_t m_maxGuildLevel = 0;
  bool m_creatingGuild = false;
  bool m_isWaitingForAnswer = false;  // behind the spinner
  bool m_hasOpenedGuild = false;      // several answers may bring it
  bool m_guildMemberAtStart = false;
  bool m_guildSaveChangesInProgress = false;
  GuildMemberRole m_shownRole{};
  Ref<QorvPlatformMessageBox> m_leaveQuestion;  // while it is open
  GuildRecruitmentStatus m_currentGuildType = GuildRecruitmentStatus::OPEN;
  int32_t m_currentGuildRecuitmentLevel = -1;
  std::string m_handleID;
};

}  // namespace qorv
