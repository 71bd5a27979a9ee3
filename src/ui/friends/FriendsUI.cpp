#include "ui/friends/FriendsUI.h"

#include <algorithm>
#include <set>

#include "analytics/events/QorvAnalytics.h"
#include "assets/AssetCacher.h"
#include "engine/routines/Routine.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Input.h"
#include "engine/screen/Label.h"
#include "engine/screen/text/MarkUp.h"
#include "foundation/text/Fill.h"
#include "foundation/text/Letters.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "localisation/MadlibBlock.h"
#include "services/friends/CloseFriendsManager.h"
#include "services/friends/QorvFriendManager.h"
#include "services/friends/QorvUserManager.h"
#include "services/guild/QorvGuildManager.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/game/SystemStatus.h"
#include "simulation/guild/GuildConfig.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/TownData.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/PvPRankManager.h"
#include "simulation/world/events/RewardProgressBarInstance.h"
#include "simulation/world/events/RewardProgressBarTemplate.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/flow/OpenScreen.h"
#include "ui/friends/CloseFriendsUI.h"
#include "ui/friends/PlayerProfileDetailsUI.h"
#include "ui/hud/ResourceBarPanel.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/mailbox/MailboxPanel.h"
#include "ui/widgets/QorvInputField.h"

namespace qorv {

QORV_DESCRIBE(FriendsUI) {
  QORV_FIELDS(m_friendCountText, m_friendListItemTID, m_loadingSpinner, m_friendsContentCanvasGroup, m_searchInputField,
              m_searchButton, m_endSearchButton, m_editButton, m_exitEditButtonGO, m_searchingClickBlocker,
              m_sectionParents, m_friendsHeading, m_noFriends, m_sendGifts, m_GuildTabGO, m_infoPopup, m_mailboxTID,
              m_MailboxNotification, m_confirmRemoveFriendPromptLT, m_confirmRemovePendingFriendPromptLT,
              m_errorRemoveFriendPromptLT, m_requestSentMessage, m_requestErrorMessage, m_userNotFoundMessage,
              m_confirmUnblock);
  QORV_METHODS(CloseButtonClicked, GuildTabClicked, MailboxTabClicked, ShowSearchButtonToggled, EditButtonToggled,
               ShowInfoButtonToggled, SearchButtonClicked, OnClearFriendInputFieldClicked, OnSearchInputFieldEdit,
               OnSearchInputEditEnd, OnFindFriends, SendGiftsClicked);
}

static Ref<FriendsUI>& Shown() {
  static Ref<FriendsUI>& shown = *new Ref<FriendsUI>;
  return shown;
}
static LocalPlayerHandle* Player() {
  return QorvUserManager::LocalPlayerHandle();
}
static int32_t TownLevel() {
  const PlayerData* player = PlayerData::Current();
  return player && player->Town ? player->Town->XP->Level() : 0;
}
static bool HasCloseFriends() {
  const PlayerData* player = PlayerData::Current();
  const SystemStatus* status = player ? player->SystemStatus.Get() : nullptr;
  return status && status->m_closeFriendsEnabled && TownLevel() >= status->m_closeFriendsAvailableLvl;
}
// Escapes markup in the name, because other players choose it.
Ref<MadlibBlock> FriendsUI::Arguments(const std::string& a_name, std::optional<PlayerHandleResult> a_error) {
  const auto arguments = New<MadlibBlock>();
  arguments->AddArg("NAME", EscapeTags(a_name));
  if (a_error) arguments->AddArg("ERR", static_cast<int32_t>(*a_error));
  return arguments;
}

FriendsUI::FriendsUI() = default;
FriendsUI::~FriendsUI() = default;

FriendsUI* FriendsUI::Instance() {
  return Shown().Get();
}
bool FriendsUI::HasActions() {
  constexpr int32_t c_closeFriendsTutorial = 302;
  if (!HasCloseFriends()) return false;
  const Ref<ChallengeData>& challenges = PlayerData::Current()->Challenges;
  return challenges && !challenges->HasCompletedTutorial(c_closeFriendsTutorial);
}

// --- Opening and closing ---

void FriendsUI::OnStarted() {
  Shown() = this;
  UIUtils::SetActive(m_loadingSpinner, true);
  if (m_friendsContentCanvasGroup) m_friendsContentCanvasGroup->SetOpacity(0);
  for (Event<>* event : {&LocalPlayerHandle::OnBlockListUpdated, &LocalPlayerHandle::OnFriendStatsUpdated,
                         &LocalPlayerHandle::OnFriendListUpdated, &LocalPlayerHandle::OnPendingFriendsUpdated}) {
    event->Add(this, &FriendsUI::OnFriendsUpdated);
  }
  LocalPlayerHandle::OnRecommendedFriendsUpdated.Add(this, &FriendsUI::OnRecommendedFriendsUpdated);
  LocalPlayerHandle::OnAccountFriendsUpdated.Add(this, &FriendsUI::OnAccountFriendsUpdated);
  QorvFriendManager::Get().OnRecFriendsRetrieved.Add(this, &FriendsUI::OnRecommendedUsersLoaded);
  ResourceBarPanel::OnResourceClicked.Add(this, &FriendsUI::OnResourceBarClicked);
  if (m_searchInputField) m_searchInputField->AddValidator(InputFieldValidator::Get());

  const QorvGuildManager* guilds = QorvGuildManager::Instance();
  UIUtils::SetActive(m_GuildTabGO, guilds && guilds->GuildServiceEnabled() &&
                                       TownLevel() >= guilds->GetGuildConfig().JoinGuildMinPlayerLevel());
  UIUtils::SetActive(m_MailboxNotification, MailboxPanel::HasActions());
  UIUtils::SetInteractive(m_editButton, false);
  UIUtils::SetActive(m_exitEditButtonGO, false);
  OnSearchInputFieldEdit();
  UpdateFriendsList();
  LoadCloseFriends();
}
void FriendsUI::OnDestroyed() {
  if (Shown() == this) Shown() = nullptr;
  if (m_playerInfoDetails && UIManager::HasInstance()) m_playerInfoDetails->CloseUI(true);
}

void FriendsUI::PlayRevealAnim(bool a_playShowAnim) {
  if (a_playShowAnim) UIUtils::SetTrigger(m_baseAnimator, "tShow");
}
void FriendsUI::CloseButtonClicked(bool a_playExitAnim) {
  if (TownHUDUI* town = Screens::TownHUD()) town->ShowSocialNotification();
  BaseClose(a_playExitAnim);
}
void FriendsUI::OnResourceBarClicked() {
  CloseButtonClicked(false);
}
void FriendsUI::OnVisitTown() {
  CloseButtonClicked(true);
}
void FriendsUI::GuildTabClicked() {
  if (TownHUDUI* town = Screens::TownHUD()) town->OpenGuilds(false);
  CloseButtonClicked(false);
}
void FriendsUI::MailboxTabClicked() {
  if (MainUICanvas* canvas = MainUICanvas::Instance()) canvas->LoadAndInstantiateTID(m_mailboxTID);
  CloseButtonClicked(false);
}
void FriendsUI::ShowInfoButtonToggled(bool a_enabled) {
  UIUtils::SetActive(m_infoPopup, a_enabled);
}

// --- Lists ---

LocalPlayerHandle::UsersCallback FriendsUI::IfNew(void (FriendsUI::*a_show)(const PlatformUsers&)) {
  return [self = Ref(this), load = m_load, a_show](const PlatformUsers& a_users) {
    if (self && self->IsAlive() && self->m_load == load) (self.Get()->*a_show)(a_users);
  };
}

void FriendsUI::Refresh() {
  UpdateFriendsList();
}
void FriendsUI::UpdateFriendsList() {
  using enum LocalPlayerHandle::Relationship;
  UIUtils::SetActive(m_sendGifts, QorvFriendManager::CanSendSocialGifts());
  m_isUpdateDue = m_recommendedWideSearch;
  if (!m_recommendedWideSearch) {
    ShowSearching(false);
    ++m_load;
    if (LocalPlayerHandle* player = Player()) {
      player->LoadUsersByRelationship(
          Friend | AccountFriend, IfNew(&FriendsUI::OnStandardUsersLoaded),
          {AuthenProvider::AP_FACEBOOK, AuthenProvider::AP_GAME_CENTER, AuthenProvider::AP_GOOGLE_PLAY});
      player->LoadUsersByRelationship(BlockedUser, IfNew(&FriendsUI::OnBlockedUsersLoaded));
      player->LoadUsersByRelationship(PendingFriend, IfNew(&FriendsUI::OnPendingFriendsLoaded));
    } else {
      for (const Section section : {Pending, Blocked}) ClearFriendEntries(section);
      OnStandardUsersLoaded({});
    }
  }
  UpdateRecommendedFriends();
}

void FriendsUI::OnStandardUsersLoaded(const PlatformUsers& a_users) {
  ClearFriendEntries(Friends, a_users);
  CreateFriendEntries(Friends, a_users, FriendType::Friend);
  UpdateEditButton();
  UIUtils::SetActive(m_friendsHeading, m_counts[Friends] > 0);
  UIUtils::SetActive(m_noFriends, m_counts[Friends] == 0);
  if (m_noFriends) {
    const char* why = QorvFriendManager::IsFriendListLoaded() ? "NoFriends" : "NotLoaded";
    UIUtils::SetText(m_noFriends->GetInChildren<LocalizedText>(true), New<LocalizationText>("Friends", why));
  }
  QorvFriendManager::Get().UpdateFriends(nullptr, false);
  ShowCount();
  if (m_loadingSpinner && m_loadingSpinner->Active()) Start(ClearLoadingCR());
}
void FriendsUI::OnPendingFriendsLoaded(const PlatformUsers& a_users) {
  ClearFriendEntries(Pending, a_users);
  CreateFriendEntries(Pending, a_users, FriendType::Pending);
  UpdateEditButton();
  QorvFriendManager::Get().UpdateFriends(nullptr, false);
  ShowCount();
}
void FriendsUI::OnBlockedUsersLoaded(const PlatformUsers& a_users) {
  ClearFriendEntries(Blocked, a_users);
  CreateFriendEntries(Blocked, a_users, FriendType::Blocked);
  QorvFriendManager::Get().UpdateFriends(nullptr, false);
}
Routine FriendsUI::ClearLoadingCR() {
  co_await Seconds(0.25f);
  if (m_closeFriendsUI) m_closeFriendsUI->TriggerIntroAnimation();
  UIUtils::SetActive(m_loadingSpinner, false);
  if (m_friendsContentCanvasGroup) m_friendsContentCanvasGroup->SetOpacity(1);
}
void FriendsUI::ShowCount() {
  UIUtils::SetActive(m_friendCountText, Player() != nullptr);
  if (!m_friendCountText || !Player()) return;
  if (!QorvFriendManager::IsFriendListLoaded()) return m_friendCountText->SetText("–");
  m_friendCountText->SetText(Fill("{0} / {1}", m_counts[Friends] + m_counts[Pending], Player()->MaximumFriendCount()));
}

void FriendsUI::OnFriendsUpdated() {
  m_loadRecommendedFriends = false;
  UpdateFriendsList();
}
// Does not end a search: each poll may recommend other players.
void FriendsUI::OnRecommendedFriendsUpdated() {
  m_loadRecommendedFriends = false;
  if (!m_searching) UpdateFriendsList();
}
void FriendsUI::OnAccountFriendsUpdated(AuthenProvider a_providerID) {
  if (a_providerID == AuthenProvider::AP_FACEBOOK) OnFriendsUpdated();
}

// --- Rows. The first ones are created immediately, the rest over the next frames ---

void FriendsUI::CreateFriendEntries(Section a_section, const PlatformUsers& a_users, FriendType a_type) {
  m_counts[a_section] += a_users.size();
  if (a_section != Friends && a_section < static_cast<int>(m_sectionParents.size())) {
    UIUtils::SetActive(m_sectionParents[a_section], m_counts[a_section] > 0 && m_searching == (a_section == Searched));
  }
  Start(CreateFriendEntriesCR(a_section, a_users, a_type, m_numbers[a_section]));
}

static const IAuthUser* UserOf(const Ref<FriendEntry>& a_row) {
  return a_row && a_row->FriendData() ? a_row->FriendData()->User() : nullptr;
}
Routine FriendsUI::CreateFriendEntriesCR(Section a_section, PlatformUsers a_users, FriendType a_type,
                                         int32_t a_number) {
  constexpr size_t c_atOnce = 12;
  constexpr size_t c_perFrame = 2;
  Rows& rows = m_rows[a_section];
  size_t place = m_counts[a_section] - a_users.size();
  size_t created = 0;
  for (const InterfaceRef<IPlatformUserProfile>& profile : a_users) {
    auto* user = As<IAuthUser>(profile.Holder());
    size_t present = std::ranges::find(rows, user, UserOf) - rows.begin();
    if (present == rows.size()) {
      if (created >= c_atOnce && created % c_perFrame == 0) co_await NextFrame();
      ++created;
      if (m_numbers[a_section] != a_number) co_return;
      const Ref<SceneObject> parent = m_sectionParents.at(a_section);
      const Ref<FriendEntry> row(
          AssetCacher::Get().InstantiateComponent<FriendEntry>(m_friendListItemTID, parent.Get()));
      if (!row) co_return;
      row->Init(this, user, a_type);
      UpdateCloseFriendDetails(*row);
      present = rows.size();
      rows.push_back(row);
    } else {
      rows[present]->Refresh();  // the player may have another name, picture or last activity
    }
    if (isEditing && a_section != Searched) rows[present]->ShowRemoveButton(true);
    if (present > place) {
      rows[present]->Owner().SetOrder(rows[place]->Owner().Order());
      std::rotate(rows.begin() + place, rows.begin() + present, rows.begin() + present + 1);
    }
    ++place;
  }
  // The caller has requested summaries before the later rows existed.
  if (created > c_atOnce) QorvFriendManager::Get().UpdateFriends(nullptr, false);
}
// Keeps the rows of a_remaining: without them, the list would be too short for its scroll position.
void FriendsUI::ClearFriendEntries(Section a_section, const PlatformUsers& a_remaining) {
  ++m_numbers[a_section];
  m_counts[a_section] = 0;
  std::set<const IAuthUser*> remaining;
  for (const InterfaceRef<IPlatformUserProfile>& user : a_remaining) remaining.insert(As<IAuthUser>(user.Holder()));
  std::erase_if(m_rows[a_section], [&remaining](const Ref<FriendEntry>& a_row) {
    if (remaining.contains(UserOf(a_row))) return false;
    if (a_row) Destroy(&a_row->Owner());
    return true;
  });
}

void FriendsUI::EditButtonToggled(bool a_enabled) {
  EnableEditMode(a_enabled, false);
}
void FriendsUI::EnableEditMode(bool a_enabled, bool a_force) {
  if (!a_force && a_enabled == isEditing) return;
  isEditing = a_enabled;
  UIUtils::SetActive(m_editButton, !a_enabled);
  UIUtils::SetActive(m_exitEditButtonGO, a_enabled);
  for (const Section section : {Friends, Pending, Blocked, Recommended}) {
    for (const Ref<FriendEntry>& row : m_rows[section]) {
      if (row) row->ShowRemoveButton(a_enabled);
    }
  }
  if (m_closeFriendsUI) m_closeFriendsUI->EnableEditMode(a_enabled);
}
void FriendsUI::UpdateEditButton() {
  const CloseFriendsDisplayData* close = m_closeFriendsUI ? m_closeFriendsUI->Data() : nullptr;
  const bool hasPlaces = close && std::ranges::any_of(close->m_slots, [](const auto& a_slot) {
                           return a_slot->m_state != Enums::CloseFriendSlotState::Empty;
                         });
  UIUtils::SetInteractive(m_editButton, m_counts[Friends] + m_counts[Pending] > 0 || hasPlaces);
}

// --- Close friends ---

void FriendsUI::LoadCloseFriends() {
  m_closeFriendsUI = Owner().Get<CloseFriendsUI>();
  if (!m_closeFriendsUI) return;
  UIUtils::SetActive(m_closeFriendsUI->ContentGO(), false);
  CloseFriendsManager::Get().GetCloseFriendsData([self = Ref(this)](const Ref<CloseFriendsDisplayData>& a_data) {
    if (self && self->IsAlive()) self->ShowCloseFriends(a_data);
  });
}
// Existing close friends remain visible even if the feature is disabled for new invitations.
void FriendsUI::ShowCloseFriends(const Ref<CloseFriendsDisplayData>& a_data) {
  const bool isEnabled = HasCloseFriends();
  const bool isActive = isEnabled || std::ranges::any_of(a_data->m_slots, [](const auto& a_slot) {
                          return a_slot->m_state == Enums::CloseFriendSlotState::Filled;
                        });
  m_closeFriendsUI->del_cfDataUpdated.Add(this, &FriendsUI::OnCloseFriendsUpdated);
  UIUtils::SetEnabled(m_closeFriendsUI, isActive);
  UIUtils::SetActive(m_closeFriendsUI->ContentGO(), isActive && !m_searching);
  if (isActive) m_closeFriendsUI->Init(a_data, isEnabled);
}
void FriendsUI::OnCloseFriendsUpdated() {
  for (const Ref<FriendEntry>& row : m_rows[Friends]) {
    if (row) UpdateCloseFriendDetails(*row);
  }
  UpdateEditButton();
}

static int32_t MedalsOf(const SlotDisplayData& a_slot) {
  const RewardProgressBarInstance* bar = a_slot.m_rewardProgressBar.Get();
  return bar && bar->Template() ? bar->Template()->GetRewardBreakpointIndexForProgress(bar->Progress()) : 0;
}
void FriendsUI::UpdateCloseFriendDetails(FriendEntry& a_entry) {
  const CloseFriendsDisplayData* close = m_closeFriendsUI ? m_closeFriendsUI->Data() : nullptr;
  const std::string id = a_entry.FriendData() ? a_entry.FriendData()->HandleID() : "";
  if (!close || id.empty()) return;
  const auto& best = close->m_completedCloseFriends;
  if (std::ranges::find(best, id) != best.end()) return a_entry.SetAsBestFriend();
  const auto isHe = [&id](const auto& a_record) { return a_record->m_handleID == id; };
  const auto slot = std::ranges::find_if(close->m_slots, isHe);
  if (slot != close->m_slots.end()) return a_entry.SetAsCloseFriend(MedalsOf(**slot));
  const auto former = std::ranges::find_if(close->m_suspendedCloseFriends, isHe);
  const bool isFormer = former != close->m_suspendedCloseFriends.end();
  isFormer ? a_entry.SetAsCloseFriend((*former)->m_medalCount) : a_entry.SetAsFriend();
}

// --- Recommended players ---

static LocalPlayerHandle::RecommendCriteria ScoreBetween(int64_t a_least, int64_t a_most) {
  using Criteria = LocalPlayerHandle::RecommendCriteria;
  return {Criteria::LeaderboardNameType::ID, Criteria::LeaderboardValueType::Score, a_most, a_least,
          PvPRankManager::s_globalELOBoard};
}

// The leaderboard's score contains the band in its upper 32 bits and the rating in the lower ones.
void FriendsUI::UpdateRecommendedFriends() {
  constexpr int32_t c_lastBand = 8;
  if (!m_loadRecommendedFriends) return;
  ClearFriendEntries(Recommended);
  const PlayerData* player = PlayerData::Current();
  const int64_t band = std::min(player && player->PvP ? player->PvP->CurrentBandID() : 0, c_lastBand);
  QorvFriendManager::Get().GetRecommendedFriends(ScoreBetween(band << 32, ((band + 2) << 32) + UINT32_MAX), 5, true);
  m_retryRecommended = false;
}
void FriendsUI::OnRecommendedUsersLoaded(const PlatformUsers& a_users) {
  if (!a_users.empty()) {
    m_recommendedWideSearch = false;
    CreateFriendEntries(Recommended, a_users, FriendType::Recommended);
    QorvFriendManager::Get().UpdateFriends(nullptr, true);
  } else if (!std::exchange(m_retryRecommended, true)) {
    m_recommendedWideSearch = true;
    QorvFriendManager::Get().GetRecommendedFriends(ScoreBetween(1, UINT32_MAX), 5, false);
  } else {
    m_recommendedWideSearch = false;
  }
  if (m_isUpdateDue && !m_recommendedWideSearch) OnFriendsUpdated();
}

// --- Search ---

void FriendsUI::OnFindFriends() {
  if (m_searchInputField) m_searchInputField->Focus();
}
void FriendsUI::ShowSearchButtonToggled(bool a_enabled) {
  if (!m_searchInputField) return;
  a_enabled ? m_searchInputField->Focus() : m_searchInputField->Unfocus();
}
void FriendsUI::OnSearchInputFieldEdit() {
  UpdateSearchButtons();
}
void FriendsUI::UpdateSearchButtons() {
  const bool hasText = m_searchInputField && !m_searchInputField->Text().empty();
  UIUtils::SetInteractive(m_searchButton, hasText);
  UIUtils::SetInteractive(m_endSearchButton, hasText || m_searching);
}
void FriendsUI::OnSearchInputEditEnd() {
  if (Input::Key(KeyCode::Return).wentDown || Input::Key(KeyCode::KeypadEnter).wentDown) SearchButtonClicked();
}
void FriendsUI::OnClearFriendInputFieldClicked() {
  if (m_searchInputField) m_searchInputField->SetText("");
  UpdateFriendsList();
}

void FriendsUI::SetBusy(bool a_isBusy) {
  m_isRequestiongFriend = a_isBusy;
  UIUtils::SetActive(m_searchingClickBlocker, a_isBusy);
}
void FriendsUI::SearchButtonClicked() {
  const std::string name =
      m_searchInputField ? Trim(std::string(m_searchInputField->Text())) : "";  // on-screen keyboards append spaces
  if (m_isRequestiongFriend || name.empty()) return;
  SetBusy(true);
  QorvUserManager::Get().FindUserByName(name, [self = Ref(this), name](const PlatformUsers& a_users) {
    if (self && self->IsAlive()) self->UsersFound(name, a_users);
  });
}
void FriendsUI::UsersFound(const std::string& a_name, const PlatformUsers& a_users) {
  SetBusy(false);
  if (a_users.empty()) {
    MessageBox::OK(m_userNotFoundMessage, nullptr, Arguments(a_name));
    return;
  }
  ShowSearching(true);
  for (const InterfaceRef<IPlatformUserProfile>& user : a_users) {
    auto* found = As<IAuthUser>(user.Holder());
    const bool isBlocked = Player() && Player()->HasBlockedUser(found);
    const bool isOwn = dynamic_cast<IAuthLocalUser*>(found);  // the player himself: no buttons
    const bool isAsked = Player() && Player()->HasPendingFriend(found);
    const FriendType type = isBlocked          ? FriendType::Blocked
                            : isOwn || isAsked ? FriendType::Pending
                            : user->isFriend() ? FriendType::Friend
                                               : FriendType::Recommended;
    CreateFriendEntries(Searched, {user}, type);
  }
  QorvFriendManager::Get().UpdateFriends(nullptr, true);
}
void FriendsUI::ShowSearching(bool a_show) {
  if (!a_show && m_searching && m_searchInputField) m_searchInputField->SetText("");
  ClearFriendEntries(Searched);
  m_searching = a_show;
  UpdateSearchButtons();
  for (size_t i = 0; i < m_sectionParents.size(); ++i) {
    UIUtils::SetActive(m_sectionParents[i], i == Searched ? a_show : !a_show && (i == Friends || m_counts[i] > 0));
  }
  if (m_closeFriendsUI && m_closeFriendsUI->Data()) UIUtils::SetActive(m_closeFriendsUI->ContentGO(), !a_show);
}

// --- Friend requests ---

Ref<LocalizationText> FriendRequestError(PlayerHandleResult a_result) {
  const char* key = "RequestError";
  if (a_result == PlayerHandleResult::MaxFriendSlotsReached) key = "RequestErrorInviterTooMany";
  if (static_cast<int32_t>(a_result) == 2401) key = "RequestErrorInviteeBlocked";
  if (static_cast<int32_t>(a_result) == 2402) key = "RequestErrorInviterBlocked";
  if (a_result == PlayerHandleResult::MaxInviteSlotsOnTarget) key = "RequestErrorInviteeTooMany";
  return New<LocalizationText>("Friends", key);
}

void FriendsUI::AddFriend(FriendEntry* a_entry) {
  if (!a_entry || !a_entry->FriendData() || m_isRequestiongFriend) return;
  const Ref<QorvFriendData> friendData = a_entry->FriendData();
  if (!QorvFriendManager::CanAddMoreFriends()) {  // SendFriendRequest would not call back
    const char* why = QorvFriendManager::IsFriendListLoaded() ? "FriendsListFull" : "NotLoaded";
    QorvPlatformMessageBox::QorvOK(New<LocalizationText>("Friends", why));
    return;
  }
  SetBusy(true);
  const auto onDone = [self = Ref(this), entry = Ref(a_entry), friendData,
                       isFound = m_searching](PlayerHandleResult a_result) {
    if (self) self->SetBusy(false);
    if (a_result != PlayerHandleResult::Success) {
      QorvPlatformMessageBox::QorvOK(FriendRequestError(a_result), nullptr,
                                     Arguments(friendData->HandleName(), a_result));
      return;
    }
    if (!self) return;
    self->OnRequestSent(entry, friendData);
    if (!isFound) return;
    self->m_loadRecommendedFriends = true;
    self->UpdateRecommendedFriends();
  };
  QorvFriendManager::Get().SendFriendRequest(friendData->User(), onDone);
}
void FriendsUI::OnRequestSent(const Ref<FriendEntry>& a_entry, const Ref<QorvFriendData>& a_friend) {
  QorvPlatformMessageBox::QorvOK(m_requestSentMessage, nullptr, Arguments(a_friend->HandleName()));
  QorvAnalytics::CloseFriendInvite(QorvUserManager::LocalPlayerHandleID(), a_friend->HandleID(), false, false);
  if (a_entry) a_entry->SetFriendType(FriendType::Pending);
  OnFriendAdded(*a_friend->User());
}
void FriendsUI::OnFriendAdded(IAuthUser& a_user) {
  for (const Ref<FriendEntry>& row : m_rows[Recommended]) {
    if (UserOf(row) != &a_user || !row->Owner().Active()) continue;
    row->Owner().SetActive(false);
    if (--m_counts[Recommended] == 0) UIUtils::SetActive(m_sectionParents[Recommended], false);
  }
}

void FriendsUI::SendGiftsClicked() {
  if (!Player()) return;
  Player()->SendGifts([self = Ref(this), error = m_requestErrorMessage](PlayerHandleResult a_result) {
    if (a_result != PlayerHandleResult::Success) {
      QorvPlatformMessageBox::QorvOK(error);
    } else if (self) {
      QorvPlatformMessageBox::QorvOK(New<LocalizationText>("Friends", "GiftsSent"));
    }
  });
}

// --- Removing and unblocking ---

void FriendsUI::ShowConfirmRemoveFriendPrompt(QorvFriendData* a_friend) {
  if (!a_friend) return;
  m_friendToRemove = a_friend;
  QorvPlatformMessageBox::ConfirmCancel(
      nullptr, m_confirmRemoveFriendPromptLT,
      [self = Ref(this)] {
        if (self) self->RemoveFriendConfirmed();
      },
      nullptr, Arguments(a_friend->HandleName()));
}
void FriendsUI::ShowConfirmRemovePendingFriendPrompt(QorvFriendData* a_friend) {
  if (!a_friend) return;
  m_friendToRemove = a_friend;
  QorvPlatformMessageBox::ConfirmCancel(
      nullptr, m_confirmRemovePendingFriendPromptLT,
      [self = Ref(this)] {
        if (self) self->RemovePendingFriendConfirmed();
      },
      nullptr, Arguments(a_friend->HandleName()));
}
void FriendsUI::RemoveFriendConfirmed() {
  if (!m_friendToRemove || !Player()) return;
  const auto onDone = [self = Ref(this), friendData = m_friendToRemove,
                       error = m_errorRemoveFriendPromptLT](PlayerHandleResult a_result) {
    if (a_result != PlayerHandleResult::Success) {
      QorvPlatformMessageBox::QorvOK(error, nullptr, Arguments(friendData->HandleName(), a_result));
    } else if (self) {
      self->OnRemoved(friendData);
    }
  };
  Player()->Unfriend(m_friendToRemove->User(), onDone);
}
void FriendsUI::RemovePendingFriendConfirmed() {
  if (!m_friendToRemove || !Player()) return;
  Player()->CancelFriendRequest(m_friendToRemove->User(),
                                [self = Ref(this), friendData = m_friendToRemove](PlayerHandleResult a_result) {
                                  if (self && a_result == PlayerHandleResult::Success) self->OnRemoved(friendData);
                                });
}
void FriendsUI::OnRemoved(const Ref<QorvFriendData>& a_friend) {
  if (IsAlive()) UpdateFriendsList();
  QorvFriendManager::Get().RemoveFriendData(a_friend.Get());
  if (m_friendToRemove == a_friend) m_friendToRemove = nullptr;
}

void FriendsUI::UnblockUser(FriendEntry* a_entry) {
  if (!a_entry || !a_entry->FriendData()) return;
  m_unblockingUser = a_entry;
  QorvPlatformMessageBox::QorvYesNo(
      nullptr, m_confirmUnblock,
      [self = Ref(this), friendData = Ref(a_entry->FriendData())] {
        if (self) self->OnUnblockConfirm(friendData);
      },
      nullptr, nullptr, Arguments(a_entry->FriendData()->HandleName()));
}
void FriendsUI::OnUnblockConfirm(const Ref<QorvFriendData>& a_friend) {
  if (!Player()) return;
  const auto onDone = [self = Ref(this), row = m_unblockingUser,
                       error = m_requestErrorMessage](PlayerHandleResult a_result) {
    if (a_result != PlayerHandleResult::Success) {
      const auto arguments = New<MadlibBlock>();
      arguments->AddArg("TEXT", static_cast<int32_t>(a_result));
      QorvPlatformMessageBox::QorvOK(error, nullptr, arguments);
    } else if (self && row) {
      std::erase(self->m_rows[Blocked], row);
      Destroy(&row->Owner());
    }
  };
  Player()->Unblock(a_friend->User(), onDone);
}

// --- Profile ---

void FriendsUI::ShowPlayerDetails(QorvFriendData* a_friend, bool a_isPending) {
  if (!a_friend) return;
  if (!m_playerInfoDetails) {
    m_playerInfoDetails = OpenScreen<PlayerProfileDetailsUI>(&QorvUISettings::PlayerProfileDetailsTID);
    if (!m_playerInfoDetails) return;
    m_playerInfoDetails->del_OnTownVisited.Add(this, &FriendsUI::OnVisitTown);
    m_playerInfoDetails->del_OnFriendAdded.Add(this, &FriendsUI::OnFriendAdded);
  }
  m_playerInfoDetails->UpdateView(a_friend->SummaryData(), *a_friend->User(), true);
  if (a_isPending) m_playerInfoDetails->SetAsPendingFriend();
}

}  // namespace qorv
