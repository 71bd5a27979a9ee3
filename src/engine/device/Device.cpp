#include "engine/device/Device.h"

#include <spawn.h>
#include <sys/utsname.h>
#include <sys/wait.h>
#include <unistd.h>

#include <charconv>
#include <cstdlib>
#include <string_view>
#include <thread>
#include <utility>

#include "engine/frame/FrameLoop.h"
#include "engine/frame/MainThread.h"
#include "engine/net/Url.h"
#include "engine/storage/Preferences.h"
#include "foundation/files/Cipher.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "foundation/logging/Log.h"
#include "foundation/text/Letters.h"
#include "foundation/types/Describe.h"

namespace qorv {
namespace {

LogSubSystem& SubSys() {
  static LogSubSystem& channel = LogSubSystem::Create("Device", LogLevel::All);
  return channel;
}

std::string ReadSystemFile(const std::string& a_path) {
  try {
    return std::string(Trim(Files::Read(a_path)));
  } catch (const FileError&) {
    return {};
  }
}

// Returns language and country of the environment's locale: "de" and "DE" for "de_DE.UTF-8".
std::pair<std::string, std::string> FindLocale() {
  for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
    const char* value = std::getenv(name);
    if (!value || !*value) continue;
    std::string_view locale = value;
    locale = locale.substr(0, locale.find_first_of(".@"));
    size_t cut = std::min(locale.find('_'), locale.size());
    return {std::string(locale.substr(0, cut)), std::string(locale.substr(std::min(cut + 1, locale.size())))};
  }
  return {};
}

SystemLanguage LanguageOf(std::string_view a_code) {
  constexpr std::pair<std::string_view, SystemLanguage> languages[] = {
      {"zh", SystemLanguage::Chinese}, {"en", SystemLanguage::English},    {"fr", SystemLanguage::French},
      {"de", SystemLanguage::German},  {"it", SystemLanguage::Italian},    {"ja", SystemLanguage::Japanese},
      {"ko", SystemLanguage::Korean},  {"pt", SystemLanguage::Portuguese}, {"ru", SystemLanguage::Russian},
      {"es", SystemLanguage::Spanish}};
  for (auto [code, language] : languages) {
    if (code == a_code) return language;
  }
  return SystemLanguage::Unknown;
}

// Returns a random id for machines that have none. It is also stored outside of the preferences, so that it survives
// their loss.
std::string DrawnMachineId() {
  const std::string copy = Folders::Cache() + "/MachineId";
  std::string machine = Preferences::Get("MachineId", ReadSystemFile(copy));
  if (machine.empty()) machine = Cipher::NewGuid();
  Preferences::Set("MachineId", machine);
  try {
    Files::Replace(copy, machine);
  } catch (const FileError& error) {
    log::Final(SubSys().Warning() + error.what());
  }
  return machine;
}

// An unlinked player account can only be found by this id. Every data folder gets an id of its own, so that two users
// of one machine do not share an account, and keeps it when it is moved. The machine's id is hashed because it must not
// leave the machine.
std::string FindDeviceId() {
  if (std::string kept = Preferences::Get("DeviceId", ""); !kept.empty()) return kept;
  std::string machine = ReadSystemFile("/etc/machine-id");
  if (machine.empty()) machine = DrawnMachineId();
  // The first versions did not store the id, and calculated it without the folder. If one of them was played here,
  // there already is a contact id.
  if (Preferences::Get("CID", "").empty()) machine += " " + Folders::Files();
  std::string id;
  for (uint8_t byte : Cipher::Sha1("device " + machine)) {
    id += "0123456789abcdef"[byte >> 4];
    id += "0123456789abcdef"[byte & 15];
  }
  Preferences::Set("DeviceId", id);
  return id;
}

DeviceFacts Find() {
  DeviceFacts facts;
  utsname system{};
  ::uname(&system);
  facts.name = system.nodename;
  facts.model = ReadSystemFile("/sys/devices/virtual/dmi/id/product_name");
  if (facts.model.empty()) facts.model = system.machine;
  facts.system = std::string(system.sysname) + " " + system.release + " " + system.machine;
  facts.systemVersion = system.release;
  auto [language, country] = FindLocale();
  facts.language = LanguageOf(language);
  facts.countryCode = country;
  facts.memoryMegabytes = static_cast<int32_t>((int64_t{::sysconf(_SC_PHYS_PAGES)} * ::sysconf(_SC_PAGESIZE)) >> 20);
  facts.deviceId = FindDeviceId();
  return facts;
}

// "/proc/self/statm" contains page counts: first the total size of the program, then the resident size.
int64_t MeasureMemory(bool a_resident) {
  std::string counts = ReadSystemFile("/proc/self/statm");
  size_t start = a_resident ? counts.find(' ') + 1 : 0;
  int64_t pages = 0;
  std::from_chars(counts.data() + start, counts.data() + counts.size(), pages);
  return pages * ::sysconf(_SC_PAGESIZE);
}

std::string ReadBattery(const char* a_what) {
  const std::string folder = "/sys/class/power_supply";
  if (!Files::Exists(folder)) return {};
  for (const std::string& supply : Files::List(folder)) {
    if (supply.starts_with("BAT")) return ReadSystemFile(folder + "/" + supply + "/" + a_what);
  }
  return {};
}

std::vector<DeviceAction> s_actions;
bool s_hasPlayer = false;

// Passes the address as a single argument, without a shell.
void OpenWithSystem(const std::string& a_address) {
  std::string program = "xdg-open";
  std::string address = a_address;
  char* arguments[] = {program.data(), address.data(), nullptr};
  // In its own session, because Ctrl-C in the game's terminal must not close the browser.
  posix_spawnattr_t attributes;
  ::posix_spawnattr_init(&attributes);
  ::posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSID);
  // The browser may run longer than the game, so it must not inherit files and locks.
  posix_spawn_file_actions_t actions;
  ::posix_spawn_file_actions_init(&actions);
  ::posix_spawn_file_actions_addclosefrom_np(&actions, STDERR_FILENO + 1);
  pid_t opener = 0;
  const int error = ::posix_spawnp(&opener, "xdg-open", &actions, &attributes, arguments, environ);
  ::posix_spawn_file_actions_destroy(&actions);
  if (error) log::Final(SubSys().Error() + "Links cannot be opened: " + std::generic_category().message(error));
  std::thread([opener, status = error, a_address]() mutable {
    if (status == 0) ::waitpid(opener, &status, 0);
    if (status != 0) MainThread::Post([a_address] { Device::OnLinkFailed.Raise(a_address); });
  }).detach();
}

