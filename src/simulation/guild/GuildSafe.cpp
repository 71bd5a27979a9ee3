#include "simulation/guild/GuildSafe.h"

#include "foundation/types/Describe.h"
#include "simulation/player/PlayerRecords.h"

namespace qorv {

QORV_DESCRIBE_ENUM(GuildSafe::TimerState) {
  QORV_MEMBERS(GuildSafe::TimerState, ACTIVE, INACTIVE);
}

QORV_DESCRIBE(GuildSafe) {}

QORV_DESCRIBE(GuildSafePackage) {
  QORV_FIELDS(GuildSafe, PlayerSafe);
}

Event<int32_t> GuildSafe::OnStarsAdded;

TimeSpan GuildSafe::TimeRemaining() const {
  return {};
}

int32_t GuildSafe::GetTierForStars(int32_t /*a_stars*/) const {
  return 0;
}

int32_t GuildSafe::GetStarsForNextDisplayTier(int32_t /*a_displayStars*/) const {
  return -1;
}

int32_t GuildSafe::GetContribution(const std::string& /*a_playerID*/) const {
  return 0;
}

GuildSafePackage::GuildSafePackage() = default;
GuildSafePackage::~GuildSafePackage() = default;

}  // namespace qorv
