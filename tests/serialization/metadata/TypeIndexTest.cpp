/*
 * Checks how reflected types become the templates that the graph arranges. AddType decides whether
 * a type is supported, registers it under its full name, and follows its base, members and generic
 * arguments to further types. Most descriptions are made by hand with MadeUpTypes, which allows
 * broken or unusual ones; the last test uses classes registered in the program. The expected names
 * and their order are part of what is tested, since they show when a type enters the graph during
 * the recursion.
 */
#include "serialization/metadata/TypeIndex.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "foundation/types/Describe.h"
#include "tests/serialization/metadata/MadeUpTypes.h"

namespace qorv {
namespace {

// A registered generic class. The program knows it through Crate<Apple>, from which the index has
// to work out the definition with T.
template <class T>
class Crate : public Object {
  QORV_GENERIC(Crate, Object, T)
  static void DescribeType(TypeBuilder<Self>& type) {
    type.Namespace("Storage");
    QORV_FIELDS(m_first, m_all);
  }

 public:
  Ref<T> m_first;
  std::vector<Ref<T>> m_all;
};

class Apple : public Object {
  QORV_TYPE(Apple, Object)
};
// The way to Crate: adding this class leads to its base, and from there to the definition.
class AppleCrate : public Crate<Apple> {
  QORV_TYPE(AppleCrate, Crate<Apple>)
};

}  // namespace

QORV_DESCRIBE(Apple) {}
QORV_DESCRIBE(AppleCrate) {
  type.Namespace("Storage");
}

namespace MetadataGen {
namespace {

using testing::ElementsAre;

// MadeUpTypes is a base and index a member, so the descriptions are created before the index and
// destroyed after it.
class TypeIndexTest : public testing::Test, protected MadeUpTypes {
 protected:
  // Lists the types in the order in which they were added, not in the order of writing.
  std::vector<std::string> Names() const {
    std::vector<std::string> names;
    for (const TypeGraph::Node& node : index.Graph.Nodes()) names.push_back(node.ID());
    return names;
  }
  static std::vector<std::string> MembersOf(const TypeTemplate& a_type) {
    std::vector<std::string> members;
    for (const MemberTemplate& member : a_type.Members) members.push_back(member.ToString());
    return members;
  }

