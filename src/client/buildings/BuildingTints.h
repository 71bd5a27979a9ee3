// Small components for buildings: tint curves, the shield and the range rings.
#pragma once

#include "client/combat/TintCurveBehaviour.h"

namespace qorv {

class Animator;

class BuildingTintCurveBehaviour final : public TintCurveBehaviour {
  QORV_TYPE(BuildingTintCurveBehaviour, TintCurveBehaviour)
};

// A component of the shield's model that provides its animator.
class ShieldComponentGather final : public Component {
  QORV_TYPE(ShieldComponentGather, Component)
 public:
  ShieldComponentGather();
  ~ShieldComponentGather() override;

  const Ref<qorv::Animator>& Animator() const { return m_animator; }

 private:
  Ref<qorv::Animator> m_animator;  // set by the .tree file
};

// A component of a range ring. It dims the ring while its building is not selected.
class RangeIndicatorTintBehaviour final : public TintRenderBehaviour {
  QORV_TYPE(RangeIndicatorTintBehaviour, TintRenderBehaviour)
 public:
  void Select() { ResetRenderers(); }
  void Unselect() { SetTintColor(m_unselectedColor); }

 private:
  Color m_unselectedColor = Color::White;  // set by the .tree file
};

}  // namespace qorv
