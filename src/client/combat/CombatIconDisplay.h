// The icons of effects over a unit or a building, and over a place where none can be deployed.
#pragma once

#include "foundation/Ref.h"
#include "foundation/math/Vectors.h"

namespace qorv {

class SceneObject;

class CombatIconDisplay final : public Object {
  QORV_TYPE(CombatIconDisplay, Object)
 public:
  CombatIconDisplay();
  ~CombatIconDisplay() override;

  // Where the icons are shown; made once.
  void CreateIconContainer(SceneObject* a_attachToNode, Vector3 a_position);
  void CreateIconContainer(Vector3 a_worldPosition);
  void ShowCombatIcon(int32_t a_iconTID, bool a_animate);
  void ReleaseObjectsToPool();
};

}  // namespace qorv
