#include "ui/guild/GuildEventNotificationUI.h"

#include "client/input/InputManager.h"
#include "engine/animation/Animator.h"
#include "engine/content/ContentCheck.h"
#include "engine/screen/Visual.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "net/TimeUtility.h"
#include "services/guild/QorvGuildManager.h"
#include "simulation/game/GameDataContainer.h"
#include "simulation/guild/GuildSafe.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/events/ProgressNotificationManager.h"
#include "ui/flow/OpenScreen.h"
#include "ui/guild/GuildSafeView.h"
#include "ui/hud/TownHUDUI.h"

namespace qorv {

QORV_DESCRIBE(GuildEventNotificationUI) {
  QORV_FIELDS(m_titleText, m_titleLT, m_guildSafeView, m_animator);
  QORV_METHODS(OnGoNowButtonClicked, OnCloseButtonClicked);
  type.Method("Animator_OnRevealComplete", &Self::Animator_OnRevealComplete).With(New<AwaitedCall>());
  type.Method("Animator_OnHideComplete", &Self::Animator_OnHideComplete).With(New<AwaitedCall>());
}
QORV_DESCRIBE(GuildEventNotifier) {}

GuildEventNotificationUI::GuildEventNotificationUI() = default;
GuildEventNotificationUI::~GuildEventNotificationUI() = default;

void GuildEventNotificationUI::OnStarted() {
  UIUtils::SetText(m_titleText, m_titleLT);
}
// Closes as soon as another window or the map opens.
void GuildEventNotificationUI::OnFrame() {
  const bool isCovering = InputManager::HasInstance() && InputManager::Instance()->IsUIWithFocus();
  if (isCovering || Screens::IsMapOpen()) Destroy(&Owner());
}
void GuildEventNotificationUI::OnGoNowButtonClicked() {
  if (TownHUDUI* town = Screens::TownHUD()) town->MapButtonClicked();
  Destroy(&Owner());
}
void GuildEventNotificationUI::OnCloseButtonClicked() {
  if (m_revealComplete) UIUtils::SetTrigger(m_animator, "Hide");
}
void GuildEventNotificationUI::Animator_OnHideComplete() {
  Destroy(&Owner());
}

void GuildEventNotifier::OnCreated() {
  QorvGuildManager::OnGuildSafeUpdated.AddWhileRunning(this, &GuildEventNotifier::OnGuildSafeUpdated);
}

static bool CanShowInTown() {
  const ProgressNotificationManager* notices = Screens::Notices();
  return Screens::IsTownFree() && !(notices && (notices->IsCovered() || notices->IsShowing()));
}

// Called after every update of the guild data, so that the notification opens later if the town was covered.
void GuildEventNotifier::OnGuildSafeUpdated() {
  const QorvGuildManager* guilds = QorvGuildManager::Instance();
  const GuildSafePackage* safes = guilds ? guilds->GuildSafeInfo() : nullptr;
  const PlayerData* player = PlayerData::Current();
  if (!safes || !safes->GuildSafe || !player || !player->Info) return;
  const GuildSafe& safe = *safes->GuildSafe;
  if (safe.State() != GuildSafe::TimerState::ACTIVE || safe.IsComplete()) return;
  const std::optional<QorvTime> seen = player->Info->GuildSafeAlertLastSeen();
  if (seen && seen->AsDateTime() >= safe.StartTime()) return;
  const auto newFor = TimeSpan::FromSeconds(GameSettings::Game().m_secondsToShowGuildSafeNotif);
  if (TimeUtility::Server() >= safe.StartTime() + newFor || !CanShowInTown()) return;
  if (OpenScreen(&QorvUISettings::GuildEventNotificationTID))
    player->Info->SetGuildSafeAlertLastSeen(TimeUtility::Server());
}

}  // namespace qorv
