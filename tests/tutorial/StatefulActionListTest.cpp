// Tests how StatefulActionList combines the results of its steps, and how StepSequenceAction runs lists one after the
// other. Most tests run everything twice, since content is reused.
#include <fmt/format.h>
#include <gtest/gtest.h>

#include "driver/TestClock.h"
#include "tests/support/Authored.h"
#include "tests/tutorial/TestStep.h"
#include "tutorial/StepSequenceAction.h"
#include "tutorial/TimedDelayAction.h"
#include "tutorial/TutorialSequence.h"

namespace qorv {
namespace {

// Uses the result as an index, so it relies on InProgress being 0, Succeeded 1 and Failed 2.
char Letter(StatefulAction::ActionResult a_result) {
  return "ISF"[static_cast<int>(a_result)];
}

// Creates one TestStep per letter, with the result I(nProgress), S(ucceeded) or F(ailed). Lower case sets m_applyNOT,
// and 0 creates a null item.
std::string Steps(const std::string& a_answers) {
  std::string steps;
  for (const char answer : a_answers) {
    if (!steps.empty()) steps += ", ";
    if (answer == '0') {
      steps += "null";
    } else {
      const char upper = static_cast<char>(std::toupper(answer));
      // The answer is written in upper case, and a letter that toupper had to change sets
      // m_applyNOT: "s" becomes the answer S with m_applyNOT true, which a list then counts as a
      // failure.
      steps += fmt::format(R"({{"type": "TestStep", "m_answers": "{}", "m_applyNOT": {}}})", upper, upper != answer);
    }
  }
  return "[" + steps + "]";
}

TEST(StatefulActionListTest, CombinesResultsOfSteps) {
  // The expected values for AND, OR, FIRST and an invalid operator, which works like FIRST.
  const struct {
    const char* steps;
    const char* results;
    const char* asked;  // the number of calls of CheckResult
  } c_cases[] = {
      {"I", "IIII", "1111"},   {"S", "SSSS", "1111"},  {"F", "FFFF", "1111"},    {"i", "SSII", "1111"},
      {"s", "FFFF", "1111"},   {"f", "SSSS", "1111"},  {"SIFS", "FSSS", "3111"}, {"FIF", "FIFF", "1311"},
      {"IIS", "ISSS", "3333"}, {"SS", "SSSS", "2111"}, {"FF", "FFFF", "1211"},   {"II", "IIII", "2222"},
      {"iS", "SSSS", "2122"},  {"Is", "FIFF", "2222"}, {"0S0", "SSSS", "1111"},  {"", "SSSS", "0000"},
      {"00", "SFSS", "0000"},
  };
  for (const auto& [steps, results, asked] : c_cases) {
    for (int operation = 0; operation < 4; ++operation) {
      SCOPED_TRACE(fmt::format("{} with operator {}", steps, operation));
      const auto list = Authored<StatefulActionList>(
          fmt::format(R"({{"m_operator": {}, "m_actions": {}}})", operation, Steps(steps)));
      for (int round = 0; round < 2; ++round) {
        EXPECT_TRUE(list->CanStart());
        EXPECT_EQ(Letter(list->CheckResult()), 'I');  // not started
        // The list is started twice, and cleaned up twice below, to show that the calls stay
        // paired even if the caller repeats them.
        list->Start();
        list->Start();
        // TakeCalls also empties the record, so that the next count holds only the calls of
        // CheckResult.
        const std::string started = TestStep::TakeCalls();
        EXPECT_EQ(Letter(list->CheckResult()), results[operation]);
        // The steps keep the default name, so each call records "a " with two characters; 6
        // characters are 3 calls.
        EXPECT_EQ(TestStep::TakeCalls().size() / 2, static_cast<size_t>(asked[operation] - '0'));
        list->CleanUp();
        list->CleanUp();
        // "+a " and "-a " are equally long, so equal lengths mean equal numbers of calls.
        EXPECT_EQ(TestStep::TakeCalls().size(), started.size());  // one CleanUp for each Start
      }
    }
  }
}

// s_canStart is static and thus shared by all TestSteps. It must be true again at the end, or
// later tests would find steps that cannot start.
TEST(StatefulActionListTest, WaitsUntilAllStepsCanStart) {
  const auto list = Authored<StatefulActionList>(R"({"m_actions": [{"type": "TestStep"}]})");
  TestStep::s_canStart = false;
  EXPECT_FALSE(list->CanStart());
  TestStep::s_canStart = true;
  EXPECT_TRUE(list->CanStart());
}

// Step b records its Start before it throws, so it counts as started and needs a CleanUp too,
// while c is never reached. The explicit CleanUp must not clean up a or b a second time.
TEST(StatefulActionListTest, CleansUpStartedStepsAfterException) {
  const auto list = Authored<StatefulActionList>(R"({"m_actions": [
    {"type": "TestStep", "m_name": "a"},
    {"type": "TestStep", "m_name": "b", "m_throws": true},
    {"type": "TestStep", "m_name": "c"} ]})");
  EXPECT_THROW(list->Start(), std::runtime_error);
  list->CleanUp();
  EXPECT_EQ(TestStep::TakeCalls(), "+a +b -a -b ");
}

