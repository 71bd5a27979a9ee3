#include "engine/device/NativeStandIns.h"

#include <cstdio>

#include "engine/device/Device.h"
#include "engine/storage/Files.h"
#include "engine/storage/Folders.h"
#include "engine/types/Describe.h"

namespace qorv {

class DeviceStandIn final : public Object {
  QORV_TYPE(DeviceStandIn, Object)
 public:
  std::string GetOSDeviceName() { return Device::Facts().name; }
  std::string GetOSVersion() { return Device::Facts().systemVersion; }
  std::string GetCountryCode() { return Device::Facts().countryCode; }
  std::string GetOSGLVersion() { return Device::Facts().graphicsVersion; }
  std::string GetOSDeviceId(const std::string& /*a_strategy*/) { return Device::Facts().deviceId; }
  bool IsKindle() { return Device::Facts().kindle; }
  bool InstalledFromAmazon() { return Device::Facts().installedFromAmazon; }
  int64_t GetVirtualSize() { return Device::VirtualBytes(); }
  int64_t GetResidentSize() { return Device::ResidentBytes(); }

  std::string GetInternalFilesDirectory() { return Folders::Files(); }
  std::string GetExternalFilesDirectory() { return Folders::External(); }
  int64_t GetFreeStorageBytes(const std::string& a_folder) { return Files::FreeBytes(a_folder); }
  // Of a file that was shipped or stored; 0 for any other.
  int64_t GetOSFileSize(const std::string& a_name) {
    for (const std::string& folder : {Folders::Data(), Folders::Files()}) {
      std::string path = Files::Join(folder, a_name);
      if (Files::Exists(path)) return Files::Size(path);
    }
    return 0;
  }

  void OpenAppSettings() { Device::OpenSettings(); }
  void OpenAppStore(const std::string& a_package) { Device::OpenStorePage(a_package); }
};
QORV_DESCRIBE(DeviceStandIn) {
  type.Method("GetOSDeviceName", &Self::GetOSDeviceName);
  type.Method("GetOSVersion", &Self::GetOSVersion);
  type.Method("IsKindle", &Self::IsKindle);
  type.Method("GetCountryCode", &Self::GetCountryCode);
  type.Method("InstalledFromAmazon", &Self::InstalledFromAmazon);
  type.Method("GetOSFileSize", &Self::GetOSFileSize);
  type.Method("GetVirtualSize", &Self::GetVirtualSize);
  type.Method("GetFreeStorageBytes", &Self::GetFreeStorageBytes);
  type.Method("GetInternalFilesDirectory", &Self::GetInternalFilesDirectory);
  type.Method("GetResidentSize", &Self::GetResidentSize);
  type.Method("GetOSDeviceId", &Self::GetOSDeviceId);
  type.Method("GetExternalFilesDirectory", &Self::GetExternalFilesDirectory);
  type.Method("GetOSGLVersion", &Self::GetOSGLVersion);
  type.Method("OpenAppSettings", &Self::OpenAppSettings);
  type.Method("OpenAppStore", &Self::OpenAppStore);
}

class LoggerStandIn final : public Object {
  QORV_TYPE(LoggerStandIn, Object)
 public:
  void Write(const std::string& a_tag, const std::string& a_message) {
    std::fprintf(stderr, "%s: %s\n", a_tag.c_str(), a_message.c_str());
  }
};
QORV_DESCRIBE(LoggerStandIn) {
  for (const char* name : {"LogVerbose", "LogDebug", "LogInfo", "LogWarning", "LogError", "LogCritical"}) {
    type.Method(name, &Self::Write);
  }
}

class ActivityStandIn final : public Object {
  QORV_TYPE(ActivityStandIn, Object)
 public:
  Ref<Object> GetCurrentActivity() { return this; }
  std::string GetAdvertisingId() { return Device::Facts().advertisingId; }
  bool IsAdTrackingEnabled() { return Device::Facts().adTracking; }
};
QORV_DESCRIBE(ActivityStandIn) {
  type.Method("getCurrentActivity", &Self::GetCurrentActivity);
  type.Method("GetAdvertisingId", &Self::GetAdvertisingId);
  type.Method("IsAdTrackingEnabled", &Self::IsAdTrackingEnabled);
}

std::map<std::string, Ref<Object>> MakeNativeStandIns() {
  return {{"com.Felderwyn.player.OS", New<DeviceStandIn>()},
          {"com.Felderwyn.player.AndroidLogger", New<LoggerStandIn>()},
          {"com.Felderwyn.player.FelderwynActivity", New<ActivityStandIn>()}};
}

}  // namespace qorv
