// A picture that flies from a screen to a building of the town, which takes its new appearance when it arrives. Whoever
// lets the player choose the appearance makes the effect from its own template, below itself:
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

  // On arrival the building changes, and the server hears of it.
  void Init(BuildingRenderBehavior& a_bldg, const Ref<BuildingAppearanceTemplate>& a_newTemplate,
            const Ref<Sprite>& a_sprite, Vector3 a_start);
  // For a building that has changed already: it shows its former look until then.
  void InitBuildingSwap(BuildingRenderBehavior& a_bldg, const Ref<BuildingAppearanceTemplate>& a_oldTemplate,
                        Vector3 a_start);
  static void TriggerPlacementEffects(Vector3 a_position, const BuildingRenderBehavior& a_bldg);

 private:
  void Fly(const BuildingRenderBehavior& a_bldg, Vector3 a_start, std::function<void()> a_onArrival);

  static inline bool m_shakeCamera = false;  // the first of several that arrive does

  // Set in the content.
  Ref<Picture> m_itemImage;
};

}  // namespace qorv
