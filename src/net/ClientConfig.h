// The client's read-only configuration: server addresses, application id and version. Loaded from "ClientConfig.xml" in
// the data folder. The file may be encrypted.
#pragma once

#include <concepts>
#include <map>
#include <string>

#include "engine/routines/Routine.h"
#include "foundation/text/Numbers.h"
#include "platform/instances/Singleton.h"

namespace qorv {

class LogSubSystem;

class ClientConfig : public Singleton<ClientConfig> {
  QORV_TYPE(ClientConfig, Singleton<ClientConfig>)
 public:
  static LogSubSystem& SubSys;

  using Singleton::Get;  // otherwise hidden by Get(a_key)

  void OnCreateInstance() override { Load(); }
  void Load();
  void Reset();
  bool IsInitialized() const { return m_initialized; }
  static const ClientConfig* Loaded();            // null until loading has succeeded, and in server processes
  static std::string AppVersion();                // empty when Loaded() returns null
  bool HasFailed() const { return m_hasFailed; }  // the file could not be read

  // Throws std::logic_error before the configuration is loaded. Returns a_default if the key is missing or its value
  // cannot be converted to T.
  template <class T>
  T Get(const std::string& a_key, T a_default = {}) const {
    const std::string* text = Find(a_key);
    if (!text) return a_default;
    if constexpr (std::same_as<T, std::string>) {
      return *text;
    } else {
      T value{};
      return TryParse(*text, value) ? value : a_default;
    }
  }
  std::string Get(const std::string& a_key, const char* a_default = "") const {
    return Get<std::string>(a_key, a_default);
  }

  // Returns the base URL of a platform service, or an empty string if no host is configured.
  std::string GetVeskarURL(const std::string& a_serviceName) const;
  // Returns the version and release to show to the player. If a_checkEnabled is true, returns an empty string when the
  // configuration hides them.
  std::string GetVersionInformation(bool a_checkEnabled) const;

 private:
  static Routine LoadCR(Ref<ClientConfig> a_self);
  const std::string* Find(const std::string& a_key) const;

  std::map<std::string, std::string> m_config;
  bool m_initialized = false;
  bool m_hasFailed = false;
};

}  // namespace qorv
