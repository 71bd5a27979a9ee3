// The part of a building's view that is specific to defense towers. TowerControl reports changes, targets and shots,
// and calls UpdateTick once per tick. This class plays the animations of the tower's model and shows the effects of an
// active tower.
//
// This base class does not rotate the tower. The subclasses in TowerTurrets.h do.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"
#include "simulation/ports/TowerViewPort.h"

namespace qorv {

class Animator;
class CombatEffect;

class TowerActiveEffectData final : public Object {
  QORV_TYPE(TowerActiveEffectData, Object)
 public:
  TowerActiveEffectData();
  ~TowerActiveEffectData() override;

  int32_t ActiveTID() const { return m_activeTID; }
  SceneObject* AttachEffectTo() const { return m_attatchEffectTo.Get(); }
  bool PersistThroughStun() const { return m_persistThroughStun; }

 private:
  // Set by the .tree file.
  int32_t m_activeTID = 0;
  Ref<SceneObject> m_attatchEffectTo;  // null: the tower itself
  bool m_persistThroughStun = false;
};

class TowerClientData : public Component, public TowerView {
  QORV_TYPE(TowerClientData, Component)
 public:
  TowerClientData();
  ~TowerClientData() override;

  qorv::Animator* Animator();  // animates the tower's mesh; may be null
  const std::vector<Ref<SceneObject>>& EffectOrigin() const { return m_effectOrigin; }

  // --- Battle ---
  void Initialize(TowerControl& a_tower) override;
  void SetTowerData(const BuildingDataDefenseTower& a_data) override;
  void StartCombat() override;
  void EndCombat() override;
  void Activate() override;
  void EnterPausedState() override;
  void ExitPausedState() override;
  void Fire(int32_t a_gunIndex) override;
  void StartActiveEffect() override;
  void TriggerAbility(const std::vector<Ref<PresentationEffectInfo>>& a_effects, TargetableInstance* a_target) override;
  void TriggerCombatCelebrate(float a_delay) override;
  void SpawnPersistantActiveEffects(bool a_stunEnd) override;
  void DestroyPersistantActiveEffects(bool a_stunBegin) override;
  void SetAnimatorStateIndex(int32_t a_stage) override;
  void EnableActiveAnims(bool a_active);
  void PlayActiveEffect();
  bool AnimatorPlayingClip(std::string_view a_name);
  virtual void ResetRotation() {}

  // --- Cinematics. At most one animation every half second, and only while the tower is idle ---
  void ActivateForCinematic();
  bool CanPlayAnimationInCinematic(const std::string& a_name);
  void CinematicPlayAnimation(const std::string& a_name);

  void OnStarted() override { OnStart(); }
  void OnDestroyed() override;

 protected:
  virtual void OnStart();

  Ref<TowerControl> m_tower;
  Ref<BuildingInstance> m_building;  // the building that m_tower belongs to
  Ref<BuildingDataDefenseTower> m_towerData;
  std::vector<Ref<SceneObject>> m_effectOrigin;

 private:
  void ReadParameters();
  Routine ActiveEffectCR();
  Routine CelebrateCR(float a_delay);
  bool IsOperating() const;

  std::vector<Ref<TowerActiveEffectData>> m_persistantActiveEffectData;  // set by the .tree file

  Ref<qorv::Animator> m_animator;
  std::vector<Ref<SceneObject>> m_persistantActiveEffects;
  std::vector<Ref<SceneObject>> m_ignoreStunActiveEffects;
  std::vector<Ref<CombatEffect>> m_timelineActiveFX;
  bool m_hasActiveParam = false;
  bool m_hasAbilityParam = false;
  bool m_hasCelebrateParam = false;
  bool m_activeEffectsSpawned = false;
  double m_nextCinematicAnim = -1;  // game time
};

class TowerViews final : public TowerViewPort {
 public:
  InterfaceRef<TowerView> FindView(BuildingInstance& a_building) override;
  InterfaceRef<TowerView> AddView(BuildingView& a_building, bool a_turns) override;
};

}  // namespace qorv
