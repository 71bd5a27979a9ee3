#include "simulation/units/TargetableInstance.h"

#include <gtest/gtest.h>

#include "simulation/combat/CombatManager.h"
#include "simulation/effects/CombatEffect.h"
#include "simulation/ports/EffectViewPort.h"
#include "tests/simulation/units/TestTarget.h"

namespace qorv {

using Flags = TargetableInstance::TargetingFlags;

namespace {

struct TestShield : Object, IShield {
  TestShield(TargetableInstance& a_owner, int32_t a_hp) : owner(a_owner), hp(a_hp) {}
  int32_t MaxHP() const override { return hp; }
  int32_t HP() const override { return hp; }
  int32_t AbsorbDamage(int32_t a_damage) override {
    ++asked;
    const int32_t taken = std::min(hp, a_damage);
    hp -= taken;
    if (hp == 0) owner.RemoveShield(this);
    return a_damage - taken;
  }
  TargetableInstance& owner;
  int32_t hp;
  int asked = 0;
};

struct FloatTexts : EffectViewPort {
  struct Helper : FloatTextHelper {
    explicit Helper(FloatTexts& a_texts) : texts(a_texts) {}
    bool IsInitialized() const override { return initialized; }
    void Initialize(TargetableInstance&) override { initialized = true; }
    void Reset() override { initialized = false; }
    void CreateTextAtChatNode(const std::string& a_text, int32_t a_fullDamage) override {
      texts.shown = a_text;
      texts.fullDamage = a_fullDamage;
    }
    FloatTexts& texts;
    bool initialized = false;
  };
  const Installation installed{*this};
  FloatTexts() { CombatManager::s_floatingTextEnabled = true; }
  ~FloatTexts() override { CombatManager::s_floatingTextEnabled = false; }
  Ref<CombatEffect> CreateInstance(PresentationEffectInfo&, GameEventParticipant&) override { return nullptr; }
  void Preload(PresentationEffectInfo&) override {}
  Ref<PositionProvider> NewPositionProvider(TargetableInstance&) override { return nullptr; }
  Ref<FloatTextHelper> NewFloatTextHelper() override { return New<Helper>(*this); }
  std::string shown;
  int32_t fullDamage = 0;
};

}  // namespace

TEST(TargetableInstance, LastShieldAbsorbsDamageFirst) {
  FloatTexts texts;
  const Ref<TestTarget> target = New<TestTarget>();
  target->HP = 120;
  const Ref<TestShield> first = New<TestShield>(*target, 30);
  const Ref<TestShield> second = New<TestShield>(*target, 50);
  target->AddShield(first);
  target->AddShield(second);

  target->ApplyDamage(nullptr, 10, nullptr);
  EXPECT_EQ(second->hp, 40);
  EXPECT_EQ(first->asked, 0);
  EXPECT_EQ(target->committed, 0);
  EXPECT_EQ(texts.shown, "0<color=#00FFFFFF>(10)</color>");

  second->hp = 50;
  target->ApplyDamage(nullptr, 100, nullptr);
  EXPECT_EQ(target->HP, 100);
  EXPECT_EQ(texts.shown, "20<color=#00FFFFFF>(80)</color>");
  EXPECT_EQ(texts.fullDamage, 100);
  target->ApplyDamage(nullptr, 5, nullptr);
  EXPECT_EQ(texts.shown, "5");
  EXPECT_EQ(target->HP, 95);
}

TEST(TargetableInstance, ReplayedDamageIgnoresInvulnerability) {
  const Ref<TestTarget> target = New<TestTarget>();
  target->HP = 10;
  target->IsInvulnerable = true;
  target->ApplyDamage(nullptr, 4, nullptr, false);
  EXPECT_EQ(target->HP, 10);
  target->ApplyDamage(nullptr, 4, nullptr, true);
  EXPECT_EQ(target->HP, 6);
}

TEST(TargetableInstance, NewReservationReplacesPreviousOne) {
  const Ref<TestTarget> target = New<TestTarget>();
  const Ref<TestTarget> a = New<TestTarget>();
  const Ref<TestTarget> b = New<TestTarget>();
  target->HP = 100;
  target->ReserveDamage(a.Get(), 40);
  target->ReserveDamage(a.Get(), 10);
  target->ReserveDamage(b.Get(), 0);
  EXPECT_EQ(target->GetHPAfterAllReservedDamage(), 90);
  EXPECT_TRUE(target->HasReservedDamage(a.Get()));
  EXPECT_FALSE(target->HasReservedDamage(b.Get()));

  // The next reservation subtracts a cancelled shot a second time.
  target->EraseDamageFromTarget(a.Get());
  EXPECT_EQ(target->GetHPAfterAllReservedDamage(), 100);
  target->ReserveDamage(a.Get(), 30);
  EXPECT_EQ(target->GetHPAfterAllReservedDamage(), 80);
  target->ReleaseDamage(a.Get());
  EXPECT_EQ(target->GetHPAfterAllReservedDamage(), 110);
  EXPECT_FALSE(target->HasReservedDamage(a.Get()));
  target->ClearAllDamageReservations();
  EXPECT_EQ(target->GetHPAfterAllReservedDamage(), 100);
}

TEST(TargetableInstance, ImmunityFlagsControlTargeting) {
  const Ref<TestTarget> target = New<TestTarget>();
  target->AddIgnoreTargetingFlag(Flags::AOE);
  EXPECT_TRUE(target->CanBeTargeted(Flags::Direct));
  EXPECT_FALSE(target->CanBeTargeted(Flags::AOE));
  EXPECT_FALSE(target->CanBeTargeted(Flags::Direct | Flags::AOE));
  target->AddIgnoreTargetingFlag(Flags::All);
  EXPECT_FALSE(target->CanBeTargeted(Flags::Direct));
  EXPECT_TRUE(target->CanBeTargeted(Flags::None));
  target->RemoveIgnoreTargetingFlag(Flags::All);
  EXPECT_TRUE(target->CanBeTargeted(Flags::Direct));

  EXPECT_FALSE(target->IsAvoiding(AvoidanceFlags::General));
  target->AddAvoidanceFlags(AvoidanceFlags::All);
  EXPECT_TRUE(target->IsAvoiding(AvoidanceFlags::General));
  EXPECT_FALSE(target->IsAvoiding(AvoidanceFlags::None));
}

TEST(TargetableInstance, CachesRange) {
  struct Bonus : Object {
    FixedValue Half(FixedValue a_value) { return a_value + FixedValue(0.5f); }
  };
  const Ref<TestTarget> target = New<TestTarget>();
  const Ref<Bonus> bonus = New<Bonus>();
  target->range = FixedValue(20);
  EXPECT_EQ(target->Range(), FixedValue(20));
  target->range = FixedValue(40);
  EXPECT_EQ(target->Range(), FixedValue(20));
  target->AddMaxRangeScalarModifier(ModifierOf<&Bonus::Half>(bonus.Get()));
  EXPECT_EQ(target->Range(), FixedValue(60));
  target->HasDied();
  EXPECT_EQ(target->Range(), FixedValue(40));
}

TEST(TargetableInstance, RemovesSummonedInstanceAfterItsDeath) {
  const Ref<TestTarget> parent = New<TestTarget>();
  const Ref<TestTarget> first = New<TestTarget>();
  const Ref<TestTarget> second = New<TestTarget>();
  int born = 0;
  parent->OnChildSpawned.Add(nullptr, [&](TargetableInstance*) { ++born; });
  parent->AddSpawnedInstance(first);
  parent->AddSpawnedInstance(second);
  EXPECT_EQ(born, 2);
  first->HasDied();
  EXPECT_EQ(parent->SpawnedInstancesCount(), 1);
  EXPECT_FALSE(first->OnInstanceDied.Has());
  parent->ClearSpawnedInstances();
  EXPECT_EQ(parent->SpawnedInstancesCount(), 0);
  EXPECT_FALSE(second->OnInstanceDied.Has());
  EXPECT_EQ(parent->GetTemplateIdentifier(), "Defender77");
}

}  // namespace qorv
