// The interface between the simulation and the view of the current town.
#pragma once

#include <cstdint>

#include "foundation/Port.h"
#include "foundation/Ref.h"
#include "foundation/math/Vectors.h"
#include "foundation/types/Enums.h"

namespace qorv {

class BuildingInstance;
class TownInstance;

// The type of the shown town.
enum class TownMode : int32_t { Home, SupplyRun, PvP, Friend, GuildMate };
QORV_ENUM(TownMode)

// The default implementations do nothing.
class TownViewPort : public PortOf<TownViewPort> {
 public:
  virtual ~TownViewPort() = default;

  virtual TownMode Mode() const { return TownMode::Home; }
  virtual void SetMode(TownMode /*a_mode*/) {}
  virtual void HideTown() {}                          // call before a new town is created
  virtual void ShowTown(TownInstance& /*a_town*/) {}  // shows the new town
  virtual bool IsLoadingTown() const { return false; }
  virtual void DeselectObject() {}
  virtual bool InMoveMode() const { return false; }         // true while the player edits the town
  virtual bool ForcesNonCitizens() const { return false; }  // true if a tutorial shows other units in the town
  virtual bool PlacesPOIUnits() const { return true; }      // false: points of interest have no defending units
  virtual void UpdatedBuilding(BuildingInstance& /*a_building*/) {}
  // True if the building is selected in the wall tool.
  virtual bool IsSelectedWall(const BuildingInstance* /*a_building*/) const { return false; }
  virtual void PlayDustFXForBuilding(int32_t /*a_buildingSize*/, Vector3 /*a_position*/) {}

  // Roads and empty plots. CreateRoadShape and CreateRoadVariant return a handle, or -1 if nothing is shown.
  virtual Enums::ENVITYPE EnvironmentType() const { return Enums::ENVITYPE::UNKNOWN; }
  virtual void CreateShapeMeshes() {}  // call after the grid has changed
  virtual int32_t CreateRoadShape(int32_t /*a_shape*/, Vector3 /*a_position*/, float /*a_degrees*/) { return -1; }
  // Shows the decoration with this index of the environment. Shows nothing if there is none.
  virtual int32_t CreateRoadVariant(int32_t /*a_index*/, Vector3 /*a_position*/, float /*a_degrees*/) { return -1; }
  virtual void RemoveShapeOrVariant(int32_t /*a_handle*/) {}

  virtual void ShowDeploymentZones() {}
  virtual void HideDeploymentZones(bool /*a_fadeOut*/) {}
  virtual void SetTileGridActive(bool /*a_active*/, bool /*a_fade*/) {}

  virtual void UnloadCombatObjects() {}  // unloads the assets of a battle
  virtual void ClearAssetCache() {}

  // Times from the settings, in seconds.
  virtual float SuspendTimeout() const { return 300; }  // after this time outside of a battle the player is reloaded
  virtual float PreCombatRetreatTimeout() const { return 30; }
  virtual float PostCombatCelebrateDelay() const { return 2; }  // until the last unit celebrates
  virtual float BattleWonPause() const { return 4; }            // before the results are shown
  virtual float BattleLostPause() const { return 4; }

  static bool IsHomeTown() { return Get().Mode() == TownMode::Home; }
};

}  // namespace qorv
