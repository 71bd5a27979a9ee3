// The portrait of a unit or a tower on a player's profile.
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

  // Nothing for none.
  void Init(const UnitTemplate* a_unit);
  void Init(const TowerDataTemplate* a_tower);

  void LoadDefenseTowerData(const TowerDataTemplate* a_tower);
  void LoadCitizenData(Ref<UnitTemplate> a_unit);
  // Without a unit of the player that of the template is shown; another kind than his changes nothing.
  void UpdateCitizenData(const CitizenData* a_citizen);
  void SetPortraitGreyScale();  // and transparent without a picture

 private:
  Ref<Picture> m_portrait;  // set in the tree

  Ref<CitizenData> m_CitizenData;
  Ref<UnitTemplate> m_LockedUnitTemplate;
};

}  // namespace qorv
