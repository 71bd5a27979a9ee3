// The game's guild manager: it keeps the player's guild, its members and its safe up to date.
#pragma once

#include <cstdint>

#include "foundation/events/Event.h"
#include "services/guild/GuildInfo.h"
#include "services/guild/GuildManager.h"

namespace qorv {

class GuildSafePackage;
class PlayerGuildData;

class QorvGuildManager final : public GuildManager {
  QORV_TYPE(QorvGuildManager, GuildManager)
 public:
  static QorvGuildManager* Instance();

  static Event<> OnGuildInfoUpdated;  // another guild, or none any more
  static Event<> OnGuildInfoRetrieved;
  static Event<> OnGuildInfoError;
  static Event<> OnPlayerGuildMembersUpdated;
  static Event<> OnGuildSafeUpdated;
  static Event<> RemovedFromGuildEvent;
  static Event<> LeaveGuildEvent;

  // Each may be none.
  QorvGuildInfo* LocalGuildInfo() const;
  GuildSafePackage* GuildSafeInfo() const;
  qorv::PlayerGuildData* PlayerGuildData() const;
  GuildMemberRole LocalGuildRole() const;

  void ForceGuildInfoUpdate();  // at the next step
  void ClearGuildInfo();
  bool Paused() const { return m_pauseCount > 0; }
  void SetPaused(bool a_paused);

 private:
  int32_t m_pauseCount = 0;
};

}  // namespace qorv
