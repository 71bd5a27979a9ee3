// The card of a unit or tower that a rank unlocks. Tapping it opens the details.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class TokenView;
class TowerDataTemplate;
class UnitTemplate;

class RankRewardsTokenEntry final : public Component {
  QORV_TYPE(RankRewardsTokenEntry, Component)
 public:
  RankRewardsTokenEntry();
  ~RankRewardsTokenEntry() override;

  void LoadCitizenData(UnitTemplate& a_template);
  void LoadDefenseTowerData(TowerDataTemplate& a_template);
  void ClearData();

  UnitTemplate* GetCitizenTemplate() const;         // null for towers
  TowerDataTemplate* GetTowerDataTemplate() const;  // null for units
  bool Initialized() const { return m_initialized; }

  void OnEntryClicked();

 private:
  Ref<TokenView> m_face;  // set by the .tree file
  Ref<UnitTemplate> m_unit;
  Ref<TowerDataTemplate> m_tower;
  bool m_initialized = false;
};

}  // namespace qorv
