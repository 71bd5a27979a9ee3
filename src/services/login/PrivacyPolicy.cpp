#include "services/login/PrivacyPolicy.h"

#include <unistd.h>

#include <algorithm>
#include <stdexcept>

#include "engine/net/Url.h"
#include "engine/net/WebRequest.h"
#include "engine/storage/Preferences.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "foundation/logging/Log.h"
#include "foundation/text/Fill.h"
#include "foundation/text/Numbers.h"
#include "foundation/text/String_Extension.h"
#include "foundation/types/Describe.h"
#include "localisation/QVLocale.h"
#include "net/ClientConfig.h"
#include "platform/device/OS.h"
#include "platform/tasks/Runnable.h"

namespace qorv {

QORV_DESCRIBE(PrivacyPolicy) {}

LogSubSystem& PrivacyPolicy::SubSys = LogSubSystem::Create("PrivacyPolicy");

static constexpr const char* c_key = "PrivacyPolicyOptIn";

// --- Settings ---

void PrivacyPolicy::Load() {
  Runnable::Run(LoadCR(this), "PrivacyPolicyLoad");
}

void PrivacyPolicy::LoadLocal() {
  Stepper loading(LoadCR(this));
  while (loading.Step()) {
    while (!loading.WaitsFor().IsOver()) {
      ::usleep(1000);
      WebRequest::UpdateAll();
    }
  }
}

Routine PrivacyPolicy::LoadCR(Ref<PrivacyPolicy> a_self) {
  a_self->m_URLTemplate = a_self->m_optOutURL = "";
  a_self->m_requiredRegionsInfo.clear();
  a_self->m_initialized = a_self->m_hasFailed = false;
  const std::string path = Folders::Data() + "/PrivacyPolicySettings.txt";
  std::string text, problem;
  if (path.find("://") != std::string::npos) {  // the file is inside the application package
    const Ref<WebRequest> request = WebRequest::Fetch(path);
    co_await Done(request);
    text = request->Text();
    problem = request->Error();
  } else {
    try {
      text = Files::Read(path);
    } catch (const FileError& error) {
      problem = error.what();
    }
  }
  if (!problem.empty()) {
    log::Final(SubSys.Error() + "There are no settings of the privacy policy: " + problem);
    a_self->m_hasFailed = true;
    co_return;
  }
  std::vector<std::string> lines = String_Extension::Split(std::move(text), {"\r\n", "\n"});
  lines.resize(std::max<size_t>(lines.size(), 2));
  a_self->m_URLTemplate = lines[0];
  a_self->m_optOutURL = lines[1];
  for (size_t i = 2; i < lines.size(); ++i) {
    const std::vector<std::string_view> parts = String_Extension::Split(std::string_view(lines[i]), ":");
    int32_t version = 0;
    if (parts.size() == 2 && TryParse(parts[1], version)) {
      a_self->m_requiredRegionsInfo.emplace(std::string(parts[0]), version);
    }
  }
  a_self->m_initialized = true;
}

const PrivacyPolicy& PrivacyPolicy::Loaded() {
  const PrivacyPolicy* policy = Instance();
  if (!policy || !policy->m_initialized) throw std::logic_error("Privacy policy settings not yet loaded!");
  return *policy;
}

std::string PrivacyPolicy::GetPrivacyPolicyURL() {
  std::string url = Loaded().m_URLTemplate;
  constexpr std::string_view c_place = "{LOCALE}";
  const std::string& locale = QVLocale::Get().IsoCode();
  for (size_t at = url.find(c_place); at != std::string::npos; at = url.find(c_place, at + locale.size())) {
    url.replace(at, c_place.size(), locale);
  }
  return url;
}

int32_t PrivacyPolicy::RequiredVersion() const {
  const auto found = m_requiredRegionsInfo.find(OS::GetCountryCodeFromSettings());
  return found == m_requiredRegionsInfo.end() ? 0 : found->second;
}

// --- Consent ---

namespace {

// The versions that the player has accepted, by country. Stored as "US=1;DE=2".
struct Consents {
  std::vector<std::string> entries;
  size_t own = 0;        // index of the current country; entries.size() if it is missing
  int32_t version = -1;  // accepted version in the current country; -1: none
  bool HasOwn() const { return own < entries.size(); }

  explicit Consents(const std::string& a_region) {
    const std::string stored = Preferences::Get(c_key, "");
    if (!stored.empty()) entries = String_Extension::Split(std::string(stored), ";");
    while (own < entries.size() && !entries[own].starts_with(a_region)) ++own;
    if (!HasOwn()) return;
    version = 0;
    if (entries[own].size() > a_region.size()) {
      TryParse(std::string_view(entries[own]).substr(a_region.size() + 1), version);
    }
  }
};

}  // namespace

bool PrivacyPolicy::HasOptedIn(bool& a_updateRequired) {
  const int32_t required = Loaded().RequiredVersion();
  const Consents consents(OS::GetCountryCodeFromSettings());
  a_updateRequired = required > 0 && consents.version < required;
  return consents.HasOwn();
}

bool PrivacyPolicy::OptIn() {
  const int32_t required = Loaded().RequiredVersion();
  const std::string region = OS::GetCountryCodeFromSettings();
  Consents consents(region);
  if (required <= 0 || consents.version >= required) return false;
  if (!consents.HasOwn()) consents.entries.emplace_back();
  consents.entries[consents.own] = Fill("{0}={1}", region, required);
  std::string stored;
  for (const std::string& entry : consents.entries) {
    if (!stored.empty()) stored += ';';
    stored += entry;
  }
  Preferences::Set(c_key, stored);
  s_isWithdrawn = false;
  return true;
}

bool PrivacyPolicy::OptOut() {
  s_isWithdrawn = true;
  const bool wasOptedIn = Preferences::Has(c_key);
  const PrivacyPolicy* policy = Instance();
  if (policy && !policy->m_optOutURL.empty()) {
    Runnable::Run(SendOptOutCR(policy->m_optOutURL, wasOptedIn), "PrivacyPolicySendOptOut");
  }
  if (wasOptedIn) {
    Preferences::Delete(c_key);
    Preferences::Save();  // the player closes the game next, possibly by force
  }
  return wasOptedIn;
}

// The response is ignored.
Routine PrivacyPolicy::SendOptOutCR(std::string a_url, bool a_hadOptedIn) {
  const ClientConfig& config = ClientConfig::Get();
  co_await While([&config] { return !config.IsInitialized() && !config.HasFailed(); });
  const std::string appID = config.IsInitialized() ? config.Get("AppID") : "";
  const std::string url =
      Fill("{0}?appId={1}&storeName={2}&region={3}&locale={4}&hadOptedIn={5}", a_url, EscapeUrl(appID),
           EscapeUrl(OS::GetStoreName()), EscapeUrl(OS::GetCountryCodeFromSettings()),
           EscapeUrl(QVLocale::Get().IsoCode()), a_hadOptedIn ? "true" : "false");
  co_await Done(WebRequest::Get(url));
}

}  // namespace qorv