// The exception from the CleanUp of a must not leave the list, and b must still get its turn, or
// it would stay started.
TEST(StatefulActionListTest, CleansUpOtherStepsIfOneFails) {
  const auto list = Authored<StatefulActionList>(R"({"m_actions": [
    {"type": "TestStep", "m_name": "a", "m_cleanUpThrows": true},
    {"type": "TestStep", "m_name": "b"} ]})");
  list->Start();
  list->CleanUp();
  EXPECT_EQ(TestStep::TakeCalls(), "+a +b -a -b ");

  const auto broken = Authored<StatefulActionList>(R"({"m_actions": [
    {"type": "TestStep", "m_name": "a", "m_cleanUpThrows": true},
    {"type": "TestStep", "m_name": "b", "m_throws": true} ]})");
  // No CleanUp follows here: Start itself cleans up what it has begun before its exception reaches
  // the caller, even though the CleanUp of a throws as well.
  EXPECT_THROW(broken->Start(), std::runtime_error);
  EXPECT_EQ(TestStep::TakeCalls(), "+a +b -a -b ");
}

// Creates a sequence of lists with one TestStep each. The steps are named a, b, c and so on.
Ref<StepSequenceAction> Sequence(std::initializer_list<const char*> a_answers, bool a_repeats = false) {
  std::string steps;
  char name = 'a';
  for (const char* answers : a_answers) {
    // Doubled braces are single ones in the result. Each list takes the next letter as the name of
    // its step, so that the record shows which list ran.
    steps += fmt::format(
        R"({}{{"m_stepActions": {{"m_actions": [{{"type": "TestStep", "m_name": "{}", "m_answers": "{}"}}]}}}})",
        steps.empty() ? "" : ", ", name++, answers);
  }
  return Authored<StepSequenceAction>(fmt::format(R"({{"m_steps": [{}], "m_repeatOnFail": {}}})", steps, a_repeats));
}

TEST(StepSequenceTest, RunsListsInOrder) {
  const struct {
    std::initializer_list<const char*> steps;
    bool repeats;
    const char* results;  // of successive calls of CheckResult
    const char* calls;    // recorded by the TestSteps
  } c_cases[] = {
      {{}, false, "SS", ""},
      {{"S", "S", "S"}, false, "SS", "+a a -a +b b -b +c c -c "},
      {{"S", "IS", "S"}, false, "ISS", "+a a -a +b b b -b +c c -c "},
      {{"S", "F"}, false, "FF", "+a a -a +b b -b "},
      {{"S", "F"}, true, "II", "+a a -a +b b -b +a a -a +b b -b +a a -a +b b -b +a a -a +b b -b "},
      {{"IF"}, true, "II", "+a a a -a +a a "},
  };
  for (const auto& [steps, repeats, results, calls] : c_cases) {
    SCOPED_TRACE(calls);
    const Ref<StepSequenceAction> sequence = Sequence(steps, repeats);
    for (int round = 0; round < 2; ++round) {
      sequence->Start();
      std::string answers;
      for (size_t i = 0; i < std::string(results).size(); ++i) answers += Letter(sequence->CheckResult(nullptr));
      EXPECT_EQ(answers, results);
      EXPECT_EQ(TestStep::TakeCalls(), calls);
      // In the last case a is still running here, so CleanUp may record more calls. They are
      // dropped, so that the next round begins with an empty record.
      sequence->CleanUp();
      TestStep::TakeCalls();
    }
  }
}

TEST(StepSequenceTest, WaitsUntilNextListCanStart) {
  const Ref<StepSequenceAction> sequence = Sequence({"I"});
  sequence->Start();
  TestStep::s_canStart = false;
  EXPECT_EQ(Letter(sequence->CheckResult(nullptr)), 'I');
  EXPECT_EQ(TestStep::TakeCalls(), "");
  TestStep::s_canStart = true;
  EXPECT_EQ(Letter(sequence->CheckResult(nullptr)), 'I');
  sequence->CleanUp();
  EXPECT_EQ(TestStep::TakeCalls(), "+a a -a ");
}

TEST(TimedDelayActionTest, SucceedsAfterDuration) {
  TestClock clock;
  const auto delay = Authored<TimedDelayAction>(R"({"m_timeDuration": 2})");
  for (int round = 0; round < 2; ++round) {
    // Moves the clock on before Start, so that a delay which counted from its creation or from the
    // previous round would end too early. Fifteen frames after Start must fall short of the
    // duration, and the sixteenth must reach it.
    TestClock::Frames(1);
    delay->Start();
    TestClock::Frames(15);
    EXPECT_EQ(Letter(delay->CheckResult(nullptr)), 'I');
    TestClock::Frames(1);
    EXPECT_EQ(Letter(delay->CheckResult(nullptr)), 'S');
  }
}

TEST(TutorialSequenceTest, CleansUpConditionsBeforeStartingSteps) {
  const auto tutorial = Authored<TutorialSequence>(R"({
    "m_startConditions": {"m_actions": [{"type": "TestStep", "m_name": "a", "m_answers": "IF"}]},
    "m_tutorialActions": {"m_actions": [{"type": "TestStep", "m_name": "b", "m_answers": "IS"}]} })");
  for (int round = 0; round < 2; ++round) {
    EXPECT_FALSE(tutorial->StartTutorial());
    EXPECT_TRUE(tutorial->StartTutorial());  // a condition that has failed counts as ended
    EXPECT_FALSE(tutorial->CheckComplete());
    EXPECT_TRUE(tutorial->CheckComplete());
    tutorial->Reset();
    EXPECT_EQ(TestStep::TakeCalls(), "+a a a -a +b b b -b ");
  }
}

}  // namespace
}  // namespace qorv
