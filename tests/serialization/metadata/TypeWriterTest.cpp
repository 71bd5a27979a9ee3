#include "serialization/metadata/TypeWriter.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>

#include "foundation/files/Cipher.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "foundation/types/Describe.h"
#include "foundation/types/Enum.h"
#include "foundation/types/FieldAttributes.h"
#include "serialization/metadata/TypeIndex.h"
#include "serialization/metadata/TypeLibrary.h"
#include "tests/serialization/metadata/MadeUpTypes.h"

namespace qorv {
namespace {

class ArmyBase : public Object {
  QORV_TYPE(ArmyBase, Object)
};

class ArmyUnit : public ArmyBase {
  QORV_TYPE(ArmyUnit, ArmyBase)
 public:
  enum class Kind { Ground = 1, Air = 4 };
  Kind m_kind = Kind::Air;
};

class ArmyRecord : public Object {
  QORV_TYPE(ArmyRecord, Object)
 public:
  float m_range = 0;
};

}  // namespace

template <>
const TypeInfo& TypeOf<ArmyUnit::Kind>();
QORV_DESCRIBE_ENUM(ArmyUnit::Kind) {
  type.Namespace("Army");
  QORV_MEMBERS(ArmyUnit::Kind, Ground, Air);
}
QORV_DESCRIBE(ArmyBase) {
  type.Namespace("Army");
}
QORV_DESCRIBE(ArmyUnit) {
  type.Namespace("Army");
  type.Add("m_kind", &Self::m_kind).Private();
}
QORV_DESCRIBE(ArmyRecord) {
  type.Namespace("Army");
  type.With(New<PropertyFlagsAttribute>(PropertyFlags::PF_DEFAULT));
  type.Add("m_range", &Self::m_range).With(New<TimeAttribute>(true));
}

namespace MetadataGen {
namespace {

using testing::ElementsAre;

class TypeWriterTest : public testing::Test, protected MadeUpTypes {
 protected:
  // Writes the types added so far and reads the file.
  const TypeLibrary& Write(const std::string& a_name = "Data.dll") {
    index.Graph.BuildImplicitLinks();
    TypeWriter::Write(folder + a_name, index.Graph, index.Graph.Resolve());
    library = TypeLibrary::Read(Files::Read(folder + a_name));
    return *library;
  }
  const LibraryType& Written(const std::string& a_name) {
    const LibraryType* type = library->Find(a_name);
    if (!type) throw std::runtime_error("Not in the library: " + a_name);
    return *type;
  }
  std::vector<std::string> FieldsOf(const std::string& a_name) {
    std::vector<std::string> fields;
    for (const LibraryField& field : Written(a_name).fields) {
      const std::string constant = field.constant ? " = " + field.constant->text : "";
      fields.push_back(field.type->FullName() + " " + field.name + constant);
    }
    return fields;
  }
  std::string ParentOf(const std::string& a_name) {
    const LibraryType* parent = Written(a_name).parent;
    return parent ? parent->FullName() : "";
  }
  static std::vector<std::string> ValuesOf(const std::vector<LibraryAttribute>& a_attributes) {
    std::vector<std::string> values;
    for (const LibraryAttribute& attribute : a_attributes) {
      std::string text = attribute.type->FullName();
      for (const LibraryValue& value : attribute.arguments) text += " " + value.text;
      for (const auto& [name, value] : attribute.fields) text += " " + name + "=" + value.text;
      values.push_back(text);
    }
    return values;
  }

