// An effect that takes time in a battle, caused by an attack, a shot, a power or a death. It waits for its start tick,
// runs, and finishes. Result effects change the battle; presentation effects only display it. CombatEffectContainer
// updates both once per tick.
#pragma once

#include <cstdint>

#include "foundation/Recycled.h"
#include "foundation/Ref.h"

namespace qorv {

class CombatEffectInfo;

class CombatEffect : public Object, public Recycled {
 public:
  enum class CombatEffectState : int32_t { Initialized, Active, Finished };

  explicit CombatEffect(Ref<CombatEffectInfo> a_info);
  ~CombatEffect() override;

  // Runs one tick. An effect that is complete immediately starts and completes in the same tick.
  void Update();
  // Must be called when the effect is removed. Completes a running effect if MustFinish() is true.
  void OnDestroy();

  virtual bool MustFinish() const { return false; }
  virtual void OnStart() = 0;
  virtual void UpdateEffect() {}
  virtual bool IsComplete() = 0;
  virtual void OnComplete() {}
  virtual void DestroyEarly() { m_bShouldBeDestroyed = true; }
  virtual bool CanBeDestroyed() { return m_bShouldBeDestroyed; }

  CombatEffectState State() const { return m_effectState; }
  int32_t ElapsedTime() const { return m_elapsedTime; }
  // Returns true if the effect can still be cancelled before it has done anything.
  bool IsWaitingToStart() const { return m_effectState == CombatEffectState::Initialized && !m_bShouldBeDestroyed; }

 protected:
  const Ref<CombatEffectInfo> m_info;
  int32_t m_elapsedTime = 0;  // ticks
  bool m_bShouldBeDestroyed = false;
  CombatEffectState m_effectState = CombatEffectState::Initialized;
};

}  // namespace qorv
