// Small components of the content on buildings: their tints, the dome of a shield, the rings that show a range.
#pragma once

#include "client/combat/TintCurveBehaviour.h"

namespace qorv {

class Animator;

class BuildingTintCurveBehaviour final : public TintCurveBehaviour {
  QORV_TYPE(BuildingTintCurveBehaviour, TintCurveBehaviour)
};

// On the dome over a building.
class ShieldComponentGather final : public Component {
  QORV_TYPE(ShieldComponentGather, Component)
 public:
  ShieldComponentGather();
  ~ShieldComponentGather() override;

  const Ref<qorv::Animator>& Animator() const { return m_animator; }

 private:
  Ref<qorv::Animator> m_animator;  // set in the content
};

// On a ring: it is dim while its building is not selected.
class RangeIndicatorTintBehaviour final : public TintRenderBehaviour {
  QORV_TYPE(RangeIndicatorTintBehaviour, TintRenderBehaviour)
 public:
  void Select() { ResetRenderers(); }
  void Unselect() { SetTintColor(m_unselectedColor); }

 private:
  Color m_unselectedColor = Color::White;  // set in the content
};

}  // namespace qorv
