#include "platform/device/OS.h"

#include <gtest/gtest.h>

#include "engine/device/Device.h"
#include "engine/device/NativeBridge.h"
#include "engine/frame/Messages.h"
#include "engine/storage/Preferences.h"
#include "foundation/files/Folders.h"
#include "platform/device/NativeStore.h"
#include "platform/ports/SettingsPort.h"

namespace qorv {
namespace {

TEST(OS, ReturnsNamesByPlatform) {
  DeviceFacts& facts = Device::Facts();
  struct Case {
    DevicePlatform platform;
    const char* system;
    const char* store;
  };
  for (const Case& one : {Case{DevicePlatform::Android, "Android", "Google"},
                          {DevicePlatform::IPhonePlayer, "iOS", "Apple"},
                          {DevicePlatform::MacPlayer, "Mac", "Apple"},
                          {DevicePlatform::MacEditor, "OSX", "Unknown"},
                          {DevicePlatform::WindowsStorePlayer, "WindowsStore", "Windows"},
                          {DevicePlatform::WindowsEditor, "Windows", "Unknown"},
                          {DevicePlatform::LinuxPlayer, "Linux", "Unknown"}}) {
    facts.platform = one.platform;
    EXPECT_EQ(OS::GetOperatingSystem(), one.system);
    EXPECT_EQ(OS::GetStoreName(), one.store);
  }
  facts.platform = DevicePlatform::Android;
  facts.kindle = true;
  EXPECT_EQ(OS::GetOperatingSystem(), "Amazon");
  EXPECT_EQ(OS::GetStoreName(), "Google");
  facts.installedFromAmazon = true;
  EXPECT_EQ(OS::GetStoreName(), "Amazon");

  EXPECT_EQ(OS::GetExtendedAppleDeviceType(), OS::Not10thGen);
  facts.model = "iPhone10,6";
  facts.system = "iOS 12";
  EXPECT_EQ(OS::GetExtendedAppleDeviceType(), OS::iPhoneX);
  EXPECT_EQ(OS::GetDeviceSignature(), "iOS 12|iPhone10,6");
}

TEST(OS, CallsPlugIn) {
  EXPECT_EQ(OS::GetStableFilesDirectory(), Folders::Files());
  EXPECT_FALSE(OS::IsPersistentDataPathSuspect());
  EXPECT_GT(OS::EstimateFreeStorageBytes(), 0);
  EXPECT_GT(OS::GetResidentSize(), 0);
  EXPECT_GT(OS::GetSystemMemorySize(), 0);

  std::string asked;
  NativeBridge::Install("com.Felderwyn.player.OS",
                        {{"GetOSDeviceName", [] { return std::string(); }},
                         {"GetOSVersion", [] { return std::string("9"); }},
                         {"GetInternalFilesDirectory", [] { return std::string("/elsewhere"); }},
                         {"GetOSFileSize", [&](const std::string& a_name) { return asked = a_name, int64_t{5} << 32; }},
                         {"GetOSDeviceId", [&](const std::string& a_strategy) { return "id of " + a_strategy; }}});
  Device::Facts().name = "living-room";
  EXPECT_EQ(OS::GetDeviceName(), "living-room");
  EXPECT_EQ(OS::GetVersion(), "9");
  EXPECT_TRUE(OS::IsPersistentDataPathSuspect());
  EXPECT_EQ(OS::GetFileSize("a/b/c.bin"), int64_t{5} << 32);
  EXPECT_EQ(asked, "c.bin");
  EXPECT_THROW(OS::GetAndroidGLVersion(), NativeError);
  for (const std::string strategy : {"Hardened", "Legacy", "perinstall", "1", ""}) {
    EXPECT_EQ(OS::GetDeviceId(strategy), "id of " + strategy);
  }
}

TEST(OS, StoresInstallationIdInPreferences) {
  const std::string id = OS::GetDeviceId("PerInstall");
  EXPECT_EQ(id.size(), 36 + std::string("-InstallID").size());
  EXPECT_TRUE(id.ends_with("-InstallID"));
  EXPECT_EQ(OS::GetDeviceId("PerInstall"), id);
  EXPECT_EQ(OS::GetDeviceId(" 2 "), id);
  Preferences::Delete("FallbackDeviceID");
  EXPECT_NE(OS::GetDeviceId("PerInstall"), id);
}

TEST(OS, GetsAdvertisingIdFromActivity) {
  Device::Facts().advertisingId = "ad";
  Device::Facts().adTracking = true;
  EXPECT_EQ(OS::GetAdvertisingId(), "ad");
  EXPECT_TRUE(OS::IsAdTrackingEnabled());
  NativeBridge::Install("com.Felderwyn.player.FelderwynActivity",
                        {{"getCurrentActivity", [] { return NativeObject(); }}});
  EXPECT_EQ(OS::GetAdvertisingId(), "");
  EXPECT_FALSE(OS::IsAdTrackingEnabled());
}

TEST(OS, CallsBackOnLowMemory) {
  std::vector<int> levels;
  int low = 0;
  OS::SetTrimMemoryCallback([&](int a_level) { levels.push_back(a_level); });
  OS::SetLowMemoryCallback([&] { ++low; });
  for (const char* text : {"60", "much"}) Messages::Send("QVAndroidMemoryEventListener", "HandleTrimMemory", text);
  Messages::Send("QVAndroidMemoryEventListener", "HandleLowMemory", "");
  EXPECT_EQ(levels, std::vector{60});
  EXPECT_EQ(low, 1);
}

TEST(NativeStore, OpensStorePageOfApp) {
  EXPECT_EQ(NativeStore::GetAppleID(), "");
  SettingsPort::Install([](const std::string& a_key) { return "value of " + a_key; });
  EXPECT_EQ(NativeStore::GetAppleID(), "value of proj.iTunesID");

  NativeStore::Open("com.example.game", "");
  Device::Facts().editor = true;
  NativeStore::Open("com.example.other", "");
  OS::OpenSettingsForApp();
  EXPECT_EQ(Device::Actions(), (std::vector<DeviceAction>{{DeviceAction::OpenStorePage, "com.example.game"},
                                                          {DeviceAction::OpenSettings, ""}}));
}

}  // namespace
}  // namespace qorv
