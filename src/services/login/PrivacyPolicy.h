// Stores which versions of the privacy policy the player has accepted, and which versions are required. The file
// "PrivacyPolicySettings.txt" in the program's data folder contains the URL of the policy, the URL to which withdrawn
// consents are reported, and then the required version for each country, such as "DE:2".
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
  void LoadLocal();  // blocks until loaded
  bool IsInitialized() const { return m_initialized; }
  bool HasFailed() const { return m_hasFailed; }  // the file could not be read

  // Required versions by country code.
  const std::map<std::string, int32_t>& GetRequiredRegionsInfo() const { return m_requiredRegionsInfo; }
  const std::string& GetURLTemplate() const { return m_URLTemplate; }
  const std::string& GetOptOutURL() const { return m_optOutURL; }

  // --- Consent. All functions except OptOut throw if the settings are not loaded ---
  static std::string GetPrivacyPolicyURL();  // in the player's language; may be empty
  // Returns whether the player has accepted any version in his country. a_updateRequired is set to true if a newer
  // version is required.
  static bool HasOptedIn(bool& a_updateRequired);
  static bool OptIn();  // returns false if nothing has changed

  // Withdraws the consent for all countries. Returns false if there was none.
  static bool OptOut();
  // True from OptOut until OptIn stores a new consent or the program ends.
  static bool IsWithdrawn() { return s_isWithdrawn; }

 private:
  static Routine LoadCR(Ref<PrivacyPolicy> a_self);
  static Routine SendOptOutCR(std::string a_url, bool a_hadOptedIn);
  static const PrivacyPolicy& Loaded();
  int32_t RequiredVersion() const;  // 0: no consent required

  static inline bool s_isWithdrawn = false;

  std::map<std::string, int32_t> m_requiredRegionsInfo;
  std::string m_URLTemplate;
  std::string m_optOutURL;
  bool m_initialized = false;
  bool m_hasFailed = false;
};

}  // namespace qorv
