// What the map's screens say to the simulation.
#pragma once

namespace qorv {

class WorldMapPort {
 public:
  virtual ~WorldMapPort() = default;
  virtual bool IsOpen() const { return false; }
  // While it lasts every region and point counts as unlocked.
  virtual bool ShouldIgnoreUnlockRequirements() const { return false; }

  static WorldMapPort& Get();
  static void Install(WorldMapPort* a_port);  // none: the absent one
};

}  // namespace qorv
