// The client's fixed configuration: a table of texts from "ClientConfig.xml" in the program's data folder. It names the
// servers, the application and its version. The file may be enciphered.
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

  void OnCreateInstance() override { Load(); }
  void Load();
  void Reset();
  bool IsInitialized() const { return m_initialized; }
  static const ClientConfig* Loaded();            // none before that, and in the server's own processes
  bool HasFailed() const { return m_hasFailed; }  // the file could not be read

  // Throws before the configuration is loaded. A text that does not fit the type counts as missing.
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

  // The base address of a service of the platform; empty when no host is named.
  std::string GetVeskarURL(const std::string& a_serviceName) const;
  // Version and release, for the player's eyes. Empty when it is to be hidden and a_checkEnabled.
  std::string GetVersionInformation(bool a_checkEnabled) const;

 private:
  static Routine LoadCR(Ref<ClientConfig> a_self);
  const std::string* Find(const std::string& a_key) const;

  std::map<std::string, std::string> m_config;
  bool m_initialized = false;
  bool m_hasFailed = false;
};

}  // namespace qorv
