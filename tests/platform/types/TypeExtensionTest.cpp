/*
 * Checks lookups in the type registry on a small class tree: Leaf and Bud derive from Twig, which
 * derives from Root. The descriptions below supply what the lookups see, including modules,
 * attributes and access. The last test covers the cache of Reflection_Extension, which a routine
 * run by Runnable clears after a time without use.
 */
#include "platform/types/TypeExtension.h"

#include <gtest/gtest.h>

#include "driver/TestClock.h"
#include "foundation/types/Describe.h"
#include "foundation/types/FieldAttributes.h"
#include "foundation/types/Types.h"
#include "platform/tasks/Runnable.h"
#include "platform/types/Reflection_Extension.h"

namespace qorv {

class Root : public Object {
  QORV_TYPE(Root, Object)
 public:
  static int Make() { return 1; }
  int m_hidden = 0;
};
class Twig : public Root {
  QORV_TYPE(Twig, Root)
};
class Leaf : public Twig {
  QORV_TYPE(Leaf, Twig)
};
class Bud : public Twig {
  QORV_TYPE(Bud, Twig)
};
QORV_DESCRIBE(Leaf) {}
QORV_DESCRIBE(Root) {
  type.With(New<PropertyFlagsAttribute>());
  // Access comes from the description: the member is public in C++, but lookups treat it as
  // non-public.
  type.Add("m_hidden", &Self::m_hidden).Private();
  type.Method("Make", &Self::Make).Private();
}
QORV_DESCRIBE(Bud) {
  // Puts Bud outside the searched modules, so that Leaf is the only most derived class.
  type.Module("Elsewhere");
}
QORV_DESCRIBE(Twig) {}

using enum BindingFlags;

TEST(TypeExtension, FindsMostDerivedClass) {
  EXPECT_EQ(&TypeExtension::FindDerivedType(TypeOf<Root>()), &TypeOf<Leaf>());  // Bud is not in a module of the game
  EXPECT_EQ(&TypeExtension::FindDerivedType(TypeOf<Leaf>()), &TypeOf<Leaf>());
  // Twig and Leaf. Neither Root itself nor Bud counts.
  EXPECT_EQ(TypeExtension::CountDerivedTypes(TypeOf<Root>()), 2);

  const TypeList siblings = std::make_shared<const std::vector<const TypeInfo*>>(
      std::vector<const TypeInfo*>{&TypeOf<Root>(), &TypeOf<Bud>(), &TypeOf<Leaf>()});
  // Replacing both lookups brings Bud into the search. Neither Bud nor Leaf derives from the
  // other, so the choice is ambiguous and must throw.
  TypeExtension::GetTypes = [&](const std::string&) { return siblings; };
  TypeExtension::GetAssemblies = [] {
    return std::make_shared<const std::vector<std::string>>(std::vector<std::string>{"QVOther"});
  };
  try {
    TypeExtension::FindDerivedType(TypeOf<Root>());
    FAIL();
  } catch (const std::logic_error& error) {
    EXPECT_STREQ(error.what(), "Found more than one type derived from Root. Found Leaf and Bud.");
  }
}

TEST(TypeExtension, FindsInheritedMembersByFlags) {
  const TypeInfo& leaf = TypeOf<Leaf>();
  // Leaf has no members of its own, so these are found in Root. Both flags have to match, static
  // or instance as well as access.
  EXPECT_NE(TypeExtension::FindMethod(leaf, "Make", Static | NonPublic), nullptr);
  EXPECT_EQ(TypeExtension::FindMethod(leaf, "Make", Static | Public), nullptr);
  EXPECT_EQ(TypeExtension::FindMethod(leaf, "Make", Instance | NonPublic), nullptr);
  EXPECT_NE(TypeExtension::GetFieldIncludeBase(leaf, "m_hidden", Instance | NonPublic), nullptr);
  // Index 1 is the alternative of the variant that holds a field.
  EXPECT_EQ(TypeExtension::FindMember(leaf, "m_hidden", Instance | NonPublic).index(), 1u);
  EXPECT_NE(TypeExtension::GetCustomAttribute<PropertyFlagsAttribute>(leaf), nullptr);
  EXPECT_EQ(TypeExtension::GetCustomAttribute<TimeAttribute>(leaf), nullptr);
  EXPECT_TRUE(TypeExtension::IsSubclassOfGeneric(&TypeOf<Runnable>(), "MonoSingleton"));
  EXPECT_FALSE(TypeExtension::IsSubclassOfGeneric(&leaf, "MonoSingleton"));
}

TEST(Reflection_Extension, ClearsCacheTenSecondsAfterLastUse) {
  TestClock clock;
  const char* name = "Reflection_Extension";
  // Holding this list keeps its memory in use, so a list built later cannot have the same address
  // and pass for the old one.
  const ModuleList early = Reflection_Extension::GetCachedAssemblies();
  EXPECT_FALSE(Runnable::HasInstance());  // nothing is started before the first frame

  Runnable::Instance();
  // The routine that clears the cache starts once frames run, without another request.
  clock.Frames(2, 1);
  EXPECT_EQ(Runnable::TrackedCount(name), 1);
  EXPECT_EQ(Reflection_Extension::GetCachedAssemblies(), early);
  // Nine seconds are below the limit, and each request starts the ten seconds anew. The eleven
  // seconds below exceed it.
  clock.Frames(9, 1);
  EXPECT_EQ(Reflection_Extension::GetCachedAssemblies(), early);
  clock.Frames(11, 1);
  EXPECT_EQ(Runnable::TrackedCount(name), 0);

  EXPECT_NE(Reflection_Extension::GetCachedAssemblies(), early);
  EXPECT_EQ(Runnable::TrackedCount(name), 1);
  EXPECT_FALSE(early->empty());  // callers can continue to use the old list
}

}  // namespace qorv
