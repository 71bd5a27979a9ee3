#include "services/guild/GuildManager.h"

#include "foundation/types/Describe.h"
#include "services/guild/GuildInfo.h"

namespace qorv {

QORV_DESCRIBE(GuildManager) {
  QORV_FIELDS(m_localGuildInfo);
}

GuildManager::GuildManager() = default;
GuildManager::~GuildManager() = default;

Event<> GuildManager::OnGuildMembersUpdated;

GuildInfo* GuildManager::LocalGuild() const {
  return m_localGuildInfo.Get();
}

std::string GuildManager::LocalPlayerGuildID() const {
  return LocalGuild() ? LocalGuild()->GuildID : std::string();
}

void GuildManager::GetOtherPlayersGuild(const std::string& /*a_playerID*/,
                                        std::function<void(QorvGuildInfo*)> a_onGuild,
                                        std::function<void()> /*a_onError*/) {
  if (a_onGuild) a_onGuild(nullptr);
}

}  // namespace qorv
