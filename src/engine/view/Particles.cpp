#include "engine/view/Particles.h"

#include <algorithm>
#include <cmath>

#include "engine/frame/FrameLoop.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(Particles) {
  type.Namespace("Engine");
  QORV_FIELDS(duration, looping, speed, playsWhenShown, emits, rate, burst, startLifeMin, startLifeMax, colorOverLife,
              startSpeed, startSize, sizeOverLife, spread, gravity, staysInWorld);
  type.Add("seed", &Self::m_seed);
}

// Limits for the loop in Step, which would not end if a float subtraction had no effect.
static constexpr float c_shortestCycle = 0.001f;  // seconds
static constexpr float c_longestStep = 100;       // seconds

template <class Function>
void Particles::ForEach(bool a_children, Function a_function) {
  if (!a_children) return a_function(*this);
  for (Particles* each : Owner().GetAllInChildren<Particles>()) a_function(*each);
}

void Particles::Play(bool a_children) {
  ForEach(a_children, [](Particles& a_each) {
    if (a_each.m_state == State::Stopped) {
      a_each.m_time = 0;
      a_each.m_owed = 0;
      a_each.m_step = 0;
      a_each.m_chance = a_each.m_seed;
      if (a_each.emits) a_each.Emit(a_each.burst, 0);
    }
    a_each.m_state = State::Playing;
  });
}

void Particles::Pause(bool a_children) {
  ForEach(a_children, [](Particles& a_each) {
    if (a_each.m_state == State::Playing || a_each.Count() > 0) a_each.m_state = State::Paused;
  });
}

void Particles::Stop(bool a_children) {
  ForEach(a_children, [](Particles& a_each) { a_each.m_state = State::Stopped; });
}

bool Particles::WillEmit() const {
  return m_state != State::Stopped && emits && (looping || m_time < duration);
}

bool Particles::Alive(bool a_children) const {
  if (!a_children) return Count() > 0 || WillEmit();
  return std::ranges::any_of(Owner().GetAllInChildren<Particles>(),
                             [](const Particles* a_each) { return a_each->Alive(false); });
}

void Particles::OnEnabled() {
  Super::OnEnabled();
  [[maybe_unused]] static const bool registered = FrameLoop::Register(FrameLoop::Phase::Animators, &StepAll, 10);
  if (playsWhenShown) Play(false);
}

void Particles::OnDisabled() {
  Super::OnDisabled();
  m_state = State::Stopped;
  m_particles.clear();
}

void Particles::StepAll() {
  const float seconds = Clock::Step();
  if (seconds <= 0) return;
  for (Drawn* drawn : All()) {
    if (drawn->Type().Is(StaticType())) static_cast<Particles*>(drawn)->Step(seconds);
  }
}

void Particles::Step(float a_seconds) {
  if (m_state == State::Paused || (m_state == State::Stopped && m_particles.empty())) return;
  float left = std::min(a_seconds * speed, c_longestStep);
  if (m_step == 0) m_before = Owner().Position();
  m_step = left;
  std::erase_if(m_particles, [left](Particle& a_particle) {
    a_particle.age += left;
    return a_particle.age >= a_particle.life;
  });

  while (m_state == State::Playing && left > 0) {
    const float part = std::min(left, duration - m_time);
    if (part <= 0) {
      if (!looping || duration < c_shortestCycle) break;
      m_time = 0;
      if (emits) Emit(burst, left);
      continue;
    }
    m_time += part;
    left -= part;
    if (!emits) continue;
    m_owed = std::min(m_owed + part * rate, static_cast<float>(c_maxParticles));
    for (; m_owed >= 1; m_owed -= 1) Emit(1, left + (m_owed - 1) / rate);
  }
  m_before = Owner().Position();
  if (m_state == State::Playing && !looping && m_time >= duration && m_particles.empty()) m_state = State::Stopped;
}

void Particles::Emit(int a_number, float a_age) {
  a_number = std::min(a_number, static_cast<int>(c_maxParticles));  // particles without a life are not stored
  for (int i = 0; i < a_number && m_particles.size() < c_maxParticles; ++i) {
    Particle particle;
    particle.age = a_age;
    particle.life = LerpUnclamped(startLifeMin, startLifeMax, Chance());
    const float tilt = spread * Chance();
    const float around = 360 * Chance();
    particle.turn = 360 * Chance();
    const Quaternion turn = Quaternion::FromAxis(Vector3::Forward, around) * Quaternion::FromAxis(Vector3::Up, tilt);
    particle.velocity = turn * Vector3::Forward * startSpeed;
    if (staysInWorld) {
      const float ago = m_step > 0 ? std::min(a_age / m_step, 1.0f) : 0;
      particle.start = Owner().Position() + (m_before - Owner().Position()) * ago;
      particle.velocity = Owner().VectorToWorld(particle.velocity);
    }
    if (particle.age < particle.life) m_particles.push_back(particle);
  }
}

float Particles::Chance() {
  // Its own generator: the simulation's random numbers must not depend on visual effects.
  m_chance = m_chance * 1664525u + 1013904223u;
  return static_cast<float>(m_chance >> 8) / (1 << 24);
}

Vector3 Particles::PlaceOf(const Particle& a_particle) const {
  const Vector3 flown = a_particle.start + a_particle.velocity * a_particle.age;
  const Vector3 fallen(0, -gravity * a_particle.age * a_particle.age / 2);
  return (staysInWorld ? flown : Owner().PointToWorld(flown)) + fallen;
}

float Particles::SizeOf(const Particle& a_particle) const {
  return sizeOverLife.keys.empty() ? startSize : startSize * sizeOverLife.At(a_particle.age / a_particle.life);
}

Bounds Particles::Box() const {
  if (m_particles.empty()) return Drawn::Box();
  Bounds box(PlaceOf(m_particles.front()), Vector3::Zero);
  for (const Particle& particle : m_particles) box.Encapsulate(PlaceOf(particle));
  float widest = 0;
  for (const Particle& particle : m_particles) widest = std::max(widest, SizeOf(particle));
  box.extents += Vector3::One * (widest / 2);
  return box;
}

}  // namespace qorv
