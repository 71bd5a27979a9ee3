// Information about the device, and actions such as opening a link. Tests and tools can override all values:
// Device::Facts().language = SystemLanguage::German.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "foundation/Object.h"
#include "foundation/events/Event.h"

namespace qorv {

// The names are shown in the program. "Player" is the game, "Editor" a build for editing content.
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
  // The program is the phone client, also on a desktop, where stand-ins replace the phone's plug-ins.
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

  // On a phone, plug-ins provide these values. Here their stand-ins return them (NativeStandIns.h).
  std::string deviceId;  // stays the same on this device
  std::string graphicsVersion = "OpenGL ES 3.0";
  std::string advertisingId;
  bool adTracking = false;
  bool kindle = false;
  bool installedFromAmazon = false;

  // Measured on each call, unless set here.
  std::optional<bool> debuggerAttached;
  std::optional<int64_t> residentBytes;
  std::optional<int64_t> virtualBytes;
  std::optional<BatteryState> batteryState;
  std::optional<float> batteryLevel;  // 0 to 1
};

struct DeviceAction {
  enum Kind { OpenLink, Vibrate, OpenSettings, OpenStorePage, Quit };
  Kind kind;
  std::string what;  // the URL, or the app's package name in the store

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

  // Every action is recorded in Actions(). OpenLink and Quit are also carried out if the game is shown in a window
  // (SetHasPlayer); the others need a phone.
  static void OpenLink(const std::string& a_address);  // accepts http, https, mailto and sms only
  static Event<const std::string&> OnLinkFailed;       // raised if the system cannot open the address
  static void Vibrate();
  static void OpenSettings();
  static void OpenStorePage(const std::string& a_package);
  static Event<> OnStorePageMissing;  // raised by OpenStorePage if the game is shown in a window
  static void Quit();
  static const std::vector<DeviceAction>& Actions();
  static void SetHasPlayer(bool a_hasPlayer);  // called by the window
};

}  // namespace qorv
