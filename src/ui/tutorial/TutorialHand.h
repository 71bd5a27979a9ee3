// An animated hand that shows where to deploy units. Each of its taps shows a unit there for a few seconds, until the
// player deploys one.
#pragma once

#include <deque>

#include "engine/scene/Component.h"

namespace qorv {

class Animator;
class UnitInstance;

class TutorialHand final : public Component {
  QORV_TYPE(TutorialHand, Component)
 public:
  TutorialHand();
  ~TutorialHand() override;

  void InitMultiTap(Ref<SceneObject> a_deployable, Vector3 a_target);

  // Called by the animation clip on each tap.
  void DeployObject();

  void OnFrame() override;

 private:
  void UnitDeployed(UnitInstance* a_unit);

  Ref<Animator> m_animator;  // set by the .tree file

  Ref<SceneObject> m_deployableObj;
  Vector3 m_target;
  bool m_canDeploy = false;
  std::deque<Ref<SceneObject>> m_deployedObjects;
};

}  // namespace qorv
