// What the program knows about the device it runs on, and what it asks the device to do. Everything can be set, by
// tests and by the options of the program: Device::Facts().language = SystemLanguage::German.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "foundation/Object.h"

namespace qorv {

// Named as the program shows them; "Player" is a build that plays, "Editor" one that edits content.
enum class DevicePlatform {
  Android,
  IPhonePlayer,
  MacPlayer,
  MacEditor,
  WindowsPlayer,
  WindowsStorePlayer,
  WindowsEditor,
  LinuxPlayer,
  LinuxEditor,
};
QORV_ENUM(DevicePlatform)

enum class SystemLanguage {
  Unknown,
  Chinese,
  English,
  French,
  German,
  Italian,
  Japanese,
  Korean,
  Portuguese,
  Russian,
  Spanish,
};
QORV_ENUM(SystemLanguage)

enum class BatteryState { Unknown, Charging, Discharging, NotCharging, Full };
QORV_ENUM(BatteryState)

struct DeviceFacts {
  // The client is the one for phones; on a desktop stand-ins take the place of the phone's plug-ins.
  DevicePlatform platform = DevicePlatform::Android;
  bool playing = true;
  bool editor = false;
  bool debugBuild = false;

  std::string name;           // "living-room"
  std::string model;          // "Standard PC"
  std::string system;         // "Linux 6.1.0 x86_64"
  std::string systemVersion;  // "6.1.0"
  SystemLanguage language = SystemLanguage::Unknown;
  std::string countryCode;  // "DE"
  int32_t memoryMegabytes = 0;
  std::string engineName = "Qorv Engine";
  std::string engineVersion = "1.0";

  // What the phone's plug-ins know beside that.
  std::string deviceId;  // stays the same on this device
  std::string graphicsVersion = "OpenGL ES 3.0";
  std::string advertisingId;
  bool adTracking = false;
  bool kindle = false;
  bool installedFromAmazon = false;

  // Measured when asked for, unless set.
  std::optional<bool> debuggerAttached;
  std::optional<int64_t> residentBytes;
  std::optional<int64_t> virtualBytes;
  std::optional<BatteryState> batteryState;
  std::optional<float> batteryLevel;  // 0 to 1
};

struct DeviceAction {
  enum Kind { OpenLink, Vibrate, OpenSettings, OpenStorePage, Quit };
  Kind kind;
  std::string what;  // the address or the name of the program in the store

  bool operator==(const DeviceAction&) const = default;
};

class Device {
 public:
  static DeviceFacts& Facts();

  static bool DebuggerAttached();
  static int64_t ResidentBytes();
  static int64_t VirtualBytes();
  static qorv::BatteryState BatteryState();
  static float BatteryLevel();

  // Each action is recorded, and carried out only when a player sits in front of a window.
  static void OpenLink(const std::string& a_address);  // http, https, mailto and sms; any other is refused
  static void Vibrate();
  static void OpenSettings();
  static void OpenStorePage(const std::string& a_package);
  static void Quit();
  static const std::vector<DeviceAction>& Actions();
  static void SetHasPlayer(bool a_hasPlayer);  // said by the window
};

}  // namespace qorv
