#include "foundation/types/Types.h"

#include <gmock/gmock.h>

#include "foundation/types/Describe.h"

namespace qorv {
namespace {

using testing::HasSubstr;

enum class Colour : uint8_t { Red = 1, Blue = 4 };

struct Spot {
  QORV_STRUCT(Spot)
  Spot() = default;
  explicit Spot(const std::string& a_text) : x(std::stoi(a_text)) {}
  std::string ToString() const { return std::to_string(x); }
  int x = 0;
};

class Nameable {
  QORV_INTERFACE(Nameable)
  virtual ~Nameable() = default;
  virtual std::string Greeting() const = 0;
};

class Animal : public Object, public Nameable {
  QORV_TYPE(Animal, Object)
 public:
  std::string Greeting() const override { return "?"; }
  int Feed(int a_amount, const std::string& a_food) {
    m_weight += a_amount;
    m_food = a_food;
    return m_weight;
  }

 protected:
  int m_weight = 5;
  std::string m_food;
};

class Cat : public Animal {
  QORV_TYPE(Cat, Animal)
 public:
  std::string Greeting() const override { return "meow"; }

  Colour m_colour = Colour::Red;
  std::vector<Ref<Animal>> m_friends;
  std::optional<float> m_speed;
  Spot m_home;
  Ref<Cat> m_mother;
  void CountMove() { ++m_moves; }
  int m_moves = 0;
};

}  // namespace

template <>
const TypeInfo& TypeOf<Colour>();
QORV_DESCRIBE_ENUM(Colour) {
  type.Member("Red", Colour::Red);
  type.Member("Blue", Colour::Blue).Text("like the sky");
}
QORV_DESCRIBE_STRUCT(Spot) {
  QORV_FIELDS(x);
}
QORV_DESCRIBE_INTERFACE(Nameable) {}
QORV_DESCRIBE(Animal) {
  type.Namespace("Zoo.Farm");
  type.Implements<Nameable>();
  type.Add("m_weight", &Self::m_weight).JsonName("Weight");
  QORV_FIELDS(m_food);
  type.Method("Feed", &Self::Feed).Parameter("amount").Parameter("food", Value("hay"));
}
QORV_DESCRIBE(Cat) {
  type.Namespace("Zoo");
  QORV_FIELDS(m_colour, m_friends, m_speed);
  type.Add("m_home", &Self::m_home).Then<&Self::CountMove>();
  QORV_FIELDS(m_mother);
}

namespace {

TEST(Types, FindsClassesByAllTheirNames) {
  const TypeInfo* cat = Types::Find("Zoo.Cat");
  ASSERT_NE(cat, nullptr);
  EXPECT_EQ(Types::Find("Cat"), cat);
  EXPECT_EQ(Types::Find(std::string("Zoo.Cat, ") + c_gameModule), cat);
  EXPECT_EQ(Types::Find("Zoo.Cat, Elsewhere"), nullptr);
  EXPECT_EQ(cat->Base()->FullName(), "Zoo.Farm.Animal");
  EXPECT_TRUE(cat->Implements(TypeOf<Nameable>()));
  EXPECT_EQ(cat->Create()->ToText(), "Zoo.Cat");
}

TEST(Types, ReadsAndWritesInheritedFields) {
  Ref<Cat> cat = New<Cat>();
  const TypeInfo& type = cat->Type();
  ASSERT_EQ(type.AllFields().size(), 7u);
  EXPECT_EQ(type.AllFields()[0]->JsonName(), "Weight");
  EXPECT_TRUE(type.FindField("m_weight")->Set(cat.Get(), 7.0));
  EXPECT_FALSE(type.FindField("m_weight")->Set(cat.Get(), 7.5));
  EXPECT_FALSE(type.FindField("m_weight")->Set(cat.Get(), int64_t(1) << 40));
  EXPECT_EQ(type.FindField("m_weight")->Get(cat.Get()).To<int64_t>(), 7);

  EXPECT_TRUE(type.FindField("m_colour")->Set(cat.Get(), "Blue"));
  EXPECT_EQ(cat->m_colour, Colour::Blue);
  EXPECT_EQ(type.FindField("m_colour")->Get(cat.Get()).ToText(), "Blue");
  EXPECT_TRUE(type.FindField("m_home")->Set(cat.Get(), "12"));
  EXPECT_EQ(cat->m_home.x, 12);
  EXPECT_FALSE(type.FindField("m_home")->Set(cat.Get(), New<Animal>()));
  EXPECT_EQ(cat->m_moves, 1);  // CountMove was called for the value that was stored, but not for the rejected one

  EXPECT_TRUE(type.FindField("m_speed")->Set(cat.Get(), 3));
  EXPECT_EQ(cat->m_speed, 3.0f);
  EXPECT_TRUE(type.FindField("m_speed")->Set(cat.Get(), nullptr));
  EXPECT_FALSE(cat->m_speed.has_value());

  EXPECT_EQ(&type.FindField("m_mother")->Type(), &type);
  EXPECT_FALSE(type.FindField("m_mother")->Set(cat.Get(), New<Animal>()));
  EXPECT_TRUE(type.FindField("m_mother")->Set(cat.Get(), New<Cat>()));
  EXPECT_NE(cat->m_mother, nullptr);
}

TEST(Types, CallsMethodsByNameWithDefaults) {
  Ref<Cat> cat = New<Cat>();
  const MethodInfo* feed = cat->Type().FindMethod("Feed");
  ASSERT_NE(feed, nullptr);
  EXPECT_EQ(feed->Call(cat.Get(), Value(2)).To<int>(), 7);
  EXPECT_EQ(feed->Call(New<Cat>().Get(), std::vector<Value>{2}).To<int>(), 7);
  EXPECT_EQ(cat->Type().FindField("m_food")->Get(cat.Get()).ToText(), "hay");
  EXPECT_THROW(feed->Call(cat.Get()), WrongType);
  EXPECT_THROW(feed->Call(New<Object>().Get(), Value(2)), WrongType);
}

TEST(Types, AccessesListsOfUnknownType) {
  Ref<Cat> cat = New<Cat>();
  cat->m_friends = {New<Animal>(), nullptr};
  const FieldInfo* field = cat->Type().FindField("m_friends");
  const TypeInfo& list = field->Type();
  EXPECT_EQ(&list.Element().Element(), &TypeOf<Animal>());
  void* address = field->Address(cat.Get());
  EXPECT_EQ(list.List().count(address), 2u);
  EXPECT_TRUE(Value(cat).StoreTo(list.Element(), list.List().append(address)));
  EXPECT_EQ(cat->m_friends[2], cat);
  cat->m_friends.clear();
}

// A class template, because its description only runs when it is used. Those of other classes would run at the first
// Types::Find and make all tests here fail.
template <class Fault>
class Careless : public Object {
  QORV_GENERIC(Careless, Object, Fault)
 public:
  void Feed(int) {}
  int m_weight = 0;
  int m_height = 0;

