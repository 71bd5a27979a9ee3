/*
 * Checks the order in which the graph arranges types so that a type follows the ones it needs.
 * Tests register types and add links from a type to its dependency, then BuildImplicitLinks
 * derives further links from nesting and generic arguments, and Resolve returns the sequence. Much
 * of this concerns cycles, where no order satisfies all links and the tie-breaking rules decide.
 * The expected sequences are exact, so a change to a rule shows up here.
 */
#include "serialization/metadata/TypeGraph.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace qorv::MetadataGen {
namespace {

using testing::ElementsAre;

class TypeGraphTest : public testing::Test {
 protected:
  // Records nesting on both sides, as the graph finds the parent by DeclaringTypeName and the
  // children by NestedTypes. The declaring type must exist already.
  TypeTemplatePtr Type(const std::string& a_name, const TypeTemplatePtr& a_declaring = nullptr) {
    auto type = std::make_shared<TypeTemplate>();
    type->FullName = a_name;
    if (a_declaring) {
      type->IsNested = true;
      type->DeclaringTypeName = a_declaring->FullName;
      a_declaring->NestedTypes.push_back(a_name);
    }
    graph.Add(type);
    return type;
  }

  // Creates a type made from a generic definition, such as "Box<Unit>".
  TypeTemplatePtr Made(const std::string& a_name, const TypeTemplatePtr& a_argument) {
    // The type is registered under its complete name and knows its argument by name only; no link
    // is added here.
    TypeTemplatePtr made = Type(a_name);
    made->Group = TypeTemplate::TypeGroup::GENERIC_IMPL;
    made->GenericArguments.emplace_back().TypeName = a_argument->FullName;
    return made;
  }

  // Builds the implicit links before resolving, and checks along the way that WriteOrder equals
  // the position in the result.
  std::vector<std::string> Order() {
    graph.BuildImplicitLinks();
    std::vector<std::string> names;
    for (const TypeTemplatePtr& type : graph.Resolve()) {
      EXPECT_EQ(type->WriteOrder, static_cast<int32_t>(names.size()));
      names.push_back(type->FullName);
    }
    return names;
  }

