#include "simulation/guild/GuildConfig.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(GuildConfig) {}

Ref<GuildConfig> GuildConfig::Load() {
  return New<GuildConfig>();
}

TimeSpan GuildConfig::TokenRequestDuration() const {
  return TimeSpan::FromHours(8);
}

TimeSpan GuildConfig::TokenActionDelay() const {
  return TimeSpan::FromHours(3);
}

}  // namespace qorv
