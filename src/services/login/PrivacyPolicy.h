// Where the player has to agree to the privacy policy, in which version, and whether he has. What a region requires
// stands in "PrivacyPolicySettings.txt" of the program's data folder: the address of the policy, that to which
// withdrawn consents are told, then lines like "DE:2".
#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "engine/routines/Routine.h"
#include "platform/instances/Singleton.h"

namespace qorv {

class LogSubSystem;

class PrivacyPolicy : public Singleton<PrivacyPolicy> {
  QORV_TYPE(PrivacyPolicy, Singleton<PrivacyPolicy>)
 public:
  static LogSubSystem& SubSys;

  void OnCreateInstance() override { Load(); }
  virtual void Load();
  void LoadLocal();  // returns when it is loaded
  bool IsInitialized() const { return m_initialized; }
  bool HasFailed() const { return m_hasFailed; }  // the file could not be read

  // By country codes.
  const std::map<std::string, int32_t>& GetRequiredRegionsInfo() const { return m_requiredRegionsInfo; }
  const std::string& GetURLTemplate() const { return m_URLTemplate; }
  const std::string& GetOptOutURL() const { return m_optOutURL; }

  // --- These throw before the settings are loaded ---
  static std::string GetPrivacyPolicyURL();  // in the player's language; empty when there is none
  // Whether he ever agreed in this region. Required: to a newer version than that.
  static bool HasOptedIn(bool& a_updateRequired);
  static bool OptIn();  // false: nothing had to be stored

  // Everywhere. False when he had not agreed.
  static bool OptOut();

 private:
  static Routine LoadCR(Ref<PrivacyPolicy> a_self);
  static Routine SendOptOutCR(std::string a_url, bool a_hadOptedIn);
  static const PrivacyPolicy& Loaded();
  int32_t RequiredVersion() const;  // 0: none

  std::map<std::string, int32_t> m_requiredRegionsInfo;
  std::string m_URLTemplate;
  std::string m_optOutURL;
  bool m_initialized = false;
  bool m_hasFailed = false;
};

}  // namespace qorv
