/*
 * Tests the modifier lists on their own, without a battle. A test registers methods of small Boost
 * objects through ModifierOf, then passes a base value through the list and compares the result.
 * Fractions and flat amounts are separate kinds of entries, entries of the same kind run in the
 * order they were added, and the prioritized variant runs whole lists one after the other.
 */
#include "simulation/effects/status/PropertyModifier.h"

#include <gtest/gtest.h>

namespace qorv {
namespace {

// Owner object whose methods serve as entries. Const and non-const methods are both present, as
// ModifierOf has to accept either.
struct Boost : Object {
  explicit Boost(FixedValue a_amount) : amount(a_amount) {}
  FixedValue AddFixed(FixedValue a_value) { return a_value + amount; }
  int32_t Add(int32_t a_value) const { return a_value + amount.ToInt(); }
  int32_t Double(int32_t a_value) { return 2 * a_value; }
  FixedValue amount;
};

TEST(PropertyModifier, RoundsAddedFractionsDown) {
  const struct {
    int32_t base;
    float fraction;
    int32_t expected;
  } cases[] = {{100, 0.25f, 125}, {10, -0.25f, 7}, {7, -0.1f, 6}, {250, 0.1f, 274}, {100, 0, 100}};
  for (const auto& [base, fraction, expected] : cases) {
    Ref<Boost> boost = New<Boost>(fraction);
    ScalableIntPropertyModifier modifier;
    modifier.AddScalarModifier(ModifierOf<&Boost::AddFixed>(boost.Get()));
    EXPECT_EQ(modifier.ModifyBaseValue(base), expected) << base << " by " << fraction;
  }
}

TEST(PropertyModifier, AppliesFractionsFirst) {
  Ref<Boost> half = New<Boost>(0.5f);
  Ref<Boost> quarter = New<Boost>(0.25f);
  ScalableFixedValuePropertyModifier speed;
  speed.AddModifier(ModifierOf<&Boost::AddFixed>(quarter.Get()));
  speed.AddScalarModifier(ModifierOf<&Boost::AddFixed>(half.Get()));
  EXPECT_EQ(speed.ModifyBaseValue(2.0f), FixedValue(3.25f));
  // A copy has its own entries, so resetting the original leaves it at 2 * 1.5 + 0.25 = 3.25.
  const ScalableFixedValuePropertyModifier copy = speed;
  speed.ResetProperty();
  EXPECT_EQ(speed.ModifyBaseValue(2.0f), FixedValue(2.0f));
  EXPECT_EQ(copy.ModifyBaseValue(2.0f), FixedValue(3.25f));
}

TEST(PropertyModifier, RemovesOnlyFirstEqualEntry) {
  Ref<Boost> three = New<Boost>(3.0f);
  PropertyModifier<int32_t> modifier;
  modifier.AddModifier(ModifierOf<&Boost::Add>(three.Get()));
  modifier.AddModifier(ModifierOf<&Boost::Double>(three.Get()));
  modifier.AddModifier(ModifierOf<&Boost::Add>(three.Get()));
  modifier.AddModifier({});
  // In order of adding: 1 + 3 = 4, doubled 8, plus 3 = 11. The empty entry changes nothing.
  EXPECT_EQ(modifier.ModifyBaseValue(1), 11);
  modifier.RemoveModifier(ModifierOf<&Boost::Add>(three.Get()));
  // Without the first Add, 1 * 2 + 3 = 5. Removing the last one instead would give (1 + 3) * 2 =
  // 8.
  EXPECT_EQ(modifier.ModifyBaseValue(1), 5);
  // Entries match by owner object, not by content: another Boost with the same amount removes
  // nothing.
  modifier.RemoveModifier(ModifierOf<&Boost::Add>(New<Boost>(3.0f).Get()));
  EXPECT_EQ(modifier.ModifyBaseValue(1), 5);
}

TEST(PropertyModifier, EntriesKeepOwnerAliveAndReadCurrentValue) {
  Ref<Boost> boost = New<Boost>(1.0f);
  PropertyModifier<int32_t> modifier;
  modifier.AddModifier(ModifierOf<&Boost::Add>(boost.Get()));
  const PropertyModifier<int32_t> inFlight = modifier;
  boost->amount = 5.0f;
  boost = nullptr;
  modifier.ResetProperty();
  // The copied entry is now the last holder of the Boost. The amount is read at the time of the
  // call, so the result is 1 + 5 and not 1 + 1.
  EXPECT_EQ(inFlight.ModifyBaseValue(1), 6);
}

TEST(PropertyModifier, AppliesModifiersByPriority) {
  Ref<Boost> one = New<Boost>(1.0f);
  PrioritizedPropertyModifier<int32_t> modifier(2);
  modifier.GetModifierAtPriority(1).AddModifier(ModifierOf<&Boost::Double>(one.Get()));
  modifier.GetModifierAtPriority(0).AddModifier(ModifierOf<&Boost::Add>(one.Get()));
  // Priority 0 runs before priority 1 whatever the order of adding: (3 + 1) * 2 = 8, not 3 * 2 + 1
  // = 7.
  EXPECT_EQ(modifier.ApplyModifiers(3), 8);
  EXPECT_EQ(modifier.GetModifierAtPriority(1, 3), 6);
  modifier.Reset();
  EXPECT_EQ(modifier.ApplyModifiers(3), 3);
  EXPECT_THROW(modifier.GetModifierAtPriority(-1), IndexOutOfRange);
  EXPECT_THROW(modifier.GetModifierAtPriority(2, 0), IndexOutOfRange);
  // Two priorities are accepted above, a single one is not.
  EXPECT_THROW(PrioritizedPropertyModifier<int32_t>(1), std::invalid_argument);
}

}  // namespace
}  // namespace qorv
