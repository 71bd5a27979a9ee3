// A source of many small pictures: smoke, sparks, falling stars. They live, and can be counted, without a window too,
// on the game clock.
#pragma once

#include "engine/animation/Curve.h"
#include "engine/animation/Gradient.h"
#include "engine/view/Drawn.h"

namespace qorv {

class Particles final : public Drawn {
  QORV_TYPE(Particles, Drawn)
 public:
  struct Particle {
    Vector3 start;  // in the object's space, or in the world
    Vector3 velocity;
    float age = 0;
    float life = 0;
    float turn = 0;  // of the picture, in degrees
  };

  // With those of the objects below it, unless told otherwise.
  void Play(bool a_children = true);   // goes on after a pause, else from the start
  void Pause(bool a_children = true);  // everything holds still
  void Stop(bool a_children = true);   // nothing new comes; what lives lives on
  bool Playing() const { return m_state == State::Playing; }
  bool Paused() const { return m_state == State::Paused; }

  int Count() const { return static_cast<int>(m_particles.size()); }
  // Some live, or more will come.
  bool Alive(bool a_children = true) const;

  float duration = 5;  // seconds of one round
  bool looping = true;
  float speed = 1;  // stays as it was set, also on an object that goes through a pool
  bool playsWhenShown = true;
  bool emits = true;
  float rate = 10;  // a second
  int burst = 0;    // at the start of each round
  float startLifeMin = 5;
  float startLifeMax = 5;
  Gradient colorOverLife;

  float startSpeed = 5;
  float startSize = 1;
  Curve sizeOverLife;         // as a share of it; without keys it stays
  float spread = 25;          // degrees around the object's forward direction
  float gravity = 0;          // downwards, in units a second squared
  bool staysInWorld = false;  // what was sent out no longer follows the object

  // All that is drawn by chance follows from it. To be set between Stop and Play.
  uint32_t Seed() const { return m_seed; }
  void SetSeed(uint32_t a_seed) { m_seed = a_seed; }

  // At most so many live at once; further ones do not come.
  static constexpr size_t c_mostAtOnce = 1000;

  const std::vector<Particle>& Living() const { return m_particles; }
  Vector3 PlaceOf(const Particle& a_particle) const;  // in the world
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
  float Chance();  // 0 to 1
  static void StepAll();

  State m_state = State::Stopped;
  std::vector<Particle> m_particles;
  float m_time = 0;  // of this round
  float m_owed = 0;  // the share of the next particle
  // What stays in the world is sent out all along the way that the object went in this step.
  Vector3 m_before;
  float m_step = 0;
  uint32_t m_seed = 1;
  uint32_t m_chance = 1;
};

}  // namespace qorv
