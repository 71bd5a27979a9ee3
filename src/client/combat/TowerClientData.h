// How defence towers move in a fight. The part of a building's view that belongs to a tower: the tower's control tells
// it each change, aim and shot, and steps it once a tick. It moves the tower's model, and shows the effects that last
// while the tower works.
//
// This one does not turn; the others do. Turrets stand in TowerTurrets.h.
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
  // Set in the content.
  int32_t m_activeTID = 0;
  Ref<SceneObject> m_attatchEffectTo;  // none: the tower itself
  bool m_persistThroughStun = false;
};

class TowerClientData : public Component, public TowerView {
  QORV_TYPE(TowerClientData, Component)
 public:
  TowerClientData();
  ~TowerClientData() override;

  qorv::Animator* Animator();  // of the tower's mesh; may be none
  const std::vector<Ref<SceneObject>>& EffectOrigin() const { return m_effectOrigin; }

  // --- The fight ---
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

  // --- Cinematics: an animation at most every half second, and only out of the idle state ---
  void ActivateForCinematic();
  bool CanPlayAnimationInCinematic(const std::string& a_name);
  void CinematicPlayAnimation(const std::string& a_name);

  void OnStarted() override { OnStart(); }
  void OnDestroyed() override;

 protected:
  virtual void OnStart();

  Ref<TowerControl> m_tower;
  Ref<BuildingInstance> m_building;  // that the control belongs to
  Ref<BuildingDataDefenseTower> m_towerData;
  std::vector<Ref<SceneObject>> m_effectOrigin;

 private:
  void ReadParameters();
  Routine ActiveEffectCR();
  Routine CelebrateCR(float a_delay);
  bool IsOperating() const;

  std::vector<Ref<TowerActiveEffectData>> m_persistantActiveEffectData;  // set in the content

  Ref<qorv::Animator> m_animator;
  std::vector<Ref<SceneObject>> m_persistantActiveEffects;
  std::vector<Ref<SceneObject>> m_ignoreStunActiveEffects;
  std::vector<Ref<CombatEffect>> m_timelineActiveFX;
  bool m_hasActiveParam = false;
  bool m_hasAbilityParam = false;
  bool m_hasCelebrateParam = false;
  bool m_activeEffectsSpawned = false;
  float m_nextCinematicAnim = -1;  // by the game's clock
};

class TowerViews final : public TowerViewPort {
 public:
  InterfaceRef<TowerView> FindView(BuildingInstance& a_building) override;
  InterfaceRef<TowerView> AddView(BuildingView& a_building, bool a_turns) override;
};

}  // namespace qorv
