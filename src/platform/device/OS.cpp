#include "platform/device/OS.h"

#include "engine/device/Device.h"
#include "engine/device/NativeBridge.h"
#include "engine/storage/Preferences.h"
#include "foundation/files/Cipher.h"
#include "foundation/files/Folders.h"
#include "foundation/logging/Log.h"
#include "foundation/text/Letters.h"
#include "foundation/text/Numbers.h"
#include "foundation/types/TypeInfo.h"
#include "platform/device/AndroidMemoryEventListener.h"

namespace qorv {

LogSubSystem& OS::SubSys = LogSubSystem::Create("OS", LogLevel::All, LogLevel::Status);

namespace {

template <class Result = std::string, class... Arguments>
Result Ask(const char* a_method, const Arguments&... a_arguments) {
  static const NativeObject androidOS = NativeBridge::Class("com.Felderwyn.player.OS");
  return androidOS.Call<Result>(a_method, a_arguments...);
}

// Returns null while the app has no activity.
NativeObject CurrentActivity() {
  return NativeBridge::Class("com.Felderwyn.player.FelderwynActivity").Call<NativeObject>("getCurrentActivity");
}

}  // namespace

std::string OS::GetDeviceName() {
  const std::string name = Ask("GetOSDeviceName");
  return name.empty() ? Device::Facts().name : name;
}

std::string OS::GetDeviceSignature() {
  return Device::Facts().system + "|" + Device::Facts().model;
}

std::string OS::GetVersion() {
  const std::string version = Ask("GetOSVersion");
  return version.empty() ? Device::Facts().systemVersion : version;
}

OS::ExtendedAppleDeviceType OS::GetExtendedAppleDeviceType() {
  const std::string& model = Device::Facts().model;
  if (model == "iPhone10,1" || model == "iPhone10,4") return iPhone8;
  if (model == "iPhone10,2" || model == "iPhone10,5") return iPhone8Plus;
  if (model == "iPhone10,3" || model == "iPhone10,6") return iPhoneX;
  return Not10thGen;
}

std::string OS::GetOperatingSystem() {
  const DevicePlatform platform = Device::Facts().platform;
  switch (platform) {
    case DevicePlatform::MacEditor:
      return "OSX";
    case DevicePlatform::WindowsEditor:
      return "Windows";
    case DevicePlatform::IPhonePlayer:
      return "iOS";
    case DevicePlatform::Android:
      return Ask<bool>("IsKindle") ? "Amazon" : "Android";
    default:
      break;
  }
  std::string name = Value(platform).ToText();
  if (const size_t at = name.find("Player"); at != name.npos) name.erase(at, 6);
  return name;
}

std::string OS::GetStoreName() {
  switch (Device::Facts().platform) {
    case DevicePlatform::Android:
      return Ask<bool>("InstalledFromAmazon") ? "Amazon" : "Google";
    case DevicePlatform::IPhonePlayer:
    case DevicePlatform::MacPlayer:
      return "Apple";
    case DevicePlatform::WindowsPlayer:
    case DevicePlatform::WindowsStorePlayer:
      return "Windows";
    default:
      return "Unknown";
  }
}

std::string OS::GetCountryCodeFromSettings() {
  return Ask("GetCountryCode");
}

std::string OS::GetStableFilesDirectory(bool /*a_suppressEditorSplit*/) {
  return Ask("GetInternalFilesDirectory");
}
bool OS::IsPersistentDataPathSuspect() {
  return GetStableFilesDirectory() != Folders::Files();
}
std::string OS::GetAndroidExternalFilesDirectory() {
  return Ask("GetExternalFilesDirectory");
}
int64_t OS::GetFileSize(const std::string& a_path) {
  return Ask<int64_t>("GetOSFileSize", a_path.substr(a_path.rfind('/') + 1));
}
int64_t OS::EstimateFreeStorageBytes() {
  return Ask<int64_t>("GetFreeStorageBytes", GetStableFilesDirectory());
}

int64_t OS::GetVirtualSize() {
  return Ask<int64_t>("GetVirtualSize");
}
int64_t OS::GetResidentSize() {
  return Ask<int64_t>("GetResidentSize");
}
int64_t OS::GetSystemMemorySize() {
  return Device::Facts().memoryMegabytes;
}
std::string OS::GetAndroidGLVersion() {
  return Ask("GetOSGLVersion");
}

std::string OS::GetDeviceId(const std::string& a_strategy) {
  const std::string_view strategy = Trim(a_strategy);
  int32_t number;
  if (strategy != "PerInstall" && !(TryParse(strategy, number) && number == 2)) return Ask("GetOSDeviceId", a_strategy);

  constexpr const char* c_key = "FallbackDeviceID";
  if (!Preferences::Has(c_key)) {
    Preferences::Set(c_key, Cipher::NewGuid() + "-InstallID");
    Preferences::Save();  // saved at once, because an account may be linked to this id
  }
  return Preferences::Get(c_key, "");
}

std::string OS::GetAdvertisingId() {
  const NativeObject activity = CurrentActivity();
  return activity ? activity.Call<std::string>("GetAdvertisingId") : "";
}
bool OS::IsAdTrackingEnabled() {
  const NativeObject activity = CurrentActivity();
  return activity && activity.Call<bool>("IsAdTrackingEnabled");
}

void OS::VibrateDevice() {
  Device::Vibrate();
}
void OS::OpenSettingsForApp() {
  Ask<void>("OpenAppSettings");
}

void OS::SetTrimMemoryCallback(TrimMemoryCallback a_callback) {
  if (auto* listener = AndroidMemoryEventListener::Instance()) {
    listener->RegisterTrimMemoryCallback(std::move(a_callback));
  }
}
void OS::SetLowMemoryCallback(LowMemoryCallback a_callback) {
  if (auto* listener = AndroidMemoryEventListener::Instance())
    listener->RegisterLowMemoryCallback(std::move(a_callback));
}

}  // namespace qorv
