#include "simulation/effects/CombatEffect.h"

#include "simulation/effects/CombatEffectInfo.h"

namespace qorv {

CombatEffect::CombatEffect(Ref<CombatEffectInfo> a_info) : m_info(std::move(a_info)) {}
CombatEffect::~CombatEffect() = default;

void CombatEffect::Update() {
  if (m_bShouldBeDestroyed) return;
  ++m_elapsedTime;
  if (m_effectState == CombatEffectState::Initialized && m_elapsedTime >= m_info->m_frameStart) {
    m_effectState = CombatEffectState::Active;
    OnStart();
  }
  if (m_effectState == CombatEffectState::Active && IsComplete()) {
    m_effectState = CombatEffectState::Finished;
    OnComplete();
    m_bShouldBeDestroyed = true;
  }
  if (m_effectState == CombatEffectState::Active) UpdateEffect();
}

void CombatEffect::OnDestroy() {
  if (m_effectState != CombatEffectState::Active || !MustFinish()) return;
  m_effectState = CombatEffectState::Finished;  // set first: OnComplete may end the battle, which calls this again
  OnComplete();
}

}  // namespace qorv
