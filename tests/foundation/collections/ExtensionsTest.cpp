/*
 * Exercises the collection helpers on ordinary containers, with most weight on the edges: null
 * pointers, empty optionals, empty std::function objects, missing keys and indexes out of range.
 * Sequences that are computed while being walked, and the key view of a dictionary, are first
 * copied by ToList so that the matchers can compare them as vectors. The tests share no state, so
 * they can run in any order.
 */
#include <gmock/gmock.h>

#include <map>
#include <optional>
#include <string>
#include <unordered_set>
#include <vector>

#include "foundation/collections/Array_Extension.h"
#include "foundation/collections/Enumerable_Extension.h"
#include "foundation/collections/HashSet_Extension.h"
#include "foundation/collections/List_Extension.h"
#include "foundation/collections/ReadOnlyDictionary.h"
#include "foundation/collections/WeakRef.h"

namespace qorv {
namespace {

using testing::ElementsAre;
using testing::UnorderedElementsAre;
using Numbers = std::vector<int>;
using Sequences = Enumerable_Extension;

// Walks the sequence once and copies what it yields. For a lazy sequence this walk is what runs
// its callbacks, so every call of ToList computes the elements again.
template <class S>
auto ToList(const S& a_sequence) {
  std::vector<ElementOf<const S>> result;
  for (const auto& element : a_sequence) result.push_back(element);
  return result;
}

TEST(Enumerable_Extension, AcceptsNullSequencesAndFunctions) {
  const Numbers numbers = {3, 1, 2};
  const Numbers* absent = nullptr;
  EXPECT_TRUE(Sequences::IsNullOrEmpty(absent));
  // An optional that holds an empty vector counts as empty, just like a null pointer.
  EXPECT_TRUE(Sequences::IsNullOrEmpty(std::optional<Numbers>(Numbers())));
  EXPECT_FALSE(Sequences::IsNullOrEmpty(numbers));
  // The result points to the very container passed in, so no copy is made.
  EXPECT_EQ(Sequences::NullIfEmpty(numbers), &numbers);
  EXPECT_EQ(Sequences::CountOrZero(absent), 0);
  EXPECT_EQ(Sequences::CountOrZero(&numbers), 3);

  const auto isSmall = [](int a_number) { return a_number < 3; };
  EXPECT_EQ(Sequences::Find(numbers, isSmall), 1);
  // A search without a result yields the default value of the element type, here 0, which a caller
  // cannot tell from a found 0.
  EXPECT_EQ(Sequences::Find(absent, isSmall), 0);
  int sum = 0;
  Sequences::ForEach(numbers, [&](int a_number) { sum += a_number; });
  // Calling an empty std::function directly would throw std::bad_function_call; ForEach has to
  // skip it.
  Sequences::ForEach(numbers, std::function<void(int)>());
  for (const int number : Sequences::SafeEnumerator(absent)) sum += number;
  // 3 + 1 + 2 from the first loop; the empty function and the absent sequence add nothing.
  EXPECT_EQ(sum, 6);
}

TEST(Enumerable_Extension, ReturnsFirstOfSeveralEqualExtremes) {
  const std::vector<std::string> words = {"bb", "a", "c", "dd"};
  const auto byLength = [](const std::string& a, const std::string& b) {
    return static_cast<int>(a.size()) - static_cast<int>(b.size());
  };
  // "bb" and "dd" tie at length 2, and "a" and "c" at length 1. The earlier word must win both
  // times, so a later equal element may not replace the current best.
  EXPECT_EQ(Sequences::MaxOrDefault(words, byLength, "x"), "bb");
  EXPECT_EQ(Sequences::MinOrDefault(words, byLength, "x"), "a");
  EXPECT_EQ(Sequences::MaxOrDefault(Numbers{1, 3, 2}, 7), 3);
  EXPECT_EQ(Sequences::MinOrDefault(Numbers(), 7), 7);
  // Without a comparison no element can be chosen, so the default 7 is returned although the list
  // is not empty.
  EXPECT_EQ(Sequences::MaxOrDefault(Numbers{1}, std::function<int(int, int)>(), 7), 7);
  struct Reversed {
    int Compare(int a, int b) const { return b - a; }
  };
  // An object with a Compare method works as well as a function. This one reverses the order, so
  // the maximum of 2, 1 and 3 is 1.
  EXPECT_EQ(Sequences::MaxOrDefault(Numbers{2, 1, 3}, Reversed(), 7), 1);
}

TEST(Enumerable_Extension, ComputesLazySequencesAnewOnEachIteration) {
  EXPECT_THAT(ToList(Sequences::Repeat(std::string("x"), 2)), ElementsAre("x", "x"));
  // A negative count gives an empty sequence instead of an error.
  EXPECT_THAT(ToList(Sequences::Repeat(1, -3)), ElementsAre());

  Numbers numbers = {1, 2, 3};
  int calls = 0;
  // The callback does both jobs: it writes the converted value to its second parameter and returns
  // whether to keep it. The 2 is converted but dropped, so 1.0 is missing from the results.
  const auto halves = Sequences::SelectWhere<double>(numbers, [&](int a_number, double& a_half) {
    ++calls;
    a_half = a_number / 2.0;
    return a_number != 2;
  });
  EXPECT_EQ(calls, 0);
  EXPECT_THAT(ToList(halves), ElementsAre(0.5, 1.5));
  // The sequence refers to the vector and does not copy it, so the new 4 shows up in the next walk
  // as 2.0. The vector must therefore outlive the sequence.
  numbers.push_back(4);
  EXPECT_THAT(ToList(halves), ElementsAre(0.5, 1.5, 2));
  // The first walk made 3 calls and the second 4; creating the sequence made none.
  EXPECT_EQ(calls, 7);

  // The parentheses select the vector constructor that takes a count and a value: 1 gives no
  // elements, 3 gives two 3s and 4 gives three 4s. Braces would give two elements instead. The
  // nullopt for 2 is skipped like an empty list.
  const auto counted = Sequences::SelectMany(numbers, [](int a_number) {
    return a_number == 2 ? std::nullopt : std::optional(Numbers(a_number - 1, a_number));
  });
  EXPECT_THAT(ToList(counted), ElementsAre(3, 3, 4, 4, 4));
}

TEST(List_Extension, SwapsMovesAndRemovesElements) {
  Numbers list = {1, 2, 3, 4};
  // Swap returns a changed copy. The list itself keeps 1, 2, 3, 4, which the next expectation
  // relies on.
  EXPECT_THAT(List_Extension::Swap(list, 0, 3), ElementsAre(4, 2, 3, 1));
  EXPECT_THROW(List_Extension::Swap(Numbers(), 0, 0), IndexOutOfRange);
  List_Extension::MoveToBack(list, 1);
  EXPECT_THAT(list, ElementsAre(1, 3, 4, 2));
  List_Extension::MoveToFront(list, 2);
  EXPECT_THAT(list, ElementsAre(4, 1, 3, 2));
  // Index 4 is one past the end and leaves the list as it is, whereas Swap and RemoveSwap throw
  // for a bad index.
  List_Extension::MoveToFront(list, 4);
  // The last element, 2, fills the gap at index 0, so 4, 1, 3, 2 becomes 2, 1, 3. Nothing else
  // moves, but the order is not kept.
  ListHelper::RemoveSwap(list, 0);
  EXPECT_THAT(list, ElementsAre(2, 1, 3));
  ListHelper::RemoveSwap(list, 2);
  EXPECT_THAT(list, ElementsAre(2, 1));
  EXPECT_THROW(ListHelper::RemoveSwap(list, 2), IndexOutOfRange);
}

TEST(List_Extension, ResizesWithNewElements) {
  std::vector<Ref<Object>> objects;
  List_Extension::Resize(objects, 2);
  ASSERT_EQ(objects.size(), 2u);
  // Each new slot gets an object of its own, neither null nor shared.
  EXPECT_TRUE(objects[0] && objects[1] && objects[0] != objects[1]);
  Numbers list = {1, 2, 3};
  List_Extension::Resize(list, 1);
  // Shrinking keeps the leading 1; growing again fills with 9 and does not bring back the old 2
  // and 3.
  List_Extension::Resize(list, 3, 9);
  EXPECT_THAT(list, ElementsAre(1, 9, 9));
  List_Extension::Resize(static_cast<Numbers*>(nullptr), 3);
}

TEST(List_Extension, ShufflesAndSelectsUniformly) {
  Numbers list = {1, 2, 3, 4};
  std::map<Numbers, int> orders;
  // Four elements have 24 orders, so each is expected about 208 times in 5000 shuffles. The limit
  // of 100 leaves ample room for chance but catches an order that is clearly too rare.
  for (int i = 0; i < 5000; ++i) {
    List_Extension::Shuffle(list);
    ++orders[list];
  }
  EXPECT_EQ(orders.size(), 24u);
  for (const auto& [order, count] : orders) EXPECT_GT(count, 100);

  std::unordered_set<int> picked;
  for (int i = 0; i < 200; ++i) {
    picked.insert(List_Extension::SelectRandom(list, [](int a_number) { return a_number > 1; }));
  }
  EXPECT_THAT(picked, UnorderedElementsAre(2, 3, 4));
  // When no element meets the condition, the default value 0 is returned.
  EXPECT_EQ(List_Extension::SelectRandom(list, [](int a_number) { return a_number > 4; }), 0);
}

TEST(ReadOnlyDictionary, ShowsChangesOfDictionaryAndRejectsOwn) {
  std::map<std::string, int> counts;
  auto view = Dictionary_Extension::AsReadOnly(counts);
  // The entry is added after the view was made and must still be visible through it.
  counts["a"] = 1;
  EXPECT_EQ(view.Count(), 1);
  EXPECT_EQ(view["a"], 1);
  // Contains compares key and value together, so the right key with a wrong value does not count.
  EXPECT_TRUE(view.Contains({"a", 1}));
  EXPECT_FALSE(view.Contains({"a", 2}));
  EXPECT_THAT(ToList(view.Keys()), ElementsAre("a"));
  int value = 5;
  EXPECT_FALSE(view.TryGetValue("b", value));
  // A failed lookup overwrites the caller's 5 with 0.
  EXPECT_EQ(value, 0);
  EXPECT_THROW(view["b"], std::out_of_range);

  // Each change must be refused whatever the content; removing "b" throws even though that key is
  // absent.
  for (const auto& change : std::vector<std::function<void()>>{[&] { view.Add("b", 1); }, [&] { view.Set("a", 2); },
                                                               [&] { view.Remove("b"); }, [&] { view.Clear(); }}) {
    try {
      change();
      ADD_FAILURE();
    } catch (const NotSupported& error) {
      EXPECT_STREQ(error.what(), "This dictionary is read-only");
    }
  }
  const std::map<std::string, int>* absent = nullptr;
  EXPECT_EQ(Dictionary_Extension::AsReadOnly(absent).Count(), 0);
}

TEST(Collections, ReservesSetsAndPopulatesArrays) {
  std::unordered_set<int> set;
  EXPECT_GE(HashSet_Extension::SetCapacity(set, 100).bucket_count(), 100u);
  std::vector<std::vector<int>> lists = {{1}, {2}};
  // Populate replaces the existing elements with new default ones, so both inner lists end up
  // empty.
  EXPECT_THAT(Array_Extension::Populate(lists), ElementsAre(Numbers(), Numbers()));
}

TEST(WeakRef, KeepsHashCodeOfDeletedObject) {
  Ref<Object> object = New<Object>();
  const WeakRef<Object> weak(object.Get());
  EXPECT_EQ(weak.Target(), object);
  // The hash code must outlast the object, since an entry whose hash changes can no longer be
  // found in a hash table.
  const int32_t hash = weak.GetHashCode();
  EXPECT_NE(hash, 0);
  object = nullptr;
  EXPECT_EQ(weak.Target(), nullptr);
  EXPECT_EQ(weak.GetHashCode(), hash);
  EXPECT_EQ(WeakRef<Object>(nullptr).GetHashCode(), 0);
}

}  // namespace
}  // namespace qorv
