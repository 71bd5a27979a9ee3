// The ids of the account that is signed in, kept in the preferences. Nearly every request to a service carries the
// contact id.
#pragma once

#include <string>

namespace qorv {

class Json;

struct LoginIDs {
  // Empty without an account.
  static std::string CID();
  static std::string PID();
  static std::string SupportID();
  static void SetCID(const std::string& a_cid);
  static void SetPID(const std::string& a_pid);
  static void SetSupportID(const std::string& a_supportID);
  // From a reply of the account service; what it leaves out stays.
  static void SetAll(const Json& a_reply);

  // Lets the model read them.
  static void Install();
};

}  // namespace qorv
