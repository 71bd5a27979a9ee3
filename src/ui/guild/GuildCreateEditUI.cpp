#include "ui/guild/GuildCreateEditUI.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "analytics/events/QorvAnalytics.h"
#include "assets/AssetCacher.h"
#include "client/sound/SoundGroup.h"
#include "engine/routines/Routine.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/screen/text/MarkUp.h"
#include "foundation/logging/Log.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"
#include "net/ServerActionManager.h"
#include "net/TimeUtility.h"
#include "net/server_actions/PlayerActions.h"
#include "services/friends/QorvUserManager.h"
#include "services/guild/QorvGuildManager.h"
#include "services/guild/QueuedGuildRequest.h"
#include "simulation/economy/currency/ResourceCollection.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/missions/TellMissions.h"
#include "simulation/guild/GuildConfig.h"
#include "simulation/guild/PlayerGuildData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/town/TownDataManager.h"
#include "ui/base/GameSettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/HUDFloatyTxt.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/base/loading/LoadingPopupUI.h"
#include "ui/flow/GuildGifts.h"
#include "ui/guild/GuildBannerPanel.h"
#include "ui/guild/GuildBannerSelectionUI.h"
#include "ui/guild/GuildChatView.h"
#include "ui/guild/GuildInfoView.h"
#include "ui/guild/GuildSearchUI.h"
#include "ui/hud/ResourceSettings.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/shop/QorvShopUI.h"
#include "ui/widgets/QorvInputField.h"

