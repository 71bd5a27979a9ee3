// The portrait of a unit or tower in PlayerProfileDetailsUI.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class CitizenData;
class Picture;
class TowerDataTemplate;
class UnitTemplate;

class PlayerProfileTokenEntry final : public Component {
  QORV_TYPE(PlayerProfileTokenEntry, Component)
 public:
  PlayerProfileTokenEntry();
  ~PlayerProfileTokenEntry() override;

  // Init does nothing if the argument is null.
  void Init(const UnitTemplate* a_unit);
  void Init(const TowerDataTemplate* a_tower);

  void LoadDefenseTowerData(const TowerDataTemplate* a_tower);
  void LoadCitizenData(Ref<UnitTemplate> a_unit);
  // Shows the template passed to LoadCitizenData. a_citizen has no effect, because m_CitizenData is always null.
  void UpdateCitizenData(const CitizenData* a_citizen);
  void SetPortraitGreyScale();  // makes the portrait transparent if it has no sprite

 private:
  Ref<Picture> m_portrait;  // set by the .tree file

  Ref<CitizenData> m_CitizenData;
  Ref<UnitTemplate> m_LockedUnitTemplate;
};

}  // namespace qorv
