#include "ui/guild/GuildSafeAlert.h"

#include "foundation/types/Describe.h"
#include "services/guild/QorvGuildManager.h"
#include "simulation/guild/PlayerGuildData.h"

namespace qorv {

QORV_DESCRIBE(GuildSafeAlert) {}

void GuildSafeAlert::OnCreated() {
  QorvGuildManager::OnGuildSafeUpdated.AddWhileRunning(this, &GuildSafeAlert::CheckAlertStatus);
}
void GuildSafeAlert::OnEnabled() {
  CheckAlertStatus();
}

void GuildSafeAlert::CheckAlertStatus() {
  const QorvGuildManager* guilds = QorvGuildManager::Instance();
  const PlayerGuildData* own = guilds ? guilds->PlayerGuildData() : nullptr;
  EnableAlert(own && own->HasSafeToOpen());
}

}  // namespace qorv