  const std::string folder = Folders::Cache() + "/types/";
  TypeIndex index;
  std::unique_ptr<TypeLibrary> library;
};

TEST_F(TypeWriterTest, WritesRegisteredClasses) {
  index.AddType(&Reflect<ArmyUnit>());
  index.Graph.BuildImplicitLinks();
  std::vector<std::string> order;
  for (const TypeTemplatePtr& type : index.Graph.Resolve()) order.push_back(type->FullName);
  EXPECT_THAT(order, ElementsAre("Language.Object", "Army.Kind", "Army.ArmyBase", "Army.ArmyUnit"));

  Write();
  EXPECT_EQ(ParentOf("Data.Army.ArmyUnit"), "Data.Army.ArmyBase");
  EXPECT_EQ(ParentOf("Data.Army.ArmyBase"), "Language.Object");
  EXPECT_THAT(FieldsOf("Data.Army.ArmyUnit"), ElementsAre("Data.Army.Kind m_kind"));
  EXPECT_EQ(Written("Data.Army.ArmyUnit").fields[0].flags, FieldFlags::Public);
  EXPECT_EQ(Written("Data.Army.ArmyUnit").constructors.size(), 1u);
  EXPECT_THAT(FieldsOf("Data.Army.Kind"),
              ElementsAre("Language.Int32 value__", "Data.Army.Kind Ground = 1", "Data.Army.Kind Air = 4"));
  EXPECT_TRUE(Written("Data.Army.Kind").constructors.empty());
}

TEST_F(TypeWriterTest, WritesValuesOfMarks) {
  index.AddType(&Reflect<ArmyRecord>());
  Write();
  const LibraryType& record = Written("Data.Army.ArmyRecord");
  EXPECT_THAT(ValuesOf(record.attributes), ElementsAre("Data.PropertyFlagsAttribute m_nFlags=1"));
  EXPECT_THAT(ValuesOf(record.fields[0].attributes), ElementsAre("Data.TimeAttribute m_bInSeconds=True"));
}

TEST_F(TypeWriterTest, OmitsNamedValuesOfMarksWrittenLater) {
  ReflectedType& unit = Class("Game.Unit");
  ReflectedType& mark = Class("Game.Mark");
  Fill(mark, {Field("m_unit", unit), Field("m_order", Reflect<int32_t>()), Field("m_text", Reflect<std::string>())});
  Attach(unit, {&mark, {}, {{"m_order", ValueOf(3)}}});
  ReflectedMember next = Field("m_next", unit);
  next.attributes = unit.attributes;
  Fill(unit, {next});
  index.AddType(&unit);
  Write();
  EXPECT_THAT(ValuesOf(Written("Data.Game.Unit").fields[0].attributes), ElementsAre("Data.Game.Mark"));
  EXPECT_THAT(ValuesOf(Written("Data.Game.Unit").attributes), ElementsAre("Data.Game.Mark m_order=3"));
}

TEST_F(TypeWriterTest, MakesNestedTypesPublic) {
  ReflectedType& tower = Class("Game.Tower");
  ReflectedType& gun = Nested(tower, "Gun");
  gun.flags = TypeFlags::NestedPrivate | TypeFlags::Abstract;
  ReflectedType& shot = Nested(gun, "Shot");
  shot.flags = TypeFlags::NestedFamily;
  ReflectedType& state = Enum("Game.Tower.State", {{"Idle", 0}});
  state.declaring = &tower;
  state.attributes = [] { return std::vector<ReflectedAttribute>{{&Reflect<BitEnumAttribute>(), {}, {}}}; };
  ReflectedType& firing = Class("Game.IFiring");
  firing.flags |= TypeFlags::Interface;
  firing.base = nullptr;
  tower.interfaces = {&firing};
  for (const ReflectedType* type : {&shot, &state}) index.AddType(type);
  Write();
  EXPECT_EQ(Written("Data.Game.Tower.Gun").flags, TypeFlags::NestedPublic | TypeFlags::Abstract);
  EXPECT_EQ(Written("Data.Game.Tower.Gun.Shot").flags, 6u);
  EXPECT_EQ(Written("Data.Game.Tower.State").flags, TypeFlags::NestedPublic | TypeFlags::Sealed);
  EXPECT_EQ(ParentOf("Data.Game.Tower.State"), "Language.Enumeration");
  EXPECT_THAT(FieldsOf("Data.Game.Tower.State"),
              ElementsAre("Language.Int32 value__", "Data.Game.Tower.State Idle = 0"));
  EXPECT_THAT(ValuesOf(Written("Data.Game.Tower.State").attributes), ElementsAre("Data.BitEnumAttribute"));
  EXPECT_THAT(Written("Data.Game.Tower").interfaces, ElementsAre(&Written("Data.Game.IFiring")));
  EXPECT_TRUE(Written("Data.Game.IFiring").constructors.empty());
}

TEST_F(TypeWriterTest, WritesGenericTypes) {
  const ReflectedType& unit = Class("Game.Unit");
  ReflectedType& pair = Definition("Game.Pair", {"A", "B"});
  ReflectedType& swapped = Definition("Game.Swapped", {"X", "Y"});
  ReflectedType& fixed = Definition("Game.Fixed", {"T"});
  ReflectedType& army = Class("Game.Army");
  const ReflectedType& units = Made(pair, {&unit, &unit});
  Fill(pair, {Field("m_a", *pair.arguments[0]), Field("m_turned", Made(pair, {pair.arguments[1], pair.arguments[0]}))});
  swapped.base = &Made(pair, {swapped.arguments[1], swapped.arguments[0]});
  fixed.base = army.base = &units;
  Fill(army, {Field("m_units", units), Field("m_all", ArrayOf(unit)), Field("m_leader", unit)});
  for (const ReflectedType* type : {&swapped, &fixed, &army}) index.AddType(type);
  Write();
  EXPECT_THAT(FieldsOf("Data.Game.Pair`2"), ElementsAre("A m_a", "Data.Game.Pair`2<B, A> m_turned"));
  // A base with generic parameters gets the parameters of the derived type in their order. A base without any has not
  // been built at this point, so it is left out.
  EXPECT_EQ(ParentOf("Data.Game.Swapped`2"), "Data.Game.Pair`2<X, Y>");
  EXPECT_EQ(ParentOf("Data.Game.Fixed`1"), "");
  EXPECT_EQ(ParentOf("Data.Game.Army"), "Data.Game.Pair`2<Data.Game.Unit, Data.Game.Unit>");
  EXPECT_THAT(FieldsOf("Data.Game.Army"), ElementsAre("Data.Game.Pair`2<Data.Game.Unit, Data.Game.Unit> m_units",
                                                      "Data.Game.Unit[] m_all", "Data.Game.Unit m_leader"));
}

TEST_F(TypeWriterTest, ReportsAndOmitsInvalidTypes) {
  ReflectedType& egg = Class("Game.Egg");
  ReflectedType& hen = Class("Game.Hen");
  egg.base = &hen;
  hen.base = &egg;
  ReflectedType& mark = LanguageClass("Obsolete");
  const ReflectedValue list{&mark, std::vector<int32_t>{1}};
  Attach(egg, {&mark, {Argument(list)}, {}});
  index.AddType(&egg);
  testing::internal::CaptureStdout();
  Write();
  EXPECT_EQ(testing::internal::GetCapturedStdout(),
            "Failed to set type Game.Egg parent to Game.Hen\n"
            "Data.Game.Egg would derive from itself.\n"
            "Failed to create attribute of type Language.Obsolete for Game.Egg\n"
            "A Language.Obsolete cannot be written as a value.\n");
  EXPECT_EQ(ParentOf("Data.Game.Hen"), "Data.Game.Egg");
  EXPECT_EQ(ParentOf("Data.Game.Egg"), "");
}

TEST_F(TypeWriterTest, WritesNoFileWithIncompleteTypes) {
  ReflectedType& sealed = Class("Game.Sealed");
  sealed.flags |= TypeFlags::Sealed;
  ReflectedType& heir = Class("Game.Heir");
  heir.base = &sealed;
  index.AddType(&heir);
  testing::internal::CaptureStdout();
  EXPECT_THROW(Write("Incomplete.dll"), LibraryError);
  EXPECT_EQ(testing::internal::GetCapturedStdout(),
            "Failed to create type Game.Heir\nIncomplete.Game.Heir cannot derive from Incomplete.Game.Sealed.\n");
  EXPECT_FALSE(Files::Exists(folder + "Incomplete.dll"));
}

TEST_F(TypeWriterTest, DerivesFolderAndNamespaceFromFileName) {
  index.AddType(&Class("Game.Unit"));
  EXPECT_NE(Write("new/QV-Data-1.dll").Find("QVData1.Game.Unit"), nullptr);
  EXPECT_EQ(library->name, "QV-Data-1");
  EXPECT_THROW(TypeWriter::Write(folder + "../types/Data", index.Graph, {}), std::invalid_argument);

  std::filesystem::current_path(folder);
  TypeWriter::Write("Here.any", index.Graph, index.Graph.Resolve());
  EXPECT_TRUE(Files::Exists(folder + "Here.dll"));
}

TEST_F(TypeWriterTest, WritesIdenticalFileEachTime) {
  for (const TypeInfo* type : Types::All()) index.AddType(&Reflect(*type));
  Write();
  const std::string first = Files::Read(folder + "Data.dll");
  EXPECT_THAT(FieldsOf("Data.Enums.TowerSlotType"),
              ElementsAre("Language.Int32 value__", "Data.Enums.TowerSlotType NONE = -1",
                          "Data.Enums.TowerSlotType DEFENSE = 1", "Data.Enums.TowerSlotType GUARD = 2",
                          "Data.Enums.TowerSlotType ANY = 3"));
  TypeWriter::Write(folder + "Data.dll", index.Graph, index.Graph.Resolve());
  EXPECT_EQ(Files::Read(folder + "Data.dll"), first);
}

TEST_F(TypeWriterTest, RejectsDamagedFiles) {
  index.AddType(&Reflect<ArmyRecord>());
  Write();
  const std::string whole = Files::Read(folder + "Data.dll");
  for (const std::string& bytes : {std::string(), whole.substr(0, 9), whole.substr(0, whole.size() - 1), whole + "x"}) {
    EXPECT_THROW(TypeLibrary::Read(bytes), LibraryError);
  }

  const auto withChecksum = [](std::string a_bytes) {
    const uint32_t checksum = Cipher::Crc32(a_bytes);
    for (int shift = 0; shift < 32; shift += 8) a_bytes += static_cast<char>(checksum >> shift);
    return a_bytes;
  };
  const auto number = [](uint32_t a_number) {
    return std::string{char(a_number), char(a_number >> 8), char(a_number >> 16), char(a_number >> 24)};
  };
  // A file with 50,000 nested classes, and a file of 4 MB that claims to have a million types.
  std::string nested = whole.substr(0, 8) + number(0) + number(50'000);
  for (uint32_t i = 0; i < 50'000; ++i) {
    nested += number(1) + number(1) + "a" + number(0) + number(0) + number(i);
    for (int rest = 0; rest < 6; ++rest) nested += number(0);
  }
  EXPECT_THROW(TypeLibrary::Read(withChecksum(nested)), LibraryError);
  const std::string claims = whole.substr(0, 8) + number(0) + number(1'000'000) + std::string(4 << 20, '\0');
  EXPECT_THROW(TypeLibrary::Read(withChecksum(claims)), LibraryError);

  // With a valid checksum, damaged data must either be rejected or be safe to iterate over.
  int refused = 0;
  for (size_t place = 8; place + 4 < whole.size(); ++place) {
    for (const int damage : {0x01, 0x06, 0xFF}) {
      std::string bytes = whole.substr(0, whole.size() - 4);
      bytes[place] ^= damage;
      try {
        const std::unique_ptr<TypeLibrary> read = TypeLibrary::Read(withChecksum(bytes));
        for (const LibraryType& type : read->Types()) {
          for (const LibraryField& field : type.fields) field.type->FullName();
          for (const LibraryType* parent = type.parent; parent; parent = parent->parent) parent->FullName();
        }
      } catch (const LibraryError&) {
        ++refused;
      }
    }
  }
  EXPECT_GT(refused, 1000);
}

}  // namespace
}  // namespace MetadataGen
}  // namespace qorv
