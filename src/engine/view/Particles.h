// A particle system for smoke, sparks and similar effects. Particles are simulated in game time, also without a window.
#pragma once

#include "engine/animation/Curve.h"
#include "engine/animation/Gradient.h"
#include "engine/view/Drawn.h"

namespace qorv {

class Particles final : public Drawn {
  QORV_TYPE(Particles, Drawn)
 public:
  struct Particle {
    Vector3 start;  // in the object's space, or in world space if staysInWorld is set
    Vector3 velocity;
    float age = 0;
    float life = 0;
    float turn = 0;  // rotation of the picture in degrees
  };

  // By default, these functions include the particle systems of all child objects.
  void Play(bool a_children = true);   // resumes after Pause, starts from the beginning after Stop
  void Pause(bool a_children = true);  // everything holds still
  void Stop(bool a_children = true);   // emits no new particles; existing ones live on
  bool Playing() const { return m_state == State::Playing; }
  bool Paused() const { return m_state == State::Paused; }

  int Count() const { return static_cast<int>(m_particles.size()); }
  // True if there are particles or more will be emitted.
  bool Alive(bool a_children = true) const;

  float duration = 5;  // seconds of one cycle
  bool looping = true;
  float speed = 1;  // keeps its value when the object is reused by a pool
  bool playsWhenShown = true;
  bool emits = true;
  float rate = 10;  // particles per second
  int burst = 0;    // particles at the start of each cycle
  float startLifeMin = 5;
  float startLifeMax = 5;
  Gradient colorOverLife;

  float startSpeed = 5;
  float startSize = 1;
  Curve sizeOverLife;         // factor for startSize; without keys the size is constant
  float spread = 25;          // maximum angle to the object's forward direction in degrees
  float gravity = 0;          // downwards, in units per second squared
  bool staysInWorld = false;  // emitted particles do not follow the object

  // Seed of all random values. Set it between Stop and Play.
  uint32_t Seed() const { return m_seed; }
  void SetSeed(uint32_t a_seed) { m_seed = a_seed; }

  // The maximum number of particles. No more are emitted while it is reached.
  static constexpr size_t c_maxParticles = 1000;

  const std::vector<Particle>& Living() const { return m_particles; }
  Vector3 PlaceOf(const Particle& a_particle) const;  // in world space
  float SizeOf(const Particle& a_particle) const;
  Bounds Box() const override;

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  enum class State { Stopped, Playing, Paused };

  template <class Function>
  void ForEach(bool a_children, Function a_function);
  void Step(float a_seconds);
  void Emit(int a_number, float a_age);
  bool WillEmit() const;
  float Chance();  // random number from 0 to 1
  static void StepAll();

  State m_state = State::Stopped;
  std::vector<Particle> m_particles;
  float m_time = 0;  // seconds in the current cycle
  float m_owed = 0;  // fractional number of particles still to be emitted
  // The object's previous position and the length of the step. Particles with staysInWorld are emitted along the whole
  // way in between.
  Vector3 m_before;
  float m_step = 0;
  uint32_t m_seed = 1;
  uint32_t m_chance = 1;
};

}  // namespace qorv
