// The ids of the signed-in account, stored in the preferences. Almost every request to a service contains the contact
// id (CID).
#pragma once

#include <optional>
#include <string>

namespace qorv {

class Json;
class WebForm;

struct LoginIDs {
  // Stored in place of a CID to create a new account at the next start.
  static constexpr const char* RESET = "RESET";

  // Empty if there is no account.
  static std::string CID();
  static std::string PID();
  static std::string SupportID();
  // Stores the id if it has changed. nullopt and an empty string count as different values.
  static void SetCID(std::optional<std::string> a_cid);
  // Sets the id for the next start only. The next change by SetCID overwrites it.
  static void StoreCID(const std::string& a_cid);
  static void SetPID(std::optional<std::string> a_pid);
  static void SetSupportID(std::optional<std::string> a_supportID);
  // Reads the ids and further data of the account from a response of the account service. Missing ids stay unchanged.
  static void SetAll(const Json& a_reply);

  // Returns a form with the CID, for a request to a service.
  static WebForm Form();

  // Installs LoginIDsPort, which provides the ids to inner modules.
  static void Install();
};

}  // namespace qorv
