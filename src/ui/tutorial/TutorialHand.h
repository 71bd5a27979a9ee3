// A hand that shows how to send units: each of its taps puts one there for a moment, until the player sends his own.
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

  // Called by its clip with each tap.
  void DeployObject();

  void OnFrame() override;
  void OnDestroyed() override;

 private:
  void UnitDeployed(UnitInstance* a_unit);

  Ref<Animator> m_animator;  // set in the tree

  Ref<SceneObject> m_deployableObj;
  Vector3 m_target;
  bool m_canDeploy = false;
  std::deque<Ref<SceneObject>> m_deployedObjects;
};

}  // namespace qorv
