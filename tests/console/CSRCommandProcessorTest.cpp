#include "console/CSRCommandProcessor.h"

#include <gmock/gmock.h>

#include "console/CSRCommands.h"
#include "console/StringConversion.h"
#include "foundation/types/Describe.h"
#include "tests/support/LogLines.h"

namespace qorv {

struct TriedCommands : Object {
  QORV_TYPE(TriedCommands, Object)
 public:
  TriedCommands() = default;
  static std::vector<std::string>& Called() {
    static std::vector<std::string> called;
    return called;
  }
  static void Note(const std::string& a_text) { Called().push_back(a_text); }

  void Number(int32_t a_number) { Note("number " + std::to_string(a_number)); }
  static void Texts(const std::string& a_first, const std::string& a_second) { Note(a_first + "|" + a_second); }
  static void Switch(bool a_on) { Note(a_on ? "on" : "off"); }
  static void Place(Vector3 a_place) { Note(Value(a_place).ToText()); }
  static void Own(CSRCommandAttribute* a_attribute, int32_t a_number) {
    Note(a_attribute->m_command + std::to_string(a_number));
  }
  static void Class(Ref<CSRCommands::AnyClassOrStruct> a_class) { Note(a_class->m_string); }
  static void Enumeration(CSRCommandProcessor::CommandResult::ReturnType) {}
  static void Fail() { throw std::runtime_error("No player."); }
};
QORV_DESCRIBE(TriedCommands) {
  const auto command = [](const char* a_name) { return New<CSRCommandAttribute>("How it is used", a_name); };
  type.Method("Number", &Self::Number).Parameter("a_number").With(command("Count"));
  type.Method("Texts", &Self::Texts).Parameter("a_first").Parameter("a_second", "none").With(command(""));
  type.Method("Switch", &Self::Switch).Parameter("a_on").With(command(""));
  type.Method("Place", &Self::Place).Parameter("a_place").With(command(""));
  type.Method("Own", &Self::Own).Parameter("a_attribute").Parameter("a_number").With(command("MyOwn"));
  type.Method("Class", &Self::Class).Parameter("a_class").With(command(""));
  type.Method("Enumeration", &Self::Enumeration).Parameter("a_value").With(command(""));
  type.Method("Fail", &Self::Fail).With(command(""));
  type.Method("NoCommand", &Self::Fail);
}

namespace {

using Processor = CSRCommandProcessor;
using testing::HasSubstr;

struct CSRCommandProcessorTest : testing::Test {
  CSRCommandProcessorTest() {
    EXPECT_TRUE(Processor::RegisterCommands(holder.Get()));
    EXPECT_TRUE(Processor::RegisterCommands(TriedCommands::StaticType()));
  }
  // Returns what the command has recorded, or the error message.
  static std::string Run(const std::string& a_line) {
    TriedCommands::Called().clear();
    const Processor::CommandResult result = Processor::ProcessCommand(a_line);
    const bool isFine = result.m_returnType == Processor::CommandResult::ReturnType::SUCCESS;
    return isFine ? TriedCommands::Called().at(0) : result.m_result;
  }

  const Ref<TriedCommands> holder = New<TriedCommands>();
};

TEST_F(CSRCommandProcessorTest, ParsesLineAndCallsCommand) {
  const std::pair<const char*, const char*> cases[] = {
      {"count 5", "number 5"},
      {"  //COUNT   -7 ", "number -7"},
      {"texts A", "A|none"},
      {"Texts \"two words\" ab\"c", "two words|ab\"c"},
      {"texts \"not closed b", "not closed b|none"},
      {"texts \"\" x\"y", "\" x|y"},  // not an empty argument: it continues to the next quote
      {"switch T", "on"},
      {"switch 1", "on"},
      {"switch False", "off"},
      {"myown 3", "MyOwn3"},
      {"class buster", "Buster found"},
      {"class Buster", ""},
      {"", "Null or Empty string"},
      {"   ", "Unable to retrieve a command argument for input[   ]"},
      {"/", "No command for arg[]"},
      {"NoCommand 1", "No command for arg[nocommand]"},
      {"count 1 2",
       "Parsing arguments[count 1 2] failed to match params. argIndex[1] argCount[2] ; paramIndex[1] paramCount[1] ; "
       "Command[Count]"},
      {"count",
       "Parsing arguments[count] failed to match params. argIndex[0] argCount[0] ; paramIndex[0] paramCount[1] ; "
       "Command[Count]"},
      {"fail", "Exception[No player.] invoking method for Command[Fail]"},
  };
  for (const auto& [line, result] : cases) EXPECT_EQ(Run(line), result) << line;
  EXPECT_EQ(Run("place (1,2,3)"), Run("place \"1, 2, 3\""));
  EXPECT_THAT(Run("place 1,2"), HasSubstr("argCount[2]"));
  EXPECT_THAT(Run("switch yes"), HasSubstr("is not valid[]"));
  EXPECT_THAT(Run("enumeration SUCCESS"), HasSubstr("Unknown - Object type retrieved[]"));
  for (const char* line : {"count x", "count 99999999999", "count 1.5", "count \"\""}) {
    EXPECT_THAT(Run(line), testing::StartsWith("Cannot convert arg[")) << line;
  }
}

TEST_F(CSRCommandProcessorTest, KeepsFirstCommandOfSameName) {
  const size_t count = Processor::CommandMap().size();
  EXPECT_EQ(count, 8U);
  EXPECT_FALSE(Processor::RegisterCommands(TriedCommands::StaticType()));
  EXPECT_FALSE(Processor::RegisterCommands(nullptr));
  EXPECT_EQ(Processor::CommandMap().size(), count);
  const auto brief = New<TriedCommands>();
  EXPECT_TRUE(Processor::UnregisterCommands(holder.Get()));
  EXPECT_EQ(Run("count 1"), "No command for arg[count]");
  EXPECT_TRUE(Processor::UnregisterCommands(TriedCommands::StaticType()));
  EXPECT_TRUE(Processor::CommandMap().empty());
}

TEST_F(CSRCommandProcessorTest, HelpListsMatchingCommands) {
  LogLines lines(LogLevel::Status);
  SceneObject::New("Holder")->Add<CSRCommands>();
  ASSERT_EQ(Processor::ProcessCommand("help SWI").m_returnType, Processor::CommandResult::ReturnType::SUCCESS);
  EXPECT_THAT(lines.Text(), HasSubstr("Search results for SWI:\n[Switch] How it is used\n"));
  EXPECT_THAT(lines.Text(), testing::Not(HasSubstr("[Count]")));
  Processor::ProcessCommand("Help");
  EXPECT_THAT(lines.Text(), HasSubstr("Commands : Count - " + std::to_string(Processor::CommandMap().size()) + "\n"));
}

TEST(CSRCommands, ListsItemsSeparatedByCommas) {
  EXPECT_EQ(CSRCommands::ListAsCommaSeparatedString(std::vector<int32_t>{1, 2, 3}), "1,2,3");
  EXPECT_EQ(CSRCommands::ListAsCommaSeparatedString(std::vector<std::string>()), "NONE");
}

}  // namespace
}  // namespace qorv
