// What a fight is made of while it stands still. Steps that follow each other hold the same freeze: the fight goes on
// when the last of them has let go.
//
// The battle's processes leave the logic clock, which ticks on. Effects that come meanwhile run in a container of their
// own; they join the others in the end.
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

  // The fight must be under way.
  static Ref<CombatFreeze> Hold(GameInstance& a_game);
  // Once for each Hold. It takes effect two frames later, or when who is arriving has arrived.
  void Release();
  // The player gives up: only a fight that goes on can end.
  void EndWhenConceded();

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
  int32_t m_arriving = 0;  // units that were deployed, and still move
  bool m_isOn = false;

  std::vector<Ref<Animator>> m_animators;
  std::vector<Ref<Particles>> m_particles;
  std::vector<Ref<UnitInstance>> m_units;
  std::vector<Ref<UnitInstance>> m_spawningUnits;  // of these: whose arrival starts again
  Ref<CombatEffectContainer> m_combatEffects;      // the battle's own
};

}  // namespace qorv