 private:
  static void DescribeType(TypeBuilder<Careless>& type) {
    QORV_FIELDS(m_weight);
    if constexpr (std::same_as<Fault, int>) {
      type.Add("m_weight", &Self::m_height);
    } else {
      type.Method("Feed", &Self::Feed).Parameter("amount").Parameter("food");
    }
  }
};

TEST(Types, ReportsInvalidDescriptionsEachTime) {
  const auto faultOf = [](auto a_call) -> std::string {
    try {
      a_call();
    } catch (const std::logic_error& error) {
      return error.what();
    }
    return "";
  };
  for (int i = 0; i < 2; ++i) {
    EXPECT_THAT(faultOf([] { TypeOf<Careless<int>>().Fields(); }), HasSubstr("Careless.m_weight"));
    EXPECT_THAT(faultOf([] { TypeOf<Careless<bool>>().Fields(); }), HasSubstr("Careless.Feed"));
    EXPECT_THAT(faultOf([] { Types::DescribeAll(); }), HasSubstr("Careless."));
  }
}

class Misplaced : public Nameable, public Object {};
static_assert(!StartsAsObject<Misplaced>() && StartsAsObject<Animal>());

TEST(Refs, ReturnsNullFromWeakCellAfterDeletion) {
  Ref<Cat> cat = New<Cat>();
  WeakCell cell(cat.Get());
  EXPECT_EQ(Ref<Object>::Adopt(cell.Lock()), cat);
  cat = nullptr;
  EXPECT_EQ(cell.Lock(), nullptr);
  EXPECT_THROW(cat->Greeting(), MissingObject);
}

}  // namespace
}  // namespace qorv
