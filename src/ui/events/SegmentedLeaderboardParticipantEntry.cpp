#include "ui/events/SegmentedLeaderboardParticipantEntry.h"

#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Picture.h"
#include "engine/screen/text/MarkUp.h"
#include "engine/view/Sprite.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "net/PersistManager.h"
#include "services/friends/LocalPlayerHandle.h"
#include "services/friends/QorvUserManager.h"
#include "services/guild/GuildInfo.h"
#include "services/guild/GuildManager.h"
#include "services/login/ClientUser.h"
#include "services/scores/ScoreData.h"
#include "simulation/game/GameDataContainer.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/friends/PlayerProfileDetailsUI.h"

namespace qorv {

QORV_DESCRIBE(SegmentedLeaderboardParticipantEntry) {
  QORV_FIELDS(m_animator, m_Icon, m_NameText, m_RankText, m_TicketCountText, m_GuildIcon, m_GuildNameText);
  QORV_METHODS(OnShowDetails);
}

SegmentedLeaderboardParticipantEntry::SegmentedLeaderboardParticipantEntry() = default;
SegmentedLeaderboardParticipantEntry::~SegmentedLeaderboardParticipantEntry() = default;

// Null while the user of the score is unknown.
static InterfaceRef<IAuthUser> UserOf(const Ref<ScoreData>& a_score) {
  if (!a_score) return nullptr;
  if (a_score->IsLocalPlayerScore()) return ClientUser::Of(QorvUserManager::LocalPlayerHandle());
  return {a_score, dynamic_cast<IAuthUser*>(a_score->user())};
}

int32_t SegmentedLeaderboardParticipantEntry::score() const {
  return m_scoreData ? m_scoreData->rank() : -1;
}

void SegmentedLeaderboardParticipantEntry::OnEnabled() {
  UIUtils::SetBool(m_animator, IS_PLAYER_PARAM, m_isPlayer);
}

void SegmentedLeaderboardParticipantEntry::UpdateView(Ref<ScoreData> a_scoreData) {
  m_waitForUser.Stop();
  m_scoreData = std::move(a_scoreData);
  m_isPlayer = m_scoreData && m_scoreData->IsLocalPlayerScore();
  m_guild = nullptr;
  UIUtils::SetBool(m_animator, IS_PLAYER_PARAM, m_isPlayer);
  UIUtils::SetActive(m_GuildIcon, false);
  UIUtils::SetActive(m_GuildNameText, false);
  if (!m_scoreData) return SetEmpty();
  ShowTexts();
  ShowIcon();
  RequestGuild();
  if (!m_isPlayer && !m_scoreData->user()) m_waitForUser = Start(WaitForUserCR());
}

void SegmentedLeaderboardParticipantEntry::SetEmpty() {
  UIUtils::SetMadlibArgs(m_NameText, LocSettings::GENERIC_MESSAGE_MADLIB, Value(""), true);
  UIUtils::SetMadlibArgs(m_RankText, LocSettings::GENERIC_NUMBER_MADLIB, Value(""), true);
  UIUtils::SetMadlibArgs(m_TicketCountText, LocSettings::GENERIC_NUMBER_MADLIB, Value(""), true);
  UIUtils::SetActive(m_Icon, false);
}

// --- Player ---

void SegmentedLeaderboardParticipantEntry::ShowTexts() {
  const InterfaceRef<IAuthUser> user = UserOf(m_scoreData);
  const std::string name = user.Get() ? EscapeTags(user->userName()) : "";
  UIUtils::SetMadlibArgs(m_NameText, LocSettings::GENERIC_MESSAGE_MADLIB, Value(name), true);
  UIUtils::SetMadlibArgs(m_RankText, LocSettings::GENERIC_NUMBER_MADLIB, Value(m_scoreData->rank()), true);
  UIUtils::SetMadlibArgs(m_TicketCountText, LocSettings::GENERIC_NUMBER_MADLIB, Value(m_scoreData->value), true);
}

Routine SegmentedLeaderboardParticipantEntry::WaitForUserCR() {
  co_await While([this] { return !m_scoreData->user(); });
  ShowTexts();
  ShowIcon();
  RequestGuild();
}

void SegmentedLeaderboardParticipantEntry::ShowIcon() {
  SetSprite(m_isPlayer ? QorvUserManager::LocalPlayerAvatarSprite() : nullptr);
  const IPlatformUserProfile* profile = m_scoreData->user();
  if (m_isPlayer || !profile) return;
  if (const InterfaceRef<IAuthUser> user = UserOf(m_scoreData); user.Get()) return LoadIcon(*user);
  // The user belongs to another service.
  const auto onFound = [self = Ref(this), score = m_scoreData](const PlatformUsers& a_users) {
    auto* user = a_users.empty() ? nullptr : dynamic_cast<IAuthUser*>(a_users.front().Get());
    if (self && self->m_scoreData == score && user) self->LoadIcon(*user);
  };
  QorvUserManager::Get().FindUserByName(profile->userName(), onFound);
}
void SegmentedLeaderboardParticipantEntry::LoadIcon(IAuthUser& a_user) {
  // The row may show a different player when the image arrives.
  QorvUserManager::Get().LoadImage(a_user, [self = Ref(this), score = m_scoreData](const Ref<Texture>& a_image) {
    if (self && self->m_scoreData == score) self->SetSprite(SpriteHelpers::CreateSprite(a_image));
  });
}
void SegmentedLeaderboardParticipantEntry::SetSprite(const Ref<Sprite>& a_sprite) {
  if (m_Icon) m_Icon->SetSprite(a_sprite);
  UIUtils::SetActive(m_Icon, a_sprite != nullptr);
}

void SegmentedLeaderboardParticipantEntry::OnShowDetails() {
  const InterfaceRef<IAuthUser> user = UserOf(m_scoreData);
  if (!user.Get() || !user->playerHandle()) return;
  constexpr int32_t c_overTheEvents = 15;
  const int32_t screen = GameSettings::Screens().PlayerProfileDetailsTID();
  const Ref<PlayerProfileDetailsUI> profile(UIManager::Get().OpenUI<PlayerProfileDetailsUI>(screen));
  if (!profile) return;
  profile->PromoteCanvas(c_overTheEvents);
  const auto show = [profile, user, guild = m_guild](const Ref<PlayerSummaryData>& a_summary) {
    if (profile) profile->UpdateView(*user, a_summary.Get(), guild.Get());
  };
  PersistManager::Get().GetPlayerSummaryInfo(user->playerHandle()->id(), show);
}

// --- Guild ---

void SegmentedLeaderboardParticipantEntry::RequestGuild() {
  GuildManager* guilds = GuildManager::Instance();
  const InterfaceRef<IAuthUser> user = UserOf(m_scoreData);
  const PlayerHandle* handle = user.Get() ? user->playerHandle() : nullptr;
  if (!guilds || !guilds->GuildServiceEnabled() || !handle || handle->id().empty()) return;
  const auto onGuild = [self = Ref(this), score = m_scoreData](QorvGuildInfo* a_guild) {
    if (self && self->m_scoreData == score) self->ShowGuild(a_guild);
  };
  guilds->GetOtherPlayersGuild(handle->id(), onGuild, nullptr);
}

void SegmentedLeaderboardParticipantEntry::ShowGuild(const Ref<GuildInfo>& a_guild) {
  const bool isMember = a_guild && !a_guild->GuildID.empty();
  m_guild = isMember ? a_guild : nullptr;
  LocalizationText* none = LocSettings::Current().NoGuildText();
  const std::string name = isMember ? EscapeTags(a_guild->Name) : none ? none->Text() : "";
  UIUtils::SetActive(m_GuildNameText, true);
  UIUtils::SetMadlibArgs(m_GuildNameText, LocSettings::GENERIC_MESSAGE_MADLIB, Value(name), true);
  if (!isMember) return ShowBanner(SpriteDisplayData::GetIcon(GameSettings::Game().m_emptyGuildIconTID));
  if (a_guild->BannerImage) return ShowBanner(SpriteHelpers::CreateSprite(a_guild->BannerImage));
  a_guild->LoadBannerImage([self = Ref(this), score = m_scoreData, a_guild] {
    if (self && self->m_scoreData == score) self->ShowBanner(SpriteHelpers::CreateSprite(a_guild->BannerImage));
  });
}
void SegmentedLeaderboardParticipantEntry::ShowBanner(const Ref<Sprite>& a_banner) {
  if (!m_GuildIcon) return;
  m_GuildIcon->SetSprite(a_banner);
  m_GuildIcon->Owner().SetActive(true);
  m_GuildIcon->Owner().Parent()->SetActive(a_banner != nullptr);
}

}  // namespace qorv
