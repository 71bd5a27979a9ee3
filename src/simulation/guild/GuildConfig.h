// The rules of guilds. The client root holds it.
#pragma once

#include <cstdint>

#include "foundation/Ref.h"
#include "foundation/time/TimeSpan.h"

namespace qorv {

class GuildConfig final : public Object {
  QORV_TYPE(GuildConfig, Object)
 public:
  static constexpr int32_t GUILD_CONFIG_TID = 1689885876;
  static constexpr const char* c_guildLeaderboard = "GuildLeaderboard";

  static Ref<GuildConfig> Load();

  int32_t CreateGuildMinPlayerLevel() const { return 5; }
  int32_t JoinGuildMinPlayerLevel() const { return 3; }
  TimeSpan TokenRequestDuration() const;
  TimeSpan TokenActionDelay() const;  // after joining
};

}  // namespace qorv
