// What the map's screens say to the simulation.
#pragma once

#include <cstdint>

#include "foundation/Port.h"

namespace qorv {

class MapPOIData;

class WorldMapPort : public PortOf<WorldMapPort> {
 public:
  virtual ~WorldMapPort() = default;
  virtual bool IsOpen() const { return false; }
  virtual void Close() {}  // and shows the town's HUD again
  virtual MapPOIData* FindPOIInCurrentRegion(int32_t /*a_poiID*/) const { return nullptr; }
  // While it lasts every region and point counts as unlocked.
  virtual bool ShouldIgnoreUnlockRequirements() const { return false; }

  virtual void HandlePOICompletion(int32_t /*a_stars*/, int64_t /*a_bestTime*/, int32_t /*a_poiID*/,
                                   bool /*a_victory*/) {}

  static WorldMapPort& None();
};

}  // namespace qorv