  TypeIndex index;
};

TEST_F(TypeIndexTest, BuildsFullNames) {
  const ReflectedType& unit = Class("Game.Unit");
  const ReflectedType& gun = Nested(unit, "Gun");
  const ReflectedType& pair = Definition("Game.Pair", {"A", "B"});
  // Its first argument is the parameter B of the definition itself, so it is neither a definition
  // nor completely made.
  const ReflectedType& partial = Made(pair, {pair.arguments[1], &unit});
  ReflectedType& inPair = Nested(pair, "Node");
  EXPECT_EQ(TypeTemplate::GetFullName(unit), "Game.Unit");
  EXPECT_EQ(TypeTemplate::GetFullName(gun), "Game.Unit.Gun");
  // The "~" sets the definition apart from a type made from it with arguments of the same names.
  EXPECT_EQ(TypeTemplate::GetFullName(pair), "Game.Pair~<A, B>");
  EXPECT_EQ(TypeTemplate::GetFullName(Made(pair, {&unit, &gun})), "Game.Pair<Game.Unit, Game.Unit.Gun>");
  EXPECT_EQ(TypeTemplate::GetFullName(partial), "Game.Pair<B, Game.Unit>");
  // The partial type has no full name, so its short name "Pair`2" stands in for it.
  EXPECT_EQ(TypeTemplate::GetFullName(Made(pair, {&partial, &unit})), "Game.Pair<Pair`2, Game.Unit>");
  // Nested in a generic type, so it counts as generic, but its name has no number of parameters.
  inPair.definition = &pair;
  EXPECT_EQ(TypeTemplate::GetFullName(inPair), "");
  EXPECT_EQ(TypeTemplate::GetFullName(Nested(inPair, "Inner")), "");
  // An argument with an empty name is dropped along with its separator, which leaves one argument
  // of two.
  EXPECT_EQ(TypeTemplate::GetFullName(Made(pair, {&inPair, &unit})), "Game.Pair<Game.Unit>");
}

TEST_F(TypeIndexTest, ExcludesUnsupportedTypes) {
  ReflectedType& elsewhere = Class("Other.Thing");
  elsewhere.module = "Other";
  ReflectedType& comparable = LanguageClass("Comparable");
  comparable.flags |= TypeFlags::Interface;
  ReflectedType& callback = Class("Game.Callback");
  callback.isDelegate = true;
  ReflectedType& inPair = Nested(Definition("Game.Pair", {"A"}), "Node");
  inPair.definition = inPair.declaring;
  ReflectedType& box = Definition("Other.Box", {"T"});
  box.module = "Other";
  // Gets its module from Box, so an argument that belongs to the game doesn't make the type
  // supported.
  const ReflectedType& boxOfUnit = Made(box, {&Class("Game.Unit")});
  const ReflectedType& closure = Class("<lambda>");
  // Belongs to the game's module like Game.Unit, so the module alone doesn't decide.
  const ReflectedType& light = Class("Engine.Light");
  for (const ReflectedType* type : std::initializer_list<const ReflectedType*>{
           nullptr, &elsewhere, &comparable, &callback, &inPair, &boxOfUnit, &closure, &light}) {
    EXPECT_EQ(index.AddType(type), nullptr) << (type ? type->fullName : "none");
  }
  // Nothing may be left behind: if a type were refused after its base or arguments had been
  // followed, Language.Object or Game.Unit would be counted.
  EXPECT_EQ(index.Graph.Count(), 0);
}

TEST_F(TypeIndexTest, AddsTypesInDefinedOrder) {
  ReflectedType& unit = Class("Game.Unit");
  ReflectedType& base = Class("Game.Base");
  ReflectedType& list = Definition("Language.List", {"T"});
  // Has to come before Made, which copies the module.
  list.module = c_languageModule;
  const ReflectedType& units = Made(list, {&unit});
  unit.base = &base;
  Fill(unit, {Field("m_kind", Enum("Game.Kind", {{"Air", 1}})), Field("m_friends", units), Field("m_next", unit)});

  const TypeTemplatePtr type = index.AddType(&unit);
  // A type is listed before its base and members, and a base is followed to its end before the
  // members: Unit, Base, Object, then Kind. The definition of a list precedes the list made from
  // it.
  EXPECT_THAT(Names(), ElementsAre("Game.Unit", "Game.Base", "Language.Object", "Game.Kind", "Language.List~<T>",
                                   "Language.List<Game.Unit>"));
  // The field m_next refers to Unit itself and gives no link.
  EXPECT_THAT(index.Graph.FindNode("Game.Unit")->Links,
              ElementsAre("Game.Base", "Game.Kind", "Language.List<Game.Unit>"));
  EXPECT_EQ(index.AddType(&unit), type);
  EXPECT_EQ(index.Graph.Count(), 6);
  EXPECT_TRUE(index.FindType("Language.List<Game.Unit>")->IsExternal);
}

TEST_F(TypeIndexTest, DescribesRecursiveArrayOnce) {
  ReflectedType& unit = Class("Game.Unit");
  const ReflectedType& units = ArrayOf(unit);
  Fill(unit, {Field("m_parts", units)});
  // The array adds its element first, and the element's field m_parts leads back to the array
  // while this call is still running. Both paths must end at the same template.
  const TypeTemplatePtr type = index.AddType(&units);
  EXPECT_EQ(type, index.FindType("Game.Unit[]"));
  EXPECT_THAT(Names(), ElementsAre("Game.Unit", "Language.Object", "Game.Unit[]"));
}

// Only the nested types are passed to AddType, which brings in Tower as their declaring class.
// Tower has a field of type Gun and thus needs it first, while nothing requires Shield, so it
// follows the class.
TEST_F(TypeIndexTest, PlacesClassAfterNestedTypeOfItsMember) {
  ReflectedType& tower = Class("Game.Tower");
  const ReflectedType& gun = Nested(tower, "Gun");
  Fill(tower, {Field("m_gun", gun)});
  const ReflectedType& shield = Nested(tower, "Shield");
  for (const ReflectedType* type : {&gun, &shield}) index.AddType(type);
  index.Graph.BuildImplicitLinks();
  index.Graph.Resolve();
  EXPECT_LT(index.FindType("Game.Tower.Gun")->WriteOrder, index.FindType("Game.Tower")->WriteOrder);
  EXPECT_GT(index.FindType("Game.Tower.Shield")->WriteOrder, index.FindType("Game.Tower")->WriteOrder);
}

// A property counts as automatic if it is writable and has a backing field. Health meets both
// conditions, Id can't be written, and Computed has no such field. Backing fields are not listed
// themselves. Of the static fields, Limit stays because it has a value and Cache goes.
TEST_F(TypeIndexTest, ListsFieldsAndAutomaticProperties) {
  ReflectedType& unit = Class("Game.Unit");
  const ReflectedType& number = Reflect<int32_t>();
  const auto property = [&](const std::string& a_name, bool a_isWritable) {
    ReflectedMember member = Field(a_name, number);
    member.isProperty = true;
    member.isWritable = a_isWritable;
    return member;
  };
  ReflectedMember limit = Field("Limit", number, FieldFlags::Public | FieldFlags::Static);
  limit.value = ValueOf(30);
  ReflectedMember unreadable = Field("m_broken", number);
  unreadable.type = nullptr;
  Fill(unit, {Field("m_level", number, FieldFlags::Private), Field("m_light", Class("Engine.Light")),
              property("Health", true), Field("<Health>Backing", number, FieldFlags::Private), property("Id", false),
              Field("<Id>Backing", number, FieldFlags::Private), property("Computed", true), limit,
              Field("Cache", number, FieldFlags::Public | FieldFlags::Static), unreadable});

  const TypeTemplatePtr type = index.AddType(&unit);
  EXPECT_THAT(MembersOf(*type),
              ElementsAre("Language.Int32 m_level", " m_light", "Language.Int32 Health", "Language.Int32 Limit = 30"));
  EXPECT_TRUE(type->Members[2].IsProperty);
}

// Being marked abstract is no obstacle for an external base; a method that the derived class would
// have to implement is. Such a base is removed without a substitute, so Socket has no link, not
// even to Object.
TEST_F(TypeIndexTest, OmitsExternalBaseWithAbstractMethods) {
  ReflectedType& stream = LanguageClass("Stream");
  stream.flags |= TypeFlags::Abstract;
  ReflectedType& file = Class("Game.File");
  file.base = &stream;
  EXPECT_EQ(index.AddType(&file)->BaseTypeName, "Language.Stream");
  // The stream is in the graph by now, so this also shows that the decision is made anew for each
  // derived class.
  stream.hasAbstractMethod = true;
  ReflectedType& socket = Class("Game.Socket");
  socket.base = &stream;
  EXPECT_EQ(index.AddType(&socket)->BaseTypeName, "");
  EXPECT_THAT(index.Graph.FindNode("Game.Socket")->Links, ElementsAre());
}

TEST_F(TypeIndexTest, DescribesGenericArguments) {
  ReflectedType& pair = Definition("Game.Pair", {"A", "B"});
  const ReflectedType& unit = Class("Game.Unit");
  // Made before Fill because it is the type of one of the definition's own fields; it therefore
  // has no members.
  const ReflectedType& partial = Made(pair, {pair.arguments[1], &unit});
  Fill(pair, {Field("m_a", *pair.arguments[0]), Field("m_other", partial)});

  EXPECT_EQ(index.AddType(&Made(pair, {&unit, &unit}))->GenericArguments[1].TypeName, "Game.Unit");
  EXPECT_EQ(index.FindType("Game.Unit"), nullptr);  // arguments are not added by themselves
  // The definition was not passed to AddType. It comes in through the type made from it, and its
  // field m_other in turn brings in the partial type.
  const TypeTemplatePtr definition = index.FindType("Game.Pair~<A, B>");
  EXPECT_EQ(definition->TypeName, "Pair");
  EXPECT_THAT(MembersOf(*definition), ElementsAre("A m_a", "Game.Pair<B, Game.Unit> m_other"));
  const TypeTemplatePtr other = index.FindType("Game.Pair<B, Game.Unit>");
  EXPECT_TRUE(other->IsGenericImplPartial());
  // A parameter is stored as an alias, a real type by its type name.
  EXPECT_EQ(other->GenericArguments[0].AliasName, "B");
  EXPECT_EQ(other->GenericArguments[1].TypeName, "Game.Unit");
}

// For a mark from outside the game, the named value "Level" is dropped and the constructor
// arguments are kept in order. An enumeration value is reduced to its number, here 2 for Ground.
TEST_F(TypeIndexTest, KeepsOnlyConstructorArgumentsOfExternalMarks) {
  ReflectedType& unit = Class("Game.Unit");
  ReflectedType& obsolete = LanguageClass("Obsolete");
  const ReflectedType& kind = Enum("Game.Kind", {{"Air", 1}, {"Ground", 2}});
  const ReflectedValue ground{&kind, 2};
  Attach(unit, {&obsolete, {Argument(ValueOf(std::string("Use Tower"))), Argument(ground)}, {{"Level", ValueOf(1)}}});
  const std::vector<AttributeTemplate> attributes = index.AddType(&unit)->CustomAttributes;
  ASSERT_EQ(attributes.size(), 1u);
  EXPECT_EQ(attributes[0].CTorInfo, &obsolete);
  EXPECT_TRUE(attributes[0].MemberValues.empty());
  ASSERT_EQ(attributes[0].CTorArgs.size(), 2u);
  EXPECT_EQ(attributes[0].CTorArgs[0].value, Value("Use Tower"));
  EXPECT_EQ(attributes[0].CTorArgs[1].value, Value(2));

  ReflectedType& tower = Class("Game.Tower");
  // An object can't be kept as an argument, and the whole mark is dropped, not just this argument.
  Attach(tower, {&obsolete, {Argument({&unit, New<Object>()})}, {}});
  EXPECT_TRUE(index.AddType(&tower)->CustomAttributes.empty());
}

// Constructor arguments of the game's own marks have no names, so each goes to the next free field
// of its type: 3 to m_low and 4 to m_high, past the text field m_name.
TEST_F(TypeIndexTest, AssignsMarkArgumentsToFieldsByType) {
  const ReflectedType& number = Reflect<int32_t>();
  ReflectedType& limits = Class("Game.Limits");
  Fill(limits, {Field("m_low", number), Field("m_name", Reflect<std::string>()), Field("m_high", number)});
  const auto valuesOf = [&](ReflectedAttribute a_attribute) {
    // The count grows with every type added, which gives each call a new name. With a repeated
    // name the index would return the earlier type and its marks.
    ReflectedType& type = Class("Game.Type" + std::to_string(index.Graph.Count()));
    Attach(type, std::move(a_attribute));
    std::vector<std::string> values;
    for (const AttributeTemplate& attribute : index.AddType(&type)->CustomAttributes) {
      for (const auto& [name, value] : attribute.MemberValues) values.push_back(name + " " + value.value.ToText());
    }
    return values;
  };
  const auto three = Argument(ValueOf(3)), four = Argument(ValueOf(4));
  EXPECT_THAT(valuesOf({&limits, {three, four}, {}}), ElementsAre("m_low 3", "m_high 4"));
  // Named values take their fields first, so m_low is 1 and the argument 3 moves on to m_high. A
  // name without a field is ignored.
  EXPECT_THAT(valuesOf({&limits, {three}, {{"m_low", ValueOf(1)}, {"m_gone", ValueOf(2)}}}),
              ElementsAre("m_low 1", "m_high 3"));
  // If an argument finds no field, because there are too many or the type doesn't fit, no values
  // remain, not even named ones.
  EXPECT_THAT(valuesOf({&limits, {three, four, three}, {}}), ElementsAre());
  EXPECT_THAT(valuesOf({&limits, {Argument(ValueOf(1.5f))}, {{"m_low", ValueOf(1)}}}), ElementsAre());
}

// A failure while reading marks or members is printed and costs just the part concerned: Unit
// keeps its field without marks, and Tower is added without members.
TEST_F(TypeIndexTest, ReportsAndOmitsUnreadableMembers) {
  ReflectedType& unit = Class("Game.Unit");
  ReflectedMember level = Field("m_level", Reflect<int32_t>());
  level.attributes = []() -> std::vector<ReflectedAttribute> { throw std::runtime_error("damaged"); };
  Fill(unit, {level});
  unit.attributes = level.attributes;
  ReflectedType& tower = Class("Game.Tower");
  tower.members = []() -> std::vector<ReflectedMember> { throw MissingLibrary("Guns"); };

  testing::internal::CaptureStdout();
  EXPECT_EQ(index.AddType(&unit)->Members.size(), 1u);
  EXPECT_TRUE(index.AddType(&tower)->Members.empty());
  // The order of the messages matters: the marks of a class are read before those of its members.
  EXPECT_EQ(testing::internal::GetCapturedStdout(),
            "Failed to load custom attributes for Game.Unit\n"
            "Failed to load custom attributes for Game.Unit.m_level\n"
            "Game.Tower - Failed to load members\n");

  // 2^40 doesn't fit into 32 bits. Unlike the failures above, this one reaches the caller.
  EXPECT_THROW(index.AddType(&Enum("Game.Huge", {{"All", int64_t(1) << 40}})), WrongType);
}

TEST_F(TypeIndexTest, CreatesDefinitionsOfRegisteredGenericClasses) {
  index.AddType(&Reflect<AppleCrate>());
  // Apple has no namespace, so its name stands alone.
  EXPECT_EQ(index.FindType("Storage.AppleCrate")->BaseTypeName, "Storage.Crate<Apple>");
  const TypeTemplatePtr definition = index.FindType("Storage.Crate~<T>");
  ASSERT_NE(definition, nullptr);
  EXPECT_EQ(definition->BaseTypeName, "Language.Object");
  // T has taken the place of Apple in both fields, including the one within the list.
  EXPECT_THAT(MembersOf(*definition), ElementsAre("T m_first", "Language.List<T> m_all"));
}

}  // namespace
}  // namespace MetadataGen
}  // namespace qorv
