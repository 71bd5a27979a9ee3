#include "platform/instances/ApplicationSettings.h"

#include <algorithm>

#include "platform/instances/ReflectionFile.h"
#include "platform/ports/SettingsPort.h"

namespace qorv {

QORV_DESCRIBE(ApplicationSettings) {}

namespace {

bool IsAppSetting(const TypeInfo& a_type) {
  return a_type.Implements(IAppSettings::StaticType());
}

std::string GetPrefixFromType(const TypeInfo& a_type) {
  const StaticInfo* prefix = a_type.FindStatic("Prefix");
  return prefix ? prefix->get().ToText() : "";
}

// Installs the settings as SettingsPort during static initialisation.
struct Installed {
  Installed() {
    SettingsPort::Install([](const std::string& a_key) {
      const ApplicationSettings* settings = ApplicationSettings::Instance();
      return settings ? settings->Item(a_key) : "";
    });
  }
} s_installed;

}  // namespace

ApplicationSettings::ApplicationSettings() {
  Reload();
}
ApplicationSettings::~ApplicationSettings() = default;

void ApplicationSettings::Reload() {
  m_allSettings.clear();
  for (const TypeInfo* type : ReflectionFile::LoadTypes(ReflectionFileName, &IsAppSetting)) {
    const std::string prefix = GetPrefixFromType(*type);
    if (prefix.empty() || GetSettingInstance(prefix)) continue;
    const Ref<Object> group = type->Create();
    auto* settings = As<IAppSettings>(group.Get());
    if (!settings) continue;
    settings->Load();
    m_allSettings.emplace_back(prefix, InterfaceRef<IAppSettings>(group, settings));
  }
}

bool ApplicationSettings::ExtractGroupAndName(const std::string& a_key, std::string& a_group, std::string& a_name) {
  const size_t dot = a_key.rfind('.');
  const bool isWhole = dot != std::string::npos;
  a_group = isWhole ? a_key.substr(0, dot) : "";
  a_name = isWhole ? a_key.substr(dot + 1) : "";
  return isWhole;
}

IAppSettings* ApplicationSettings::GetSettingInstance(const std::string& a_prefix) const {
  const auto found = std::ranges::find_if(m_allSettings, [&](const auto& a) { return a.first == a_prefix; });
  return found == m_allSettings.end() ? nullptr : found->second.Get();
}

std::vector<IAppSettings*> ApplicationSettings::GetAllSettingsObjects() const {
  std::vector<IAppSettings*> all;
  for (const auto& [prefix, group] : m_allSettings) all.push_back(group.Get());
  return all;
}

std::optional<std::string> ApplicationSettings::Find(const std::string& a_key) const {
  std::string prefix, name;
  ExtractGroupAndName(a_key, prefix, name);
  const IAppSettings* group = GetSettingInstance(prefix);
  return group ? std::optional(group->Item(name)) : std::nullopt;
}

void ApplicationSettings::SetValue(const std::string& a_key, const Value& a_value) {
  std::string prefix, name;
  ExtractGroupAndName(a_key, prefix, name);
  if (auto* group = dynamic_cast<IMutableAppSettings*>(GetSettingInstance(prefix))) {
    group->SetItem(name, a_value.ToText());
  }
}

void ApplicationSettings::PopulateDictionary(std::map<std::string, std::string>& a_map) const {
  for (IAppSettings* group : GetAllSettingsObjects()) group->PopulateDictionary(a_map);
}

bool ApplicationSettings::ValidateSettings() const {
  return std::ranges::all_of(GetAllSettingsObjects(), &IAppSettings::IsValid);
}

}  // namespace qorv
