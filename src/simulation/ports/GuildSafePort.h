// The weekly safe of the player's guild. Battles add stars to it.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/Port.h"

namespace qorv {

class GuildSafePort : public PortOf<GuildSafePort> {
 public:
  virtual ~GuildSafePort() = default;

  virtual int32_t GetTier() const { return 0; }
  virtual int32_t GetMaxTier() const { return 0; }
  virtual bool PlayerIsExcluded(const std::string& /*a_playerID*/) const { return true; }
  virtual void AddStars(int32_t /*a_stars*/, const std::string& /*a_playerID*/) {}

  static GuildSafePort& None();
};

}  // namespace qorv
