// Information about the device and its operating system. Most functions call the native plug-in, or its replacement on
// other platforms. Exceptions of the plug-in reach the caller.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

namespace qorv {

class LogSubSystem;

class OS {
 public:
  using TrimMemoryCallback = std::function<void(int32_t a_level)>;
  using LowMemoryCallback = std::function<void()>;
  using WillTerminateCallback = std::function<void()>;
  enum ExtendedAppleDeviceType { Not10thGen, iPhone8, iPhone8Plus, iPhoneX };

  static LogSubSystem& SubSys;

  static std::string GetDeviceName();
  static std::string GetDeviceSignature();  // "system|model"
  static std::string GetVersion();
  static ExtendedAppleDeviceType GetExtendedAppleDeviceType();
  static std::string GetOperatingSystem();  // a name without a version: "Android", "Amazon", "iOS"
  static std::string GetStoreName();        // "Google", "Amazon", "Apple", "Windows" or "Unknown"
  static std::string GetCountryCodeFromSettings();

  // The folder that contains all local files of the client.
  static std::string GetStableFilesDirectory(bool a_suppressEditorSplit = false);
  static bool IsPersistentDataPathSuspect();
  static std::string GetAndroidExternalFilesDirectory();
  static int64_t GetFileSize(const std::string& a_path);  // passes only the file name to the plug-in
  static int64_t EstimateFreeStorageBytes();

  static int64_t GetVirtualSize();       // in bytes
  static int64_t GetResidentSize();      // in bytes
  static int64_t GetSystemMemorySize();  // in megabytes
  static std::string GetAndroidGLVersion();

  // For "PerInstall" or "2", returns an id that is generated once and stored in the preferences. For any other
  // strategy, returns the device's id.
  static std::string GetDeviceId(const std::string& a_strategy);
  static std::string GetAdvertisingId();
  static bool IsAdTrackingEnabled();

  static void VibrateDevice();
  static void OpenSettingsForApp();

  static void SetTrimMemoryCallback(TrimMemoryCallback a_callback);
  static void SetLowMemoryCallback(LowMemoryCallback a_callback);
  static void SetWillTerminateCallback(const WillTerminateCallback& /*a_callback*/) {}  // not supported by the device
};

}  // namespace qorv
