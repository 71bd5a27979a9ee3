// The portrait of a unit or a tower on a player's profile.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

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

 private:
  Ref<Picture> m_portrait;  // set in the tree
};

}  // namespace qorv