  TypeGraph graph;
};

TEST_F(TypeGraphTest, PlacesDependenciesFirst) {
  EXPECT_THAT(Order(), ElementsAre());
  const auto a = Type("A"), b = Type("B"), c = Type("C");
  graph.Add(a, b);
  // Repeating a link must not count twice, and the link from C to itself below must not be treated
  // as a cycle that holds C back.
  graph.Add(a, b);
  graph.Add(b, c);
  graph.Add(c, c);
  EXPECT_EQ(graph.FindNode("A")->Links.size(), 1u);
  EXPECT_THAT(Order(), ElementsAre("C", "B", "A"));
}

// Neither type can come first without breaking a link. Tower was added first, yet Unit is placed
// first.
TEST_F(TypeGraphTest, PlacesLaterTypeOfCycleFirst) {
  const auto tower = Type("Tower"), unit = Type("Unit");
  graph.Add(tower, unit);
  graph.Add(unit, tower);
  EXPECT_THAT(Order(), ElementsAre("Unit", "Tower"));
}

// The same cycle as above, but "Unit" is the beginning of "Units", which reverses the outcome.
// Only the names matter here, as neither type is nested in the other.
TEST_F(TypeGraphTest, KeepsOrderInCycleIfNameIsPrefix) {
  const auto unit = Type("Unit"), units = Type("Units");
  graph.Add(unit, units);
  graph.Add(units, unit);
  EXPECT_THAT(Order(), ElementsAre("Unit", "Units"));
}

// Unit has two links and Tower one, so Tower precedes Unit, contrary to the plain cycle above. The
// link to Number counts although Number has already been placed.
TEST_F(TypeGraphTest, PlacesTypeWithFewerLinksFirst) {
  const auto tower = Type("Tower"), unit = Type("Unit"), number = Type("Number");
  graph.Add(tower, unit);
  graph.Add(unit, tower);
  graph.Add(unit, number);
  EXPECT_THAT(Order(), ElementsAre("Number", "Tower", "Unit"));
}

// C, D and E form a cycle of three, A and B one of two. The cycles are independent, so their size
// decides.
TEST_F(TypeGraphTest, PlacesSmallerCycleFirst) {
  const auto a = Type("A"), b = Type("B"), c = Type("C"), d = Type("D"), e = Type("E");
  for (const auto& [from, to] : {std::pair(c, d), {d, e}, {e, c}, {a, b}, {b, a}}) graph.Add(from, to);
  EXPECT_THAT(Order(), ElementsAre("B", "A", "E", "D", "C"));
}

// Nothing refers to Army or Menu, so they can go last. Screen becomes free once Menu has its
// place, and the cycle of Unit and Tower is left for the front.
TEST_F(TypeGraphTest, PlacesUnreferencedTypesAfterCycle) {
  const auto screen = Type("Screen"), army = Type("Army"), menu = Type("Menu");
  const auto unit = Type("Unit"), tower = Type("Tower");
  graph.Add(menu, screen);
  graph.Add(screen, unit);
  graph.Add(army, unit);
  graph.Add(unit, tower);
  graph.Add(tower, unit);
  // Placed from the end: first Army and Menu, then Screen.
  EXPECT_THAT(Order(), ElementsAre("Tower", "Unit", "Screen", "Menu", "Army"));
}

TEST_F(TypeGraphTest, PlacesNestedTypesAfterClassUnlessRequired) {
  const auto tower = Type("Tower"), free = Type("Tower.Free", tower), gun = Type("Tower.Gun", tower);
  // No type of this name is in the graph. Resolving drops the entry and sorts the remaining ones
  // by their place in the result, so Gun moves ahead of Free.
  tower->NestedTypes.insert(tower->NestedTypes.begin(), "Tower.Missing");
  graph.Add(tower, gun);
  EXPECT_THAT(Order(), ElementsAre("Tower.Gun", "Tower", "Tower.Free"));
  EXPECT_THAT(tower->NestedTypes, ElementsAre("Tower.Gun", "Tower.Free"));
}

TEST_F(TypeGraphTest, LinksToOutermostTypeOfNestedOnes) {
  const auto tower = Type("Tower"), gun = Type("Tower.Gun", tower), shot = Type("Tower.Gun.Shot", gun);
  const auto user = Type("User");
  graph.Add(user, shot);
  graph.BuildImplicitLinks();
  // The link to Shot brings one to Tower, the outermost class, but none to Gun in between. Nested
  // types likewise refer to the outermost class, which is why Shot is listed below.
  EXPECT_THAT(graph.FindNode("User")->Links, ElementsAre("Tower.Gun.Shot", "Tower"));
  EXPECT_THAT(graph.FindNode("Tower")->ReferencedBy, ElementsAre("Tower.Gun", "Tower.Gun.Shot", "User"));
}

// Army gets links to the arguments of its generic base and of its members' types. Army itself and
// its nested Part also occur as arguments but are left out, since such links would lead back to
// Army.
TEST_F(TypeGraphTest, LinksToArgumentsOfGenericTypes) {
  const auto unit = Type("Unit"), boxOfUnit = Made("Box<Unit>", unit), army = Type("Army"), token = Type("Token");
  army->BaseTypeName = "Box<Unit>";
  const auto part = Type("Army.Part", army);
  for (const auto& made : {Made("Box<Token>", token), Made("Box<Army>", army), Made("Box<Army.Part>", part)}) {
    army->Members.emplace_back().TypeName = made->FullName;
  }
  graph.BuildImplicitLinks();
  EXPECT_THAT(graph.FindNode("Army")->Links, ElementsAre("Unit", "Token"));
  EXPECT_THAT(graph.FindNode("Box<Unit>")->Links, ElementsAre("Unit"));
  EXPECT_THAT(graph.FindNode("Box<Token>")->Links, ElementsAre());  // only generic bases depend on their arguments
}

}  // namespace
}  // namespace qorv::MetadataGen
