// Pauses a fight. Steps that follow each other share one freeze: the fight continues when the last of them has released
// it.
//
// The processes of the fight are removed from the game logic, whose clock continues. Effects that start during the
// freeze are kept in a separate container and merged at the end.
#pragma once

#include <vector>

#include "engine/routines/Routine.h"
#include "simulation/combat/CombatManager.h"

namespace qorv {

class Animator;
class CombatEffectContainer;
class Particles;
class TownInstance;
class UnitInstance;

class CombatFreeze final : public Object {
  QORV_TYPE(CombatFreeze, Object)
 public:
  ~CombatFreeze() override;

  // The fight must be in progress.
  static Ref<CombatFreeze> Acquire(GameInstance& a_game);
  // Must be called once for each Acquire. The fight continues two frames after the last call, but not before all units
  // that are being deployed have arrived.
  void Release();
  // Resumes the fight if the player has given up, since a paused fight cannot end.
  void ResumeIfConceded();

 private:
  explicit CombatFreeze(GameInstance& a_game);

  void Start();
  void StopView(SceneObject* a_view);
  void StopAnimator(Animator* a_animator);
  void CitizenDeployed(UnitInstance* a_unit);
  static Routine WaitForAnimator(Ref<CombatFreeze> a_self, Ref<UnitInstance> a_unit);
  static Routine ReleaseCR(Ref<CombatFreeze> a_self);
  void OnStageChanged(CombatManager::Stage a_stage);
  void RestartProcesses();
  void RestartViews();
  void StopListening();

  static Ref<CombatFreeze> s_current;

  Ref<GameInstance> m_game;
  Ref<CombatManager> m_combat;
  Ref<TownInstance> m_town;
  int32_t m_holders = 0;
  int32_t m_arriving = 0;  // units that were deployed during the freeze and have not arrived yet
  bool m_isOn = false;

  std::vector<Ref<Animator>> m_animators;
  std::vector<Ref<Particles>> m_particles;
  std::vector<Ref<UnitInstance>> m_units;
  std::vector<Ref<UnitInstance>> m_spawningUnits;  // units in m_units that must arrive again after the freeze
  Ref<CombatEffectContainer> m_combatEffects;      // the original container of the fight
};

}  // namespace qorv
