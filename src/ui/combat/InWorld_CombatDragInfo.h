// Small labels over positions in the world during a fight: the unit that is dragged or was just deployed, the remaining
// energy of a deployment area for towers, and gained energy.
#pragma once

#include "client/camera/CameraUpdateManager.h"
#include "foundation/events/Event.h"

namespace qorv {

class Animator;
class CitizenData;
class FadeGroup;
class Label;
class LocalizedText;
class QVImage;
class TowerDeploymentAreaInstance;

// Name, level and cost of a unit. There is only one at a time: opening another one closes it.
class InWorld_CombatDragInfo final : public Component {
  QORV_TYPE(InWorld_CombatDragInfo, Component)
 public:
  static Event<> OnCreate;

  // Follows an object, or stays at a position. If a_citizen is null, the label closes itself.
  void Init(CitizenData* a_citizen, SceneObject* a_follow, bool a_fade, bool a_showCost);
  void Init(CitizenData* a_citizen, const Vector3& a_worldPosition, bool a_fade, bool a_showCost);
  void CloseUI();

  void OnCreated() override;
  void OnLateFrame() override;
  void OnDestroyed() override;

 private:
  Ref<LocalizedText> m_nameText;
  Ref<QVImage> m_levelPanel;
  Ref<LocalizedText> m_levelText;
  Ref<FadeGroup> m_canvasGroup;
  Ref<Animator> m_animator;
  Ref<SceneObject> m_gooCostObject;
  Ref<LocalizedText> m_gooCostText;
  float m_timeBeforeFade = 1;
  float m_fadeTime = 1;

  Ref<SceneObject> m_followTransform;
  bool m_fadeOverTime = false;
  float m_timer = 0;
  Ref<SceneObject> m_tempLocationObject;
};

class InWorld_EnergyCost final : public Component {
  QORV_TYPE(InWorld_EnergyCost, Component)
 public:
  Vector3 TargetTileWorldPos;

  void Init(TowerDeploymentAreaInstance* a_area);

  void OnLateFrame() override;

 private:
  void ShowEnergy();

  Ref<Label> m_energyText;
  Ref<TowerDeploymentAreaInstance> m_deployArea;
};

// Taken from a pool. Returns to it at the end of its animation.
class InWorld_GooGain final : public CameraUpdateBehaviour {
  QORV_TYPE(InWorld_GooGain, CameraUpdateBehaviour)
 public:
  void SetGain(int32_t a_gain);
  void Animator_Complete();

 private:
  Ref<LocalizedText> m_gooCost;
};

}  // namespace qorv
