// On the root of every visual effect that a fight shows: a copy out of the pool of its template, which goes back there
// at once, after its fade (the trigger "Death"), after its time, or after its last particle. Presentation effects take
// it and hear when it returns.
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
  Ref<SceneObject> m_transform;  // others attach to it by the name of this object
};

class QorvEffect final : public Component {
  QORV_TYPE(QorvEffect, Component)
 public:
  static constexpr const char* EFFECT_FADE_TRIGGER = "Death";

  QorvEffect();
  ~QorvEffect() override;

  Event<QorvEffect*> OnReturnedToPool;  // it goes back; a fade may still be seen

  // Seconds of real time since it was shown; 0 or less: now.
  void Collect(float a_delay);
  void ReturnToPool();
  void DestroyAfterParticlesComplete();

  bool HasLineRenderer() const { return !m_lineRenderers.empty(); }
  LineDrawn* GetLineRenderer(size_t a_index = 0) const;
  const std::vector<Ref<Particles>>& ParticleSystems() const { return m_particleSystems; }
  void ToggleParticles(bool a_on);
  bool HasLiveParticles() const;
  void UpdateAnimationSpeed();  // to that of the fight

  // Carries another effect along, at the attach point of that name or at its own place.
  void AttachEffect(std::string_view a_name, QorvEffect& a_effect);
  void AttachEffect(QorvEffect& a_effect) { AttachEffect({}, a_effect); }

  void OnCreated() override;
  void OnDisabled() override;

 private:
  void OnReturning(AutoReturnToPool* a_autoReturn);
  void OnAttachedEffectReturned(QorvEffect* a_effect);
  Routine FadeCR(Ref<Animator> a_animator);
  Routine ReturnAfterParticlesCR();

  // Set in the content.
  std::vector<Ref<Animator>> m_animators;
  std::vector<Ref<Particles>> m_particleSystems;
  std::vector<Ref<LineDrawn>> m_lineRenderers;
  std::vector<EffectAttachPoint> m_attachPoints;

  std::vector<Ref<QorvEffect>> m_attachedEffects;
  std::vector<float> m_authoredSpeeds;  // of the animators, then of the particles
  Vector3 m_authoredScale;
  Quaternion m_authoredRotation;
};

}  // namespace qorv
