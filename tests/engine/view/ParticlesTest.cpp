#include "engine/view/Particles.h"

#include <gtest/gtest.h>

#include "driver/TestClock.h"

namespace qorv {
namespace {

struct ParticlesTest : testing::Test {
  TestClock clock;
  Particles* particles = nullptr;

  ParticlesTest() { particles = Make(nullptr); }
  static Particles* Make(SceneObject* a_parent) {
    SceneObject* object = SceneObject::New("Smoke", a_parent);
    object->SetActive(false);
    auto* made = object->Add<Particles>();
    made->startLifeMin = made->startLifeMax = 1;
    made->rate = 8;
    object->SetActive(true);
    return made;
  }
};

TEST_F(ParticlesTest, EmitsAtRateAndExpires) {
  TestClock::Frames(4);
  EXPECT_EQ(particles->Count(), 4);
  TestClock::Frames(40);
  EXPECT_EQ(particles->Count(), 8) << "as many come as die";
  FrameLoop::Step(5);
  EXPECT_EQ(particles->Count(), 8) << "a long frame is no gap";

  particles->emits = false;
  EXPECT_TRUE(particles->Alive());
  FrameLoop::Step(1);
  EXPECT_EQ(particles->Count(), 0);
  EXPECT_FALSE(particles->Alive());
}

TEST_F(ParticlesTest, PausesAndStops) {
  TestClock::Frames(4);
  particles->Pause();
  TestClock::Frames(40);
  EXPECT_EQ(particles->Count(), 4);
  particles->Play();
  TestClock::Frames(4);
  EXPECT_EQ(particles->Count(), 8);
  particles->Stop();
  TestClock::Frames(4);
  EXPECT_EQ(particles->Count(), 4);
  TestClock::Frames(4);
  EXPECT_FALSE(particles->Alive());
}

TEST_F(ParticlesTest, AppliesSizeOverLife) {
  particles->startSize = 4;
  Particles::Particle half;
  half.age = 1;
  half.life = 2;
  EXPECT_EQ(particles->SizeOf(half), 4);
  particles->sizeOverLife = Curve::Line(1, 0);
  EXPECT_EQ(particles->SizeOf(half), 2);
}

TEST_F(ParticlesTest, EmitsAlongMovementInWorldSpace) {
  particles->staysInWorld = true;
  particles->startSpeed = 0;
  FrameLoop::Step(0.01f);
  particles->Owner().SetPosition({10, 0, 0});
  FrameLoop::Step(0.5f);
  ASSERT_EQ(particles->Count(), 4);
  EXPECT_NEAR(particles->Living()[0].start.x, 2.3, 0.01);
  EXPECT_NEAR(particles->Living()[3].start.x, 9.8, 0.01);
}

TEST_F(ParticlesTest, EndsWithoutLooping) {
  particles->Stop();
  particles->looping = false;
  particles->duration = 0.5f;
  particles->burst = 3;
  particles->speed = 2;
  particles->Play();
  EXPECT_EQ(particles->Count(), 3);
  TestClock::Frames(2);
  EXPECT_EQ(particles->Count(), 7);
  EXPECT_TRUE(particles->Alive());
  TestClock::Frames(4);
  EXPECT_EQ(particles->Count(), 0);
  EXPECT_FALSE(particles->Playing());
}

TEST_F(ParticlesTest, CompletesFrameWithAbsurdNumbers) {
  struct Case {
    float duration;
    float rate;
    float speed;
    int burst;
  };
  constexpr int c_most = Particles::c_maxParticles;
  for (const Case& each :
       {Case{1e-10f, 8, 1, 1}, Case{1, 1e12f, 1, 0}, Case{1, 8, 1e12f, 0}, Case{0.5f, 0, 1, 1 << 30}}) {
    particles->Stop();
    particles->duration = each.duration;
    particles->rate = each.rate;
    particles->speed = each.speed;
    particles->burst = each.burst;
    particles->startLifeMin = particles->startLifeMax = each.burst > 1 ? 0 : 1;
    particles->Play();
    TestClock::Frames(4);
    EXPECT_LE(particles->Count(), c_most);
  }
}

TEST_F(ParticlesTest, IncludesChildrenByDefault) {
  Particles* child = Make(&particles->Owner());
  particles->Stop(false);
  EXPECT_TRUE(child->Playing());
  EXPECT_TRUE(particles->Alive());
  EXPECT_FALSE(particles->Alive(false));
  particles->Stop();
  EXPECT_FALSE(child->Playing());
}

TEST_F(ParticlesTest, SeedDeterminesMovement) {
  auto fly = [&](uint32_t a_seed) {
    particles->Owner().SetActive(false);
    particles->SetSeed(a_seed);
    particles->Owner().SetActive(true);
    TestClock::Frames(3);
    return particles->Living().back().velocity;
  };
  const Vector3 first = fly(0xFFFFFFFF);
  EXPECT_NE(first, fly(7));
  EXPECT_EQ(first, fly(0xFFFFFFFF));
}

TEST_F(ParticlesTest, StopsWithGameTime) {
  TestClock::Frames(4);
  Clock::SetScale(0);
  TestClock::Frames(40);
  EXPECT_EQ(particles->Count(), 4);
}

}  // namespace
}  // namespace qorv
