// What the simulation tells the presentation of the town that is shown, and the little that it asks it.
#pragma once

#include <cstdint>

#include "foundation/Port.h"
#include "foundation/Ref.h"
#include "foundation/math/Vectors.h"
#include "foundation/types/Enums.h"

namespace qorv {

class BuildingInstance;
class TownInstance;

// Whose town is shown.
enum class TownMode : int32_t { Home, SupplyRun, PvP, Friend, GuildMate };
QORV_ENUM(TownMode)

// Every operation does nothing unless the presentation gives it a body.
class TownViewPort : public PortOf<TownViewPort> {
 public:
  virtual ~TownViewPort() = default;

  virtual TownMode Mode() const { return TownMode::Home; }
  virtual void SetMode(TownMode /*a_mode*/) {}
  virtual void HideTown() {}                          // the one that is shown, before another one is made
  virtual void ShowTown(TownInstance& /*a_town*/) {}  // the new one
  virtual bool IsLoadingTown() const { return false; }
  virtual void DeselectObject() {}
  virtual bool InMoveMode() const { return false; }         // the player edits the town
  virtual bool ForcesNonCitizens() const { return false; }  // the tutorial shows other units in the town too
  virtual bool PlacesPOIUnits() const { return true; }      // the defenders of points of interest
  virtual void UpdatedBuilding(BuildingInstance& /*a_building*/) {}
  virtual bool IsSelectedWall(const BuildingInstance* /*a_building*/) const { return false; }  // in the wall tool
  virtual void PlayDustFXForBuilding(int32_t /*a_buildingSize*/, Vector3 /*a_position*/) {}

  // Roads and empty plots. A handle below 0 stands for nothing.
  virtual Enums::ENVITYPE EnvironmentType() const { return Enums::ENVITYPE::UNKNOWN; }
  virtual void CreateShapeMeshes() {}  // after the grid has changed
  virtual int32_t CreateRoadShape(int32_t /*a_shape*/, Vector3 /*a_position*/, float /*a_degrees*/) { return -1; }
  // The environment's decoration of that number; numbers that it does not have show nothing.
  virtual int32_t CreateRoadVariant(int32_t /*a_index*/, Vector3 /*a_position*/, float /*a_degrees*/) { return -1; }
  virtual void RemoveShapeOrVariant(int32_t /*a_handle*/) {}

  virtual void ShowDeploymentZones() {}
  virtual void HideDeploymentZones(bool /*a_fadeOut*/) {}
  virtual void SetTileGridActive(bool /*a_active*/, bool /*a_fade*/) {}

  virtual void UnloadCombatObjects() {}  // what a fight has loaded
  virtual void ClearAssetCache() {}

  // Times that its settings tell, in seconds.
  virtual float SuspendTimeout() const { return 300; }  // away for longer, the player is loaded again
  virtual float PreCombatRetreatTimeout() const { return 30; }
  virtual float PostCombatCelebrateDelay() const { return 2; }  // until the last unit joins in
  virtual float BattleWonPause() const { return 4; }            // before the results
  virtual float BattleLostPause() const { return 4; }

  static bool IsHomeTown() { return Get().Mode() == TownMode::Home; }
  static TownViewPort& None();
};

}  // namespace qorv
