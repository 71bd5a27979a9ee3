// Before a fight, the preloader counts everything that may appear at the same time, so that nothing must be loaded
// during the fight. The templates of units, towers and powers report what their effects summon, build and display.
#pragma once

#include <cstdint>
#include <vector>

#include "foundation/Ref.h"

namespace qorv {

class PresentationEffectInfo;
class ResSpawnBuilding;

// The unit, tower or power whose effects are counted.
class IPreloadedAssetOwner {
 public:
  enum class Kind : int32_t { Unit, Tower, Power };

  virtual ~IPreloadedAssetOwner() = default;
  virtual Kind OwnerType() const = 0;
  virtual int32_t OwnerTemplateID() const = 0;
};

class ICombatPreloader {
 public:
  virtual ~ICombatPreloader() = default;

  // a_maxSpawnable: how many units one owner can have at the same time. a_lifeTimeSpawns: how many in the whole fight;
  // -1 if unknown.
  virtual void TrackUnit(int32_t a_unitTemplateID, int32_t a_maxSpawnable, IPreloadedAssetOwner* a_owner,
                         bool a_dependsOnOwner, int32_t a_lifeTimeSpawns) = 0;
  virtual void TrackFX(int32_t a_templateID, IPreloadedAssetOwner* a_owner, int32_t a_useCount) = 0;
  virtual void TrackSpawnedBuilding(ResSpawnBuilding& a_result, int32_t a_count) = 0;
  virtual void RegisterStunEffect() = 0;
  // Values of the coming fight.
  virtual int32_t TotalGoo() const = 0;         // energy
  virtual int32_t TotalCombatTime() const = 0;  // seconds
  virtual int32_t GetHighestSpawnCount() const = 0;
  virtual int32_t GetHighestSpawnCountFromList(const std::vector<int32_t>& a_unitTemplateIDs) const = 0;

  // Buffers for the callers of this interface.
  std::vector<int32_t> m_spawnCreatorWork;
  std::vector<Ref<PresentationEffectInfo>> m_modifedFXWork;
};

}  // namespace qorv
