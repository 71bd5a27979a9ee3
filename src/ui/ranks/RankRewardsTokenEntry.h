// One unit or tower that a rank brings: its card. A tap shows its details.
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

  UnitTemplate* GetCitizenTemplate() const;         // none for a tower
  TowerDataTemplate* GetTowerDataTemplate() const;  // none for a unit
  bool Initialized() const { return m_initialized; }

  void OnEntryClicked();

 private:
  Ref<TokenView> m_face;  // set in the tree
  Ref<UnitTemplate> m_unit;
  Ref<TowerDataTemplate> m_tower;
  bool m_initialized = false;
};

}  // namespace qorv
