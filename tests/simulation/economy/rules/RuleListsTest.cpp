/*
 * Checks how an event carries data and how lists of requirements and results work on it.
 * Conditions turns a short text into a RequirementList of Asked objects, which log their signs in
 * a static string, so a test can compare the outcome and also which requirements were reached.
 * Adds takes the same texts for its own requirements and logs what earlier results left in the
 * event.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "foundation/types/Describe.h"
#include "simulation/economy/rules/GameEventParticipant.h"
#include "simulation/economy/rules/ReqNumeric.h"
#include "simulation/economy/rules/RequirementList.h"
#include "simulation/economy/rules/ResultList.h"

namespace qorv::ServerShared {
namespace {

// Has no Clone of its own, in contrast to Copied, so copies of a participant keep pointing to the
// same object.
class Kept : public EventData {
  QORV_TYPE(Kept, EventData)
 public:
  int value = 0;
};
QORV_DESCRIBE(Kept) {}

class Copied final : public Kept {
  QORV_TYPE(Copied, Kept)
 public:
  Ref<EventData> Clone() const override { return New<Copied>(*this); }
};
QORV_DESCRIBE(Copied) {}

TEST(EventParticipant, FindsFirstDataOfExactClass) {
  EventParticipant bag;
  bag.AddData(nullptr);
  bag.AddData(New<Copied>());
  // Copied derives from Kept but does not match, because the lookup wants the exact class. The
  // null entry must not disturb the search.
  EXPECT_FALSE(bag.GetDataByType<Kept>());
  const auto first = New<Kept>(), second = New<Kept>();
  bag.AddData(first);
  bag.AddData(second);
  EXPECT_EQ(bag.GetDataByType<Kept>(), first.Get());
  EXPECT_TRUE(bag.RemoveDataByType<Kept>());
  EXPECT_EQ(bag.GetDataByType<Kept>(), second.Get());
}

TEST(EventParticipant, ClonesShareDataWithoutClone) {
  // The address is a mere marker for the comparison below. There is no GameInstance behind it, so
  // nothing in this test may dereference it.
  GameEventParticipant bag(reinterpret_cast<GameInstance*>(8));
  bag.AddData(New<Kept>());
  bag.AddData(New<Copied>());
  const Ref<EventParticipant> copy = bag.Clone();
  EXPECT_EQ(static_cast<GameEventParticipant&>(*copy).Game, bag.Game);
  EXPECT_EQ(copy->GetDataByType<Kept>(), bag.GetDataByType<Kept>());
  EXPECT_NE(copy->GetDataByType<Copied>(), bag.GetDataByType<Copied>());

  // Kept cannot be cloned, so the call returns null and leaves the stored object alone. Once the
  // bag is empty, the same call creates a Kept and stores it.
  EXPECT_FALSE(bag.CloneDataByType<Kept>(true));
  EXPECT_EQ(bag.GetDataByType<Kept>(), copy->GetDataByType<Kept>());
  bag.ClearAllData();
  const Ref<Kept> made = bag.CloneDataByType<Kept>(true);
  EXPECT_EQ(bag.GetDataByType<Kept>(), made.Get());
}

// 't' is met, 'f' is not met, and 'i' fails the validation. Each requirement records that it was evaluated.
class Asked final : public Requirement {
  QORV_TYPE(Asked, Requirement)
 public:
  Asked() = default;
  Asked(char a_sign, bool a_not, int a_operator) : sign(a_sign) {
    m_applyNOT = a_not;
    m_operator = Operator(a_operator);
  }
  // Logs the sign before judging it, so a requirement that fails the validation appears in s_asked
  // too.
  bool ValidateRequirement(EventParticipant&) override { return s_asked += sign, sign != 'i'; }
  bool TestRequirement(EventParticipant&) override { return sign != 'f'; }
  char sign = 't';
  static std::string s_asked;
};
std::string Asked::s_asked;
QORV_DESCRIBE(Asked) {}

// Creates a list from text. Each requirement consists of "!" for NOT (optional), its sign and its operator: "&", "|" or
// "?" for an unknown one.
Ref<RequirementList> Conditions(std::string_view a_text) {
  const auto list = New<RequirementList>();
  for (size_t i = 0; i < a_text.size(); i += 2) {
    const bool isNot = a_text[i] == '!';
    // Steps over the "!" so that i points to the sign. For "!f&", i goes 0, 1, 3. The last
    // requirement needs an operator as well, because it is read without a check.
    i += isNot;
    list->AddRequirement(New<Asked>(a_text[i], isNot, a_text[i + 1] == '&' ? 0 : a_text[i + 1] == '|' ? 1 : 7));
  }
  return list;
}

TEST(RequirementList, EvaluatesInOrderAndSkipsIrrelevantRequirements) {
  EventParticipant nobody;
  // An operator joins the result so far with the next requirement, which is skipped if it cannot
  // change the result. In "f&t|f&" the first f makes t irrelevant, then the | of t asks the last
  // f, which gives "ff". NOT does not turn a failed validation into success, as "!i&" shows.
  const struct {
    const char* conditions;
    bool isMet;
    const char* asked;
  } cases[] = {{"", true, ""},          {"t|f&", true, "t"},      {"f&t|t&", true, "ft"}, {"f&t|f&", false, "ff"},
               {"t&f|t|", true, "tft"}, {"!i&", false, "i"},      {"!f&", true, "f"},     {"t?f&f&", false, "tf"},
               {"f|i|t&", true, "fit"}, {"t&t&!t|", false, "ttt"}};
  for (const auto& [conditions, isMet, asked] : cases) {
    Asked::s_asked.clear();
    EXPECT_EQ(Conditions(conditions)->TestRequirement(nobody), isMet) << conditions;
    EXPECT_EQ(Asked::s_asked, asked) << conditions;
  }
}

TEST(RequirementList, CanContainAnotherList) {
  EventParticipant nobody;
  const auto outer = New<RequirementList>();
  // t alone would meet this list, but the outer list validates it first, and there i counts
  // although the evaluation would skip it.
  const Ref<RequirementList> inner = Conditions("t|i&");
  outer->AddRequirement(inner);
  EXPECT_FALSE(outer->TestRequirement(nobody));  // one of them fails the validation
  inner->GetRequirements().RemoveAt(1);
  EXPECT_TRUE(outer->TestRequirement(nobody));
  inner->m_applyNOT = true;
  EXPECT_FALSE(outer->TestRequirement(nobody));
  EXPECT_FALSE(New<RequirementList>(*inner)->m_applyNOT);
}

TEST(ReqNumeric, ComparesNaN) {
  struct Told final : ReqNumeric {
    Told(float a_left, OPERATOR_TYPE a_operator, float a_right) : ReqNumeric(a_operator, a_right), left(a_left) {}
    // -1 marks an invalid argument. As -1 < 2 holds, the false result expected for it below can
    // come only from a_valid.
    float GetNumericArgument(EventParticipant&, bool& a_valid) override { return a_valid = left != -1, left; }
    float left;
  };
  EventParticipant nobody;
  using enum OPERATOR_TYPE;
  const auto isMet = [&](float a_left, OPERATOR_TYPE a_operator, float a_right) {
    return Told(a_left, a_operator, a_right).TestRequirement(nobody);
  };
  EXPECT_TRUE(isMet(2, OPERATOR_LESS_THAN_EQ, 2));
  EXPECT_FALSE(isMet(2, OPERATOR_GREATER_THAN, 2));
  EXPECT_FALSE(isMet(2, OPERATOR_UNKNOWN, 2));
  EXPECT_FALSE(isMet(-1, OPERATOR_LESS_THAN, 2));
  // By the usual floating-point rules both comparisons would be false. Here NaN counts as less
  // than -1000 and as equal to itself.
  EXPECT_TRUE(isMet(NAN, OPERATOR_LESS_THAN, -1000));
  EXPECT_TRUE(isMet(NAN, OPERATOR_EQUALS, NAN));
}

class Adds final : public Result {
  QORV_TYPE(Adds, Result)
 public:
  Adds() = default;
  Adds(int a_priority, const char* a_conditions) {
    m_priority = a_priority;
    m_ResultRequirements = Conditions(a_conditions);
  }
  bool RunResult(EventParticipant& a_participant) override {
    if (const Kept* before = a_participant.GetDataByType<Kept>()) s_seen.push_back(before->value);
    const auto data = New<Kept>();
    data->value = m_priority;
    a_participant.AddData(data);
    return false;
  }
  static std::vector<int> s_seen;
};
std::vector<int> Adds::s_seen;
QORV_DESCRIBE(Adds) {}

TEST(ResultList, RunsInOrderAndChecksRequirements) {
  ResultList list;
  // Result 5 finds no data and adds its own, 1 is stopped by its requirement, and 3 then sees the
  // 5. Had 1 run, the log would hold 5 twice.
  list.AddResult(New<Adds>(5, ""));
  list.AddResult(New<Adds>(1, "f&"));
  list.AddResult(New<Adds>(3, "t&"));
  EventParticipant event;
  list.RunResults(*event.Clone());
  EXPECT_EQ(Adds::s_seen, std::vector<int>{5});
  EXPECT_FALSE(event.GetDataByType<Kept>());

  list.RemoveResultAt(3);
  list.RemoveResultAt(-1);
  EXPECT_EQ(list.GetResultCount(), 3);
  EXPECT_FALSE(list.GetResult(3));
}

}  // namespace
}  // namespace qorv::ServerShared
