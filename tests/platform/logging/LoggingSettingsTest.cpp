/*
 * Checks how a settings component narrows the device's log or switches it off. The fixture
 * replaces the native log methods with functions that append method and text to a shared list.
 * Place() then creates the component with given values, and the tests compare what still reaches
 * the list.
 */
#include "platform/logging/LoggingSettings.h"

#include <gtest/gtest.h>

#include "driver/TestClock.h"
#include "engine/device/NativeBridge.h"
#include "foundation/logging/LogSpy.h"
#include "foundation/types/TypeInfo.h"

namespace qorv {

// The lines that the device's log receives: method and text.
static std::vector<std::pair<std::string, std::string>>& Lines() {
  static std::vector<std::pair<std::string, std::string>> lines;
  return lines;
}

struct LoggingSettingsTest : testing::Test {
  TestClock clock;
  LoggingSettingsTest() {
    NativeMethods methods;
    for (const char* method : {"LogInfo", "LogWarning", "LogError", "LogCritical", "LogVerbose", "LogDebug"}) {
      // Capturing the bare pointer is enough, because it refers to a string literal that outlives
      // the loop.
      methods.emplace_back(
          method, [method](const std::string&, const std::string& a_text) { Lines().emplace_back(method, a_text); });
    }
    NativeBridge::Install("com.Felderwyn.player.AndroidLogger", std::move(methods));
  }
  static void Place(LogLevel a_level, const char* a_filter, bool a_off) {
    SceneObject* object = SceneObject::New("settings");
    // Keeps the component from starting until its fields are set, so that it reads these values
    // and not its defaults.
    object->SetActive(false);
    Component* settings = object->Add<LoggingSettings>();
    const TypeInfo& type = settings->Type();
    // The fields are found by name at run time: renaming one in LoggingSettings still compiles,
    // but breaks this helper.
    type.FindField("m_debugLogLevel")->Set(settings, a_level);
    type.FindField("m_debugFilter")->Set(settings, a_filter);
    type.FindField("m_uninstallEditorDebugReactor")->Set(settings, a_off);
    object->SetActive(true);
  }
};

TEST_F(LoggingSettingsTest, LimitsDeviceLogToListedChannels) {
  LogSubSystem& patching = LogSubSystem::Create("Patching");
  LogSubSystem& map = LogSubSystem::Create("WorldMap");
  log::Final(map.DebugMed() + "before");
  // A line now has to pass both tests: Status is below Warning, and WorldMap is not in the list
  // even though Abort is high enough.
  Place(LogLevel::Warning, "Patching; Other", false);
  log::Final(patching.Status() + "too low");
  log::Final(patching.Abort() + "now");
  log::Final(map.Abort() + "not listed");
  EXPECT_EQ(Lines(), (std::vector<std::pair<std::string, std::string>>{{"LogDebug", "[DBGM] WorldMap: before"},
                                                                       {"LogCritical", "[ABOR] Patching: now"}}));
}

TEST_F(LoggingSettingsTest, SwitchesDeviceLogOff) {
  LogSubSystem& channel = LogSubSystem::Create("Any");
  Place(LogLevel::Error, "", true);
  // Activation does not remove the device log at once, so this line is still recorded; after one
  // frame the next one is not.
  log::Final(channel.Error() + "still on");
  clock.Frames(1);
  log::Final(channel.Abort() + "off");
  EXPECT_EQ(Lines().size(), 1u);
}

TEST_F(LoggingSettingsTest, FormatsStackTraceByLine) {
  // The length is given because the text contains null characters, at which a plain literal would
  // end. Each line takes 7 characters and a null, so two lines make 16.
  EXPECT_EQ(LogSpy::FormatStack("one\ntwo\n"), std::string("--> one\0--> two\0", 16));
}

}  // namespace qorv
