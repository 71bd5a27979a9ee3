// The client of the guild service, and the guild of the player.
#pragma once

#include <functional>
#include <string>

#include "foundation/events/Event.h"
#include "platform/instances/Singleton.h"

namespace qorv {

class GuildInfo;
class QorvGuildInfo;

class GuildManager : public Singleton<GuildManager> {
  QORV_TYPE(GuildManager, Singleton<GuildManager>)
 public:
  GuildManager();
  ~GuildManager() override;

  static Event<> OnGuildMembersUpdated;

  // None while the player is in no guild.
  GuildInfo* LocalGuild() const;
  bool LocalPlayerIsGuildMember() const { return LocalGuild() != nullptr; }
  std::string LocalPlayerGuildID() const;
  bool GuildServiceEnabled() const { return false; }
  // Called with none for a player without a guild.
  void GetOtherPlayersGuild(const std::string& a_playerID, std::function<void(QorvGuildInfo*)> a_onGuild,
                            std::function<void()> a_onError);

 protected:
  Ref<GuildInfo> m_localGuildInfo;
};

}  // namespace qorv