namespace qorv {

QORV_DESCRIBE(GuildCreateEditUI) {
  QORV_FIELDS(m_titleText, m_activeTabTitleText, m_guildChatTabGO, m_guildMembersTabGO, m_canvasGroup, m_NameText,
              m_NameInputField, m_DescriptionText, m_DescriptionInputField, m_BulletinText, m_BulletinInputField,
              m_GuildBannerIcon, m_ChooseBannerButton, m_TypeText, m_PrevTypeButton, m_NextTypeButton,
              m_MinimumLevelText, m_PrevMinimumLevelButton, m_NextMinimumLevelButton, m_CreateButton,
              m_CreateButtonDisabledHitAreaGO, m_CreateCurrencyIcon, m_CreateCurrencyText, m_LeaveButton, m_SaveButton,
              m_SaveButtonDisabledHitAreaGO, m_BannerSelectionViewTID, m_numberOfCreationRetries, m_confirmLeaveGuildLT,
              m_confirmLeaveAsMasterLT, m_confirmLeaveAsLastMemberLT, m_NeedToBeHigherLevel, m_CannotAfford,
              m_NeedToNameGuild, m_NeedToProvideADescription, m_MembersCannotEditGuild, m_guildCreationSuccessfulSound,
              m_guildCreationErrorSound);
  QORV_METHODS(OnBrowseBannerIconsButtonClicked, OnPreviousGuildTypeButtonClicked, OnNextGuildTypeButtonClicked,
               OnPreviousMinEloButtonClicked, OnNextMinEloButtonClicked, OnCreateGuildButtonClicked,
               OnLeaveGuildButtonClicked, OnSaveChangesButtonClicked, CloseButtonClicked, UpdateCreateButtonState,
               UpdateSaveButtonState);
}

LogSubSystem& GuildCreateEditUI::SubSys = LogSubSystem::Create("GuildCreateEditUI", LogLevel::All);

GuildCreateEditUI::GuildCreateEditUI() = default;
GuildCreateEditUI::~GuildCreateEditUI() = default;

static QorvGuildManager& Guilds() {
  return *QorvGuildManager::Instance();
}
static const GuildConfig& Rules() {
  return Guilds().GetGuildConfig();
}
static void ShowFloatingText(const Ref<LocalizationText>& a_text, const Ref<SceneObject>& a_over,
                             const Ref<MadlibBlock>& a_arguments = nullptr) {
  HUDFloatyTxt::EmitFloatyTextFromObject(a_text, a_over.Get(), {}, 2, HUDFloatyTxt::MsgType::GENERIC_LIMITER,
                                         a_arguments);
}

const std::string& GuildCreateEditUI::LocalPlayerHandleID() {
  if (m_handleID.empty()) m_handleID = QorvUserManager::LocalPlayerHandleID();
  return m_handleID;
}

// --- Opening and closing ---

void GuildCreateEditUI::OnCreated() {
  QorvGuildManager::OnGuildInfoUpdated.AddWhileRunning(this, &GuildCreateEditUI::OnGuildInfoUpdated);
  QorvGuildManager::OnGuildInfoRetrieved.AddWhileRunning(this, &GuildCreateEditUI::OnGuildInfoRetrieved);
  QorvGuildManager::OnPlayerGuildMembersUpdated.AddWhileRunning(this, &GuildCreateEditUI::OnMembersUpdated);
  m_currentGuildRecuitmentLevel = Rules().CreateGuildMinPlayerLevel();
  GuildBannerSelectionUI::del_GuildBannerSelected.Add(this, &GuildCreateEditUI::OnUpdateGuildIcon);
  QorvShopUI::OnStoreClose.Add(this, &GuildCreateEditUI::UpdateCreateButtonState);
}
void GuildCreateEditUI::OnStarted() {
  if (m_canvasGroup) m_canvasGroup->SetOpacity(0);
  m_guildMemberAtStart = Guilds().LocalPlayerIsGuildMember();
  for (const Ref<QorvInputField>& field : {m_NameInputField, m_DescriptionInputField, m_BulletinInputField}) {
    if (field) field->AddValidator(InputFieldValidator::Get());
  }
  UpdateView();
}
void GuildCreateEditUI::OnDisabled() {
  QorvBaseUI::OnDisabled();
  EndCreation();  // closes the loading popup if a request is still running
}
void GuildCreateEditUI::OnDestroyed() {
  if (TownHUDUI* town = Screens::TownHUD()) town->DisplayAchievementNotifications(0);
}

// --- Content ---

void GuildCreateEditUI::UpdateView() {
  const Ref<QorvGuildInfo> guild(Guilds().LocalGuildInfo());
  const bool isMember = Guilds().LocalPlayerIsGuildMember();
  m_shownRole = Guilds().LocalGuildRole();
  UIUtils::SetActive(m_guildChatTabGO, isMember);
  UIUtils::SetActive(m_guildMembersTabGO, isMember);
  UIUtils::SetActive(m_ChooseBannerButton, !guild || m_shownRole == GuildMemberRole::MASTER);
  m_maxGuildLevel = TownDataManager::Get().MaxTownLevel();
  guild ? SetupEditView(guild) : SetupCreateView();
  if (m_canvasGroup) m_canvasGroup->SetOpacity(1);
}

static void SetField(const Ref<QorvInputField>& a_field, const Ref<Label>& a_label, bool a_canEdit,
                     const std::string& a_text) {
  UIUtils::SetActive(a_field, a_canEdit);
  UIUtils::SetActive(a_label, !a_canEdit);
  if (a_field) a_field->SetText(a_text);
  if (a_label) a_label->SetText(EscapeTags(a_text));
}
void GuildCreateEditUI::ShowTexts(bool a_canEditName, bool a_canEdit, const std::string& a_name,
                                  const std::string& a_description, const std::string& a_bulletin) {
  SetField(m_NameInputField, m_NameText, a_canEditName, a_name);
  SetField(m_DescriptionInputField, m_DescriptionText, a_canEdit, a_description);
  SetField(m_BulletinInputField, m_BulletinText, a_canEdit, a_bulletin);
}

void GuildCreateEditUI::SetupCreateView() {
  m_shownGuild = nullptr;
  ShowTexts(true, true, "", "", "");
  if (m_GuildBannerIcon) m_GuildBannerIcon->UpdateView(nullptr);
  m_currentGuildType = GuildRecruitmentStatus::OPEN;
  ShowType();
  UIUtils::SetActive(m_PrevTypeButton, true);
  UIUtils::SetActive(m_NextTypeButton, true);
  SetLevel(std::min(Rules().CreateGuildMinPlayerLevel(), m_maxGuildLevel), true);
  UIUtils::SetActive(m_PrevMinimumLevelButton, false);
  UIUtils::SetActive(m_LeaveButton, false);
  UIUtils::SetActive(m_SaveButton, false);
  UIUtils::SetActive(m_SaveButtonDisabledHitAreaGO, false);
  UIUtils::SetActive(m_CreateButton, true);
  UpdateCreateButtonState();
}

void GuildCreateEditUI::SetupEditView(const Ref<QorvGuildInfo>& a_guild) {
  const bool canEdit = Guilds().LocalGuildRole() != GuildMemberRole::MEMBER;
  m_shownGuild = a_guild;
  ShowTexts(false, canEdit, a_guild->Name, a_guild->Description, a_guild->MotD);
  if (m_GuildBannerIcon) m_GuildBannerIcon->UpdateView(a_guild);
  m_currentGuildType = a_guild->Recruiting;
  ShowType();
  UIUtils::SetActive(m_PrevTypeButton, canEdit);
  UIUtils::SetActive(m_NextTypeButton, canEdit);
  SetLevel(a_guild->MinTownLevel, canEdit);
  UIUtils::SetActive(m_CreateButton, false);
  UIUtils::SetActive(m_CreateButtonDisabledHitAreaGO, false);
  UIUtils::SetActive(m_LeaveButton, true);
  UIUtils::SetActive(m_SaveButton, true);
  UpdateSaveButtonState();
}

// --- Type, minimum level and banner ---

void GuildCreateEditUI::TurnType(int32_t a_by) {
  constexpr int32_t c_types = 3;
  m_currentGuildType =
      static_cast<GuildRecruitmentStatus>((static_cast<int32_t>(m_currentGuildType) + a_by + c_types) % c_types);
  ShowType();
  UpdateSaveButtonState();
}
void GuildCreateEditUI::ShowType() {
  const Ref<LocalizationText> text = GuildInfoView::TypeText(m_currentGuildType);
  if (m_TypeText && text) m_TypeText->SetText(text->Text());
}

void GuildCreateEditUI::OnPreviousMinEloButtonClicked() {
  TurnLevel(-1);
}
void GuildCreateEditUI::OnNextMinEloButtonClicked() {
  TurnLevel(1);
}
void GuildCreateEditUI::TurnLevel(int32_t a_by) {
  const int32_t level = std::min(m_currentGuildRecuitmentLevel + a_by, m_maxGuildLevel);
  SetLevel(std::max(Rules().JoinGuildMinPlayerLevel(), level), true);
  UpdateSaveButtonState();
}
void GuildCreateEditUI::SetLevel(int32_t a_level, bool a_canEdit) {
  m_currentGuildRecuitmentLevel = a_level;
  if (m_MinimumLevelText) m_MinimumLevelText->SetText(std::to_string(a_level));
  UIUtils::SetActive(m_PrevMinimumLevelButton, a_canEdit && a_level > Rules().JoinGuildMinPlayerLevel());
  UIUtils::SetActive(m_NextMinimumLevelButton, a_canEdit && a_level < m_maxGuildLevel);
}

void GuildCreateEditUI::OnBrowseBannerIconsButtonClicked() {
  const Ref<QorvGuildInfo> guild(Guilds().LocalGuildInfo());
  if (guild && Guilds().LocalGuildRole() != GuildMemberRole::MASTER) return;
  auto* picker = AssetCacher::Get().InstantiateComponent<GuildBannerSelectionUI>(m_BannerSelectionViewTID, &Owner());
  if (!picker) return;
  picker->Owner().MoveLast();
  picker->UpdateView(guild, GuildMemberRole::MASTER);
}
void GuildCreateEditUI::OnUpdateGuildIcon(GuildBannerPanel& a_panel) {
  if (!m_GuildBannerIcon) return;
  GuildBannerPanel::BannerImage banner = a_panel.bannerData();
  if (Guilds().LocalGuildInfo()) {
    banner.first.clear();  // already paid and applied, so it must not be saved again
    LoadGuildAgain();
  }
  m_GuildBannerIcon->UpdateView(banner, [self = Ref(this)] {
    if (self) self->UpdateSaveButtonState();
  });
}

// --- Creating a guild ---

Ref<LocalizationText> GuildCreateEditUI::CheckForCreationIssues() const {
  const PlayerData* player = PlayerData::Current();
  const ResourceData& cost = Rules().CreateGuildResourceCost();
  if (GuildInfoView::TownLevel() < Rules().CreateGuildMinPlayerLevel()) return m_NeedToBeHigherLevel;
  if (!player || player->Info->GetResourceBalance(cost.ResourceType()) < cost.Amount()) return m_CannotAfford;
  if (!m_NameInputField || m_NameInputField->Text().empty()) return m_NeedToNameGuild;
  if (!m_DescriptionInputField || m_DescriptionInputField->Text().empty()) return m_NeedToProvideADescription;
  return nullptr;
}

void GuildCreateEditUI::UpdateCreateButtonState() {
  if (!m_CreateButton || !m_CreateButton->Owner().Active()) return;
  const bool canCreate = !CheckForCreationIssues();
  m_CreateButton->SetInteractive(canCreate);
  UIUtils::SetActive(m_CreateButtonDisabledHitAreaGO, !canCreate);
  const ResourceData& cost = Rules().CreateGuildResourceCost();
  SpriteDisplayData::UpdateImage(m_CreateCurrencyIcon,
                                 GameSettings::Resources().GetResourceIcon(cost.ResourceType(), true));
  if (m_CreateCurrencyText) m_CreateCurrencyText->SetText(std::to_string(cost.Amount()));
}

void GuildCreateEditUI::OnCreateGuildButtonClicked() {
  if (m_isWaitingForAnswer) return;
  LoadingPopupUI::ShowLoadingPopup();
  if (const Ref<LocalizationText> issue = CheckForCreationIssues()) {
    const auto level = New<MadlibBlock>();
    level->AddArg(LocSettings::GENERIC_NUMBER_MADLIB, Rules().CreateGuildMinPlayerLevel());
    ShowFloatingText(issue, m_CreateButtonDisabledHitAreaGO, level);
    return LoadingPopupUI::HideLoadingPopup();
  }
  m_isWaitingForAnswer = true;
  const auto onDone = [self = Ref(this)] {
    if (self) self->OnGuildCreated();
  };
  const auto onError = [self = Ref(this)](const Ref<LocalizationText>& a_why) {
    if (self && self->m_guildCreationErrorSound) self->m_guildCreationErrorSound->Play(self.Get());
    if (self) self->EndCreation();
    QorvPlatformMessageBox::QorvOK(LocSettings::Current().Error(), a_why);
  };
  const std::string banner = m_GuildBannerIcon ? m_GuildBannerIcon->bannerData().first : "";
  ServerActionManager::Get().EnqueueVTSRequest(
      New<CreateGuildQueuedRequest>(m_NameInputField->Text(), m_DescriptionInputField->Text(), banner,
                                    m_BulletinInputField ? m_BulletinInputField->Text() : "", m_currentGuildType,
                                    m_currentGuildRecuitmentLevel, onDone, onError));
}

void GuildCreateEditUI::OnGuildCreated() {
  if (m_guildCreationSuccessfulSound) m_guildCreationSuccessfulSound->Play(this);
  ServerActionManager::SendAction(New<JoinedGuildAction>());
  if (PlayerGuildData* own = Guilds().PlayerGuildData()) own->SetGuildJoinTime(TimeUtility::Server());
  TellMissions({New<MissionJoinGuildData>()}, ToldTo::Missions);
  Start(WaitForGuildCreationCR());
}

Routine GuildCreateEditUI::WaitForGuildCreationCR() {
  m_creatingGuild = true;
  float timer = 1;
  for (int32_t requests = 0; Screens::Gifts() && m_creatingGuild && requests < m_numberOfCreationRetries;) {
    if (timer >= 1) {
      timer -= 1;
      ++requests;
      Screens::Gifts()->UpdateGuildInfo([self = Ref(this)](QorvGuildInfo* a_guild) {
        if (self) self->OpenNewGuild(a_guild);
      });
    }
    timer += Clock::Step();
    co_await NextFrame();
  }
  EndCreation();
}
void GuildCreateEditUI::EndCreation() {
  if (std::exchange(m_isWaitingForAnswer, false)) LoadingPopupUI::HideLoadingPopup();
}

void GuildCreateEditUI::OpenNewGuild(QorvGuildInfo* a_guild) {
  if (!a_guild || std::exchange(m_hasOpenedGuild, true)) return;
  m_creatingGuild = false;
  EndCreation();
  if (GuildSearchUI* search = Owner().GetInParents<GuildSearchUI>()) {
    Destroy(&search->Owner());
  } else {
    CloseUI(false);  // the player was removed from another guild while editing it
  }
  if (TownHUDUI* town = Screens::TownHUD()) town->OpenGuildChatView(false);
}

// Closes the form for a new guild if another guild has accepted the player meanwhile. GuildSearchUI then opens that
// guild.
void GuildCreateEditUI::OnGuildInfoRetrieved() {
  const bool isCreating = m_isWaitingForAnswer || m_creatingGuild || m_hasOpenedGuild;
  if (!m_shownGuild && !isCreating && Guilds().LocalPlayerIsGuildMember()) CloseUI(false);
}

// --- Editing a guild ---

void GuildCreateEditUI::UpdateSaveButtonState() {
  if (!m_SaveButton || !m_SaveButton->Owner().Active()) return;
  const QorvGuildInfo* guild = Guilds().LocalGuildInfo();
  const std::string description = m_DescriptionInputField ? m_DescriptionInputField->Text() : "";
  const auto isChanged = [&] {
    return description != m_shownGuild->Description ||
           (m_BulletinInputField && m_BulletinInputField->Text() != m_shownGuild->MotD) ||
           m_currentGuildRecuitmentLevel != m_shownGuild->MinTownLevel ||
           m_currentGuildType != m_shownGuild->Recruiting ||
           (m_GuildBannerIcon && m_GuildBannerIcon->bannerData().second != guild->BannerImageUrl);
  };
  const bool canSave = guild && m_shownGuild && Guilds().LocalGuildRole() != GuildMemberRole::MEMBER &&
                       !m_guildSaveChangesInProgress && !description.empty() && isChanged();
  m_SaveButton->SetInteractive(canSave);
  UIUtils::SetActive(m_SaveButtonDisabledHitAreaGO, !canSave);
}

template <class T>
static std::optional<T> IfChanged(const T& a_value, const T& a_before) {
  return a_value == a_before ? std::nullopt : std::optional(a_value);
}

// Sends only what the player has changed, because other officers may have changed the rest meanwhile.
void GuildCreateEditUI::OnSaveChangesButtonClicked() {
  const std::string description = m_DescriptionInputField ? m_DescriptionInputField->Text() : "";
  const GuildMemberRole role = Guilds().LocalGuildRole();
  if (description.empty()) return ShowFloatingText(m_NeedToProvideADescription, m_SaveButtonDisabledHitAreaGO);
  if (role == GuildMemberRole::MEMBER) return ShowFloatingText(m_MembersCannotEditGuild, m_SaveButtonDisabledHitAreaGO);
  if (!m_SaveButton || !m_SaveButton->Interactive()) return;  // nothing to save
  m_guildSaveChangesInProgress = true;
  UpdateSaveButtonState();
  const auto about = IfChanged(description, m_shownGuild->Description);
  const auto bulletin =
      IfChanged(m_BulletinInputField ? m_BulletinInputField->Text() : m_shownGuild->MotD, m_shownGuild->MotD);
  const auto type = IfChanged(m_currentGuildType, m_shownGuild->Recruiting);
  const auto level = IfChanged(m_currentGuildRecuitmentLevel, m_shownGuild->MinTownLevel);
  const auto onDone = [self = Ref(this)] {
    if (self) self->OnSaved();
  };
  const auto onError = [self = Ref(this)](const Ref<LocalizationText>& a_why) {
    if (self) self->OnSaveFailed();
    QorvPlatformMessageBox::QorvOK(LocSettings::Current().Error(), a_why);
  };
  if (role == GuildMemberRole::OFFICER) {
    return Guilds().OfficerEditGuild(about, type, bulletin, level, onDone, onError);
  }
  const std::string banner = m_GuildBannerIcon ? m_GuildBannerIcon->bannerData().first : "";
  ServerActionManager::Get().EnqueueVTSRequest(
      New<MasterEditGuildQueuedRequest>(about, type, banner, bulletin, level, onDone, onError));
}
void GuildCreateEditUI::OnSaved() {
  if (m_SaveButton) ShowFloatingText(LocSettings::Current().MoveModeSaved(), &m_SaveButton->Owner());
  m_guildSaveChangesInProgress = false;
  LoadGuildAgain();
}
void GuildCreateEditUI::LoadGuildAgain() {
  if (!Screens::Gifts()) return;
  Screens::Gifts()->UpdateGuildInfo([self = Ref(this)](QorvGuildInfo* /*a_guild*/) {
    if (self) self->ShowLatestGuild();
  });
}
// Updates the fields that the player has not changed.
void GuildCreateEditUI::ShowLatestGuild() {
  const Ref<QorvGuildInfo> latest(Guilds().LocalGuildInfo());
  if (!latest || !m_shownGuild) return;
  const Ref<QorvGuildInfo> before = std::exchange(m_shownGuild, latest);
  const auto update = [](const Ref<QorvInputField>& a_field, const std::string& a_before, const std::string& a_text) {
    if (a_field && a_field->Text() == a_before) a_field->SetText(a_text);
  };
  update(m_DescriptionInputField, before->Description, latest->Description);
  update(m_BulletinInputField, before->MotD, latest->MotD);
  if (m_currentGuildType == before->Recruiting) m_currentGuildType = latest->Recruiting;
  ShowType();
  if (m_currentGuildRecuitmentLevel == before->MinTownLevel) {
    SetLevel(latest->MinTownLevel, m_shownRole != GuildMemberRole::MEMBER);
  }
  UpdateSaveButtonState();
}
void GuildCreateEditUI::OnSaveFailed() {
  m_guildSaveChangesInProgress = false;
  UpdateSaveButtonState();
}

// --- Leaving the guild ---

// The server deletes a guild without members. If the master leaves, another member becomes the master.
Ref<LocalizationText> GuildCreateEditUI::LeaveQuestion() const {
  const QorvGuildInfo* guild = Guilds().LocalGuildInfo();
  if (guild && guild->MemberCount == 1) return m_confirmLeaveAsLastMemberLT;
  return Guilds().LocalGuildRole() == GuildMemberRole::MASTER ? m_confirmLeaveAsMasterLT : m_confirmLeaveGuildLT;
}
void GuildCreateEditUI::OnLeaveGuildButtonClicked() {
  Guilds().ForceGuildInfoUpdate();  // adds new token donations, which a former member gets only at the next start
  const auto no = [self = Ref(this)] {
    if (self) self->m_leaveQuestion = nullptr;
  };
  const auto yes = [self = Ref(this), no] {
    no();
    if (self) self->Leave();
  };
  m_leaveQuestion = QorvPlatformMessageBox::QorvYesNo(nullptr, LeaveQuestion(), yes, no);
  if (m_leaveQuestion) m_leaveQuestion->SetCloseAnswer(no);
}
void GuildCreateEditUI::Leave() {
  const std::string guild = Guilds().LocalPlayerGuildID();
  const auto onDone = [self = Ref(this), guild] {
    if (self) self->OnLeft(guild);
  };
  Guilds().LeaveGuild(onDone, [](const Ref<LocalizationText>& a_why) { QorvPlatformMessageBox::QorvOK(a_why); });
}
void GuildCreateEditUI::OnLeft(const std::string& a_guildID) {
  QorvAnalytics::LeaveGuild(a_guildID, LocalPlayerHandleID(), 0);
  m_guildMemberAtStart = false;
  if (GuildChatView* hub = Owner().GetInParents<GuildChatView>()) {
    if (TownHUDUI* town = Screens::TownHUD()) town->OpenGuilds(false);
    hub->CloseButtonClicked(false);
  } else if (del_OnGuildLeft) {
    del_OnGuildLeft();
  } else {
    UpdateView();
  }
  CloseUI(false);
}

// LocalGuildInfo() still returns the previous guild during this event, so FollowGuildCR waits one frame.
void GuildCreateEditUI::OnGuildInfoUpdated() {
  Start(FollowGuildCR());
}
Routine GuildCreateEditUI::FollowGuildCR() {
  co_await NextFrame();
  // The player was removed from the guild. QorvGuildManager has already displayed a message.
  if (!Guilds().LocalPlayerIsGuildMember()) {
    m_guildMemberAtStart = false;
    if (const Ref<QorvPlatformMessageBox> question = std::exchange(m_leaveQuestion, nullptr)) question->ForceCloseUI();
  }
  UpdateView();
}
// Updates only if the player's role has changed, because UpdateView overwrites the input fields.
void GuildCreateEditUI::OnMembersUpdated() {
  if (Guilds().LocalGuildMemberInfo() && Guilds().LocalGuildRole() != m_shownRole) UpdateView();
}

}  // namespace qorv
