// Something that takes time in a battle after an attack, a shot, a power or a death: it waits for its first tick, runs,
// and finishes. Result effects change the battle, presentation effects show it; both live in the same container, which
// steps them once per tick (CombatEffectContainer).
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

  // One tick. An effect that is complete at once starts and completes in the same one.
  void Update();
  // For an effect that leaves the container, or goes without it.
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
  // Whether it can still be called back without a trace.
  bool IsWaitingToStart() const { return m_effectState == CombatEffectState::Initialized && !m_bShouldBeDestroyed; }

 protected:
  const Ref<CombatEffectInfo> m_info;
  int32_t m_elapsedTime = 0;  // in ticks
  bool m_bShouldBeDestroyed = false;
  CombatEffectState m_effectState = CombatEffectState::Initialized;
};

}  // namespace qorv
