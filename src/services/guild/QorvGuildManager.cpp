#include "services/guild/QorvGuildManager.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(QorvGuildManager) {}

QorvGuildManager* QorvGuildManager::Instance() {
  return dynamic_cast<QorvGuildManager*>(GuildManager::Instance());
}

Event<> QorvGuildManager::OnGuildInfoUpdated;

Event<> QorvGuildManager::OnGuildInfoRetrieved;

Event<> QorvGuildManager::OnGuildInfoError;

Event<> QorvGuildManager::OnPlayerGuildMembersUpdated;

Event<> QorvGuildManager::OnGuildSafeUpdated;

Event<> QorvGuildManager::RemovedFromGuildEvent;

Event<> QorvGuildManager::LeaveGuildEvent;

QorvGuildInfo* QorvGuildManager::LocalGuildInfo() const {
  return dynamic_cast<QorvGuildInfo*>(LocalGuild());
}

GuildSafePackage* QorvGuildManager::GuildSafeInfo() const {
  return nullptr;
}

qorv::PlayerGuildData* QorvGuildManager::PlayerGuildData() const {
  return nullptr;
}

GuildMemberRole QorvGuildManager::LocalGuildRole() const {
  return GuildMemberRole::MEMBER;
}

void QorvGuildManager::ForceGuildInfoUpdate() {}

void QorvGuildManager::ClearGuildInfo() {}

void QorvGuildManager::SetPaused(bool a_paused) {
  m_pauseCount = std::max(m_pauseCount + (a_paused ? 1 : -1), 0);
}

}  // namespace qorv
