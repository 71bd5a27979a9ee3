// What the map's screens say to the simulation.
#pragma once

#include <cstdint>

namespace qorv {

class WorldMapPort {
 public:
  virtual ~WorldMapPort() = default;
  virtual bool IsOpen() const { return false; }
  // While it lasts every region and point counts as unlocked.
  virtual bool ShouldIgnoreUnlockRequirements() const { return false; }

  virtual void HandlePOICompletion(int32_t /*a_stars*/, int64_t /*a_bestTime*/, int32_t /*a_poiID*/,
                                   bool /*a_victory*/) {}

  static WorldMapPort& Get();
  static void Install(WorldMapPort* a_port);  // none: the absent one
};

}  // namespace qorv
