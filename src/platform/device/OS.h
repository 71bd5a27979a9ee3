// The one place where the client asks the device about itself. What it answers comes from the maker's plug-in on the
// phone, or from what stands in for it; an error of the plug-in reaches the caller.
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

  // Every local file of the client lies below this folder.
  static std::string GetStableFilesDirectory(bool a_suppressEditorSplit = false);
  static bool IsPersistentDataPathSuspect();
  static std::string GetAndroidExternalFilesDirectory();
  static int64_t GetFileSize(const std::string& a_path);  // the plug-in is told the name alone
  static int64_t EstimateFreeStorageBytes();

  static int64_t GetVirtualSize();  // bytes, as the next
  static int64_t GetResidentSize();
  static int64_t GetSystemMemorySize();  // megabytes
  static std::string GetAndroidGLVersion();

  // "PerInstall" (or "2") gives an id that is made once and lasts as long as the preferences. For all others the device
  // is asked.
  static std::string GetDeviceId(const std::string& a_strategy);
  static std::string GetAdvertisingId();
  static bool IsAdTrackingEnabled();

  static void VibrateDevice();
  static void OpenSettingsForApp();

  static void SetTrimMemoryCallback(TrimMemoryCallback a_callback);
  static void SetLowMemoryCallback(LowMemoryCallback a_callback);
  static void SetWillTerminateCallback(const WillTerminateCallback& /*a_callback*/) {}  // the phone does not tell
};

}  // namespace qorv
