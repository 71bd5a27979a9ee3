#include "ui/friends/FriendEntry.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"
#include "engine/screen/Picture.h"
#include "engine/screen/text/MarkUp.h"
#include "engine/view/Sprite.h"
#include "engine/view/Texture.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "net/TimeUtility.h"
#include "services/friends/QorvFriendManager.h"
#include "services/friends/QorvUserManager.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/friends/FriendsUI.h"
#include "ui/guild/GuildScore.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/ranks/RankIconPanel.h"

namespace qorv {

QORV_DESCRIBE_ENUM(FriendEntry::FriendType) {
  type.In<FriendEntry>();
  QORV_MEMBERS(FriendEntry::FriendType, Friend, Recommended, Blocked, Pending);
}
QORV_DESCRIBE(FriendEntry) {
  QORV_FIELDS(m_portrait, m_townName, m_lastActivityGO, m_lastActivityValue, m_townLevel, m_rankView, m_eloText,
              m_eloGO, m_visitTownButtonGO, m_addFriendButtonGO, m_removeButtonGO, m_blockButtonObject,
              m_backgroundImage, m_blockedBackground, m_loadingSpinner, m_medalIcons, m_bestFriendGO,
              m_closeFriendBorderIcon, m_closeFriendColor, m_bestFriendColor, m_normalMedalSprite);
  QORV_METHODS(ShowPlayerProfileClicked, VisitTownButtonClicked, AddFriendButtonClicked, RemoveFriendButtonClicked,
               OnUnblockButtonClicked);
}

FriendEntry::FriendEntry() = default;
FriendEntry::~FriendEntry() = default;

void FriendEntry::Init(FriendsUI* a_screen, IAuthUser* a_user, FriendType a_type) {
  m_parent = a_screen;
  m_friendType = a_type;
  m_data = QorvFriendManager::Get().GetFriendData(a_user);
  if (!m_data) return Owner().SetActive(false);
  if (m_closeFriendBorderIcon) m_friendColor = m_closeFriendBorderIcon->GetColor();
  UIUtils::SetActive(m_portrait, false);
  UIUtils::SetActive(m_loadingSpinner, !m_data->HasFriendData());
  m_data->OnFriendLoaded.Add(this, &FriendEntry::FriendDataUpdated);
  Refresh();
}
void FriendEntry::FriendDataUpdated() {
  UIUtils::SetActive(m_loadingSpinner, false);
  Refresh();
}
void FriendEntry::SetFriendType(FriendType a_type) {
  m_friendType = a_type;
  Refresh();
}

std::string FriendEntry::GetLastTimeOnline(DateTime a_time) {
  constexpr double c_days = 14;
  const TimeSpan away = TimeUtility::Server() - a_time;
  return away.TotalDays() < c_days ? LocSettings::Current().FormatTimeSpanToActivityString(away) : "";
}

void FriendEntry::Refresh() {
  if (!m_data) return;
  const PlayerHandle* handle = m_data->User()->playerHandle();
  if (m_townName) m_townName->SetText(EscapeTags(m_data->HandleName()));
  const std::string seen = handle ? GetLastTimeOnline(handle->lastActivityTime()) : "";
  if (m_lastActivityValue) m_lastActivityValue->SetText(seen);
  UIUtils::SetActive(m_lastActivityGO, !seen.empty());
  if (m_townLevel) m_townLevel->SetText(std::to_string(m_data->TownLevel()));
  UIUtils::SetActive(m_rankView, m_data->HasFriendData());
  UIUtils::SetActive(m_eloGO, m_data->HasFriendData());
  if (m_data->HasFriendData()) {
    if (m_rankView) m_rankView->Init(m_data->PvPRank(), Enums::SURVIVALREWARDBAND::NONE, -1);
    UIUtils::SetMadlibArgs(m_eloText, LocSettings::GENERIC_NUMBER_MADLIB,
                           GuildScore::Of(m_data->ELO(), m_data->PvPRank()), true);
  }
  if (m_friendType == FriendType::Blocked && m_backgroundImage && m_blockedBackground) {
    m_backgroundImage->SetSprite(m_blockedBackground);
  }
  ShowRemoveButton(m_isEditing);
  if (handle && handle->image()) return DisplayImage(handle->image());
  QorvUserManager::Get().LoadImage(*m_data->User(), [self = Ref(this), data = m_data](const Ref<Texture>& a_picture) {
    if (self && self->m_data == data) self->DisplayImage(a_picture);
  });
}
void FriendEntry::DisplayImage(const Ref<Texture>& a_picture) {
  if (!m_portrait || !a_picture) return;
  m_portrait->SetSprite(SpriteHelpers::CreateSprite(a_picture));
  UIUtils::SetActive(m_portrait, true);
}

void FriendEntry::ShowRemoveButton(bool a_isEditing) {
  using enum FriendType;
  m_isEditing = a_isEditing;
  UIUtils::SetActive(m_visitTownButtonGO, !a_isEditing && m_friendType == Friend);
  UIUtils::SetActive(m_addFriendButtonGO, !a_isEditing && m_friendType == Recommended);
  const LocalPlayerHandle* player = QorvUserManager::LocalPlayerHandle();
  const bool isFriendHere = m_friendType == Friend && m_data && player && player->HasFriend(m_data->User());
  UIUtils::SetActive(m_removeButtonGO, a_isEditing && (isFriendHere || m_friendType == Pending));
  UIUtils::SetActive(m_blockButtonObject, !a_isEditing && m_friendType == Blocked);
}

// --- Buttons ---

void FriendEntry::ShowPlayerProfileClicked() {
  if (m_parent) m_parent->ShowPlayerDetails(m_data.Get(), m_friendType == FriendType::Pending);
}
void FriendEntry::VisitTownButtonClicked() {
  WorldRegionTownNameHUDUI* bar = Screens::TopBar();
  if (bar && m_data) bar->VisitFriendTownClicked(m_data->User(), false);
  if (m_parent) m_parent->CloseButtonClicked(true);
}
void FriendEntry::AddFriendButtonClicked() {
  if (m_parent) m_parent->AddFriend(this);
}
void FriendEntry::RemoveFriendButtonClicked() {
  if (!m_parent) return;
  m_friendType == FriendType::Pending ? m_parent->ShowConfirmRemovePendingFriendPrompt(m_data.Get())
                                      : m_parent->ShowConfirmRemoveFriendPrompt(m_data.Get());
}
void FriendEntry::OnUnblockButtonClicked() {
  if (m_parent) m_parent->UnblockUser(this);
}

// --- Close friends ---

static SceneObject* Holder(const Ref<Picture>& a_medal) {
  return a_medal ? a_medal->Owner().Parent() : nullptr;
}
void FriendEntry::SetAsFriend() {
  SetAsCloseFriend(0);
  if (m_closeFriendBorderIcon) m_closeFriendBorderIcon->SetColor(m_friendColor);
}
void FriendEntry::SetAsCloseFriend(int32_t a_medals) {
  constexpr int32_t c_mostMedals = 50;  // the server does not limit them
  a_medals = std::min(a_medals, c_mostMedals);
  while (!m_medalIcons.empty() && static_cast<int32_t>(m_medalIcons.size()) < a_medals) {
    SceneObject* holder = Holder(m_medalIcons[0]);
    const Ref<SceneObject> copy = SceneObject::Clone(*holder);
    copy->SetParent(holder->Parent(), Keep::Local);
    m_medalIcons.emplace_back(copy->GetInChildren<Picture>(true));
  }
  for (size_t i = 0; i < m_medalIcons.size(); ++i) {
    UIUtils::SetActive(Ref(Holder(m_medalIcons[i])), static_cast<int32_t>(i) < a_medals);
    if (m_medalIcons[i] && m_normalMedalSprite) m_medalIcons[i]->SetSprite(m_normalMedalSprite);
  }
  UIUtils::SetActive(m_bestFriendGO, false);
  if (m_closeFriendBorderIcon) m_closeFriendBorderIcon->SetColor(m_closeFriendColor);
}
void FriendEntry::SetAsBestFriend() {
  for (const Ref<Picture>& medal : m_medalIcons) UIUtils::SetActive(Ref(Holder(medal)), false);
  UIUtils::SetActive(m_bestFriendGO, true);
  if (m_closeFriendBorderIcon) m_closeFriendBorderIcon->SetColor(m_bestFriendColor);
}

}  // namespace qorv
