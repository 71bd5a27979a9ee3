// The interface of the simulation to the screens of the world map.
#pragma once

#include <cstdint>

#include "foundation/Port.h"

namespace qorv {

class MapPOIData;

class WorldMapPort : public PortOf<WorldMapPort> {
 public:
  virtual ~WorldMapPort() = default;
  virtual bool IsOpen() const { return false; }
  virtual void Close() {}  // also shows the HUD of the town again
  virtual MapPOIData* FindPOIInCurrentRegion(int32_t /*a_poiID*/) const { return nullptr; }
  // If true, all regions and points of interest count as unlocked.
  virtual bool ShouldIgnoreUnlockRequirements() const { return false; }

  virtual void HandlePOICompletion(int32_t /*a_stars*/, int64_t /*a_bestTime*/, int32_t /*a_poiID*/,
                                   bool /*a_victory*/) {}
};

}  // namespace qorv
