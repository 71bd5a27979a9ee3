// Tests for facts about a class other than its fields: its outer class, template arguments, marks and static members.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "foundation/types/Describe.h"
#include "foundation/types/Types.h"

namespace qorv {

using testing::ElementsAre;

template <class T>
class Holder : public Object {
  QORV_GENERIC(Holder, Object, T)
  static void DescribeType(TypeBuilder<Self>& type) {
    type.Namespace("Shop");
    type.Static("Instance", [] { return Value(s_instance); });
  }

 public:
  static inline int s_instance = 7;
};

class Price : public Mark {
  QORV_TYPE(Price, Mark)
 public:
  Price() = default;
  explicit Price(int a_amount) : amount(a_amount) {}
  int amount = 0;
};

class Sellable {
  QORV_INTERFACE(Sellable)
  virtual ~Sellable() = default;
  virtual void Sell() = 0;
};
class Giveable {
  QORV_INTERFACE(Giveable)
  virtual ~Giveable() = default;
  virtual void Give() = 0;
};

class Ware : public Holder<Price>, public Sellable, public Giveable {
  QORV_TYPE(Ware, Holder<Price>)
 public:
  static Ref<Ware> CreateSingleton();
  void Sell() override {}
  void Give() override {}
  class Label : public Object {
    QORV_TYPE(Label, Object)
  };
};
class Lamp : public Ware {
  QORV_TYPE(Lamp, Ware)
};
Ref<Ware> Ware::CreateSingleton() {
  return New<Lamp>();
}

QORV_DESCRIBE(Price) {}
QORV_DESCRIBE_INTERFACE(Sellable) {}
QORV_DESCRIBE_INTERFACE(Giveable) {}
QORV_DESCRIBE(Ware) {
  type.Namespace("Shop.Wares");
  type.Implements<Sellable, Giveable>();
  type.With(New<Price>(3));
  QORV_METHODS(CreateSingleton);
  type.Method("Sell", &Self::Sell).With(New<Price>(1)).With(New<Price>(2));
}
QORV_DESCRIBE(Ware::Label) {
  type.Namespace("Shop.Wares");
  type.In<Ware>();
}
QORV_DESCRIBE(Lamp) {
  type.Namespace("Shop.Wares");
}

namespace {

TEST(ClassFacts, DescribeOuterClassAndTemplateArguments) {
  const TypeInfo& lamp = TypeOf<Lamp>();
  EXPECT_EQ(Types::Find("Shop.Wares.Ware+Label"), &TypeOf<Ware::Label>());
  EXPECT_EQ(TypeOf<Ware::Label>().Outer(), lamp.Base());
  const TypeInfo& made = *lamp.Base()->Base();
  EXPECT_EQ(made.Generic(), "Holder");
  EXPECT_THAT(made.Arguments(), ElementsAre(&TypeOf<Price>()));
  EXPECT_THAT(lamp.Base()->Interfaces(), ElementsAre(&TypeOf<Sellable>(), &TypeOf<Giveable>()));
  EXPECT_TRUE(lamp.Implements(TypeOf<Giveable>()));
  EXPECT_EQ(TypeOf<Giveable>().Kind(), TypeKind::Interface);
  EXPECT_THAT(Types::Derived(made), ElementsAre(&lamp, &TypeOf<Ware>()));
}

TEST(ClassFacts, IncludeInheritedStaticMembersAndMarks) {
  const TypeInfo& lamp = TypeOf<Lamp>();
  const MethodInfo* create = lamp.FindMethod("CreateSingleton");
  ASSERT_TRUE(create && create->IsStatic());
  EXPECT_EQ(&create->Call(nullptr).Type(), &lamp);
  EXPECT_EQ(lamp.FindStatic("Instance")->get().To<int>(), 7);
  EXPECT_EQ(lamp.FindMark<Price>()->amount, 3);
  EXPECT_TRUE(lamp.OwnMarks().empty());
  EXPECT_EQ(lamp.FindMethod("Sell")->OwnMarks().size(), 2u);
}

}  // namespace
}  // namespace qorv
