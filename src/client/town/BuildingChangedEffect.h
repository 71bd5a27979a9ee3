// An icon that flies from a screen to a building in the town. The building changes its appearance when the icon
// arrives. The screen on which the player chooses the appearance creates the effect from a template:
//
//   effect->Init(*view, appearance, portrait, seat->Position());
#pragma once

#include <functional>

#include "engine/scene/Component.h"
#include "foundation/math/Vectors.h"

namespace qorv {

class BuildingAppearanceTemplate;
class BuildingRenderBehavior;
class LogSubSystem;
class Picture;
class Sprite;

class BuildingChangedEffect final : public Component {
  QORV_TYPE(BuildingChangedEffect, Component)
 public:
  static LogSubSystem& SubSys;

  BuildingChangedEffect();
  ~BuildingChangedEffect() override;

  // Changes the building on arrival and sends the change to the server.
  void Init(BuildingRenderBehavior& a_bldg, const Ref<BuildingAppearanceTemplate>& a_newTemplate,
            const Ref<Sprite>& a_sprite, Vector3 a_start);
  // For a building that has already been changed. It shows its old appearance until the icon arrives.
  void InitBuildingSwap(BuildingRenderBehavior& a_bldg, const Ref<BuildingAppearanceTemplate>& a_oldTemplate,
                        Vector3 a_start);
  static void TriggerPlacementEffects(Vector3 a_position, const BuildingRenderBehavior& a_bldg);

 private:
  void Fly(const BuildingRenderBehavior& a_bldg, Vector3 a_start, std::function<void()> a_onArrival);

  static inline bool m_shakeCamera = false;  // if several icons arrive, only the first one shakes the camera

  // Set by the .tree file.
  Ref<Picture> m_itemImage;
};

}  // namespace qorv
