// The weekly safe of the player's guild, which battles fill with stars.
#pragma once

#include <cstdint>
#include <string>

namespace qorv {

class GuildSafePort {
 public:
  virtual ~GuildSafePort() = default;

  virtual int32_t GetTier() const = 0;
  virtual int32_t GetMaxTier() const = 0;
  virtual bool PlayerIsExcluded(const std::string& a_playerID) const = 0;
  virtual void AddStars(int32_t a_stars, const std::string& a_playerID) = 0;

  static GuildSafePort* Installed();  // none while the player has no such safe
  static void Install(GuildSafePort* a_port);
};

}  // namespace qorv
