#include "ui/missions/GuildNewsEntry.h"

#include "client/start/QorvSimClient.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "foundation/types/Value.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/guild/GuildConfig.h"
#include "simulation/guild/GuildSafe.h"
#include "simulation/guild/PlayerGuildData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/TownData.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/guild/GuildChatView.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/missions/NewspaperUI.h"

namespace qorv {

QORV_DESCRIBE_ENUM(GuildNewsEntry::EntryType) {
  type.In<GuildNewsEntry>();
  QORV_MEMBERS(GuildNewsEntry::EntryType, GuildSafe, PlayerSafe, Donation, Join);
}
QORV_DESCRIBE(GuildNewsEntry) {
  QORV_FIELDS(m_entryType, m_safeProgressTxt, m_timeLeftTxt, m_progressBar);
}

GuildNewsEntry::GuildNewsEntry() = default;
GuildNewsEntry::~GuildNewsEntry() = default;

void GuildNewsEntry::OnEnabled() {
  m_timeCR.Stop();
  if (RunningSafe()) m_timeCR = Start(UpdateTimeCR());
}

bool GuildNewsEntry::Init() {
  switch (m_entryType) {
    case EntryType::GuildSafe:
      return SetupActiveGuildSafe();
    case EntryType::PlayerSafe:
      return SetupPlayerGuildSafe();
    case EntryType::Donation:
      return SetupDonations();
    case EntryType::Join:
      return SetupJoinGuild();
  }
  return false;
}

bool GuildNewsEntry::SetupActiveGuildSafe() {
  m_guildSafePkg = NewspaperUI::GetGuildSafe();
  const GuildSafe* safe = m_guildSafePkg ? m_guildSafePkg->GuildSafe.Get() : nullptr;
  if (!safe || safe->State() != GuildSafe::TimerState::ACTIVE) return false;
  const int32_t stars = safe->StarsEarned();
  const int32_t goal =
      safe->GetTier() == safe->GetMaxTier() ? safe->GetStarsForCurrentTier() : safe->GetStarsForNextDisplayTier(stars);
  UIUtils::SetMadlibArgs(m_safeProgressTxt, "CUR", stars, false);
  UIUtils::SetMadlibArgs(m_safeProgressTxt, "MAX", goal, true);
  if (m_progressBar) m_progressBar->SetFillAmount(goal > 0 ? static_cast<float>(stars) / static_cast<float>(goal) : 1);
  OnEnabled();
  return true;
}
bool GuildNewsEntry::SetupPlayerGuildSafe() {
  const GuildSafePackage* safes = NewspaperUI::GetGuildSafe();
  return safes && safes->PlayerSafe;
}
bool GuildNewsEntry::SetupDonations() {
  return GuildChatView::CanRequestTokens();
}
bool GuildNewsEntry::SetupJoinGuild() {
  const PlayerData* player = PlayerData::Current();
  if (NewspaperUI::PlayerInGuild() || !player) return false;
  return player->Town->XP->Level() >= QorvSimClient::Get().GuildConfig->JoinGuildMinPlayerLevel();
}

const GuildSafe* GuildNewsEntry::RunningSafe() const {
  const GuildSafe* safe = m_guildSafePkg ? m_guildSafePkg->GuildSafe.Get() : nullptr;
  return safe && !safe->IsComplete() ? safe : nullptr;
}
Routine GuildNewsEntry::UpdateTimeCR() {
  while (RunningSafe()) {
    UpdateTime();
    co_await RealSeconds(1);
  }
}
void GuildNewsEntry::UpdateTime() {
  const GuildSafe* safe = RunningSafe();
  if (safe) LocSettings::Current().FormatWithTime(m_timeLeftTxt, safe->TimeRemaining());
}

void GuildNewsEntry::OnClicked() {
  if (TownHUDUI* town = Screens::TownHUD()) town->OpenSocial(false);
  if (ClosePanel) ClosePanel("Guilds");
}

}  // namespace qorv
