#include "foundation/json/JsonRecords.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

#include <map>

#include "foundation/ids/GUID.h"
#include "foundation/json/JsonMarks.h"
#include "foundation/text/Decimal.h"
#include "foundation/types/Describe.h"
#include "foundation/types/ObjectList.h"

namespace qorv {
namespace {

using testing::HasSubstr;

enum class Metal : uint8_t { Iron, Gold };

// A structure with a custom JSON form.
struct Hex {
  QORV_STRUCT(Hex)
  int raw = 0;
};

struct Size {
  QORV_STRUCT(Size)
  int width = 0, height = 0;
};

class Item : public Object {
  QORV_TYPE(Item, Object)
 public:
  int m_id = 0;
  Hex m_weight;
};

class Crown : public Item {
  QORV_TYPE(Crown, Item)
 public:
  Metal m_metal = Metal::Iron;
  Ref<Item> m_jewel;
};

class Chest : public Object {
  QORV_TYPE(Chest, Object)
 public:
  void OnSerializing() { ++m_writes; }
  void OnPostLoad() {
    if (m_label == "broken") throw std::runtime_error("broken label");
    m_label += "!";
  }

  std::string m_label = "made";
  std::vector<Ref<Item>> m_items;
  std::map<Metal, float> m_prices;
  std::optional<int> m_limit;
  Size m_size;
  Value m_anything;
  Ref<Chest> m_inner;
  bool m_isOpen = true;
  int m_writes = 0;
  int m_secret = 7;
};

class Bag : public Object, public ObjectList {
  QORV_TYPE(Bag, Object)
 public:
  size_t Count() override { return m_content.size(); }
  Value At(size_t a_index) override { return m_content[a_index]; }
  int Add(const Value& a_item) override { return m_content.push_back(a_item), static_cast<int>(m_content.size()) - 1; }
  std::vector<Value> m_content;
};

// Has a field m_isCompleted from an older format, which is read but not written.
class Mission : public Object {
  QORV_TYPE(Mission, Object)
 public:
  int m_flags = 0;
  int m_unmarked = 1;
};

}  // namespace

template <>
const TypeInfo& TypeOf<Metal>();
QORV_DESCRIBE_ENUM(Metal) {
  type.Member("Iron", Metal::Iron);
  type.Member("Gold", Metal::Gold);
}
QORV_DESCRIBE_STRUCT(Hex) {
  type.With(JsonForm<Hex>([](const Hex& a_value) -> Json { return fmt::format("{:x}", a_value.raw); },
                          [](const Json& a_json) {
                            if (!a_json.IsText()) throw JsonError("no text");
                            return Hex{std::stoi(*a_json.AsText(), nullptr, 16)};
                          }));
}
QORV_DESCRIBE_STRUCT(Size) {
  type.Add("Width", &Self::width);
  type.Add("Height", &Self::height);
}
QORV_DESCRIBE(Item) {
  type.Namespace("Shop");
  type.Add("m_id", &Self::m_id).JsonName("ID").AlsoRead("m_oldId");
  QORV_FIELDS(m_weight);
}
QORV_DESCRIBE(Crown) {
  type.Namespace("Shop");
  QORV_FIELDS(m_metal, m_jewel);
}
QORV_DESCRIBE(Chest) {
  QORV_FIELDS(m_label, m_items, m_prices, m_limit, m_size, m_anything, m_inner);
  type.Property(
      "Open", [](const Chest& a_chest) { return a_chest.m_isOpen; },
      [](Chest& a_chest, bool a_open) { a_chest.m_isOpen = a_open; });
  type.Add("m_writes", &Self::m_writes).JsonIgnore();
  type.Add("m_secret", &Self::m_secret).Private();
  type.Method("OnSerializing", &Self::OnSerializing).With(New<JsonBeforeWrite>());
  type.Method("OnPostLoad", &Self::OnPostLoad).With(New<JsonAfterRead>());
}
QORV_DESCRIBE(Bag) {
  type.Implements<ObjectList>();
}
QORV_DESCRIBE(Mission) {
  type.With(New<JsonOptIn>());
  type.Add("m_flags", &Self::m_flags).InJson();
  QORV_FIELDS(m_unmarked);
  type.Property(
          "m_isCompleted", [](const Mission& a_mission) { return a_mission.m_flags == 1; },
          [](Mission& a_mission, bool a_done) { a_mission.m_flags = a_done ? 1 : 0; })
      .JsonReadOnly();
}

namespace {

const JsonOptions c_tagged{.tags = JsonTypeTags::WhereNeeded};

Ref<Chest> MakeChest() {
  Ref<Chest> chest = New<Chest>();
  Ref<Crown> crown = New<Crown>();
  crown->m_id = 3;
  crown->m_weight.raw = 255;
  crown->m_metal = Metal::Gold;
  chest->m_items = {New<Item>(), crown, nullptr};
  chest->m_prices = {{Metal::Gold, 0.1F}, {Metal::Iron, 2}};
  chest->m_size = {4, 5};
  chest->m_anything = crown;
  return chest;
}

constexpr const char* c_chestText =
    R"({"m_label":"made","m_items":[{"ID":0,"m_weight":"0"},)"
    R"({"$type":"Shop.Crown, QVClient","ID":3,"m_weight":"ff","m_metal":1,"m_jewel":null},null],)"
    R"("m_prices":{"Iron":2.0,"Gold":0.1},"m_limit":null,"m_size":{"Width":4,"Height":5},)"
    R"("m_anything":{"$type":"Shop.Crown, QVClient","ID":3,"m_weight":"ff","m_metal":1,"m_jewel":null},)"
    R"("m_inner":null,"Open":true})";

TEST(JsonRecords, WritesAndReadsDescribedObjects) {
  const Ref<Chest> chest = MakeChest();
  EXPECT_EQ(ToJson(chest, c_tagged).ToText(), c_chestText);
  EXPECT_EQ(chest->m_writes, 1);

  const auto read = FromJson<Ref<Chest>>(c_chestText, c_tagged);
  EXPECT_EQ(read->m_label, "made!");
  EXPECT_EQ(As<Crown>(read->m_items[1])->m_metal, Metal::Gold);
  EXPECT_EQ(read->m_anything.GetObject<Crown>()->m_weight.raw, 255);
  read->m_label = "made";
  EXPECT_EQ(ToJson(*read, c_tagged).ToText(), c_chestText);
}

TEST(JsonRecords, CreatesDeclaredClassesWithoutTags) {
  const auto chest = FromJson<Ref<Chest>>(c_chestText);
  EXPECT_EQ(chest->m_items[1]->Type().Name(), "Item");
  EXPECT_EQ(chest->m_items[1]->m_id, 3);
  EXPECT_EQ(chest->m_anything.Get<Json>()->operator[]("ID").AsInt(), 3);
}

TEST(JsonRecords, IgnoresUnknownMembersAndKeepsMissingOnes) {
  const auto chest = FromJson<Ref<Chest>>(R"({"x":{"y":[1]},"m_limit":5,"m_secret":1,"m_writes":9,"Open":false})");
  EXPECT_EQ(chest->m_label, "made!");
  EXPECT_EQ(chest->m_limit, 5);
  EXPECT_EQ(chest->m_secret, 7);
  EXPECT_EQ(chest->m_writes, 0);
  EXPECT_FALSE(chest->m_isOpen);
}

class Doubling : public Object {
  QORV_TYPE(Doubling, Object)
 public:
  int half = 0;
  int whole = 0;
  void HalfWasWritten() { whole = 2 * half; }
};
QORV_DESCRIBE(Doubling) {
  type.Add("half", &Self::half).Then<&Self::HalfWasWritten>();
}
TEST(JsonRecords, CallsThenMethodAfterReadingField) {
  EXPECT_EQ(FromJson<Ref<Doubling>>(R"({"half":3})")->whole, 6);
}

TEST(JsonRecords, WritesCharactersAsText) {
  EXPECT_EQ(ToJson(u'ü'), Json("ü"));
  EXPECT_EQ(FromJson<char16_t>(Json("ü")), u'ü');
  EXPECT_THROW(FromJson<char16_t>(Json("üü")), JsonError);
}

TEST(JsonRecords, ReadsButNeverWritesOldMemberNames) {
  EXPECT_EQ(FromJson<Ref<Item>>(R"({"m_oldId":4})")->m_id, 4);
  const auto mission = FromJson<Ref<Mission>>(R"({"m_isCompleted":true,"m_unmarked":5})");
  EXPECT_EQ(ToJson(mission).ToText(), R"({"m_flags":1})");
  EXPECT_EQ(mission->m_unmarked, 1);
}

TEST(JsonRecords, WritesListClassesAsArrays) {
  Ref<Bag> bag = New<Bag>();
  bag->m_content = {1, "x", New<Item>()};
  const std::string text = ToJson(bag, c_tagged).ToText();
  EXPECT_EQ(text, R"([1,"x",{"$type":"Shop.Item, QVClient","ID":0,"m_weight":"0"}])");
  EXPECT_EQ(ToJson(FromJson<Ref<Bag>>(text, c_tagged), c_tagged).ToText(), text);

  // In a field that can hold any type, lists are written with a type tag.
  Ref<Chest> chest = New<Chest>();
  chest->m_anything = bag;
  EXPECT_THAT(ToJson(chest, c_tagged).ToText(), HasSubstr(R"("m_anything":{"$type":"Bag, QVClient","$values":[1,)"));
  chest->m_anything = std::vector<Ref<Item>>{New<Item>()};
  const std::string list = ToJson(chest, c_tagged).ToText();
  EXPECT_THAT(list, HasSubstr(R"({"$type":"List`1[[Shop.Item, QVClient]], Language","$values":[{"ID":0,)"));
  EXPECT_EQ(FromJson<Ref<Chest>>(list, c_tagged)->m_anything.Get<std::vector<Ref<Item>>>()->size(), 1U);
}

TEST(JsonRecords, SupportsGuidsAsMapKeys) {
  const std::map<GUID, int> counts{{GUID("edf73f15-77d8-481d-8ee5-332582e3dd85"), 2}};
  const Json json = ToJson(counts);
  EXPECT_EQ(json.ToText(), R"({"edf73f15-77d8-481d-8ee5-332582e3dd85":2})");
  EXPECT_EQ((FromJson<std::map<GUID, int>>(json)), counts);
}

TEST(JsonRecords, NamesFieldsThatCannotBeRead) {
  struct Case {
    std::string text, message;
  };
  for (const Case& fault : {
           Case{R"({"m_size":{"Width":"x"}})", "m_size: Width: Expected Int32, found a text"},
           Case{R"({"m_size":{"Width":3000000000}})", "out of range"},
           Case{R"({"m_size":{"Width":1.5}})", "found a fraction"},
           Case{R"({"m_size":{"Width":null}})", "found null"},
           Case{R"({"m_items":{"a":1}})", "m_items: Expected List"},
           Case{R"({"m_items":[{"$type":"Bag, QVClient"}]})", "Bag is not of type Shop.Item"},
           Case{R"({"m_items":[{"$type":"Nobody, QVClient"}]})", "Unknown type: Nobody, QVClient"},
           Case{R"({"m_items":[{"m_weight":1}]})", "m_items: m_weight: no text"},
           Case{R"({"m_label":"broken"})", "broken label"},
           Case{R"([])", "Expected Chest, found an array"},
       }) {
    try {
      FromJson<Ref<Chest>>(fault.text, c_tagged);
      ADD_FAILURE() << "was read: " << fault.text;
    } catch (const std::exception& error) {
      EXPECT_THAT(error.what(), HasSubstr(fault.message)) << fault.text;
    }
  }
}

TEST(JsonRecords, KeepsAllDigitsOfLargeNumbersAndDecimals) {
  for (const char* text : {"12345678901234567.89", "-0.1234567890123456789012345678", "0.30000000000000004", "5"}) {
    Decimal money;
    ASSERT_TRUE(Decimal::TryParse(text, money));
    EXPECT_EQ(FromJson<Decimal>(ToJson(money).ToText()), money) << text;
  }
  EXPECT_EQ(ToJson(Decimal(5)).ToText(), "5.0");
  EXPECT_EQ(FromJson<uint64_t>(ToJson(UINT64_MAX).ToText()), UINT64_MAX);
  EXPECT_EQ(FromJson<Value>(ToJson(UINT64_MAX).ToText()).To<uint64_t>(), UINT64_MAX);
  EXPECT_THROW(FromJson<int64_t>(ToJson(UINT64_MAX).ToText()), JsonError);
}

TEST(JsonRecords, RejectsOrOmitsReferenceCycles) {
  Ref<Chest> chest = New<Chest>();
  chest->m_inner = chest;
  EXPECT_THROW(ToJson(chest), JsonError);
  const Json json = ToJson(chest, {.leaveOutLoops = true});
  EXPECT_EQ(json.Find("m_inner"), nullptr);
  chest->m_inner = nullptr;
}

}  // namespace
}  // namespace qorv
