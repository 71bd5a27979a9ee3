#include "ui/console/CSRCommandsView.h"

#include <gmock/gmock.h>

#include <thread>

#include "console/CSR.h"
#include "console/CSRCommands.h"
#include "console/CSRManager.h"
#include "engine/screen/CellLayout.h"
#include "engine/screen/Input.h"
#include "engine/screen/Label.h"
#include "engine/screen/ScreenRect.h"
#include "engine/screen/TextInput.h"
#include "engine/storage/Preferences.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "foundation/types/Describe.h"
#include "tests/support/TestScreens.h"

namespace qorv {

struct ViewCommands : Object {
  QORV_TYPE(ViewCommands, Object)
 public:
  static inline std::string said;
  static void Greet(const std::string& a_name, int32_t a_times) {
    said = a_name + std::to_string(a_times);
    CSR::Status("Hello " + a_name);
  }
  static void Refused() { throw std::runtime_error("Not now."); }
};
QORV_DESCRIBE(ViewCommands) {
  type.Method("ZzGreet", &Self::Greet)
      .Parameter("a_name")
      .Parameter("a_times", 2)
      .With(New<CSRCommandAttribute>("zzgreet : <name> <times>"));
  type.Method("ZzRefused", &Self::Refused).With(New<CSRCommandAttribute>(""));
}

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

struct CSRCommandsViewTest : testing::Test {
  CSRCommandsViewTest() {
    FolderPaths paths{Folders::Files(), Folders::Cache(), Folders::Files() + "/data", "", Folders::Application()};
    Folders::Set(paths);
    Files::MakeFolders(Folders::Data());
    Files::Replace(Folders::Data() + "/" + CSRManager::CSR_CONFIG_FILE_NAME,
                   "<Config><Enabled>true</Enabled></Config>");
    EXPECT_TRUE(CSRManager::Get().CSREnabled());
    CSRCommandProcessor::RegisterCommands(ViewCommands::StaticType());
  }
  TestScreen Open() {
    CSRManager::Get().ShowCSRMenu();
    game.Settle();
    return TestScreen(CSRManager::Get().CsrMenu().Get());
  }
  static CSRCommandsView& View(const TestScreen& a_menu) { return *a_menu.Get<CSRCommandsView>(); }
  static TextInput& Line(const TestScreen& a_menu) { return *a_menu.Find("Line/Input")->Get<TextInput>(); }
  static std::vector<std::string> Shown(const TestScreen& a_menu, const char* a_list) {
    std::vector<std::string> texts;
    for (const Label* label : a_menu.Find(a_list)->GetAllInChildren<Label>()) {
      if (label->Name() != "text_description") texts.push_back(label->Text());
    }
    return texts;
  }

  TestGame game;
};

TEST_F(CSRCommandsViewTest, RunsOnlyMatchingCommand) {
  const TestScreen menu = Open();
  menu.Type("Line/Input", "zzgr");
  EXPECT_THAT(Shown(menu, "View/Commands"), ElementsAre("ZzGreet"));
  EXPECT_EQ(menu.Text("Info"), "ZzGreet : String::name, {Int32::times} : <name> <times>");
  menu.Type("Line/Input", "zzgr you");
  EXPECT_THAT(Shown(menu, "View/Commands"), ElementsAre("ZzGreet"));
  menu.Press("Submit");
  game.Settle();
  EXPECT_EQ(ViewCommands::said, "you2");
  const std::vector<std::string> log = Shown(menu, "Logs");
  ASSERT_GE(log.size(), 3U);
  EXPECT_EQ(log[log.size() - 3], "--> zzgr you");
  EXPECT_THAT(log[log.size() - 2], HasSubstr("[Success]</color> Successfully used input[ZzGreet you]"));
  EXPECT_EQ(log.back(), "Hello you");
  EXPECT_EQ(Line(menu).Text(), "");
}

TEST_F(CSRCommandsViewTest, ReturnKeySubmitsAndFailureShowsLog) {
  const TestScreen menu = Open();
  Input::KeyDown(KeyCode::LeftShift);
  for (const char* line : {"zzgreet a", "zzrefused"}) {
    menu.Type("Line/Input", line);
    Input::KeyDown(KeyCode::Return);
    TestClock::Frames(1);
    Input::KeyUp(KeyCode::Return);
    game.Settle();
    // With Shift held, the list of commands remains visible after a success.
    EXPECT_EQ(menu.IsShown("View/Commands"), std::string(line) == "zzgreet a");
  }
  EXPECT_THAT(Shown(menu, "Logs").back(), HasSubstr("<color=red>[Error]</color> Exception[Not now.]"));
}

TEST_F(CSRCommandsViewTest, KeepsTwentyHistoryLines) {
  {
    const TestScreen menu = Open();
    for (int i = 0; i < 25; ++i) View(menu).SubmitInput("none " + std::to_string(i));
    View(menu).SubmitInput("none 10");
    menu.Press("Close");
    game.Settle();
    EXPECT_FALSE(CSRManager::Get().CSRMenuIsOn());
  }
  const std::string stored = Preferences::Get(CSRCommandsView::CSR_HISTORY_KEY, "");
  EXPECT_EQ(std::ranges::count(stored, '\r'), 19);
  EXPECT_TRUE(stored.starts_with("none 5\rnone 6\r"));
  EXPECT_TRUE(stored.ends_with("none 24\rnone 10"));

  const TestScreen menu = Open();
  const auto press = [&](const char* a_button, int a_times) {
    for (int i = 0; i < a_times; ++i) menu.Press(a_button);
    return Line(menu).Text();
  };
  EXPECT_EQ(press("Up", 1), "none 10");
  EXPECT_EQ(press("Up", 30), "none 5");
  EXPECT_EQ(press("Down", 1), "none 6");
  EXPECT_EQ(press("Down", 30), "");
  Line(menu).SetText(" ");
  EXPECT_EQ(Line(menu).Text(), "");
  menu.Press("Clear");
  EXPECT_EQ(press("Up", 1), "");
  EXPECT_EQ(Preferences::Get(CSRCommandsView::CSR_HISTORY_KEY, ""), stored);
}

TEST_F(CSRCommandsViewTest, ShowsLast250MessagesOfAllThreads) {
  for (int i = 0; i < 260; ++i) CSR::Error("line " + std::to_string(i));
  static LogSubSystem& other = LogSubSystem::Create("Other", LogLevel::All);
  log::Final(other.Error() + "not for the console");
  const TestScreen menu = Open();
  menu.Press("Foot/Log");
  game.Settle();
  std::vector<std::string> log = Shown(menu, "Logs");
  ASSERT_EQ(log.size(), 250U);
  EXPECT_EQ(log.front(), "line 10");
  std::thread([] { CSR::Status("from afar\nand long"); }).join();
  game.Settle();
  EXPECT_EQ(Shown(menu, "Logs").back(), "from afar\nand long");
}

TEST_F(CSRCommandsViewTest, FillsTheWidthWithColumns) {
  const TestScreen menu = Open();
  const auto* cells = menu.Find("View/Commands")->Get<CellLayout>();
  const float width = menu.Find("View/Commands")->Rect()->Width() - menu.Find("Bar")->Rect()->Width();
  const int columns = static_cast<int>(width / 300);
  EXPECT_FLOAT_EQ(cells->CellSize().x * columns + cells->Spacing().x * (columns - 1), width);
}

}  // namespace
}  // namespace qorv
