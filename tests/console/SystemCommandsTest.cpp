// Tests the output of commands for the device, the login and notifications.
#include "console/commands/SystemCommands.h"

#include <gmock/gmock.h>

#include "analytics/notices/QVClientPN.h"
#include "console/CSRCommandProcessor.h"
#include "console/CSRManager.h"
#include "console/FPSDisplay.h"
#include "engine/debug/DebugPanel.h"
#include "engine/device/Device.h"
#include "engine/screen/Label.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "net/ClientConfig.h"
#include "net/Reachability.h"
#include "services/login/LoginIDs.h"
#include "tests/support/LogLines.h"
#include "tests/support/TestScreens.h"
#include "ui/console/CSRCommandsView.h"

namespace qorv {
namespace {

using testing::HasSubstr;
using Result = CSRCommandProcessor::CommandResult;

struct SystemCommandsTest : testing::Test {
  SystemCommandsTest() {
    FolderPaths paths{Folders::Files(), Folders::Cache(), Folders::Files() + "/data", "", Folders::Application()};
    Folders::Set(paths);
    Files::MakeFolders(Folders::Data());
    Files::Replace(Folders::Data() + "/" + CSRManager::CSR_CONFIG_FILE_NAME,
                   "<Config><Enabled>true</Enabled></Config>");
    EXPECT_TRUE(CSRManager::Get().CSREnabled());
  }
  static void Run(const std::string& a_line) {
    const Result result = CSRCommandProcessor::ProcessCommand(a_line);
    EXPECT_EQ(result.m_returnType, Result::ReturnType::SUCCESS) << result.m_result;
  }

  TestGame game{"Trained"};
  LogLines lines{LogLevel::Status};
};

TEST_F(SystemCommandsTest, RegistersAllCommands) {
  std::map<std::string, int> parameters;
  int withoutAny = 0;
  for (const CSRCommandProcessor::Entry& entry : CSRCommandProcessor::CommandMap()) {
    const std::span<const ParameterInfo> taken = entry.command.m_methodInfo->Parameters();
    withoutAny += taken.empty() ? 1 : 0;
    for (const ParameterInfo& parameter : taken) ++parameters[parameter.type->Name()];
  }
  EXPECT_EQ(CSRCommandProcessor::CommandMap().size(), 232U);
  EXPECT_EQ(withoutAny, 95);
  EXPECT_THAT(parameters, testing::UnorderedElementsAre(std::pair("String", 72), std::pair("Int32", 116),
                                                        std::pair("Boolean", 15), std::pair("Single", 1)));
}

TEST_F(SystemCommandsTest, TogglesFrameRateDisplay) {
  DebugPanel::SetRecording(true);
  const auto shown = [] {
    TestClock::Frames(1, 0.0f);
    std::string texts;
    for (const DebugPanel::Item& item : DebugPanel::Recorded()) texts += item.text + "\n";
    return texts;
  };
  Run("FPS");
  TestClock::Frames(8);
  const std::string before = shown();
  EXPECT_THAT(before, HasSubstr("CUR = 8.00"));
  Run("fps");
  TestClock::Frames(8, 0.5f);
  EXPECT_EQ(shown(), "");
  Run("FPS");
  EXPECT_EQ(shown(), before);
}

TEST_F(SystemCommandsTest, PrintsDeviceInformation) {
  const struct {
    int32_t width;
    int32_t height;
    const char* ratio;
  } cases[] = {{1920, 1080, "16:9"}, {1080, 2340, "6:13"},  {2, 398, "1:199"},
               {398, 796, "1:2"},    {401, 802, "401:802"}, {0, 0, "0:0"}};
  for (const auto& example : cases) {
    EXPECT_EQ(SystemCommands::GetRatio(example.width, example.height), example.ratio);
  }
  Device::Facts().memoryMegabytes = 4096;
  Device::Facts().residentBytes = 150'000'000;
  Device::Facts().virtualBytes = 2'000'000'000;
  Files::Replace(Folders::Data() + "/ClientConfig.xml",
                 "<Configuration><AppVersion>1.0</AppVersion><Revision>r0</Revision></Configuration>");
  ClientConfig::Get().Load();
  Run("SystemInfo");
  for (const char* text : {"Screen size 1136x640 dpi 160 res 71:40 ori Landscape", " mem 4,096mb", "Storage free ",
                           "Memory resident 146,484kb virtual 1,953,125kb", "Network internet ", "Game ver 1.0 r0",
                           " plat Android lang "}) {
    EXPECT_EQ(lines.Count(text), 1U) << text << lines.Text();
  }
}

TEST_F(SystemCommandsTest, NumbersMemoryReports) {
  Run("DumpMemory");
  Run("DumpMemory");
  const std::string report = Files::Read(Folders::Files() + "/MemoryReport_1.log");
  EXPECT_THAT(report, HasSubstr("k\n----------------------------\nOBJECTS\n----------------------------\nType: "));
  EXPECT_TRUE(Files::Exists(Folders::Files() + "/MemoryReport_0.log"));
}

TEST_F(SystemCommandsTest, AirplaneModeSimulatesOffline) {
  Run("AirplaneMode true");
  EXPECT_TRUE(Reachability::AlwaysOffline());
  Run("AirplaneMode 0");
  EXPECT_FALSE(Reachability::AlwaysOffline());
}

// Anybody who has one of these ids can act for the player, so only the console may show them.
TEST_F(SystemCommandsTest, DoesNotLogSecrets) {
  LoginIDs::SetCID("secret-contact");
  QVClientPN::Get().PushNotificationRegistered("secret-token");
  CSRCommandProcessor::ProcessCommand("GetLoginIDs");
  Run("GetPNToken");
  EXPECT_EQ(lines.Count("ProfileID: "), 1U);
  EXPECT_EQ(lines.Count("secret"), 0U);
  CSRManager::Get().ShowCSRMenu();
  game.Settle();
  std::string shown;
  for (const Label* label : CSRManager::Get().CsrMenu()->GetAllInChildren<Label>(true)) shown += label->Text();
  EXPECT_THAT(shown, HasSubstr("ContactID: secret-contact"));
  EXPECT_THAT(shown, HasSubstr("PNToken: secret-token"));
}

}  // namespace
}  // namespace qorv