void Act(DeviceAction::Kind a_kind, const std::string& a_what = {}) {
  s_actions.push_back({a_kind, a_what});
  if (s_hasPlayer && a_kind == DeviceAction::OpenLink) OpenWithSystem(a_what);
  if (s_hasPlayer && a_kind == DeviceAction::Quit) FrameLoop::Quit();
}

}  // namespace

QORV_DESCRIBE_ENUM(DevicePlatform) {
  QORV_MEMBERS(DevicePlatform, Android, IPhonePlayer, MacPlayer, MacEditor, WindowsPlayer, WindowsStorePlayer,
               WindowsEditor, LinuxPlayer, LinuxEditor);
}
QORV_DESCRIBE_ENUM(SystemLanguage) {
  QORV_MEMBERS(SystemLanguage, Unknown, Chinese, English, French, German, Italian, Japanese, Korean, Portuguese,
               Russian, Spanish);
}
QORV_DESCRIBE_ENUM(BatteryState) {
  QORV_MEMBERS(BatteryState, Unknown, Charging, Discharging, NotCharging, Full);
}

constinit Event<const std::string&> Device::OnLinkFailed;
constinit Event<> Device::OnStorePageMissing;

DeviceFacts& Device::Facts() {
  static DeviceFacts facts = Find();
  return facts;
}

bool Device::DebuggerAttached() {
  if (Facts().debuggerAttached) return *Facts().debuggerAttached;
  std::string status = ReadSystemFile("/proc/self/status");
  size_t tracer = status.find("TracerPid:\t");
  return tracer != std::string::npos && status[tracer + 11] != '0';
}

int64_t Device::ResidentBytes() {
  return Facts().residentBytes ? *Facts().residentBytes : MeasureMemory(true);
}
int64_t Device::VirtualBytes() {
  return Facts().virtualBytes ? *Facts().virtualBytes : MeasureMemory(false);
}

BatteryState Device::BatteryState() {
  if (Facts().batteryState) return *Facts().batteryState;
  std::string status = ReadBattery("status");
  if (status == "Charging") return BatteryState::Charging;
  if (status == "Discharging") return BatteryState::Discharging;
  if (status == "Not charging") return BatteryState::NotCharging;
  if (status == "Full") return BatteryState::Full;
  return BatteryState::Unknown;
}

float Device::BatteryLevel() {
  if (Facts().batteryLevel) return *Facts().batteryLevel;
  std::string capacity = ReadBattery("capacity");
  int percent = 100;
  std::from_chars(capacity.data(), capacity.data() + capacity.size(), percent);
  return static_cast<float>(percent) / 100;
}

void Device::OpenLink(const std::string& a_address) {
  std::optional<Url> url = Url::Parse(a_address);
  if (url && (url->IsWeb() || url->Scheme() == "mailto" || url->Scheme() == "sms")) {
    Act(DeviceAction::OpenLink, url->Text());
  } else {
    log::Final(SubSys().Warning() + "The link was not opened: only http, https, mailto and sms are allowed");
  }
}

void Device::Vibrate() {
  Act(DeviceAction::Vibrate);
}
void Device::OpenSettings() {
  Act(DeviceAction::OpenSettings);
}
void Device::OpenStorePage(const std::string& a_package) {
  Act(DeviceAction::OpenStorePage, a_package);
  if (s_hasPlayer) OnStorePageMissing.Raise();
}
void Device::Quit() {
  Act(DeviceAction::Quit);
}
const std::vector<DeviceAction>& Device::Actions() {
  return s_actions;
}
void Device::SetHasPlayer(bool a_hasPlayer) {
  s_hasPlayer = a_hasPlayer;
}

}  // namespace qorv
