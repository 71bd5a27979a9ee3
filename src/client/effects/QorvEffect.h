// The component on the root of every visual effect in battles. The objects come from a pool. An effect returns to its
// pool immediately, after its fade-out animation (trigger "Death"), after a delay, or after its last particle. The
// classes derived from PresentationEffect create the effects and listen to OnReturnedToPool.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"
#include "foundation/events/Event.h"
#include "foundation/math/Vectors.h"

namespace qorv {

class Animator;
class AutoReturnToPool;
class LineDrawn;
class Particles;

struct EffectAttachPoint {
  QORV_STRUCT(EffectAttachPoint)
  std::string m_name;
  Ref<SceneObject> m_transform;  // other effects are attached by the name of this object
};

class QorvEffect final : public Component {
  QORV_TYPE(QorvEffect, Component)
 public:
  static constexpr const char* EFFECT_FADE_TRIGGER = "Death";

  QorvEffect();
  ~QorvEffect() override;

  Event<QorvEffect*> OnReturnedToPool;  // raised before the fade-out animation

  // Returns the effect to its pool a_delay seconds after it was shown, or immediately if a_delay <= 0.
  void Collect(float a_delay);
  void ReturnToPool();
  void DestroyAfterParticlesComplete();

  bool HasLineRenderer() const { return !m_lineRenderers.empty(); }
  LineDrawn* GetLineRenderer(size_t a_index = 0) const;
  const std::vector<Ref<Particles>>& ParticleSystems() const { return m_particleSystems; }
  void ToggleParticles(bool a_on);
  bool HasLiveParticles() const;
  void UpdateAnimationSpeed();  // adjusts animations and particles to the speed of the battle

  // Attaches another effect to the attach point with that name, or to this object if there is none.
  void AttachEffect(std::string_view a_name, QorvEffect& a_effect);
  void AttachEffect(QorvEffect& a_effect) { AttachEffect({}, a_effect); }

  void OnCreated() override;
  void OnDisabled() override;

 private:
  void OnReturning(AutoReturnToPool* a_autoReturn);
  void OnAttachedEffectReturned(QorvEffect* a_effect);
  Routine FadeCR(Ref<Animator> a_animator);
  Routine ReturnAfterParticlesCR();

  // Set by the .tree file.
  std::vector<Ref<Animator>> m_animators;
  std::vector<Ref<Particles>> m_particleSystems;
  std::vector<Ref<LineDrawn>> m_lineRenderers;
  std::vector<EffectAttachPoint> m_attachPoints;

  std::vector<Ref<QorvEffect>> m_attachedEffects;
  std::vector<float> m_authoredSpeeds;  // original speeds of the animators, followed by those of the particle systems
  Vector3 m_authoredScale;
  Quaternion m_authoredRotation;
};

}  // namespace qorv
