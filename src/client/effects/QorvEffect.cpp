#include "client/effects/QorvEffect.h"

#include <algorithm>

#include "client/effects/AnimExtensions.h"
#include "client/effects/AutoReturnToPool.h"
#include "client/town/TownClientManager.h"
#include "engine/scene/SceneObject.h"
#include "engine/view/LineDrawn.h"
#include "engine/view/Particles.h"
#include "foundation/types/Describe.h"
#include "platform/pools/GameObjectPool.h"
#include "simulation/combat/GameLogicProcessManager.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(EffectAttachPoint) {
  QORV_FIELDS(m_name, m_transform);
}
QORV_DESCRIBE(QorvEffect) {
  QORV_FIELDS(m_animators, m_particleSystems, m_lineRenderers, m_attachPoints);
}

QorvEffect::QorvEffect() = default;
QorvEffect::~QorvEffect() = default;

LineDrawn* QorvEffect::GetLineRenderer(size_t a_index) const {
  return a_index < m_lineRenderers.size() ? m_lineRenderers[a_index].Get() : nullptr;
}

// --- Restoring the original values, because pooled objects are reused ---

void QorvEffect::OnCreated() {
  m_authoredScale = Owner().LocalScale();
  m_authoredRotation = Owner().LocalRotation();
  for (const Ref<Animator>& animator : m_animators) m_authoredSpeeds.push_back(animator ? animator->speed : 1);
  for (const Ref<Particles>& particles : m_particleSystems) {
    m_authoredSpeeds.push_back(particles ? particles->speed : 1);
  }
}

void QorvEffect::OnDisabled() {
  if (Owner().Active()) return;  // only hidden together with its parent, so it will continue later
  Owner().SetLocalScale(m_authoredScale);
  Owner().SetLocalRotation(m_authoredRotation);
  auto speed = m_authoredSpeeds.begin();
  for (const Ref<Animator>& animator : m_animators) {
    if (animator) animator->speed = *speed;
    ++speed;
  }
  for (const Ref<Particles>& particles : m_particleSystems) {
    if (particles) particles->speed = *speed;
    ++speed;
  }
}

void QorvEffect::UpdateAnimationSpeed() {
  const GameInstance* game = Current::Game();
  const int32_t multiplier = game && game->Logic ? game->Logic->FrameRateMultiplier : 1;
  if (multiplier == 1) return;
  for (const Ref<Animator>& animator : m_animators) {
    if (animator) animator->speed = static_cast<float>(multiplier);
  }
  for (const Ref<Particles>& particles : m_particleSystems) {
    if (particles && !particles->looping) particles->speed = static_cast<float>(multiplier);
  }
}

// --- Returning to the pool ---

void QorvEffect::Collect(float a_delay) {
  if (a_delay <= 0) return ReturnToPool();
  auto* returning = Owner().GetOrAdd<AutoReturnToPool>();
  returning->OnReturning = {};
  returning->OnReturning.Add(this, &QorvEffect::OnReturning);
  returning->SetReturnAfterTime(a_delay);
}

void QorvEffect::OnReturning(AutoReturnToPool* /*a_autoReturn*/) {
  const bool isOnlyHidden = Owner().Active() != Owner().Shown();
  if (!isOnlyHidden) OnReturnedToPool.Raise(this);
}

void QorvEffect::ReturnToPool() {
  for (const Ref<QorvEffect>& effect : m_attachedEffects) {
    if (!effect) continue;
    effect->OnReturnedToPool.Remove(this, &QorvEffect::OnAttachedEffectReturned);
    effect->Owner().SetParent(TownClientManager::EffectContainer.Get(), Keep::World);
  }
  m_attachedEffects.clear();
  OnReturnedToPool.Raise(this);

  const auto fading = std::ranges::find_if(m_animators, [](const Ref<Animator>& a_animator) {
    return a_animator && a_animator->Running() &&
           AnimExtensions::HasParameterOfType(a_animator.Get(), EFFECT_FADE_TRIGGER, ParameterKind::Trigger);
  });
  if (fading == m_animators.end()) return GameObjectPool::ReleaseToPool(&Owner());
  // The parent may be destroyed before the fade-out animation ends.
  Owner().SetParent(TownClientManager::EffectContainer.Get(), Keep::World);
  if (Owner().Shown()) {
    Start(FadeCR(*fading));
  } else {
    GameObjectPool::ReleaseToPool(&Owner());
  }
}

Routine QorvEffect::FadeCR(Ref<Animator> a_animator) {
  a_animator->Trigger(EFFECT_FADE_TRIGGER);
  do {
    co_await NextFrame();
  } while (a_animator && a_animator->Running() && a_animator->Fading());
  co_await NextFrame();
  GameObjectPool::ReleaseToPool(&Owner());
}

// --- Particles ---

void QorvEffect::DestroyAfterParticlesComplete() {
  Start(ReturnAfterParticlesCR());
}
Routine QorvEffect::ReturnAfterParticlesCR() {
  ToggleParticles(false);
  do {
    co_await NextFrame();
  } while (HasLiveParticles());
  ReturnToPool();
}

void QorvEffect::ToggleParticles(bool a_on) {
  for (const Ref<Particles>& particles : m_particleSystems) {
    if (particles) particles->emits = a_on;
  }
}
bool QorvEffect::HasLiveParticles() const {
  return std::ranges::any_of(m_particleSystems,
                             [](const Ref<Particles>& a) { return a && a->Alive(false) && a->Count() > 0; });
}

// --- Attached effects ---

void QorvEffect::AttachEffect(std::string_view a_name, QorvEffect& a_effect) {
  SceneObject* place = &Owner();
  if (!a_name.empty()) {
    const auto found = std::ranges::find_if(m_attachPoints, [&](const EffectAttachPoint& a_point) {
      return a_point.m_transform && a_point.m_transform->Name() == a_name;
    });
    if (found != m_attachPoints.end()) place = found->m_transform.Get();
  }
  m_attachedEffects.push_back(&a_effect);
  a_effect.Owner().SetParent(place, Keep::World);
  a_effect.Owner().SetLocalPosition({});
  a_effect.OnReturnedToPool.Add(this, &QorvEffect::OnAttachedEffectReturned);
}

void QorvEffect::OnAttachedEffectReturned(QorvEffect* a_effect) {
  if (std::erase(m_attachedEffects, a_effect) == 0) return;
  a_effect->OnReturnedToPool.Remove(this, &QorvEffect::OnAttachedEffectReturned);
}

}  // namespace qorv
