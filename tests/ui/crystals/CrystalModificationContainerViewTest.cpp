#include "ui/crystals/CrystalModificationContainerView.h"

#include <gtest/gtest.h>

namespace qorv {
namespace {

using ModifierType = Enums::CrystalModifierType;

// The modifier of one crystal: a flat amount and a share of the base value.
template <class T>
struct Crystal : Object {
  Crystal(T a_flat, FixedValue a_share) : flat(a_flat), share(a_share) {}
  T Flat(T a_value) { return a_value + flat; }
  FixedValue Share(FixedValue a_value) { return a_value + share; }
  void AddTo(CrystalModificationContainerView& a_view, ModifierType a_type) {
    const auto flatPart = ModifierOf<&Crystal::Flat>(this);
    const auto sharePart = ModifierOf<&Crystal::Share>(this);
    if constexpr (std::same_as<T, int32_t>) {
      a_view.AddIntPropertyModifier(a_type, flatPart, sharePart);
    } else {
      a_view.AddFixedValuePropertyModifier(a_type, flatPart, sharePart);
    }
  }
  T flat;
  FixedValue share;
};

TEST(CrystalModificationContainerViewTest, AddsPercentagesOfTheBaseAndFlatAmounts) {
  CrystalModificationContainerView view;
  view.SetBaseIntValue(500, ModifierType::Health);
  view.SetBaseIntValue(9999, ModifierType::Health);  // ignored, because the first one counts
  const auto crystal = New<Crystal<int32_t>>(20, FixedValue::POINTONE);
  crystal->AddTo(view, ModifierType::Health);
  EXPECT_EQ(view.GetIntModifiedValue(ModifierType::Health), 569);
  EXPECT_EQ(view.GetIntDifference(ModifierType::Health), 69);
  crystal->AddTo(view, ModifierType::Health);  // shares are added up before they are applied
  EXPECT_EQ(view.GetIntModifiedValue(ModifierType::Health), 500 + 99 + 40);
}

TEST(CrystalModificationContainerViewTest, RoundsPercentagesDown) {
  CrystalModificationContainerView view;
  view.SetBaseIntValue(7, ModifierType::Damage);
  New<Crystal<int32_t>>(0, FixedValue::POINTONE)->AddTo(view, ModifierType::Damage);
  EXPECT_EQ(view.GetIntModifiedValue(ModifierType::Damage), 7);
}

TEST(CrystalModificationContainerViewTest, IgnoresModifiersWithoutABaseValue) {
  CrystalModificationContainerView view;
  const auto crystal = New<Crystal<FixedValue>>(FixedValue(-15), FixedValue::ZERO);
  crystal->AddTo(view, ModifierType::Cooldown);
  EXPECT_EQ(view.GetFixedModifiedValue(ModifierType::Cooldown), FixedValue::ZERO);
  view.SetBaseFixedValue(FixedValue(90), ModifierType::Cooldown);
  EXPECT_EQ(view.GetFixedValueDifference(ModifierType::Cooldown), FixedValue::ZERO);
  crystal->AddTo(view, ModifierType::Cooldown);
  EXPECT_EQ(view.GetFixedModifiedValue(ModifierType::Cooldown), FixedValue(75));
  EXPECT_EQ(view.GetFixedValueDifference(ModifierType::Cooldown), FixedValue(-15));
  EXPECT_EQ(view.GetIntModifiedValue(ModifierType::Cooldown), 0);
}

}  // namespace
}  // namespace qorv
